/*
 * Checks the wizard in which an owner picks the coach by hand: a manufacturer code first, then
 * model, version and floor plan. The choice is first told to the controllers as the variables 186
 * to 190, and only then loaded through setFloorPlan. What has not been told yet is kept in
 * storage, so that a lost link or a restart does not lose it. The tests follow the frames sent,
 * the covers on the screen and the floor plan that results.
 */
import { expect, test, vi } from 'vitest'
import floorPlanTable from '../../app/json/floorPlan.json'
import { aCoach } from '../coach'
import { settle } from '../settle'
import { aFileStore } from './fileStore'

/** In ms: longer than the controllers have for their answers. */
const ANSWER_TIME = 3100

/**
 * The table is assigned to the loader directly, so that the wizard can offer options at once. The
 * spy on setFloorPlan only records: the real method still runs.
 */
function aWizard() {
  const coach = aCoach({}, { files: { 'floorPlan.json': floorPlanTable } })
  const { configLoaderSvc, manualFloorplanSelectionCtrl: wizard } = coach
  Object.assign(configLoaderSvc, floorPlanTable)
  const setFloorPlan = vi.spyOn(configLoaderSvc, 'setFloorPlan')
  const choose = (code: string, ...names: string[]) => {
    wizard.manufacturerCode = code
    wizard.validateManufacturer()
    for (const name of names) wizard.choose(name)
  }
  return { coach, sent: coach.sent, wizard, setFloorPlan, choose }
}

// Leading zeros and decimals of the code do not matter. Floor plans with model years give one
// option for each year. An empty code counts as unknown, like 999999, and the wizard then stays at
// the step make, where there are no options to compare.
test.each<[code: string, names: string[], options: string[]]>([
  ['104207', [], ['Corvelle', 'Sandrel']],
  ['0104207.5', ['Corvelle'], ['1', '2', '2A']],
  ['104207', ['Corvelle', '1'], ['J', 'L', 'M', 'B']],
  ['104207', ['Sandrel', '1'], ['31RK 2026', '31RK 2027', '34TS']],
  ['385561', [], ['Brisal', 'Brisal XL', 'Orlune']],
  ['385561', ['Brisal XL', '1'], ['27RD']],
  ['', [], []],
  ['999999', [], []],
])('the code %s and %j lead to %j', (code, names, options) => {
  const { wizard, choose } = aWizard()
  choose(code, ...names)
  expect(wizard.step === 'make' ? [] : wizard.options).toEqual(options)
  expect(wizard.isCodeUnknown).toBe(options.length === 0)
})

// The variables hold make, model, floor plan, version and the letter or year, in hex. A letter is
// sent as its character code but is an index in the frame: for 2A they are 41 and 1. The year 2027
// is 1B in the variable and 27 in the frame, and without either they are 00 and 255.
test.each<[code: string, names: string[], frame: number[], variables: string[]]>([
  ['104207', ['Corvelle', '2', 'L'], [0x49, 0x44, 2, 0, 0, 2, 255, 255], ['00', '00', '02', '02', '00']],
  ['104207', ['Corvelle', '2A', 'LX'], [0x49, 0x44, 2, 0, 0, 2, 1, 255], ['00', '00', '02', '02', '41']],
  ['104207', ['Sandrel', '1', '31RK 2027'], [0x49, 0x44, 1, 0, 2, 1, 27, 255], ['00', '02', '01', '01', '1B']],
  ['385561', ['Brisal XL', '1', '27RD'], [0x49, 0x44, 1, 1, 0, 2, 255, 255], ['01', '00', '02', '01', '00']],
])('the coach %s %j is told that it is this one, and loaded after that', async (code, names, frame, variables) => {
  const { coach, wizard, setFloorPlan, choose, sent } = aWizard()
  const { RootState, configLoaderSvc, platform, sideBarCtrl } = coach
  choose(code, ...names)
  wizard.finalizeData('setCV')
  await settle()
  expect([setFloorPlan.mock.calls, sideBarCtrl.covers()]).toEqual([[], ['pairing', 'telling']])
  await vi.advanceTimersByTimeAsync(ANSWER_TIME)
  expect(sideBarCtrl.covers()).not.toContain('telling')
  expect(setFloorPlan).toHaveBeenCalledWith(frame)
  expect(RootState.selectedFloorPlan).toBe(names.at(-1))
  expect(platform.storage.get('hasCustomID')).toBe('true')
  // The index runs from BA to BE, the variables 186 to 190, in the order in which the table lists
  // them; they are sent in another one, with the version last.
  const [make, model, floorPlan, version, minor] = variables.map((value, i) => `B${'ABCDE'[i]} 1F ${value}`)
  // Until it has heard all, it has no version, and so is no coach.
  expect(sent.filter(frame => frame.startsWith('19FED900 FF 98') && frame.endsWith('D1 EA'))).toEqual(
    ['BD 1F FF', make, model, floorPlan, minor, version].map(part => `19FED900 FF 98 ${part} FF D1 EA`),
  )
  expect(sent.at(-1)).toBe('19FED900 FF 98 BE 1F FF FF D3 FF')

  // The same coach is found again in what its controller answers.
  const ver = RootState.coach.ver
  // Cleared first, so that the floor plan found below can only come from the answers.
  RootState.selectedFloorPlan = null
  for (const [i, value] of variables.entries())
    configLoaderSvc.processCustomCoachId([186 + i, 1, Number.parseInt(value, 16)])
  expect([RootState.selectedFloorPlan, RootState.coach.ver]).toEqual([names.at(-1), ver])
})

