/*
 * Feeds raw frames to a heater on a fake clock and follows its faults. A 1FE9F status raises and
 * clears them, 1FE9A lists those it has now and 1FE9B those it had last. Each test builds its own
 * coach, so no fault carries over. Dates, the message center and the reset commands are checked
 * along the way.
 */
import { expect, test, vi } from 'vitest'
import { anAquaHot } from './anAquaHot'

const [PUMP_1, SHUTOFF, COMBUSTION, DISCONNECT, NONE] = [0, 24, 26, 27, 0xff]
/**
 * Builds the eight bytes of a list: a leading 0, then seven places filled up with 255. list(24)
 * gives 0, 24 and six times 255. More than seven codes would throw, as the array length becomes
 * negative.
 */
const list = (...codes: number[]) => [0, ...codes, ...Array(7 - codes.length).fill(NONE)]
const well = [1, 0, 0, 0, 0, 0, 0, 0]

test('a fault keeps its first date until a reset, and is in the message center while it lasts', () => {
  vi.setSystemTime('2027-01-02 10:00')
  const { aquaHotSvc, messageCenterSvc, receive, sent } = anAquaHot(
    {},
    {
      aquaHot: {
        commands: {
          resetFault: { reset: ['can,0x19FE9E00,1,5'] },
          faultMessageRequest: { requestCurrent: ['can,0x19FE9E00,1,3'] },
        },
      },
    },
  )
  const shown = () => messageCenterSvc.shown.map(({ notification }) => [notification.title, notification.message])
  const fault = () => aquaHotSvc.waterHeaterFaults.waterHeater1.combustion
  const failing = [1, 0x0e, 0, 0, 0, 0, 0, 0]
  receive('1FE9F', failing)
  const first = fault().initFaultDate
  // Five seconds of the fake clock pass before the first frame, hence 10:00:05; the 50 s below
  // then give 10:00:55.
  expect(first).toMatch(/^Sat Jan 02 2027 10:00:05 GMT[+-]\d{4} \(.*\)$/)
  expect(shown()).toEqual([['Aqua-Hot Fault', 'Combustion Error']])
  receive('1FE9F', well)
  expect([aquaHotSvc.waterheaterStatusArr, shown()]).toEqual([[], []])
  vi.advanceTimersByTime(50_000)
  receive('1FE9F', failing)
  expect(fault()).toMatchObject({ hasFault: true, initFaultDate: first })
  expect(fault().mostRecentFaultDate).toContain('10:00:55')

  aquaHotSvc.resetAquaHotFaults()
  // The module has heard the list with the fault, and would repeat that at the next start.
  const commands = sent.filter(frame => frame.startsWith('19FE9E00'))
  expect(commands.map(frame => frame.slice(0, 14))).toEqual(['19FE9E00 01 05', '19FE9E00 01 03'])
  expect(fault()).toMatchObject({ hasFault: false, initFaultDate: '', description: 'Combustion Error' })
  expect([aquaHotSvc.waterheaterStatusArr, shown()]).toEqual([[], []])
  // The reset empties the faults but not this reading, which still follows the last frame, a
  // failing one.
  expect(aquaHotSvc.waterHeaterStatus.waterHeater1.status).toBe('FAULT')
})

test('the heater tells the faults that it had last', () => {
  const { aquaHotSvc, faults, receive } = anAquaHot()
  // The 255 is passed over, while code 0 counts as a fault of pump 1. The bytes after that add
  // nothing.
  receive('1FE9B', [0, COMBUSTION, NONE, PUMP_1, 36, 1, 2, 3])
  expect(aquaHotSvc.historicFaults).toEqual(['Combustion Error', 'Pump 1 Error: OVER CRT'])
  expect(faults()).toEqual([])
})

// Each row gives the lists in the order received and the faults active after each. When a place
// changes from 24 to 27, the first report only clears the old fault and the second one raises the
// new. A fault that was already active and moves up a place stays active throughout.
test.each([
  ['goes', [[SHUTOFF], []], [['voltageStatus'], []]],
  [
    'takes the place of another',
    [[SHUTOFF], [DISCONNECT], [DISCONNECT]],
    [['voltageStatus'], [], ['batteryDisconnect']],
  ],
  [
    'moves up',
    [[SHUTOFF, DISCONNECT], [DISCONNECT], [DISCONNECT]],
    [['batteryDisconnect', 'voltageStatus'], ['batteryDisconnect'], ['batteryDisconnect']],
  ],
])('a fault in the list of those that the heater has %s', (_, lists, active) => {
  const { aquaHotSvc, faults, receive } = anAquaHot()
  const seen = lists.map(codes => {
    receive('1FE9A', list(...codes))
    // A copy for each step, so that later frames can't change an earlier result.
    return [...faults()]
  })
  expect(seen).toEqual(active)
  expect(aquaHotSvc.currentFaults).toHaveLength(7)
  expect(aquaHotSvc.currentFaults.at(-1)).toBe('No Fault')
})
