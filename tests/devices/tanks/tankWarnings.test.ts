/*
 * Checks which warnings about tanks reach the message center, and when they leave it again. Each
 * test builds a coach, lets its start finish, sends levels as 1FFB7 frames and then reads the
 * titles or the number of the messages.
 */
import { expect, test, vi } from 'vitest'
import { aCoach, aDocument } from '../../coach'

/**
 * These are the instances by which a 1FFB7 frame names its tank.
 */
const [fresh, black, grey, lpg] = [0, 1, 2, 3]
const there = { present: true }

// Waste tanks warn from 75% and are full from 90%, and 3 of 4 counts as 75%. Fresh water warns the
// other way round, at 25% and at 0. The codes 254 and 255 are no levels, so they must not pass for
// a full tank.
test.each([
  ['there is room in the waste tank', black, 74, 100, []],
  ['the waste tank is filling up', black, 75, 100, ['Black tank is filling up']],
  ['the waste tank is full', black, 90, 100, ['Black tank is full']],
  ['three of its four sensors are wet', grey, 3, 4, ['Grey tank is filling up']],
  ['fresh water is low', fresh, 25, 100, ['Fresh water is getting low']],
  ['the fresh tank is empty', fresh, 0, 100, ['Fresh tank is almost empty']],
  ['the waste tank is filled beyond its measure', black, 105, 100, ['Black tank is full']],
  ['the sensor knows no level', black, 255, 100, []],
  ['the sensor has a fault', black, 254, 100, []],
])('the owner is told when %s', async (_, instance, level, resolution, expected) => {
  const coach = aCoach({ tanks: { fresh: there, black: there, grey: there } })
  // Lets pending promises and timers without delay run before the first frame arrives.
  await vi.advanceTimersByTimeAsync(0)
  coach.receive('1FFB7', [instance, level, resolution])
  expect(coach.messageCenterSvc.shown.map(({ notification }) => notification.title)).toEqual(expected)
})

test('a tank that is emptied, or goes with its coach, takes its warning along', async () => {
  const coach = aCoach({ tanks: { black: there } })
  await vi.advanceTimersByTimeAsync(0)
  coach.receive('1FFB7', [black, 95, 100])
  coach.receive('1FFB7', [black, 10, 100])
  expect(coach.messageCenterSvc.errorCount).toBe(0)
  // The warning has to be back before the data is replaced, or the last check would prove nothing.
  coach.receive('1FFB7', [black, 95, 100])
  expect(coach.messageCenterSvc.errorCount).toBe(1)
  coach.configLoaderSvc.populateData({ data: aDocument() })
  expect(coach.messageCenterSvc.errorCount).toBe(0)
})

test('nobody is told of a tank that the coach does not have', async () => {
  const coach = aCoach({ tanks: { black: {}, lpg: there } })
  await vi.advanceTimersByTimeAsync(0)
  const titles = () => coach.messageCenterSvc.shown.map(({ notification }) => notification.title)
  const report = () => {
    coach.receive('1FFB7', [black, 100, 100])
    coach.receive('1FFB7', [lpg, 0, 100])
  }
  report()
  expect(titles()).toEqual(['Gas is almost used up'])
  // An option may say only later that there is no gas on board.
  coach.tankSvc.tanks.lpg.disable = true
  // The same levels come once more, and now even the warning that was shown is gone.
  report()
  expect(titles()).toEqual([])
})
