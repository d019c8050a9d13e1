import { expect, test, vi } from 'vitest'
import type { CoachConfig } from '../../../app/config/CoachConfig'
import { circuitTouch, type Touches, touch } from '../../../app/core/gestures'
import type { ExteriorPage } from '../../../app/devices/exterior/exteriorSvc'
import type { MachineryKind } from '../../../app/devices/exterior/operationMessages'
import type { Services } from '../../../app/services'
import type { EnhancedSafetySlide } from '../../../classes/Slide/EnhancedSafetySlide'
import type { Circuit } from '../../../common/circuit'
import { hex } from '../../../simulator/bytes'
import { touchKey } from '../../finger'
import { aSimulatedCoach, eventually } from '../../simulator/aSimulatedCoach'

/*
 * A finger touches a key, and then two things happen, at any moment. Whatever they are, what a finger keeps moving stops, and
 * stays where it is until a finger comes down anew. What is switched on for a while has that time, as long as there is a link.
 *
 * The stories are the same in every run. For others: SEED=2 STORIES=1000 npx vitest run --project unit stories
 */
const { SEED = '1', STORIES = '30' } = process.env
vi.setConfig({ testTimeout: 10_000 + 1000 * Number(STORIES) })

// What a key drives. In the coach, the motor of a slide hangs on this output.

const OUTPUT = 110
const [RUN, STOP] = [1, 3]
/** Runs a motor for a second, or stops it. */
const command = (code: number) => [`can,0x19FEDB00,${hex(OUTPUT)},FF,C8,${hex(code)},01,00,FF,FF`]
const [run, stop] = [RUN, STOP].map(command)
const after = (delay: number, message: string[]) => ({ delay, message })

/** How a key may be configured that moves something while a finger is on it. */
const held: Record<string, object> = {
  'at once': { press: run, hold: run, pressRelease: stop, holdRelease: stop },
  'with delays': {
    press: { a: after(0, run), b: after(700, run) },
    hold: { a: after(300, run) },
    pressRelease: { a: after(0, stop) },
    holdRelease: { a: after(0, stop), b: after(200, stop) },
  },
  'after a moment': { press: { a: after(400, run) }, hold: run, pressRelease: stop },
  'only while it is held': { hold: run, pressRelease: stop, holdRelease: stop },
  'by conditions': Object.fromEntries(
    Object.entries({ press: run, hold: run, pressRelease: stop, holdRelease: stop }).map(([step, list]) => [
      step,
      { conditional: '$rootScope.ignitionSwitchStatus::on::off', on: list, off: list },
    ]),
  ),
}
/** The module repeats the frames. */
const repeated = {
  bleInterval: 250,
  intervalPress: { a: after(0, run), b: after(700, run) },
  intervalPressRelease: stop,
  intervalHold: [run, run].flat(),
  intervalHoldRelease: stop,
}

/** In ms: how long something is on that a tap switches. */
const PULSE = 800
const pulse = { a: after(0, run), b: after(PULSE, stop) }
const switched: Record<string, object> = {
  'by a press': { press: pulse },
  'on release': { pressRelease: pulse, holdRelease: pulse },
}

// The keys

interface Key {
  /** Gives the coach what it drives, with these commands. */
  add(coach: CoachConfig, lists: object): void
  touches(panel: Services): Touches
  /** The page of the machinery's screen that has it. */
  page?: ExteriorPage
  /** It has no interlock. */
  isFree?: boolean
  isSwitch?: boolean
}

const circuit = (fields: object) => (coach: CoachConfig, lists: object) =>
  void Object.assign(coach.circuits.dcDim.circuits, { [OUTPUT]: { name: 'Den', ...fields, ...lists } })

const machinery = (kind: MachineryKind, page: ExteriorPage, refName: string): Key => ({
  add: circuit({ refName, type: kind, lockOut: true }),
  touches: ({ exteriorCtrl }) => exteriorCtrl.machineryTouch(exteriorCtrl.machineryKey(kind, refName)),
  page,
})

const keys: Record<string, Key> = {
  'a slide': machinery('slide', 'slide', 'denExtend'),
  'an awning': machinery('awning', 'awning', 'denExt'),
  'a lift': machinery('lift', 'lifts', 'denUp'),
  'a bunk': machinery('machine', 'machine', 'denRetract'),
  'a slide with a countdown': {
    add: circuit({ refName: 'denExtend', type: 'enhancedSafetySlide', lockOut: true, buttonTimeout: 0.5 }),
    touches({ dgnSvc, exteriorCtrl }) {
      const slide = dgnSvc.slides.find(({ refName }) => refName === 'den') as EnhancedSafetySlide
      return exteriorCtrl.machineryTouch(exteriorCtrl.countDownKey(slide, slide.buttons.denExtend))
    },
  },
  'a slide room with seals': {
    add(coach, extend) {
      coach.validSlides = { slides: [{ extend: { pressRelease: stop, holdRelease: stop, ...extend } }] }
    },
    touches({ exteriorCtrl, exteriorSvc }) {
      const [slide] = exteriorSvc.validSystem?.slides ?? []
      return exteriorCtrl.machineryTouch(exteriorCtrl.validSlideKey(slide, 'extend'), 1000)
    },
  },
  'a seat or a jack': {
    add: circuit({ refName: 'jackLevelExtend' }),
    touches: ({ exteriorCtrl }) => exteriorCtrl.machineryTouch({ drives: 'jackLevelExtend' }, 1000),
    isFree: true,
  },
  'the leveling': {
    add(coach, lists) {
      coach.leveling = { type: 'HWH', utilityButtons: [{ refName: 'autoLevel', ...lists }] }
    },
    touches({ exteriorCtrl, levelingSvc }) {
      const [button] = levelingSvc.levelingSystem?.utilityButtons ?? []
      return exteriorCtrl.machineryTouch(levelingSvc.levelingKey(button), 1000)
    },
    isSwitch: true,
  },
  'a dump valve': {
    add: circuit({ refName: 'denDumpOpen', type: 'tankManagement' }),
    touches({ HomeCtrl, RootState }) {
      const { commands, drive } = HomeCtrl.touchOf(RootState.circuits.denDumpOpen as Circuit)
      return circuitTouch(commands, drive)
    },
    isSwitch: true,
  },
  'a door': {
    add(coach, lists) {
      const door = { refName: 'den', type: 'doorLock', operation: 'momentary', ...lists }
      coach.circuits.locks = { circuits: { 1: door } }
    },
    touches: ({ dgnSvc }) => circuitTouch(dgnSvc.doorLocks.den, event => dgnSvc.touchCan(dgnSvc.doorLocks.den, event)),
    isSwitch: true,
  },
}

