/*
 * Checks how the panel gets, applies and caches the document that describes a coach, whether it
 * comes from the cache, the file store or the relay server. Most tests let `aStartedPanel` bring a
 * panel up, call a method of the loader, let `store.answer()` deliver the responses, then compare
 * the state, the settings and the loader's flags. What is asserted before that `await` must have
 * happened synchronously. The tests count on fake timers being on: `Date.now()` stands still until
 * a test advances the clock, so limits can be checked to the millisecond.
 */
import { expect, test, vi } from 'vitest'
import floorPlanTable from '../../app/json/floorPlan.json'
import { aDocument } from '../coach'
import { aPanel } from '../panel'
import { aFileStore } from './fileStore'

/**
 * In milliseconds: 24 × 3600 × 1000.
 */
const DAY = 86_400_000
const STORE = 'https://files.halvorn.example'
const TABLE = `${STORE}/files/floorPlan.json`
/**
 * The address that follows from `corvelle`: manufacturer, make and version in lower case, each a
 * folder.
 */
const DOCUMENT = `${STORE}/ostrelin/corvelle/v1/config.json`

const loginPage = '<html>Welcome to our camp ground</html>'
const ceiling = { refName: 'ceiling', name: 'Ceiling', type: 'light' }
/**
 * The circuit sits under number 3 here, but the tests look it up as `RootState.circuits.ceiling`,
 * so the loader has to index it by `refName`.
 */
const withLight = (version: string) => aDocument({ version, circuits: { dcDim: { circuits: { 3: ceiling } } } })
const old = withLight('V1-010126')
/**
 * The settings hold the document as text, wrapped in `data`. Tests compare against this same
 * object later to show that the cache was left alone.
 */
const cached = { cachedFloorPlanName: 'J', cachedFloorPlan: JSON.stringify({ data: old }) }
const corvelle = { coachManufacturer: 'Ostrelin', coachMake: 'Corvelle', coachVer: 'V1' }

/** A panel that has started in a coach whose document it has, with a file store that holds these documents. */
async function aStartedPanel(documents: Record<string, unknown> = {}, stored: Record<string, string> = {}) {
  // Later spreads win, so a test can replace any of these values through `stored`. With
  // `lastCheck` at the present moment the weekly update isn't due, and a test that wants it has to
  // pass an older time.
  const panel = aPanel({
    stored: { ...cached, ...corvelle, lastCheck: String(Date.now()), ...stored },
    files: { 'floorPlan.json': floorPlanTable },
  })
  // The store has to be in place before 'ready', because the panel asks for the floor-plan table
  // while it starts. A key of `documents` is the tail of an address: 'v1/config.json' answers for
  // DOCUMENT.
  const store = aFileStore(panel, documents)
  // The result is dropped on purpose: reading every property runs any getters among them, so that
  // what they create exists when 'ready' is raised.
  Object.values(panel)
  panel.platform.raise('ready')
  // Settles the requests of the start, so that a test begins with no answer still on its way.
  await store.answer()
  return Object.assign(panel, { store, loader: panel.configLoaderSvc })
}

test('the panel starts with the cached document', async () => {
  const { loader, RootState, SocketSvc } = await aStartedPanel()
  expect(RootState.circuits.ceiling).toMatchObject(ceiling)
  expect(RootState).toMatchObject({ selectedFloorPlan: 'J', configVersion: 'V1-010126' })
  expect(SocketSvc.configDataReady).toBe(true)
  // `localConfig` says that a document is in use, `remoteConfig` that one is still wanted from the
  // store, and `savingData` that a download is under way.
  expect(loader).toMatchObject({ localConfig: true, remoteConfig: false, savingData: false })
})

test.each([
  ['nothing', {}],
  ['broken text', { cachedFloorPlan: '{"data":' }],
  ['no document', { cachedFloorPlan: '{"data":{"version":"V1-010127"}}' }],
])('with %s in the cache it starts without a coach', async (_, stored) => {
  // The helper would otherwise fill in the good document of `cached`. The key set here gives way
  // to the text of the case, if it has one.
  const { loader, RootState, Settings, SocketSvc } = await aStartedPanel({}, { cachedFloorPlan: '', ...stored })
  expect(RootState.circuits).toEqual({})
  expect(SocketSvc.configDataReady).toBe(false)
  // Unusable text has to be gone from the settings, not merely skipped. `|| null` lets any falsy
  // value count as gone.
  expect(Settings.cachedFloorPlan || null).toBeNull()
  expect(loader.localConfig).toBe(false)
})

