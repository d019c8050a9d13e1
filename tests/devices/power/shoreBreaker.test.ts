/*
 * Checks how the shore breaker size follows from the reported service, the owner's choice, the
 * configured list and reports of the main controller. The tests read the live acPower object after
 * each step and compare the commands put on the bus. Some need vitest's fake clock, because they
 * let three seconds pass after a choice.
 */
import { expect, test, vi } from 'vitest'
import type { ConfigRecord } from '../../../common/circuit'
import { aCoach } from '../../coach'

function aBreaker(acPower: ConfigRecord = {}) {
  const coach = aCoach({ power: { acPower } })
  return Object.assign(coach, { shown: coach.powerSvc.power.acPower ?? {} })
}

const [FIFTY, THIRTY] = [0x08, 0x04]

test('the shore breaker has the size of the service, and on a small one that which the owner has chosen', () => {
  const { powerSvc, receive, sent, shown } = aBreaker()
  const after = (service: number) => {
    receive('1FFAB', [6, service])
    return shown.shoreBreakerSize
  }
  expect([after(FIFTY), after(THIRTY)]).toEqual([50, 30])
  powerSvc.setShoreBreakerSize('20')
  vi.advanceTimersByTime(3000)
  expect(sent).toEqual(['19FED900 FF 96 26 0F 14 00 D1 EA'])
  // The choice of 20 A survives a repeated 30 A service, but a 50 A service in between drops it.
  expect([after(THIRTY), after(FIFTY), after(THIRTY)]).toEqual([20, 50, 30])
  // The main controller may be late with the size of the service before.
  for (const size of [50, 30]) powerSvc.ADVANCE_AGS_STATUS([97, 0, 0, 0, 0, 0, 0, size])
  expect(shown.shoreBreakerSize).toBe(30)
})

test('a size that was chosen outlasts the next report of the service, which tells only what is there', () => {
  // With a list that holds 30, that size may be chosen on a 50 A service too.
  const { powerSvc, receive, shown } = aBreaker({ breakerSizeList: [20, 30, 50], shoreBreakerSizeCircuit: '26' })
  receive('1FFAB', [6, FIFTY])
  powerSvc.setShoreBreakerSize(30)
  vi.advanceTimersByTime(3000)
  receive('1FFAB', [6, FIFTY])
  expect(shown.shoreBreakerSize).toBe(30)
  powerSvc.ADVANCE_AGS_STATUS([38, 0, 20, 0, 0, 0, 0, 0])
  receive('1FFAB', [6, THIRTY])
  expect(shown.shoreBreakerSize).toBe(20)
})

// Stepping goes to the next entry and wraps at the end. A size outside the list, such as 25,
// starts at 15. List entries may be strings, and their order counts: '30' is followed by '50'.
test.each([
  [30, {}, 15],
  [15, {}, 20],
  [25, {}, 15],
  [50, {}, 50],
  [50, { breakerSizeList: [30, 50] }, 30],
  [30, { breakerSizeList: ['30', '50', '20'] }, 50],
  [30, { noEMSBreakerSize: true }, 30],
])('it steps from %i A with %j to %i A', (shoreBreakerSize, acPower, next) => {
  const { powerSvc, sent, shown } = aBreaker({ shoreBreakerSize, ...acPower })
  powerSvc.changeShoreBreakerSize()
  expect(shown.shoreBreakerSize).toBe(next)
  expect(sent).toHaveLength(next === shoreBreakerSize ? 0 : 1)
})

test('it is set by the commands of the coach where that has its own', () => {
  // The bytes in the command text are hexadecimal, so 14 stands for 20 A.
  const { powerSvc, sent } = aBreaker({
    shoreBreakerSizeMessages: { 20: ['can,0x19FFBE00,7,14,0,0,0,0,0,0'] },
  })
  powerSvc.setShoreBreakerSize(20)
  expect(sent).toEqual(['19FFBE00 07 14 00 00 00 00 00 00'])
})

const known = { shoreBreakerSizeCircuit: '26', shoreBreakerSize: 30 }

// Setting 38 carries the size in its third byte and setting 97 in its eighth. 0xff changes
// nothing, and at 50 A a smaller size is taken only if the list allows it.
test.each([
  [{}, [38, 20], 20],
  [{}, [97, 0, 0, 0, 0, 0, 15], 15],
  [{}, [38, 0xff], 30],
  [{ shoreBreakerSize: 50 }, [97, 0, 0, 0, 0, 0, 15], 50],
  [{ shoreBreakerSize: 50, breakerSizeList: [30, 50] }, [97, 0, 0, 0, 0, 0, 30], 30],
])('with %j after the report %j its size is %i A', (acPower, [setting, ...value], size) => {
  const { powerSvc, shown } = aBreaker({ ...known, ...acPower })
  powerSvc.ADVANCE_AGS_STATUS([setting, 0, ...value, 0, 0, 0, 0, 0].slice(0, 8))
  expect(shown.shoreBreakerSize).toBe(size)
})
