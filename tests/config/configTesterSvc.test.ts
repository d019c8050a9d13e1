/*
 * Runs the configuration tester on documents with known faults and compares its findings, written
 * as score and text. withConfiguration stores a document where the tester looks for it and starts
 * the test, so the findings can be read at once, whereas finishedTesting needs the fake timers to
 * advance. A score starts at 100 and loses the points of the findings. Later tests cover a missing
 * download, the run through all coaches, and errors raised while testing.
 */
import { expect, test, vi } from 'vitest'
import { buildSettings } from '../../app/build'
import floorPlanTable from '../../app/json/floorPlan.json'
import { aCoach, aDocument, type ConfigPart } from '../coach'

/**
 * The field after the DGN is the output in hexadecimal: 0x0A is 10, the key under which the lamp
 * is placed.
 */
const drives = (instance: string) => [`can,0x19FEDB00,${instance},0xFF,0xC8,0x05,0xFF,0x00,0xFF,0xFF`]
const light = { refName: 'lamp', type: 'light', room: 'main', pressRelease: drives('0x0A') }

/** A coach whose stored configuration is the one to test. */
function withConfiguration(document: ConfigPart) {
  const coach = aCoach()
  // aCoach has already loaded a document; what was found there must not mix with the findings of
  // the test.
  coach.SocketSvc.compiledErrors.length = 0
  coach.Settings.cachedFloorPlan = JSON.stringify({ data: aDocument(document) })
  coach.configTesterSvc.checkFloorplan(false)
  // A function, so that findings added after the timers advance are included.
  const found = () => coach.SocketSvc.compiledErrors.map(({ error, score }) => `${score} ${error}`)
  return { coach, tester: coach.configTesterSvc, found }
}

const plain = '5 Light circuit number does not match CAN instance'
/**
 * The plain pressRelease is taken away first. If action is pressRelease too, the later key wins
 * and the choice stands in its place.
 */
const conditional = (action: string, instance: string) => ({
  pressRelease: undefined,
  [action]: { conditional: '$rootScope.appState::a::b', a: drives(instance) },
})

// The fields are laid over the lamp, and undefined removes a command. '0xA' is also 10 but still a
// fault, so the digits have to match and not just the value. Hiding a light excuses its unlisted
// room.
test.each<[why: string, fields: object, faults: string[]]>([
  ['in order', {}, []],
  ['with a command for another output', { pressRelease: drives('0x0B') }, [plain]],
  ['with one digit too few', { pressRelease: drives('0xA') }, [plain]],
  ['with a release for another output', { pressRelease: undefined, holdRelease: drives('0x0B') }, [plain]],
  [
    'with a choice of commands for another output',
    conditional('pressRelease', '0x0B'),
    ["5 Light object has conditional pressRelease messages but the instance doesn't match the circuit key"],
  ],
  [
    'without commands',
    { pressRelease: undefined },
    ['5 Light object has no pressRelease or holdRelease messages defined and is not hidden'],
  ],
  ['without commands in a room for colours', { pressRelease: undefined, room: 'RGB1', dimmable: true }, []],
  ['that dims without a command', { dimmable: true }, ['5 Dimmable Light with no hold command or holdRelease command']],
  ['that dims', { dimmable: true, hold: drives('0x0A') }, []],
  ['that does not dim but is told to', { hold: drives('0x0A') }, ['5 Non-Dimmable Light with a hold command']],
  ['in no room', { room: 'attic' }, ['5 This lights room is not listed in the lightButtons array']],
  ['that is hidden', { hide: true, room: 'attic' }, []],
  ['of no type', { type: 'error' }, ['5 No Type for 10']],
])('a light %s', (_, fields, faults) => {
  const { coach, found } = withConfiguration({ circuits: { dcDim: { circuits: { 10: { ...light, ...fields } } } } })
  expect(found()).toEqual(faults)
  // The finding carries the circuit with its key as text, unlike the number in the loaded records.
  for (const { object } of coach.SocketSvc.compiledErrors) expect(object).toMatchObject({ circuit: '10' })
})

// Three sizes are offered, but only 30 and 50 have messages, which gives the last finding.
test('pages need their sections, and breaker sizes a message to the main controller of the coach', () => {
  const { tester, found } = withConfiguration({
    views: { diagnosticsPage: true, rero: true },
    rero: {},
    aquaHot: { commands: {} },
    power: {
      acPower: {
        breakerSizeList: ['30', '50', '20'],
        shoreBreakerSizeMessages: {
          30: ['can,0x19FED900,0xFF,0x96,0x26,0x0F,0x1E', 'can,0x19FED900,0xFF,0x97,0x26,0x0F,0x1E'],
          50: ['can,0x19FED900,0x01,0x97,0x26,0x0F,0x32'],
        },
      },
    },
  })
  expect(found()).toEqual([
    '20 Rero view should not be true if there is no rero object populated',
    '10 Breaker Size Selection message does not match QMD Instance of coach',
    '5 There are more breaker size selections available than there are messages to set the breaker size',
  ])
  // The findings cost 20, 10 and 5 points, and 100 - 35 = 65. The end of the test is announced by
  // a timer, so it is still open here.
  expect(tester).toMatchObject({ score: 65, scoreColor: 'rgba(242,255,0,0.3)', finishedTesting: false })
  vi.advanceTimersByTime(1000)
  expect(tester).toMatchObject({ finishedTesting: true, floorplan: 'Test-010127' })
})