// The floor-plan table

test('the table is fetched once a day', async () => {
  const { loader, store } = await aStartedPanel()
  const fetched = () => store.requests.filter(address => address === TABLE).length
  await loader.requestFloorplanObj(loader.floorPlanObjUrl)
  // Exactly one day later the table still counts as fresh; one millisecond more makes it stale.
  // The single request up to here covers the start and both calls.
  vi.advanceTimersByTime(DAY)
  await loader.requestFloorplanObj(loader.floorPlanObjUrl)
  expect(fetched()).toBe(1)
  vi.advanceTimersByTime(1)
  await loader.requestFloorplanObj(loader.floorPlanObjUrl)
  expect(fetched()).toBe(2)
})

test.each([
  ['the cached one', { ...floorPlanTable, floorPlanObj: [{ make: 'Cached', info: [] }] }, 'Cached'],
  ['that of the app', undefined, 'Ostrelin'],
])('a login page in place of the table leaves %s', async (_, table, make) => {
  // Without a table this is `undefined`, which makes the helper fall back on its default of no
  // extra settings.
  const stored = table && { cachedfloorPlanObj: JSON.stringify({ data: table }) }
  const { loader } = await aStartedPanel({ 'files/floorPlan.json': loginPage }, stored)
  expect(loader.floorPlanObj[0].make).toBe(make)
})

test('as long as the file store says nothing, the table of the app counts', async () => {
  const panel = aPanel({ files: { 'floorPlan.json': floorPlanTable } })
  const { configLoaderSvc, platform } = panel
  // A promise that never settles stands for the silent store. This is why the test doesn't use
  // `aStartedPanel`, which waits for answers.
  platform.fetch = () => new Promise(() => {})
  Object.values(panel)
  platform.raise('ready')
  // Moves no time, but lets pending promise callbacks run before the check.
  await vi.advanceTimersByTimeAsync(0)
  expect(configLoaderSvc.floorPlanObj[0]?.make).toBe('Ostrelin')
})

// Downloads

test.each([
  ['a week and a moment ago', 7 * DAY + 1, [DOCUMENT]],
  ['a week ago', 7 * DAY, []],
])('a document downloaded %s', async (_, age, requests) => {
  // The limit is exclusive: at 7 × 86,400,000 ms nothing is asked, one millisecond later the
  // document is.
  const { loader, store } = await aStartedPanel({}, { lastCheck: String(Date.now() - age) })
  // Empties the array in place, since the store keeps adding to this same one. What the start
  // asked for no longer counts.
  store.requests.length = 0
  loader.updateCheck()
  expect(store.requests).toEqual(requests)
})

test('a downloaded document is applied and cached with the coach that it is for', async () => {
  const { loader, store, RootState, Settings, platform } = await aStartedPanel({
    'v1/config.json': withLight('V1-020127'),
  })
  loader.recalculateConfig()
  expect(loader).toMatchObject({ downloading: true, savingData: true })
  await store.answer()
  expect(loader).toMatchObject({ downloading: false, savingData: false, downloadingFailure: false, localConfig: true })
  expect(RootState.configVersion).toBe('V1-020127')
  // The coach is written into the cached document, with the floor plan as its model, so that a
  // later start can tell whose document it is.
  const { data } = JSON.parse(Settings.cachedFloorPlan as string)
  expect(data.coach).toMatchObject({ manufacturer: 'Ostrelin', make: 'Corvelle', ver: 'V1', model: 'J' })
  // A successful download starts the week anew. The clock hasn't moved since, so the times are
  // equal.
  expect(platform.storage.get('lastCheck')).toBe(String(Date.now()))
})

test.each([
  ['an unknown address', undefined, '404 Not found'],
  ['a login page', loginPage, 'JSON'],
  ['a document without circuits', { ...old, circuits: undefined }, 'circuits'],
])('%s changes nothing about the coach', async (_, answer, reason) => {
  const { loader, store, RootState, Settings, SocketSvc } = await aStartedPanel(
    answer ? { 'v1/config.json': answer } : {},
  )
  const { circuits } = RootState
  loader.downloadRemoteConfig()
  // A forced update blocks the bus from the call itself until the answer has been dealt with, and
  // a failure must release it too.
  expect(RootState.blockCan).toBe(true)
  await store.answer()
  expect(RootState).toMatchObject({ circuits, blockCan: false, configVersion: 'V1-010126' })
  expect(Settings).toMatchObject(cached)
  expect(loader).toMatchObject({ downloading: false, savingData: false, downloadingFailure: true, localConfig: true })
  // The whole list is compared, so one failed download may report just one error.
  expect(SocketSvc.compiledErrors).toEqual([
    expect.objectContaining({ type: 'Failed Download', score: -101, object: expect.stringContaining(reason) }),
  ])
})