/** In ms: so long the module goes on by itself where it has lost its phone. News of the ignition takes less. */
const PATIENCE = 2300

test.each([0, 40, 150])('whatever happens to a touch, over a link of %i ms', async latency => {
  /** What the coach protests against. Without a link, nobody can do anything about it. */
  const shouts: string[] = []
  const tell = (line: string) => /RUNS|BOTH/.test(line) && SocketSvc.isReady() && shouts.push(line)
  const { coach, module, panel, platform } = aSimulatedCoach({ coach: 'machinery', latency, tell })
  const { SocketSvc, bleSocketSvc, configLoaderSvc, exteriorSvc, navSvc } = panel
  const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)
  const now = () => performance.now()
  await eventually(() => expect(SocketSvc.configDataReady).toBe(true))
  const document = configLoaderSvc.inForce?.data as CoachConfig

  /** What the motor is told. */
  let heard: { at: number; code: number }[] = []
  coach.bus.join({
    hear({ dgn, data: [output, , , code] }) {
      if (dgn === 0x1fedb && output === OUTPUT) heard.push({ at: now(), code })
    },
  })

  const anotherKey = touch(() => {})
  /** What may happen, and what makes it good again. */
  const events: Record<string, (finger: ReturnType<typeof touchKey>) => unknown> = {
    'the finger leaves': finger => finger.lift(),
    'the system takes the touch': finger => finger.cancel(),
    'the key leaves the page': finger => finger.loseKey(),
    'another finger taps another key': () => touchKey(panel, anotherKey).lift(),
    'another configuration comes': () =>
      configLoaderSvc.inForce && configLoaderSvc.populateData(configLoaderSvc.inForce),
    'another phone locks the module'() {
      module.files.takeLock(1)
      return () => module.files.releaseLock()
    },
    'the app is left for a moment'() {
      platform.raise('pause')
      setTimeout(() => platform.raise('resume'), 100)
    },
    'the ignition is on'() {
      coach.ignition(true)
      // The module keeps to itself what is over within a second.
      return () => setTimeout(() => coach.ignition(false), 1000)
    },
  }
  /** The same for what costs the link. */
  const losses: typeof events = {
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
  }

  vi.spyOn(Math, 'random').mockReturnValue(0.5)
  const random = numbers(Number(SEED))
  const oneOf = <Item>(items: Item[]) => items[Math.floor(random() * items.length)]
  /** Most of them just before or after a step of the touch. */
  const moment = () => oneOf([0, 240, 260, 490, 510, 990, 1010, 2300]) + Math.floor(20 * random())

  for (let story = 0; story < Number(STORIES); story++) {
    const name = oneOf(Object.keys(keys))
    const { add, touches, page = 'slide', isFree, isSwitch = false } = keys[name]
    const [form, lists] = oneOf(Object.entries(isSwitch ? switched : held))
    const data = structuredClone(document)
    add(data, { ...lists, ...(random() < 0.2 && !isSwitch && repeated) })
    configLoaderSvc.populateData({ data })
    navSvc.currentScreen = 'exterior'
    exteriorSvc.exteriorPage = page
    await pass(1100)
    while (!SocketSvc.takesCommands) await pass(100)
    heard = []
    shouts.length = 0

    const finger = touchKey(panel, touches(panel))
    const start = now()
    await pass(moment())
    const told = [`${name} is driven ${form}`]
    const amends: unknown[] = []
    const end = now()
    for (let i = 0; i < 2; i++) {
      const [event, happens] = oneOf(Object.entries(isSwitch ? events : { ...events, ...losses }))
      if (isFree && event === 'the ignition is on') continue
      told.push(`after ${Math.round(now() - start)} ms ${event}`)
      amends.push(happens(finger))
      await pass(moment())
    }
    if (told.length === 1) finger.lift()
    for (const makeGood of amends) if (typeof makeGood === 'function') makeGood()
    await pass(moment())
    finger.lift()
    while (!SocketSvc.takesCommands) await pass(100)
    await pass(3000 + 10 * latency)

    const runs = heard.filter(({ code }) => code === RUN)
    const faults = {
      'it does nothing': !isSwitch && end > start + 2000 && runs.length === 0,
      'it goes on': heard.length > 0 && heard.at(-1)?.code !== STOP,
      'it starts anew': !isSwitch && runs.some(({ at }) => at > end + PATIENCE + 10 * latency),
      'its time was cut short':
        isSwitch && runs.length > 0 && (heard[1]?.at ?? Infinity) - heard[0].at < PULSE - 20 - 2 * latency,
      'the coach protests': !isFree && !isSwitch && shouts.length > 0,
    }
    const found = Object.entries(faults).flatMap(([fault, isThere]) => (isThere ? fault : []))
    expect(found, told.join(', ')).toEqual([])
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