// Broken are the list of rooms, circuit 9 and the messages, a text where a list belongs. An
// exception in one check must not stop the next: circuit 11 is still reported, and the test
// finishes.
test('what a test cannot read is a finding, and the others go on', () => {
  const { tester, found } = withConfiguration({
    lightButtons: [null],
    circuits: { dcDim: { circuits: { 9: null, 10: light, 11: { ...light, type: 'error' } } } },
    power: { acPower: { breakerSizeList: ['30'], shoreBreakerSizeMessages: { 30: 'can,0x19FED900,0xFF' } } },
  } as never)
  const UNUSABLE = '80 The configuration cannot be used'
  expect(found()).toEqual([UNUSABLE, UNUSABLE, '5 No Type for 11'])
  vi.advanceTimersByTime(1000)
  expect(tester.finishedTesting).toBe(true)
})

test('a configuration that never comes ends the test, however its application ended', () => {
  const { coach, tester, found } = withConfiguration({})
  coach.Settings.cachedFloorPlan = null
  // As long as data is being saved the tester keeps waiting, even for a minute. Once that is over
  // it gives up within 12 seconds.
  coach.configLoaderSvc.savingData = true
  tester.checkFloorplan(false)
  vi.advanceTimersByTime(60_000)
  expect(tester.waiting).toBe(true)
  coach.configLoaderSvc.savingData = false
  vi.advanceTimersByTime(12_000)
  expect([tester.waiting, found()]).toEqual([false, ['100 Download Failed']])
})

test('all coaches are tested in turn until the owner has had enough, and the results are mailed', async () => {
  // The run passes from L to B without M, because this entry exempts it.
  const exempt = { manufacturer: 'Ostrelin', ver: 'V1', model: 'Corvelle', floorplan: 'M' }
  const coach = aCoach(
    {},
    { build: { ...buildSettings, configBuildMode: true }, files: { 'exclusionList.json': [exempt] } },
  )
  const { configLoaderSvc, configTesterSvc: tester, dgnSvc, manualFloorplanSelectionCtrl: wizard } = coach
  const sendEmail = vi.spyOn(dgnSvc, 'sendEmail').mockResolvedValue(true)
  Object.assign(configLoaderSvc, floorPlanTable)
  // Known coaches get a document with one circuit of no type, which costs 5 points and leaves 95.
  // The others get a 404, and a failed download costs all 100.
  coach.platform.fetch = async address => {
    const isKnown = String(address).includes('/corvelle/v1/')
    const document = aDocument({ circuits: { dcDim: { circuits: { 1: { refName: 'lamp', type: 'error' } } } } })
    return new Response(JSON.stringify(document), { status: isKnown ? 200 : 404 })
  }
  // The first of them is the coach that was tested just before.
  Object.assign(wizard, { manufacturerCode: '104207' }).validateManufacturer()
  for (const name of ['Corvelle', '1', 'J']) wizard.choose(name)
  wizard.finalizeData('test')
  // Lets the single test end before the run through all coaches begins.
  await vi.advanceTimersByTimeAsync(3000)
  wizard.testAll()
  await vi.advanceTimersByTimeAsync(9500)
  tester.stopTest()
  // Time enough for further coaches; the four results expected below show that stopTest ended the
  // run.
  await vi.advanceTimersByTimeAsync(30_000)
  expect(tester.testAllResults.map(({ floorplan, score }) => [floorplan, score])).toEqual([
    ['J', 95],
    ['L', 95],
    ['B', 95],
    // Its configuration cannot be downloaded.
    ['J', 0],
  ])
  expect(tester.exclusionList).toMatchObject([exempt])
  tester.exportThoughEmail()
  expect(sendEmail.mock.calls[0][0].body).toContain('"Ostrelin V1 Corvelle J": 95')
})

// The arguments of uncaught are message, source, line, column and error. The result true marks the
// error as dealt with.
test('while configurations are tested an error of the panel is a finding, and one of the Bluetooth plugin never is', () => {
  const coach = aCoach()
  const raise = (message: string) => coach.platform.uncaught(message, 'a.js', 7, 1, undefined)
  expect([raise('Script error.'), raise('Oops'), raise('BluetoothLe: gone')]).toEqual([false, false, true])
  coach.configLoaderSvc.configTestMode = true
  // Cleared after the first three errors, so that the list holds what test mode adds.
  coach.SocketSvc.compiledErrors.length = 0
  expect([raise('Oops'), raise('BluetoothLe: gone')]).toEqual([true, true])
  expect(coach.SocketSvc.compiledErrors).toEqual([expect.objectContaining({ error: '7', type: 'a.js', score: 100 })])
})