test('a file store that never answers blocks the bus for two minutes at most', async () => {
  const { loader, RootState, platform } = await aStartedPanel()
  // Settles only when the caller aborts, as a real `fetch` does on a dead connection. Without a
  // signal from the loader the promise would stay open and the bus blocked.
  platform.fetch = (_, { signal } = {}) =>
    new Promise((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)))
  loader.downloadRemoteConfig()
  // Two minutes are 120,000 ms, so the last millisecond is what triggers the abort.
  await vi.advanceTimersByTimeAsync(119_999)
  expect(RootState.blockCan).toBe(true)
  await vi.advanceTimersByTimeAsync(1)
  expect(RootState.blockCan).toBe(false)
  expect(loader).toMatchObject({ downloading: false, downloadingFailure: true, localConfig: true })
})

test('what a coach cannot do without is downloaded as soon as there is a way to it, and the owner is told once', async () => {
  const { loader, store, bleSocketSvc, RootState, Settings, sideBarCtrl } = await aStartedPanel()
  Object.assign(Settings, { blePairedDevice: 'C2:7A:11:00:20:27', blePinCode: '908172' })
  Object.assign(bleSocketSvc, { isConnected: true, isAuthenticated: true, isSynced: true })
  // Counts the requests for documents in the next stretch of time. The match is case-sensitive,
  // which leaves 'avConfig.json' out. The calls below run one after another: 4 requests in the
  // first minute, 6 in the remaining 59, then 3 in three hours, or one an hour.
  const asked = async (seconds: number) => {
    store.requests.length = 0
    await vi.advanceTimersByTimeAsync(1000 * seconds)
    return store.requests.filter(address => address.endsWith('config.json')).length
  }
  // Another coach, whose document the store does not have yet.
  loader.setFloorPlan([0x49, 0x44, 1, 1, 0, 1, 255, 255])
  await store.answer()
  expect(sideBarCtrl.covers()).toEqual(['configuration'])
  sideBarCtrl.acknowledgeDownloadFailure()
  // A store that refuses is left alone for longer and longer, up to an hour.
  expect([await asked(60), await asked(3540), await asked(10_800)]).toEqual([4, 6, 3])
  // The retries went on failing after the owner acknowledged the first failure, yet the cover must
  // not come back.
  expect(sideBarCtrl.covers()).toEqual([])

  store.documents['brisal/v1/config.json'] = withLight('V1-010125')
  // An hour is the longest pause between attempts, so a retry is sure to fall within it.
  await asked(3600)
  expect([RootState.selectedFloorPlan, RootState.configVersion]).toEqual(['24FD', 'V1-010125'])
  expect(await asked(10_800)).toBe(0)
})

test('without the internet the store is not asked, and at once for all that is missing when it is back', async () => {
  // The zone in `avZones` makes the panel need 'avdata.json' as well, besides the document itself.
  const coach = { ...withLight('V1-010125'), views: { avZone: true }, avZones: ['salon'] }
  const panel = aPanel({ stored: corvelle, files: { 'floorPlan.json': floorPlanTable } })
  const { RootState, av_qv_Svc, backendSvc, configLoaderSvc, platform } = panel
  // The emptied `makeID` marks the table of the store, so that the last checks can tell it from
  // the one of the app.
  const store = aFileStore(panel, {
    'files/floorPlan.json': { ...floorPlanTable, makeID: {} },
    'files/avConfig.json': { Brinley: { S1: {} } },
    'brisal/v1/config.json': coach,
    'brisal/v1/avdata.json': { avData: { zones: { salon: {} } } },
  })
  // Kept so that the network can come back later in the test.
  const { fetch } = platform
  platform.fetch = () => Promise.reject(new TypeError('No network'))
  Object.values(panel)
  platform.raise('ready')
  await store.answer()
  configLoaderSvc.setFloorPlan([0x49, 0x44, 1, 1, 0, 1, 255, 255])
  // After three hours of refusals the pause would have grown to an hour. Being offline must not
  // count as a refusal, or the ten seconds below would not be enough.
  await vi.advanceTimersByTimeAsync(10_800_000)
  expect(backendSvc.internetConnection).toBe(false)
  Object.assign(platform, { fetch })
  await vi.advanceTimersByTimeAsync(10_000)
  expect([RootState.configVersion, configLoaderSvc.makeID]).toEqual(['V1-010125', {}])
  expect(av_qv_Svc).toMatchObject({ makes: ['Brinley'], zones: { salon: {} } })
  // Takes the number, not the array, which would grow along with later requests.
  const { length } = store.requests
  await vi.advanceTimersByTimeAsync(10_800_000)
  expect(store.requests).toHaveLength(length)
})

