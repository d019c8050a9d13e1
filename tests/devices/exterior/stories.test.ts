import { expect, test, vi } from 'vitest'
import { release } from '../../../app/core/gestures'
import type { MachineryKind } from '../../../app/devices/exterior/operationMessages'
import { hex } from '../../../simulator/bytes'
import { touchKey } from '../../finger'
import { aSimulatedCoach, eventually } from '../../simulator/aSimulatedCoach'

/*
 * A finger holds the key of a slide, awning, lift or bunk, and then two things happen, at any moment. Whatever they are,
 * what moves stops, and stays where it is until a finger comes down anew.
 *
 * The stories are the same in every run. For others: SEED=2 STORIES=1000 npx vitest run --project unit stories
 */
const { SEED = '1', STORIES = '80' } = process.env
vi.setConfig({ testTimeout: 500 * Number(STORIES) })

/** The keys, each with its page and its output. */
const keys: [refName: string, kind: MachineryKind, page: string, output: number][] = [
  ['sofaSlideExtend', 'slide', 'slide', 110],
  ['sofaSlideRetract', 'slide', 'slide', 111],
  ['doorAwningExt', 'awning', 'awning', 116],
  ['doorAwningRet', 'awning', 'awning', 117],
  ['cargoLiftExt', 'lift', 'lifts', 118],
  ['bunkExtend', 'machine', 'machine', 120],
  ['bunkRetract', 'machine', 'machine', 121],
]

const [RUN, STOP] = [1, 3]
/** Runs a motor for a second, or stops it. */
const command = (output: number, code: number) => `can,0x19FEDB00,${hex(output)},FF,C8,${hex(code)},01,00,FF,FF`
const delayed = (text: string, ...delays: number[]) =>
  Object.fromEntries(delays.map((delay, i) => [i, { delay, message: [text] }]))

const simple = (run: string, stop: string) => ({ press: [run], hold: [run], pressRelease: [stop], holdRelease: [stop] })

/** How a key may be configured: what it sends as the finger comes, stays and leaves. */
const forms: Record<string, (run: string, stop: string) => object> = {
  'at once': simple,
  'with delays': (run, stop) => ({
    press: delayed(run, 0, 700),
    hold: delayed(run, 300),
    pressRelease: delayed(stop, 0),
    holdRelease: delayed(stop, 0, 200),
  }),
  'by the module': (run, stop) => ({
    ...simple(run, stop),
    bleInterval: 250,
    intervalPress: delayed(run, 0, 700),
    intervalPressRelease: [stop],
    intervalHold: [run, run],
    intervalHoldRelease: [stop],
  }),
}

/** In ms: so long the module goes on by itself where it has lost its phone. News of the ignition takes less. */
const PATIENCE = 2300

test('whatever happens to a movement, it ends, and nothing moves without a finger', async () => {
  /** What the coach protests against. Without a link, nobody can do anything about it. */
  const shouts: string[] = []
  const tell = (line: string) => /RUNS|BOTH/.test(line) && SocketSvc.isReady() && shouts.push(line)
  const { coach, module, panel, platform } = aSimulatedCoach({ coach: 'machinery', tell })
  const { SocketSvc, bleSocketSvc, configLoaderSvc, exteriorCtrl, exteriorSvc, navSvc } = panel
  const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)
  await eventually(() => expect(SocketSvc.configDataReady).toBe(true))

  /** What the motors are told. */
  let heard: { at: number; output: number; code: number }[] = []
  coach.bus.join({
    hear({ dgn, data: [output, , , code] }) {
      if (dgn === 0x1fedb) heard.push({ at: Date.now(), output, code })
    },
  })

  const applyConfiguration = () => configLoaderSvc.inForce && configLoaderSvc.populateData(configLoaderSvc.inForce)
  const anotherKey = release(() => {})
  /** What may happen, and what makes it good again. */
  const events: Record<string, (finger: ReturnType<typeof touchKey>) => unknown> = {
    'the finger leaves': finger => finger.lift(),
    'the system takes the touch': finger => finger.cancel(),
    'the key leaves the page': finger => finger.loseKey(),
    'another finger taps another key': () => touchKey(panel, anotherKey).lift(),
    'another configuration comes': applyConfiguration,
    'the link drops': () => module.dropLink(),
    'the coach is out of reach'() {
      module.setReach(false)
      return () => module.setReach(true)
    },
    'Bluetooth is off'() {
      bleSocketSvc.bluetoothChanged({ status: 'disabled' })
      module.dropLink()
      return () => bleSocketSvc.bluetoothChanged({ status: 'enabled' })
    },
    'the other link is chosen'() {
      SocketSvc.setActiveSocket('remote')
      return () => SocketSvc.setActiveSocket('local')
    },
    'the app is left'() {
      platform.raise('pause')
      return () => platform.raise('resume')
    },
    'another phone locks the module'() {
      module.files.takeLock(1)
      return () => module.files.releaseLock()
    },
    'the ignition is on'() {
      coach.ignition(true)
      // The module keeps to itself what is over within a second.
      return () => setTimeout(() => coach.ignition(false), 1000)
    },
  }

  vi.spyOn(Math, 'random').mockReturnValue(0.5)
  const random = numbers(Number(SEED))
  const oneOf = <Item>(items: Item[]) => items[Math.floor(random() * items.length)]
  /** Most of them just before or after a step of the touch. */
  const moment = () => oneOf([0, 240, 260, 490, 510, 990, 1010, 2300]) + Math.floor(20 * random())

  for (let story = 0; story < Number(STORIES); story++) {
    const [refName, kind, page] = oneOf(keys)
    const form = oneOf(Object.keys(forms))
    for (const [, , , output] of keys) {
      const lists = forms[form](command(output, RUN), command(output, STOP))
      Object.assign(configLoaderSvc.inForce?.data.circuits.dcDim.circuits[output] ?? {}, { bleInterval: 0 }, lists)
    }
    applyConfiguration()
    navSvc.currentScreen = 'exterior'
    exteriorSvc.exteriorPage = page
    await pass(1100)
    heard = []

    const finger = touchKey(panel, exteriorCtrl.machineryTouch(exteriorCtrl.machineryKey(kind, refName)))
    const start = Date.now()
    await pass(moment())
    const end = Date.now()
    if (end > start + 300) expect(heard[0]?.code).toBe(RUN)

    const told = [`${refName} moves ${form}`]
    const amends: unknown[] = []
    for (let i = 0; i < 2; i++) {
      const event = oneOf(Object.keys(events))
      told.push(`after ${Date.now() - start} ms ${event}`)
      amends.push(events[event](finger))
      await pass(moment())
    }
    for (const makeGood of amends) if (typeof makeGood === 'function') makeGood()
    await pass(moment())
    finger.lift()
    while (!SocketSvc.takesCommands) await pass(100)
    await pass(2000)

    const lastWords = new Map(heard.map(({ output, code }) => [output, code]))
    const goesOn = [...lastWords].filter(([, code]) => code !== STOP)
    const startsAnew = heard.filter(({ at, code }) => code === RUN && at > end + PATIENCE)
    expect({ goesOn, startsAnew, shouts }, told.join(', ')).toEqual({ goesOn: [], startsAnew: [], shouts: [] })
  }
})

/** Numbers from 0 up to 1 that are the same in every run. */
function numbers(seed: number): () => number {
  let last = seed
  return () => {
    last = (last * 48271) % 2147483647
    return last / 2147483647
  }
}
