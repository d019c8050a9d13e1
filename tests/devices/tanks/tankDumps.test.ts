/*
 * Checks how the dump valves of tanks are listed, driven, locked and confirmed, by touching the
 * keys of a test coach and reading the frames it sends. withValves() builds that coach with two
 * circuits for one valve, a lock and a valve with a warning. Its finger() touches a key, and its
 * steps() turns the frames sent since the last call into words such as "01 press". The tests move
 * the fake clock themselves, so holds of 500 ms can be counted exactly.
 */
import { expect, test, vi } from 'vitest'
import { circuitTouch } from '../../../app/core/gestures'
import { aCoach, type Coach } from '../../coach'
import { touchKey } from '../../finger'

const LOCK = 'img/fonts/lockBttn.svg'
/**
 * A step's place in this list is the number that its command carries, and sent() looks the word up
 * by the same number: 4 is "on". Both depend on this order.
 */
const steps = ['press', 'hold', 'pressRelease', 'holdRelease', 'on', 'off']
/** Sends a frame that tells the circuit and the step. */
const commands = (number: number) =>
  Object.fromEntries(steps.map((step, i) => [step, [`can,0x19FEDB00,0x0${number},0x0${i},FF,FF,FF,FF,FF,FF`]]))

const dump = (number: number, refName: string, name: string, fields = {}) => ({
  [number]: { refName, name, type: 'tankManagement', ...commands(number), ...fields },
})

/**
 * The fields go to circuit 1, the opening key, alone.
 */
function withValves(fields: object = {}) {
  const coach = aCoach({
    tanks: { grey: {}, black: {} },
    circuits: {
      dcDim: {
        circuits: {
          ...dump(1, 'greyDumpOpen', 'Grey Dump Open', { priority: 2, ...fields }),
          ...dump(2, 'greyDumpClose', 'Grey Dump Close'),
          ...dump(3, 'dumpSafety', 'Dump Lock'),
          ...dump(4, 'freshDump', 'Fresh Dump', { setWarning: true }),
        },
      },
    },
  })
  const { HomeCtrl, dgnSvc } = coach
  // splice() empties the list, so a call tells only what was sent since the one before.
  const sent = () => coach.sent.splice(0).map(frame => `${frame.split(' ')[1]} ${steps[Number(frame.split(' ')[2])]}`)
  /** On the screen of the valves, or on the home screen. */
  const finger = (number: number, ms = 0) => {
    const circuit = dgnSvc.circuitAt('dcDim', number)
    if (!circuit) throw new Error(`There is no circuit ${number}`)
    const { commands, drive, isLocked } = HomeCtrl.touchOf(circuit)
    const held = touchKey(coach, circuitTouch(commands, drive, { isLocked, holdInterval: 500 }))
    vi.advanceTimersByTime(ms)
    return held
  }
  return { ...coach, coach, finger, steps: sent }
}

const isAway = ({ SocketSvc }: Coach) => Object.assign(SocketSvc, { activeSocket: () => 'remote' })
/**
 * The lock is closed through its image alone; no state is set.
 */
const isClosed = ({ RootState }: Coach) => Object.assign(RootState.circuits.dumpSafety, { image: LOCK })

test.each([2, 0])('the circuits of a valve make one row in the place %i, and the lock is no valve', priority => {
  const { tankSvc } = withValves({ priority })
  const { dumpSafety, priorityArray } = tankSvc.dumps
  expect(priorityArray.map(({ refName, name, priority }) => [refName, name, priority])).toEqual([
    ['grey', 'Grey', priority],
  ])
  expect(dumpSafety?.name).toBe('Dump Lock')
  expect(Object.keys(tankSvc.tankManagement)).toEqual(['freshDump'])
})

test('an output that drives a valve to and fro lights its keys', () => {
  const { RootState, tankSvc } = withValves()
  const { greyDumpOpen, greyDumpClose } = RootState.circuits
  // The first flag lands on the opening key and the second on the closing one, although it is the
  // closing circuit that is handed over.
  tankSvc.P8TankDumpStatus(greyDumpClose, [], true, false)
  expect([greyDumpOpen.state, greyDumpClose.state]).toEqual([true, false])
})

test('a valve is driven while a finger holds its key', async () => {
  const { finger, steps } = withValves()
  const held = finger(1)
  // Holds come after 500 and 1000 ms, so 1100 ms give two of them. Lifting after a hold sends
  // holdRelease, not pressRelease.
  await vi.advanceTimersByTimeAsync(1100)
  held.lift()
  expect(steps()).toEqual(['01 press', '01 hold', '01 hold', '01 holdRelease'])
})

test('a lock that closes stops the valve, and only the lock itself can be moved then', async () => {
  const { RootState, coach, finger, steps } = withValves()
  const held = finger(1)
  await vi.advanceTimersByTimeAsync(600)
  isClosed(coach)
  // No time passes here, so the release does not wait for the next hold at 1000 ms.
  RootState.apply()
  expect(steps()).toEqual(['01 press', '01 hold', '01 holdRelease'])
  // The release is out already, and lifting the finger must not send a second one.
  held.lift()
  finger(2, 600).lift()
  expect(steps()).toEqual([])
  finger(3).lift()
  expect(steps()).toEqual(['03 press', '03 pressRelease'])
})

test.each(['vardane', 'jurn', 'basic'])('nobody moves a valve from afar, whatever the edition: %s', edition => {
  const { RootState, coach, finger, steps } = withValves()
  Object.assign(RootState, { moduleType: edition })
  isAway(coach)
  // This includes the lock itself, and circuit 4, whose warning must not even open.
  for (const number of [1, 2, 3, 4]) finger(number, 600).lift()
  expect(steps()).toEqual([])
  expect(coach.navSvc.currentScreen).toBe('home')
})

test.each<[string, (coach: Coach) => void, string[]]>([
  ['opens once that is confirmed', () => {}, ['04 holdRelease']],
  ['stays closed if the phone has left the coach meanwhile', isAway, []],
  ['stays closed if the valves were locked meanwhile', isClosed, []],
])('a valve with a warning %s', (_, change, expected) => {
  const { HomeCtrl, coach, finger, navSvc, steps } = withValves()
  finger(4).lift()
  expect([navSvc.currentScreen, steps()]).toEqual(['warning', []])
  // The change falls between the question and its confirmation, so a check made at the touch is
  // not enough.
  change(coach)
  HomeCtrl.confirmWarning()
  expect(steps()).toEqual(expected)
})

test('a valve that takes "on" and "off" gets one of them at a touch, which nothing repeats later', () => {
  const { RootState, bleSocketSvc, finger, steps } = withValves({ onAndOff: true })
  const held = finger(1, 600)
  // A command kept for repetition would show up after the sync is lost and regained, or within the
  // 60 s that follow.
  Object.assign(bleSocketSvc, { isSynced: false })
  RootState.apply()
  Object.assign(bleSocketSvc, { isSynced: true })
  held.lift()
  vi.advanceTimersByTime(60_000)
  expect(steps()).toEqual(['01 on'])
  // The circuit's state picks the command: one that is on gets "off".
  RootState.circuits.greyDumpOpen.state = true
  finger(1).lift()
  expect(steps()).toEqual(['01 off'])
})