// The coach is told the make 1. An answer of 7 contradicts that and leads to another round, but
// five answers bring no more than three. The floor plan is loaded even if the controller never
// agrees.
test.each([
  ['otherwise is told again, three times at most', 7, 3],
  ['nothing else is told once', 1, 1],
])('a controller that says %s', async (_, make, times) => {
  const { coach, wizard, sent, choose } = aWizard()
  choose('385561', 'Brisal XL', '1', '27RD')
  wizard.finalizeData('setCV')
  for (let i = 0; i < 5; i++) {
    coach.receive('15FCE', [186, 1, make])
    await vi.advanceTimersByTimeAsync(ANSWER_TIME)
  }
  expect(sent.filter(frame => frame.startsWith('19FED900 FF 81 BA 1F 01'))).toHaveLength(times)
  expect(coach.RootState.selectedFloorPlan).toBe('27RD')
})

// Nothing can be sent at first, so no floor plan is loaded either. The whole storage is then
// handed to a second coach, and the event ready on its link is enough to resume the telling.
test('what the coach has yet to be told outlasts the app, and the link', async () => {
  const { coach, wizard, choose } = aWizard()
  Object.assign(coach.bleSocketSvc, { sendOneByOne: () => Promise.reject('Disconnected') })
  choose('385561', 'Brisal XL', '1', '27RD')
  wizard.finalizeData('setCV')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(coach.RootState.selectedFloorPlan).toBeNull()

  const { storage } = coach.platform
  const stored = Object.fromEntries(storage.keys().map(key => [key, storage.get(key) ?? '']))
  const restarted = aCoach({}, { stored })
  Object.assign(restarted.configLoaderSvc, floorPlanTable)
  restarted.bleSocketSvc.listeners.raise('ready')
  await vi.advanceTimersByTimeAsync(ANSWER_TIME)
  expect(restarted.sent).toContain('19FED900 FF 81 BA 1F 01 FF D1 EA')
  expect(restarted.RootState.selectedFloorPlan).toBe('27RD')
})

// The second pass chooses what is already selected. The cached document must go all the same, and
// exactly one download must follow.
test('the present floor plan is loaded afresh when it is chosen again', async () => {
  const { coach, wizard, choose } = aWizard()
  const { Settings } = coach
  const { requests } = aFileStore(coach)
  for (const _ of [1, 2]) {
    Settings.cachedFloorPlan = '{}'
    requests.length = 0
    choose('104207', 'Corvelle', '1', 'J')
    wizard.finalizeData('setCV')
    await vi.advanceTimersByTimeAsync(ANSWER_TIME)
    expect([Settings.cachedFloorPlan, requests]).toEqual([null, [expect.stringMatching('/corvelle/v1/config.json')]])
  }
})

test('after a reset the coach counts as unknown until it says itself which one it is', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { coach, wizard, sent } = aWizard()
  coach.platform.storage.set('hasCustomID', 'true')
  wizard.revertToOriginalFloorplanID()
  await vi.advanceTimersByTimeAsync(ANSWER_TIME)
  expect(coach.configLoaderSvc).toMatchObject({
    coachIdError: 'Error: ff-ff-ff-ff-ff',
    hasCustomID: false,
    showMFPButton: true,
  })
  // A set, because frames may be repeated; it counts the different ones that write FF as a value.
  expect(new Set(sent.filter(frame => frame.endsWith('1F FF FF D1 EA'))).size).toBe(35)
  // Version 1, make 0, model 0 and floor plan 2 make the Corvelle L. This time the frame takes the
  // way through the link, not a direct call.
  coach.receive('1FACF', [0x49, 0x44, 1, 0, 0, 2, 255, 0])
  expect([coach.configLoaderSvc.coachIdError, coach.RootState.selectedFloorPlan]).toEqual([null, 'L'])
})
