import { expect, test, vi } from 'vitest'
import { release } from '../../../app/core/gestures'
import type { MachineryKind } from '../../../app/devices/exterior/operationMessages'
import { hex } from '../../../simulator/bytes'
import { touchKey } from '../../finger'
import { aSimulatedCoach, eventually } from '../../simulator/aSimulatedCoach'

/*
 * A finger holds the key of a slide, awning, lift or bunk, and then things happen, at any moment. Whatever they are, what
 * moves stops, and stays where it is until a finger comes down anew.
 *
 * The stories are the same in every run. For others: SEED=2 STORIES=1000 npx vitest --project unit stories
 */
const { SEED = '1', STORIES = '80' } = process.env

/** The keys, each with its page and its output. */
const keys: [refName: string, kind: MachineryKind, page: string, output: number][] = [
  ['sofaSlideExtend', 'slide', 'slide', 110],
  ['sofaSlideRetract', 'slide', 'slide', 111],
  ['kitchenSlideExtend', 'slide', 'slide', 112],
  ['doorAwningExt', 'awning', 'awning', 116],
  ['doorAwningRet', 'awning', 'awning', 117],
  ['cargoLiftExt', 'lift', 'lifts', 118],
  ['bunkExtend', 'machine', 'machine', 120],
  ['bunkRetract', 'machine', 'machine', 121],
]

const [RUN, STOP] = [1, 3]
/** Runs a motor for a second, or stops it. */
const command = (output: number, code: number) => `can,0x19FEDB00,${hex(output)},FF,C8,${hex(code)},01,00,FF,FF`
const parts = (text: string, ...delays: number[]) =>
  Object.fromEntries(delays.map((delay, i) => [i, { delay, message: [text] }]))

const simple = (run: string, stop: string) => ({ press: [run], hold: [run], pressRelease: [stop], holdRelease: [stop] })

/** How a key may be configured: what it sends as the finger comes, stays and leaves. */
const forms: Record<string, (run: string, stop: string) => object> = {
  'at once': simple,
  'with delays': (run, stop) => ({
    press: parts(run, 0, 700),
    hold: parts(run, 300),
    pressRelease: parts(stop, 0),
    holdRelease: parts(stop, 0, 200),
  }),
  'by the module': (run, stop) => ({
    ...simple(run, stop),
    bleInterval: 250,
    intervalPress: parts(run, 0, 700),
    intervalPressRelease: [stop],
    intervalHold: [run, run],
    intervalHoldRelease: [stop],
  }),
}

/** In ms: how long the module goes on by itself where it has lost its phone, and how long news of the ignition takes. */
const PATIENCE = 2300

test('whatever happens to a movement, it ends, and nothing moves without a finger', async () => {
  const shouts: string[] = []
  const simulated = aSimulatedCoach({ coach: 'machinery', tell: line => /RUNS|BOTH/.test(line) && shouts.push(line) })
  const { coach, module, panel, platform } = simulated
  const { SocketSvc, bleSocketSvc, configLoaderSvc, exteriorCtrl, exteriorSvc } = panel
  const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)
  await eventually(() => expect(SocketSvc.configDataReady).toBe(true))

  /** What the motors are told. */
  let heard: { at: number; output: number; code: number }[] = []
  coach.bus.join({
    hear({ dgn, data: [output, , , code] }) {
      if (dgn === 0x1fedb) heard.push({ at: Date.now(), output, code })
    },
  })
  const touch = ([refName, kind]: (typeof keys)[number]) =>
    touchKey(panel, exteriorCtrl.machineryTouch(exteriorCtrl.machineryKey(kind, refName)))
  const apply = () => configLoaderSvc.populateData(configLoaderSvc.inForce as never)

  /** What may happen, and what makes it good again. */
  const events: Record<string, (finger: ReturnType<typeof touch>) => unknown> = {
    'the finger leaves': finger => finger.lift(),
    'the system takes the touch': finger => finger.cancel(),
    'the key leaves the page': finger => finger.loseKey(),
    'another finger taps another key': () =>
      touchKey(
        panel,
        release(() => {}),
      ).lift(),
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
    'another configuration comes': apply,
    'another phone locks the module'() {
      module.files.takeLock(1)
      return () => module.files.releaseLock()
    },
    'the ignition is on'() {
      coach.ignition(true)
      return () => coach.ignition(false)
    },
  }

  vi.spyOn(Math, 'random').mockReturnValue(0.5)
  const random = numbers(Number(SEED))
  const oneOf = <Item>(items: Item[]) => items[Math.floor(random() * items.length)]
  const moment = () => oneOf([0, 240, 260, 490, 510, 990, 1010, 2300]) + Math.floor(20 * random())

  for (let story = 0; story < Number(STORIES); story++) {
    const key = oneOf(keys)
    const form = oneOf(Object.keys(forms))
    const { circuits } = configLoaderSvc.inForce?.data.circuits.dcDim ?? {}
    for (const [, , , output] of keys) {
      const circuit = circuits?.[output]
      for (const field of Object.values(forms).flatMap(of => Object.keys(of('', ''))))
        delete circuit?.[field as 'press']
      Object.assign(circuit ?? {}, forms[form](command(output, RUN), command(output, STOP)))
    }
    apply()
    exteriorSvc.exteriorPage = key[2]
    panel.navSvc.currentScreen = 'exterior'
    await pass(1100)
    heard = []

    const finger = touch(key)
    const before = moment()
    await pass(before)
    if (before > 300) expect(heard[0]?.code).toBe(RUN)
    const told = [`${key[0]} moves ${form}`]
    const ended = Date.now()
    const amends: unknown[] = []
    for (const after of [moment(), moment()]) {
      const event = oneOf(Object.keys(events))
      told.push(`${Date.now() - ended + before} ms: ${event}`)
      amends.push(events[event](finger))
      await pass(after)
    }
    for (const makeGood of amends) if (typeof makeGood === 'function') makeGood()
    await pass(moment())
    finger.lift()
    while (!SocketSvc.takesCommands) await pass(100)
    await pass(2000)

    const outputs = [...new Set(heard.map(({ output }) => output))]
    const lastWords = outputs.map(output => heard.findLast(word => word.output === output)?.code)
    const late = heard.filter(({ at, code }) => code === RUN && at > ended + PATIENCE)
    expect({ lastWords, late, shouts }, told.join(', ')).toEqual({
      lastWords: outputs.map(() => STOP),
      late: [],
      shouts: [],
    })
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
