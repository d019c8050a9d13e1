/*
 * Checks in which order the commands of a key leave when a finger taps, holds or is cut short, and
 * what happens when a lock or a lost link comes between. A pump on output 3 gets its own command
 * lists, a simulated finger presses it, fake time passes, and the codes that reached the link are
 * compared in order. Setting blockCan puts on the lock; a rejected sendCAN with a later 'open'
 * plays a link that fails and comes back.
 */
import { expect, test, vi } from 'vitest'
import { circuitTouch } from '../../app/core/gestures'
import { aCoach } from '../coach'
import { press, touchKey } from '../finger'

const command = (code: string) => [`can,0x19FEDB00,0x03,0xFF,0xC8,0x${code},0xFF,0x00,0xFF,0xFF`]
const after = (delay: number, code: string) => ({ delay, message: command(code) })
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

/** A coach with one circuit, and what that was told: its on "A0", its off "B0" ... */
function withPump(lists: object) {
  const pump = { refName: 'pump', type: 'load', name: 'Pump', ...lists }
  const coach = aCoach({ circuits: { dcDim: { circuits: { 3: pump } } } })
  // A frame reads like "19FEDB00 03 FF C8 A0 FF 00 FF FF", so its fifth part is the code in which
  // the commands differ.
  return Object.assign(coach, { told: () => coach.sent.map(frame => frame.split(' ')[4]) })
}

// The off is due 1000 ms after the press, so at 999 it has yet to leave. With a hold list the
// release waits for that off: C0 then follows B0 instead of leaving at the lift.
test.each([
  ['a pulse keeps its time after a tap', { pressRelease: command('C0') }, 999, ['A0', 'C0']],
  ['and ends all the same', { pressRelease: command('C0') }, 1000, ['A0', 'C0', 'B0']],
  [
    'but what a finger holds hears its end last',
    { pressRelease: command('C0'), hold: command('D0') },
    1000,
    ['A0', 'B0', 'C0'],
  ],
])('%s', async (_, ends, ms, expected) => {
  const coach = withPump({ press: { on: { message: command('A0') }, off: after(1000, 'B0') }, ...ends })
  press(coach, 'pump').lift()
  await pass(ms)
  expect(coach.told()).toEqual(expected)
})

// The finger leaves at 300 ms, before A0 is due at 400. A lift lets A0 go and keeps C0 back until
// after it; a cancel drops A0 but still sends C0, and B0 at 8000.
test.each<['lift' | 'cancel', string[]]>([
  ['lift', ['A0', 'C0', 'B0']],
  ['cancel', ['C0', 'B0']],
])(
  'what has yet to begin does so before its end, and not at all if the touch is cut short: %s',
  async (end, expected) => {
    const coach = withPump({ press: { on: after(400, 'A0'), off: after(8000, 'B0') }, pressRelease: command('C0') })
    const finger = press(coach, 'pump')
    await pass(300)
    finger[end]()
    await pass(10_000)
    expect(coach.told()).toEqual(expected)
  },
)

test('what ends a command after a while passes a lock, and waits for a link', async () => {
  const coach = withPump({ press: { on: { message: command('A0') }, off: after(8000, 'B0') } })
  const { bleSocketSvc, RootState } = coach
  press(coach, 'pump').lift()
  RootState.blockCan = true
  // This meets the off, which falls due at 8000 ms while the lock is on. It has to be kept until
  // the link opens some 52 seconds later, or what A0 began would have no end.
  vi.mocked(bleSocketSvc.sendCAN).mockRejectedValueOnce('Disconnected')
  bleSocketSvc.isAuthenticated = false
  await pass(60_000)
  bleSocketSvc.listeners.raise('open')
  expect(coach.told()).toEqual(['A0', 'B0'])
})

test('a late beginning never leaves', async () => {
  const coach = withPump({ press: { on: after(500, 'A0') } })
  press(coach, 'pump').lift()
  // Unlike an end, a beginning that fails to leave at 500 ms is not kept for the next link, where
  // it would start the pump long after the touch.
  vi.mocked(coach.bleSocketSvc.sendCAN).mockRejectedValueOnce('Disconnected')
  await pass(1000)
  coach.bleSocketSvc.listeners.raise('open')
  expect(coach.told()).toEqual([])
})

test.each<['lift' | 'cancel', string[]]>([
  ['lift', ['B0']],
  ['cancel', []],
])('a key that acts on release, with a press that has nothing to send: %s', async (end, expected) => {
  const coach = withPump({ press: [], pressRelease: command('B0') })
  const finger = press(coach, 'pump')
  await pass(600)
  finger[end]()
  expect(coach.told()).toEqual(expected)
})

test('a key may wait for something and still ends what it has begun', async () => {
  const coach = withPump({ press: command('A0'), pressRelease: command('B0') })
  // The handler gives way once before it sends, so the release reaches the service after the
  // cancel, with the lock already on. The pass of 0 ms below gives it its turn.
  const key = circuitTouch(coach.RootState.circuits.pump, async event => {
    await Promise.resolve()
    coach.dgnSvc.configCan('pump', event)
  })
  const finger = touchKey(coach, key)
  await pass(300)
  coach.RootState.blockCan = true
  finger.cancel()
  await pass(0)
  expect(coach.told()).toEqual(['A0', 'B0'])
})

test.each<['lift' | 'cancel', string[]]>([
  ['lift', ['A0', 'C0']],
  ['cancel', ['A0', 'B0']],
])('what toggles does so only as the finger itself leaves: %s', async (end, expected) => {
  // A toggle of false makes the off list the next turn. A lift takes that turn and leaves out B0;
  // a cancel takes no turn and closes the press with B0.
  const lists = { press: command('A0'), pressRelease: command('B0'), off: command('C0') }
  const coach = withPump({ toggle: false, ...lists })
  const finger = press(coach, 'pump')
  await pass(300)
  finger[end]()
  expect(coach.told()).toEqual(expected)
})

test('a key that is held over a lost link does not go on when that is back', async () => {
  const coach = withPump({ press: command('A0'), hold: command('D0'), holdRelease: command('B0') })
  const finger = press(coach, 'pump')
  await pass(1500)
  // The link goes and returns under a resting finger. Neither that nor the late lift may add a
  // second D0 or B0.
  for (const isSynced of [false, true]) {
    Object.assign(coach.bleSocketSvc, { isSynced })
    coach.RootState.apply()
    await pass(2000)
  }
  finger.lift()
  expect(coach.told()).toEqual(['A0', 'D0', 'B0'])
})

test('what code asks for while a finger rests elsewhere ends with nothing', async () => {
  const coach = withPump({ press: command('A0'), pressRelease: command('B0') })
  // This finger rests on a key without a command. The pump that code presses meanwhile is not its
  // own, so the release gets no way past the lock.
  const finger = touchKey(
    coach,
    circuitTouch({}, () => {}),
  )
  coach.dgnSvc.configCan('pump', 'press')
  finger.lift()
  coach.RootState.blockCan = true
  coach.dgnSvc.configCan('pump', 'pressRelease')
  expect(coach.told()).toEqual(['A0'])
})
