/*
 * Checks how the service turns command texts into CAN frames, when these leave, and which list of
 * a circuit an action picks. Commands differ in their first data byte, so the frames that were
 * sent tell which texts got through and in what order. Timing is measured on the fake clock,
 * except for one test that blocks the real one. The later tests place circuits in the state of the
 * panel and go through configCan, which chooses a list by toggle, power state or condition.
 */
import { expect, test, vi } from 'vitest'
import type { CommandList } from '../../common/can'
import { aCoach } from '../coach'
import { aPanel, type Panel } from '../panel'

/** A command whose first data byte tells the commands of a test apart. */
const command = (byte: string) => `can,0x19FEDB00,${byte},0xFF,0xC8,0x05,0xFF,0x00,0xFF,0xFF`
const frame = (byte: string) => `19FEDB00 ${byte} FF C8 05 FF 00 FF FF`

/** What left at which time, in milliseconds. */
function sendingTimes(send: (panel: Panel) => void): Record<string, number> {
  const panel = aCoach({})
  const start = Date.now()
  const times: Record<string, number> = {}
  // The key is the first byte as the text wrote it, such as '0x01', since the mock sees the data
  // before it becomes a frame.
  vi.mocked(panel.bleSocketSvc.sendCAN).mockImplementation(async ({ data }) => {
    times[data[0]] = Date.now() - start
  })
  send(panel)
  // Taken before the clock is moved, so a 0 here shows that the call itself did not wait for its
  // delays.
  times.returned = Date.now() - start
  vi.advanceTimersByTime(10_000)
  return times
}

// Bytes are read as hexadecimal with or without prefix, and missing ones become 00. A text that
// lacks the leading word or holds an unreadable byte is dropped, and those behind it still leave.
// Groups may be nested and go by number, 1 before 2, whatever the order in which they were
// written.
test.each<[string, CommandList, string[]]>([
  ['a single text', command('0x01'), [frame('01')]],
  ['a list in its order', [command('0x02'), command('0x01')], [frame('02'), frame('01')]],
  ['a word in capitals', ['CAN,0x19FEDB00,1,2,3,4,5,6,7,8'], ['19FEDB00 01 02 03 04 05 06 07 08']],
  ['fields with blanks', ['can, 0x19FEDB00, 0x01, 2 ,3,4,5,6,7, 8'], ['19FEDB00 01 02 03 04 05 06 07 08']],
  ['what lacks the word', ['0x19FEDB00,0x01', command('0x01')], [frame('01')]],
  ['missing bytes', ['can,0x19FEDB00,0x01'], ['19FEDB00 01 00 00 00 00 00 00 00']],
  ['a byte without prefix', [command('FF')], [frame('FF')]],
  ['a mistyped byte', [command('0xOA'), command('0x01')], [frame('01')]],
  ['a variable without a value', [command('{{fanSpeed}}'), command('0x01')], [frame('01')]],
  [
    'groups by number',
    { 2: { message: [command('2')] }, 1: { messages: command('can') && [command('1')] } },
    [frame('01'), frame('02')],
  ],
  ['groups in groups', { a: { messages: { b: { message: [command('1')] } } } }, [frame('01')]],
])('sends %s', (_, commands, frames) => {
  const panel = aPanel()
  panel.dgnSvc.canHandler(commands)
  expect(panel.sent).toEqual(frames)
})

test('what is no command fills no log', () => {
  aPanel().dgnSvc.canHandler(['0x19FEDB00,{{fanSpeed}},on', 'Turn the pump off, then wait'])
  expect(console.warn).not.toHaveBeenCalled()
})

test('groups leave after their delays, which all count from the start', () => {
  const times = sendingTimes(({ dgnSvc }) =>
    dgnSvc.canHandler({
      a: { delay: 500, message: [command('0x01')] },
      b: { message: [command('0x02')] },
      c: { delay: 200, message: [command('0x03')] },
    }),
  )
  // The third group leaves at 200, not at 700: the delay of a group before it is not added.
  expect(times).toEqual({ '0x01': 500, '0x02': 0, '0x03': 200, returned: 0 })
})