test('the controls of another coach go at once, though no document comes in their place', async () => {
  const coach = { manufacturer: 'Ostrelin', make: 'Corvelle', ver: 'V1', model: 'J' }
  const own = { ...old, coach, views: { home: true, lights: true } }
  const { loader, RootState, backendSvc } = await aStartedPanel({}, { cachedFloorPlan: JSON.stringify({ data: own }) })
  // Names the coach that the cached document is for, so its controls stay. The frame below differs
  // in the fourth byte alone and stands for another coach.
  loader.setFloorPlan([0x49, 0x44, 1, 0, 0, 1, 255, 255])
  expect([RootState.circuits.ceiling, backendSvc.views.lights]).toEqual([expect.objectContaining(ceiling), true])
  loader.setFloorPlan([0x49, 0x44, 1, 1, 0, 1, 255, 255])
  // There is no `await` after the frame: the old controls have to be gone before any request can
  // be answered.
  expect([RootState.circuits, backendSvc.views.lights]).toEqual([{}, undefined])
  expect(RootState.coach).toMatchObject({ make: 'Brisal', model: '24FD' })
})

test('who the coach is, which it says in vain during a download, is asked once more after it', async () => {
  const { loader } = await aStartedPanel({ 'v1/config.json': withLight('V1-020127') })
  // Spied on after the start, so that questions asked while starting don't count. The real method
  // still runs.
  const ask = vi.spyOn(loader, 'requestSecondaryCoachId')
  loader.downloadRemoteConfig()
  await vi.advanceTimersByTimeAsync(30_000)
  expect(ask).toHaveBeenCalledOnce()
})

test('a document whose circuits cannot be built leaves the coach and the cache as they were', async () => {
  const { loader, store, RootState, Settings, messageCenterSvc } = await aStartedPanel({
    'v1/config.json': withLight('V1-020127'),
  })
  // Throws on the first call alone. Later calls work as usual, so building the former document
  // again isn't disturbed.
  vi.spyOn(messageCenterSvc, 'initializeListOfNotifications').mockImplementationOnce(() => {
    throw new Error('Broken')
  })
  loader.downloadRemoteConfig()
  await store.answer()
  expect(RootState.circuits.ceiling).toMatchObject(ceiling)
  expect(RootState.configVersion).toBe('V1-010126')
  expect(Settings).toMatchObject(cached)
  expect(loader.downloadingFailure).toBe(true)
})

test('a download waits for the coach to be known, and lets its frames through meanwhile', async () => {
  const { loader, store, RootState } = await aStartedPanel({ 'v1/config.json': withLight('V1-020127') })
  // A version of 0 stands for a coach that isn't known yet, for which no address can be formed.
  RootState.coach.ver = 0
  loader.downloadRemoteConfig()
  vi.advanceTimersByTime(5000)
  // Blocking the bus here would keep out the very frames that tell which coach it is, and the wait
  // would not end.
  expect(RootState.blockCan).toBe(false)
  expect(loader).toMatchObject({ downloading: false, savingData: false, remoteConfig: true })
  expect(store.requests).not.toContain(DOCUMENT)
  RootState.coach.ver = 'V1'
  vi.advanceTimersByTime(1000)
  await store.answer()
  // However often the loader looked during the wait, one request goes out once the version is
  // there.
  expect(store.requests.filter(address => address === DOCUMENT)).toHaveLength(1)
  expect(RootState.configVersion).toBe('V1-020127')
})

