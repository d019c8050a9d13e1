/*
 * Checks activities, whose functions run in steps: gather info, test the conditions, act, respond.
 * Each function gets its arguments by name, looked up in the mappings given to run, and can also
 * ask for activityState or activityStore. The state is shared by the steps of a run: gathered
 * facts go in, responses read them, and failures are noted there instead of being thrown.
 */
import { expect, test, vi } from 'vitest'
import { Activity, ActivityAction, ActivityGatherInfo, ActivityRespond } from '../../../app/devices/av/Activity'
import { commandTypeEnum } from '../../../app/devices/av/ActivityCommand'

test('a callback gets its arguments by the names of its parameters', () => {
  // The last record is a pair in a longer form: its key and value stand for level and 7, and the
  // name "pair" plays no part.
  const mappings = [{ room: 'galley' }, { fan: null }, { pair: { key: 'level', value: 7 } }]
  const run = (...[func, args, scope, names]: ConstructorParameters<typeof ActivityAction>) =>
    new ActivityAction(func, args, scope, names).run(mappings)
  const all = (...args: unknown[]) => args

  // The names are read from the text of the function, so commas and brackets in a default value
  // and a parameter inside a comment must not disturb them. _room_ finds room despite its
  // underscores, and other finds nothing.
  const written = (_room_: string, level = [',', ')'].length, /* fan, */ other?: string) => [_room_, level, other]
  expect(run(written)).toEqual(['galley', 7, undefined])
  expect(run(room => room)).toBe('galley')
  // As a minifier leaves it
  expect(run(all, undefined, undefined, ['level', 'room'])).toEqual([7, 'galley'])
  // The backslash keeps the placeholder as plain text, so the action fills it from the mappings
  // and not this template. The 0 passes through unchanged.
  expect(run(all, [`level \${level}`, 0])).toEqual(['level 7', 0])
  expect(new ActivityAction(all, `zone \${room}`).run([{ room: 'galley' }])).toEqual(['zone galley'])
  expect(new ActivityAction(all, ['as', 'given']).run()).toEqual(['as', 'given'])
})

test('an activity gathers, checks, acts, and responds once', () => {
  const done: string[] = []
  const activity = new Activity('movie')
  activity.addGatherInfo((activityState: Record<string, unknown>) => {
    activityState.isDark = true
  })
  activity.addCondition((room: string) => room === 'galley')
  activity.addAction((activityStore: { name: string }) => done.push(activityStore.name))
  const isDark = (activityState: Record<string, unknown>) => activityState.isDark
  activity.addResponse(isDark, undefined, undefined, () => done.push('first'))
  activity.addResponse(isDark, undefined, undefined, () => done.push('second'))
  expect(commandTypeEnum[activity.responseCommands[0].activityAction.type]).toBe('Respond')

  const mappings = [{ room: 'galley' }]
  expect(activity.run(mappings)).toBe(true)
  // Both responses fit, but only the first runs. splice empties the list for the next check.
  expect(done.splice(0)).toEqual(['movie', 'first'])
  // The store and the state are offered to the functions without being added to the caller's list.
  expect(mappings).toEqual([{ room: 'galley' }])

  activity.name = 'film'
  // continueProcessing lets the second response run as well. After this run, which has true as its
  // second argument, the state is empty.
  activity.store.activityState = { continueProcessing: true }
  expect(activity.run(mappings, true)).toBe(true)
  expect(done.splice(0)).toEqual(['film', 'first', 'second'])
  expect(activity.store.activityState).toEqual({})

  expect(activity.run([{ room: 'bath' }])).toBe(false)
  expect(activity.store.activityState).toEqual({ isDark: true })
  activity.hide = true
  expect(activity.run(mappings)).toBeUndefined()
  expect(done).toEqual([])
})

test('what fails is noted, and the other steps go on', () => {
  const fails = () => {
    throw new Error('no power')
  }
  const acts = vi.fn()
  const always = new ActivityGatherInfo(() => true)
  // The failing response comes first. It does not count as the one answer, so the next one still
  // runs.
  const responses = [fails, acts].map(action => new ActivityRespond(always, new ActivityAction(action)))
  const activity = new Activity('movie', {}, [], [], [new ActivityAction(fails), new ActivityAction(acts)], responses)
  expect(activity.run()).toBe(true)
  expect(acts).toHaveBeenCalledTimes(2)
  // A condition that throws counts as not met: run gives false and nothing more is done, so acts
  // stays at two calls.
  activity.addCondition(fails)
  expect(activity.run()).toBe(false)
  expect(acts).toHaveBeenCalledTimes(2)
  // The first run leaves the first two texts and the second adds the third, so errors pile up in
  // the state between runs. A failing condition is noted under "gather info".
  const texts = ['perform action', 'respond', 'gather info'].map(
    step => `${step} activity error: {"name":"movie"} no power`,
  )
  expect(activity.store.activityState).toEqual({ errorState: true, error: texts.join(' ') })
})