test('a spaced list leaves one by one', () => {
  const texts = [command('0x01'), command('0x02'), command('0x03')]
  const times = sendingTimes(({ dgnSvc }) => dgnSvc.canDelay(texts, 250))
  // The spacing applies to the first text too, which leaves at 250 and not at once.
  expect(times).toEqual({ '0x01': 250, '0x02': 500, '0x03': 750, returned: 0 })
})

test('a phone that is busy for a moment does not shorten the pulse of a lock', async () => {
  const { SocketSvc, dgnSvc } = aCoach({})
  // The loop below has to hold up timers that run by themselves, which fake ones do not.
  vi.useRealTimers()
  const left: number[] = []
  vi.spyOn(SocketSvc, 'sendCAN').mockImplementation(() => left.push(performance.now()))
  dgnSvc.canDelay([command('0x01'), command('0x02')], 40)
  const start = performance.now()
  // Blocks the thread past 40 ms, when the first is due, almost to 80. Were both counted from the
  // start, they would leave about 5 ms apart; the gap stays whole if the second is timed from when
  // the first has left.
  while (performance.now() < start + 75);
  await vi.waitFor(() => expect(left).toHaveLength(2))
  expect(left[1] - left[0]).toBeGreaterThan(35)
})

test('a toggling circuit takes turns, except while it is pressed', () => {
  const panel = aPanel()
  const actions = { press: [command('1')], on: [command('2')], off: [command('3')] }
  panel.RootState.circuits = { pump: { refName: 'pump', toggle: false, ...actions } }
  // With toggle at false the first 'on' sends the off list (03), and the next ones 02 and 03. A
  // press sends its own list (01) and does not use up a turn.
  for (const action of ['press', 'on', 'press', 'on', 'on']) panel.dgnSvc.configCan('pump', action)
  expect(panel.sent).toEqual([frame('01'), frame('03'), frame('01'), frame('02'), frame('03')])
})

// The power circuit decides, not the word: while it is on, both 'on' and 'off' send the off list,
// otherwise 'off' sends the on list. A press is left as it is.
test.each([
  [true, 'on', '03'],
  [true, 'off', '03'],
  [false, 'off', '02'],
  [true, 'press', '01'],
  [undefined, 'off', '02'],
])('an RGB light whose power is %s sends for %s', (state, action, byte) => {
  const panel = aPanel()
  panel.RootState.circuits = { rgbPower: { refName: 'rgbPower', state } }
  const actions = { press: [command('1')], on: [command('2')], off: [command('3')] }
  panel.dgnSvc.configCanForRGB({ refName: 'rgb', powerRefName: 'rgbPower', ...actions }, action)
  expect(panel.sent).toEqual([frame(byte)])
})

test('an action may depend on the state of the coach', () => {
  const panel = aPanel()
  const on = {
    conditional: '$rootScope.circuits.ignition.state::driving::parked',
    driving: [command('1')],
    parked: [command('2')],
  }
  const ignition = { refName: 'ignition', state: false }
  panel.RootState.circuits = { ignition, step: { refName: 'step', on } }
  panel.dgnSvc.configCan('step', 'on')
  ignition.state = true
  // A circuit may be given as its record instead of its name. The condition is worked out anew at
  // this call, so the changed ignition now picks the other branch.
  panel.dgnSvc.configCan(panel.RootState.circuits.step, 'on')
  expect(panel.sent).toEqual([frame('02'), frame('01')])
})

test('what a coach lacks does nothing and counts as absent', () => {
  const panel = aPanel()
  // The hidden circuit is in the list and still counts as absent, just like one that is not there
  // at all.
  panel.RootState.circuits = { pump: { refName: 'pump', on: [command('1')] }, spare: { refName: 'spare', hide: true } }
  panel.dgnSvc.configCan('heater', 'on')
  panel.dgnSvc.configCan('pump', 'off')
  expect(panel.sent).toEqual([])
  expect(['pump', 'spare', 'heater'].map(name => panel.dgnSvc.checkCircuit(name))).toEqual([true, false, false])
  expect(['on', 'off'].map(action => panel.dgnSvc.hasCan('pump', action))).toEqual([true, false])
})