test('without a floor plan a forced update ends at once', async () => {
  const { loader, RootState } = await aStartedPanel()
  RootState.selectedFloorPlan = null
  loader.downloadRemoteConfig()
  // With nothing to download, no answer would come to release the bus, so it has to be free on
  // return.
  expect(RootState.blockCan).toBe(false)
  expect(loader.localConfig).toBe(true)
})

test('an answer for the floor plan before is dropped', async () => {
  const { loader, store, RootState } = await aStartedPanel({ 'v1/config.json': withLight('V1-020127') })
  loader.recalculateConfig()
  // Changes while the request is under way. The document then belongs to a plan no longer selected
  // and is dropped, but the flags must still be cleared.
  RootState.selectedFloorPlan = 'L'
  await store.answer()
  expect(RootState.configVersion).toBe('V1-010126')
  expect(loader).toMatchObject({ downloading: false, savingData: false })
})

test('a document that the store has no room for leaves none there', async () => {
  const { loader, store, RootState, platform } = await aStartedPanel({ 'v1/config.json': withLight('V1-020127') })
  const { set } = platform.storage
  // Drops the write silently, as the loader would find it with a full store. `set` is called
  // without its object, so it must not depend on `this`.
  platform.storage.set = (key, value) => {
    if (key !== 'cachedFloorPlan') set(key, value)
  }
  loader.recalculateConfig()
  await store.answer()
  expect(RootState.configVersion).toBe('V1-020127')
  // The former text has to go too, or the next start would bring back the older document.
  expect(platform.storage.get('cachedFloorPlan')).toBeNull()
})

test('a document that is on its way is not asked for again', async () => {
  const { loader, store, RootState } = await aStartedPanel({ 'v1/config.json': withLight('V1-020127') })
  store.requests.length = 0
  loader.recalculateConfig()
  loader.recalculateConfig()
  // The second call finds the first request still open and must not add another.
  expect(store.requests).toEqual([DOCUMENT])
  await store.answer()
  expect(RootState.configVersion).toBe('V1-020127')
  expect(loader).toMatchObject({ downloading: false, savingData: false })
})

test('a downloaded document under test is not cached', async () => {
  const { loader, store, RootState, Settings } = await aStartedPanel({ 'v1/config.json': withLight('V1-020127') })
  loader.testAllConfigs = true
  loader.recalculateConfig()
  await store.answer()
  expect(RootState.configVersion).toBe('V1-020127')
  expect(loader.config?.data.version).toBe('V1-020127')
  // The document is in use and in `loader.config`, while the settings keep the former one.
  expect(Settings).toMatchObject(cached)
})

// Addresses

test.each([
  ['the usual one', { manufacturer: 'Big  Rig', make: 'R&B/2' }, {}, undefined, 'big__rig/r%26b/2/v1/config.json'],
  ['one of its own', {}, { url: 'Brek/52 PA/config.json' }, undefined, 'brek/52_pa/config.json'],
  ['that of a custom coach', {}, { url: 'a.json', custom: { 614: 'C/614.json' } }, 'CSTM: 614', 'c/614.json'],
  ['none for an unknown custom coach', {}, { custom: { 614: 'C/614.json' } }, 'CSTM: 1', undefined],
  ['no way up', {}, { url: 'a/../../secret.json' }, undefined, undefined],
  ['no other server', {}, { url: 'https://elsewhere.example/a.json' }, undefined, undefined],
  ['no query', {}, { url: 'a.json?b' }, undefined, undefined],
  ['no anchor', { make: '#1' }, {}, undefined, undefined],
])('the address of a document: %s', async (_, coach, entry, customCoach, path) => {
  const { loader, RootState } = await aStartedPanel()
  // Fields that a case leaves out keep the values of `corvelle`. In the first case both spaces of
  // 'Big  Rig' become underscores, '&' turns into '%26', and the slash in 'R&B/2' stays a
  // separator.
  Object.assign(RootState.coach, coach)
  Object.assign(RootState, { customCoach })
  // An address in the entry replaces the usual one, and for a custom coach the number after 'CSTM:
  // ' picks from `custom` first. An unknown number gives no address at all, not that of the usual
  // coach.
  loader.floorPlanEntry = entry
  expect(loader.setUrl('config.json')).toBe(path && `${STORE}/${path}`)
})

