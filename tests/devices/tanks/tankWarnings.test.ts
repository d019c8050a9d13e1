import { expect, test, vi } from 'vitest'
import { aCoach, aDocument } from '../../coach'

const [fresh, black, grey] = [0, 1, 2]

test.each([
  ['there is room in the waste tank', black, 74, 100, []],
  ['the waste tank is filling up', black, 75, 100, ['Black tank is filling up']],
  ['the waste tank is full', black, 90, 100, ['Black tank is full']],
  ['three of its four sensors are wet', grey, 3, 4, ['Grey tank is filling up']],
  ['fresh water is low', fresh, 25, 100, ['Fresh water is getting low']],
  ['the fresh tank is empty', fresh, 0, 100, ['Fresh tank is almost empty']],
  ['the sensor knows no level', black, 255, 100, []],
])('the owner is told when %s', async (_, instance, level, resolution, expected) => {
  const coach = aCoach({ tanks: { fresh: {}, black: {}, grey: {} } })
  await vi.advanceTimersByTimeAsync(0)
  coach.receive('1FFB7', [instance, level, resolution])
  expect(coach.messageCenterSvc.shown.map(({ notification }) => notification.title)).toEqual(expected)
})

test('a tank that is emptied, or goes with its coach, takes its warning along', async () => {
  const coach = aCoach({ tanks: { black: {} } })
  await vi.advanceTimersByTimeAsync(0)
  coach.receive('1FFB7', [black, 95, 100])
  coach.receive('1FFB7', [black, 10, 100])
  expect(coach.messageCenterSvc.errorCount).toBe(0)
  coach.receive('1FFB7', [black, 95, 100])
  expect(coach.messageCenterSvc.errorCount).toBe(1)
  coach.configLoaderSvc.populateData({ data: aDocument() })
  expect(coach.messageCenterSvc.errorCount).toBe(0)
})