test('a coach without any document in the file store is not covered for ever', async () => {
  // A last check at time 0 makes the weekly update due, so that `updateCheck` really tries.
  const { loader, RootState, store } = await aStartedPanel({}, { lastCheck: '0' })
  RootState.customCoach = 'CSTM: 1'
  expect(loader.remoteConfig).toBe(false)
  store.requests.length = 0
  loader.updateCheck()
  // The wish for a document remains, but with no address to ask no download may appear to be
  // running, as nothing would end it.
  expect(loader).toMatchObject({ remoteConfig: true, localConfig: true, downloading: false, savingData: false })
  expect(store.requests).toEqual([])
})

test('a store that is out of reach covers nothing where the panel has all it needs', async () => {
  const { loader } = await aStartedPanel()
  loader.remoteConfig = true
  loader.recalculateConfig()
  await vi.advanceTimersByTimeAsync(1000)
  // The loader tried on its own and a document is in use, so the failure stays silent. After
  // `downloadRemoteConfig`, which the owner asks for, the same failure is shown.
  expect(loader).toMatchObject({ downloadingFailure: false, remoteConfig: true, localConfig: true })
})

test('a coach built to order starts from its cached document while the store is out of reach', async () => {
  // `customCoach` in the cached document is what lets the loader recognise it as made for this
  // very coach.
  const custom = { ...old, coach: { manufacturer: 'Ostrelin', make: 'Corvelle', ver: 'V1', customCoach: 'CSTM: 614' } }
  const start = async (document: object) => {
    const panel = await aStartedPanel({}, { cachedFloorPlan: JSON.stringify({ data: document }) })
    panel.loader.floorPlanEntry = { custom: { 614: 'c/614.json' } }
    panel.RootState.customCoach = 'CSTM: 614'
    panel.loader.recalculateConfig()
    await panel.store.answer()
    return panel
  }
  const { loader, store } = await start(custom)
  expect(store.requests).toContain(`${STORE}/c/614.json`)
  expect(loader).toMatchObject({ downloadingFailure: false, downloading: false, localConfig: true })
  // The owner who asks for an update is told.
  loader.downloadRemoteConfig()
  await store.answer()
  expect(loader.downloadingFailure).toBe(true)
  // So is the one whose phone has only the document of the usual coach.
  expect((await start(old)).loader.downloadingFailure).toBe(true)
})

test('a development build may have a file store of its own', async () => {
  const { loader, RootState, backendSvc } = await aStartedPanel({}, { devMode: 'true' })
  expect(backendSvc.devMode).toBe(true)
  // The address is worked out anew on each reading: switching `production` is enough to change it.
  // Development mode alone isn't sufficient for the other store.
  RootState.production = false
  expect(loader.floorPlanObjUrl).toBe('https://dev-files.halvorn.example/files/floorPlan.json')
  RootState.production = true
  expect(loader.floorPlanObjUrl).toBe(TABLE)
})

// The relay server

const push = (document: unknown) => ({
  name: 'L',
  version: '2.10',
  make: 'Corvelle',
  options: { heatPump: true, generator: true, tankHeater: false },
  config: JSON.stringify(JSON.stringify(document)),
})

// Run with and without a remembered floor plan, since the push must win over both.
test.each(['', 'J'])(
  'a pushed document is applied for the floor plan it names, but not cached: "%s"',
  async cachedFloorPlanName => {
    const { loader, RootState, hvacSvc, Settings } = await aStartedPanel({}, { cachedFloorPlanName })
    // `config` is JSON text inside JSON text and has to be parsed twice. The name 'L' in the push
    // selects the floor plan, and the options set the generator and the heat pump.
    loader.takePushedDocument(push({ ...withLight('V1-030127'), floorPlan: { j: 'J', l: 'L' } }))
    expect(RootState).toMatchObject({ configVersion: 'V1-030127', serverVersion: '2.10', hasGenerator: true })
    expect(RootState.selectedFloorPlan).toBe('L')
    expect(hvacSvc.hasHeatPump).toBe(true)
    expect(Settings.cachedFloorPlan).toBe(cached.cachedFloorPlan)
  },
)

test('a push that cannot be read changes nothing', async () => {
  const { loader, RootState, SocketSvc } = await aStartedPanel()
  loader.takePushedDocument({ ...push({}), config: '{' })
  // The push names plan 'L' and version '2.10', so the check shows that nothing is taken over
  // before the document has been parsed.
  expect(RootState).toMatchObject({ selectedFloorPlan: 'J', configVersion: 'V1-010126', serverVersion: null })
  expect(SocketSvc.compiledErrors).toEqual([expect.objectContaining({ type: 'Relay' })])
})
