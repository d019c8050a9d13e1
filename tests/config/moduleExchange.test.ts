/*
 * Checks how the phone and the module on board agree on one configuration document. Each side has
 * a version such as V2-010127, a model and a date, and after the event ready the loader compares
 * them: it reads the module's document, writes its own, or leaves both alone. Before it replaces a
 * document of another model, it gives the coach time to say which one it is. The module here is an
 * object that lists the requests it gets, so that most tests compare that list. remoteConfig turns
 * true when the exchange is over and the screen is free again.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import floorPlanTable from '../../app/json/floorPlan.json'
import type { OnBoard } from '../../app/link/Link'
import { aDocument } from '../coach'
import { aPanel } from '../panel'
import { settle } from '../settle'
import { aFileStore } from './fileStore'

const config = { lockType: { id: 1, name: 'conf' } }
const avData = { lockType: { id: 3, name: 'avdb' } }

/** Longer than the coach has to say which one it is. */
const answered = () => vi.advanceTimersByTimeAsync(5000)

// With a constant in place of chance, delays that have a random part are the same in each run. The
// test of the failed read counts on it, to the millisecond.
beforeEach(() => {
  vi.spyOn(Math, 'random').mockReturnValue(0)
})

/** A panel on the local link, with the document `cached`, and a module with the document `onBoard`. */
function aConnectedPanel(cached: string | null, onBoard: string, stored: Record<string, string> = {}) {
  // With no cached document this is null, and spreading null adds nothing. The keys in stored come
  // last and win, which the test of the restart needs to bring its whole storage along.
  const envelope = cached && {
    cachedFloorPlanName: 'J',
    cachedFloorPlan: JSON.stringify({ data: aDocument({ version: cached }) }),
  }
  const panel = aPanel({ stored: { lastCheck: String(Date.now()), ...envelope, ...stored } })
  const raise = (event: string, args?: unknown) => panel.bleSocketSvc.listeners.raise(event, args)
  const module = {
    version: onBoard,
    hasFilter: true,
    document: aDocument({ version: onBoard }) as unknown,
    /** What each kind of request fails with. */
    failures: {} as { version?: string; read?: string; write?: string },
    requests: [] as string[],
    /** It forgets what it is given. */
    forgetful: false,
  }
  // Everything happens synchronously: done or failed runs before the request returns, which is why
  // some tests check the list without waiting. The request is listed before it can fail, so failed
  // attempts count too.
  const answer = (request: 'version' | 'read' | 'write', done: () => void, failed: (error: unknown) => void) => {
    module.requests.push(request)
    const failure = module.failures[request]
    // The lock is released first, whatever has come of the write.
    if (request === 'write') raise('writeUnlocked', config)
    if (failure) failed(failure)
    else done()
  }
  // The methods are replaced before the other services are created and before the platform is
  // ready, so that nothing reaches the real link.
  Object.assign(panel.bleSocketSvc, {
    isConnected: true,
    isAuthenticated: true,
    isSynced: true,
    requestCurrentState: () => void module.requests.push('state'),
    requestConfigVersion(done: (onBoard: OnBoard) => void, failed: (error: unknown) => void) {
      answer('version', () => done(module), failed)
    },
    requestConfig(done: (envelope: { data: unknown }) => void, failed: (error: unknown) => void) {
      answer('read', () => done({ data: module.document }), failed)
    },
    writeConfig(envelope: string, done: () => void, failed: (error: unknown) => void) {
      raise('writeLockGranted', config)
      // The module takes its version from the envelope, and from then on has a filter. A forgetful
      // one reports success and keeps its old state, so that the loader finds the mismatch when it
      // asks for the version again.
      const write = () => {
        if (!module.forgetful) Object.assign(module, { version: JSON.parse(envelope).data.version, hasFilter: true })
        done()
      }
      answer('write', write, failed)
    },
  })
  const store = aFileStore(panel)
  // Reading the services creates them, so that their listeners are in place when the platform
  // raises ready.
  Object.values(panel)
  panel.platform.raise('ready')
  return Object.assign(panel, { module, raise, store, loader: panel.configLoaderSvc })
}

// Equal versions need one question, and then the loader asks for the current state. A newer
// document on the module is read at once. Where the module has none, the version is asked again
// just before the write, and once more after it to confirm it. With no document on either side
// there is nothing to exchange.
test.each([
  ['the same', 'V2-010127', 'V2-010127', ['version', 'state']],
  ['the same without a date', 'V2', 'V2', ['version', 'state']],
  ['none in the module', 'V2-010127', '', ['version', 'version', 'write', 'version', 'state']],
  ['none on the phone', null, 'V2-010127', ['version', 'read', 'state']],
  ['a newer one in the module', 'V2-010127', 'V2-010227', ['version', 'read', 'state']],
  ['none at all', null, '', ['version']],
])('two documents are compared on connecting: %s', async (_, cached, onBoard, requests) => {
  const { module, raise, loader } = aConnectedPanel(cached, onBoard)
  raise('ready')
  await answered()
  expect(module.requests).toEqual(requests)
  expect(loader).toMatchObject({ remoteConfig: true, writingConfig: false })
})

// The wait ends between 2.9 and 3.1 seconds. Until then the coach is being asked for variable 186,
// or BA, and remoteConfig stays false.
test('the document of another model is replaced once the coach has had time to say that it is no other one', async () => {
  const { module, raise, loader, sent } = aConnectedPanel('V2-010127', 'V1-010127')
  raise('ready')
  await vi.advanceTimersByTimeAsync(2900)
  expect([module.requests, loader.remoteConfig]).toEqual([['version'], false])
  expect(sent).toContain('19FED900 FF 81 BA 1F FF FF D3 FF')
  await vi.advanceTimersByTimeAsync(200)
  expect(module.requests).toEqual(['version', 'version', 'write', 'version', 'state'])
  expect(loader).toMatchObject({ remoteConfig: true, writingConfig: false })
})

// forgetIdentity makes the phone's own document doubtful. The versions differ as in the test
// before, but no write follows, and the screen is freed nevertheless.
test('after a reset the phone gives the module no document until the coach has said which one it is', async () => {
  const { module, raise, loader } = aConnectedPanel('V2-010127', 'V1-010127')
  loader.forgetIdentity()
  raise('ready')
  await vi.advanceTimersByTimeAsync(10_000)
  expect([module.requests, loader.remoteConfig]).toEqual([['version', 'state'], true])
})

// The first connection after the failure makes up for the write, though equal versions alone would
// not call for one. If the module has meanwhile got a newer document, that one is read instead.
// The second connection finds nothing left to do, hence the plain version and state at the end.
test.each([
  ['which it replaces where the module has the same version', 'V2-010127', ['version', 'write', 'version', 'state']],
  ['unless another phone has written a newer one', 'V2-010227', ['read', 'state']],
])('a write that was cut off is repeated on the next connection, %s', async (_, onBoard, requests) => {
  const { module, raise, loader, Settings } = aConnectedPanel('V2-010127', 'V2-010127')
  module.failures = { write: 'Disconnected' }
  loader.updateModule(Settings.cachedFloorPlan)
  await answered()
  // The lock is free, but what has failed is not tried again right away.
  expect(module.requests).toEqual(['write', 'version', 'state'])
  Object.assign(module, { failures: {}, requests: [], version: onBoard, document: aDocument({ version: onBoard }) })
  for (let connection = 0; connection < 2; connection++) {
    raise('ready')
    await answered()
  }
  expect(module.requests).toEqual(['version', ...requests, 'version', 'state'])
})

// Over the remote link only the phone gets the new document. The write waits for the local link,
// and then goes ahead without the question that a newer document on the phone otherwise leads to:
// nothing is shown.
test('an update from afar reaches the module on the next connection beside it', async () => {
  const { module, raise, loader, store, platform, RootState, SocketSvc } = aConnectedPanel('V2-010127', 'V2-010127')
  Object.assign(RootState.coach, { manufacturer: 'Ostrelin', make: 'Corvelle', ver: 'V1' })
  store.documents['v1/config.json'] = aDocument({ version: 'V2-010227' })
  raise('ready')
  SocketSvc.setActiveSocket('remote')
  loader.downloadRemoteConfig()
  await store.answer()
  expect([RootState.configVersion, module.version]).toEqual(['V2-010227', 'V2-010127'])
  SocketSvc.setActiveSocket('local')
  Object.assign(SocketSvc.services.bleSocketSvc, { isConnected: true, isAuthenticated: true, isSynced: true })
  raise('ready')
  await answered()
  expect([module.version, platform.shown]).toEqual(['V2-010227', []])
})

test('a newer document on the module is read at every connection', async () => {
  const { module, raise, RootState } = aConnectedPanel('V2-010127', 'V2-010127')
  for (const version of ['V2-010127', 'V2-010127', 'V2-010227', 'V2-010327']) {
    Object.assign(module, { version, document: aDocument({ version }) })
    raise('ready')
    await answered()
    expect(RootState.configVersion).toBe(version)
  }
})

// Equal versions would end the exchange after the read, so hasFilter is what causes the write.
test('a newer document that lacks its filter is taken over, and written again with it', async () => {
  const { module, raise, RootState } = aConnectedPanel('V2-010127', 'V2-010227')
  module.hasFilter = false
  raise('ready')
  await answered()
  expect([RootState.configVersion, module.version, module.hasFilter]).toEqual(['V2-010227', 'V2-010227', true])
})

// By its date the module's document is newer, but it names the make Brisal. It is read once, and
// again after the coach had its time, since an answer could have shown that it is the right one.
// As none came, the phone's older document replaces it.
test('a newer document of another coach is not taken over, but replaced once the coach was asked', async () => {
  const corvelle = { manufacturer: 'Ostrelin', make: 'Corvelle', ver: 'V1', model: 'J' }
  const { module, raise, RootState } = aConnectedPanel('V1-010127', 'V1-010227')
  Object.assign(RootState.coach, corvelle)
  module.document = aDocument({ version: 'V1-010227', coach: { ...corvelle, make: 'Brisal' } })
  raise('ready')
  await answered()
  expect(module.requests).toEqual(['version', 'read', 'version', 'read', 'write', 'version', 'state'])
  expect([RootState.configVersion, module.version]).toEqual(['V1-010127', 'V1-010127'])
})

// The part before the dash may be the floor plan's name instead of the version, in either case: j
// stands for the cached J.
test('a model that is the floor plan’s name counts as the same', () => {
  const { module, raise } = aConnectedPanel('V2-010127', 'j-010127')
  raise('ready')
  expect(module.requests).toEqual(['version', 'state'])
})

// Two connections bring one question, whatever the answer. Declining means no write, and lastCheck
// becomes 0.
test.each([
  [true, String(new Date(2027, 0, 1, 12).getTime())],
  [false, '0'],
])('an update of the module is offered once; the answer is %s', async (answer, lastCheck) => {
  const { module, raise, platform, store } = aConnectedPanel('V2-010227', 'V2-010127')
  platform.answer = answer
  for (let connection = 0; connection < 2; connection++) {
    raise('ready')
    await answered()
  }
  expect(platform.shown).toEqual(['Update available'])
  expect(module.requests.includes('write')).toBe(answer)
  expect(platform.storage.get('lastCheck')).toBe(lastCheck)
  await store.answer()
})

// populateData changes the configuration in use but not the cached document. If its V1 were
// compared, the versions would differ and more requests would follow.
test('the version that counts is that of the cached document, not of a pushed one', () => {
  const { module, raise, loader } = aConnectedPanel('V2-010127', 'V2-010127')
  loader.populateData({ data: aDocument({ version: 'V1-010127' }) })
  raise('ready')
  expect(module.requests).toEqual(['version', 'state'])
})

// After each write the version is still empty, which would call for the next one without end. The
// limit is three, then the screen is freed; a new connection starts the count afresh.
test('a module that forgets what it is given is written three times per connection', async () => {
  const { module, raise, loader } = aConnectedPanel('V2-010127', '')
  module.forgetful = true
  raise('ready')
  await vi.advanceTimersByTimeAsync(60_000)
  const writes = () => module.requests.filter(request => request === 'write').length
  expect(writes()).toBe(3)
  expect(loader.remoteConfig).toBe(true)
  raise('ready')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(writes()).toBe(6)
})

// A timeout may pass, so it is tried five times in all, while a lock is not worth a repetition.
// The count starts again with the connection: 5 requests after the first, 10 after the second.
test.each([
  ['Timeout', 5],
  ['WriteLocked', 1],
])('a version request that fails with %s is made %i times on each connection', (version, times) => {
  const { module, raise, loader } = aConnectedPanel('V2-010127', 'V2-010127')
  module.failures = { version }
  for (let connection = 1; connection <= 2; connection++) {
    raise('ready')
    vi.advanceTimersByTime(60_000)
    expect(module.requests).toHaveLength(connection * times)
    expect(loader.remoteConfig).toBe(true)
  }
})

// The flags are back as soon as the write fails. An alert follows within a second for a timeout,
// but not for a lost connection.
test.each([
  ['Timeout', 1],
  ['Disconnected', 0],
])('a write that fails with %s gives the screen back', (write, alerts) => {
  const { module, loader, platform, Settings } = aConnectedPanel('V2-010127', 'V2-010127')
  module.failures = { write }
  loader.updateModule(Settings.cachedFloorPlan)
  expect(loader).toMatchObject({ writingConfig: false, remoteConfig: true })
  vi.advanceTimersByTime(1000)
  expect(platform.shown).toHaveLength(alerts)
})

test('the panel is covered from the moment that it writes, though it still waits for the lock', () => {
  const { loader, bleSocketSvc } = aConnectedPanel('V2-010127', 'V2-010127')
  // This write neither gets its lock nor ends, which keeps the loader in the state between the
  // two.
  bleSocketSvc.writeConfig = () => {}
  loader.remoteConfig = true
  loader.updateModule('{}')
  expect(loader.remoteConfig).toBe(false)
})

// The store has no document at first, so the download fails and the owner acknowledges it. Later
// the module turns out to be empty, which calls for one write. A second one would mean that the
// failed update had been kept as still to be done.
test('an update that has failed, as its owner knows, is not made up for with the next download', async () => {
  const { module, raise, loader, store, sideBarCtrl, RootState } = aConnectedPanel('V2-010127', 'V2-010127')
  Object.assign(RootState.coach, { manufacturer: 'Ostrelin', make: 'Corvelle', ver: 'V1' })
  loader.downloadRemoteConfig()
  await answered()
  expect(loader.downloadingFailure).toBe(true)
  sideBarCtrl.acknowledgeDownloadFailure()
  store.documents['v1/config.json'] = aDocument({ version: 'V2-010127' })
  module.version = ''
  raise('ready')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(module.requests.filter(request => request === 'write')).toHaveLength(1)
})

// Both calls fail, but they share one timer: after 2 seconds there is a single third read, not one
// for each call. At 1999 ms nothing has been repeated yet.
test('a failed read is tried again after two seconds and more, in one chain', () => {
  const { module, loader } = aConnectedPanel(null, 'V2-010127')
  module.failures = { read: 'Timeout' }
  loader.requestConfigFromModule()
  loader.requestConfigFromModule()
  vi.advanceTimersByTime(1999)
  expect(module.requests).toHaveLength(2)
  module.failures = {}
  vi.advanceTimersByTime(10_000)
  expect(module.requests).toEqual(['read', 'read', 'read', 'state'])
})

// Unlike a timeout, this failure lasts, so there is one read only. With a document of its own the
// phone overwrites the damaged file; without one it has nothing to give.
test.each([
  ['the phone has none', null, ['version', 'read']],
  ['the phone has another', 'V2-010127', ['version', 'read', 'version', 'write', 'version', 'state']],
])('a module file that is damaged is not read again: %s', async (_, cached, requests) => {
  const { module, raise } = aConnectedPanel(cached, 'V2-010227')
  module.failures = { read: 'Unreadable' }
  raise('ready')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(module.requests).toEqual(requests)
})

// The frame names make 1, while the coach and the module's document are of make 0. For this new
// coach the store has no document, so the download fails. On the connection after the owner's
// acknowledgement the module's document is read twice and still not taken over, the failure is not
// reported again, and the screen is free.
test('who knows that there is no document for the coach is not told so at every connection', async () => {
  const { module, raise, loader, sideBarCtrl, RootState } = aConnectedPanel('V1-010127', 'V1-010127')
  const coach = { manufacturer: 'Ostrelin', make: 'Corvelle', ver: 'V1', model: 'J' }
  Object.assign(RootState.coach, coach)
  Object.assign(loader, floorPlanTable)
  module.document = aDocument({ version: 'V1-010127', coach })
  loader.setFloorPlan([0x49, 0x44, 1, 1, 0, 1, 255, 255])
  await answered()
  expect(loader).toMatchObject({ downloadingFailure: true, remoteConfig: false })
  sideBarCtrl.acknowledgeDownloadFailure()
  raise('ready')
  await answered()
  expect(module.requests).toEqual(['version', 'read', 'version', 'read'])
  expect(loader).toMatchObject({ downloadingFailure: false, remoteConfig: true })
  expect(RootState.selectedFloorPlan).toBe('24FD')
})

test('the module’s document becomes the phone’s, with its coach', () => {
  const { module, loader, RootState, Settings } = aConnectedPanel(null, 'V2-010127')
  const coach = { manufacturer: 'Brek', make: 'Drovanta', ver: 'V2', minorVer: 3, model: '52PA' }
  // This circuit exists only while 52PA is selected. It proves that the coach in the document is
  // applied before the circuits are evaluated; in the other order it would be missing.
  const onlyOn52PA = { refName: 'ceiling', type: 'light', conditional: "$rootScope.selectedFloorPlan === '52PA'" }
  module.document = aDocument({ coach, circuits: { dcDim: { circuits: { 3: onlyOn52PA } } } })
  loader.requestConfigFromModule()
  expect(RootState.coach).toMatchObject(coach)
  expect(RootState.circuits.ceiling).toBeDefined()
  expect(Settings.cachedFloorPlanName).toBe('52PA')
  expect(JSON.parse(Settings.cachedFloorPlan as string)).toEqual({ data: module.document })
  expect(loader).toMatchObject({ localConfig: true, remoteConfig: true, savingData: false })
})

// The document has a newer version but no circuits and no coach. It is refused as a whole:
// circuits and version in RootState stay as they were, an error is compiled, and the phone's
// document is written over it.
test('a module file that makes no coach is replaced by the phone’s, and changes nothing there', async () => {
  const { module, loader, RootState, SocketSvc } = aConnectedPanel('V2-010127', 'V2-010127')
  const { circuits } = RootState
  module.document = { version: 'V2-010227' }
  loader.requestConfigFromModule()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(module.requests).toEqual(['read', 'version', 'write', 'version', 'state'])
  expect(RootState).toMatchObject({ circuits, configVersion: 'V2-010127' })
  expect(SocketSvc.compiledErrors).toEqual([expect.objectContaining({ type: 'Module' })])
})

test('the remote link carries no document', () => {
  const { module, loader, SocketSvc } = aConnectedPanel('V2-010127', '')
  SocketSvc.setActiveSocket('remote')
  loader.checkModuleConfigVersion()
  loader.requestConfigFromModule()
  loader.updateModule('{}')
  expect(module.requests).toEqual([])
  expect(loader.writingConfig).toBe(false)
})

// Locks have a type, and one for avdb does not concern the configuration. secondUserTimer counts
// down in seconds from 120, so it shows 110 after ten. After the release the document is read
// although the versions are equal, where otherwise version and state would do.
test('while another phone writes its document the module is asked for nothing, and then for that document', async () => {
  const { module, raise, loader } = aConnectedPanel('V2-010127', 'V2-010127')
  raise('writeLocked', avData)
  expect(loader.writeLocked).toBe(false)
  raise('writeLocked', config)
  loader.checkModuleConfigVersion()
  loader.requestConfigFromModule()
  vi.advanceTimersByTime(10_000)
  expect(loader).toMatchObject({ writeLocked: true, secondUserTimer: 110 })
  expect(module.requests).toEqual([])
  raise('writeUnlocked', config)
  await answered()
  expect(loader).toMatchObject({ writeLocked: false, secondUserTimer: 120 })
  // It may be for another coach.
  expect(module.requests).toEqual(['version', 'read', 'state'])
})

// The circuit number 60 is 3C in the frame, and the document's QMDInstance, the text 81, is the
// address 81 that is asked.
test('the variables of a document that takes the place of another are asked for', async () => {
  const { module, loader, sent } = aConnectedPanel('V2-010127', 'V2-010227')
  const agsStatus = { circuits: { 60: { refName: 'noGalley', type: 'optsPage' } } }
  module.document = aDocument({ version: 'V2-010227', QMDInstance: '81', circuits: { agsStatus } })
  loader.requestConfigFromModule()
  await settle()
  expect(sent).toContain('19FED900 FF 81 3C 0F FF FF D3 FF')
})

// The first lock is forgotten on ready, since its release may have been missed while the link was
// down. Only what the new connection itself reports counts.
test('a new connection knows of no lock but the one that it was told of', () => {
  const { raise, loader, bleSocketSvc } = aConnectedPanel('V2-010127', 'V2-010127')
  raise('writeLocked', config)
  raise('ready')
  expect(loader).toMatchObject({ writeLocked: false, secondUserTimer: 120 })
  Object.assign(bleSocketSvc, { connection: { writeLocked: true, writeLockType: config.lockType } })
  raise('ready')
  expect(loader.writeLocked).toBe(true)
})

// A pairing is stored, so that no cover for pairing gets in the way. The first failure covers the
// screen until it is acknowledged. After that the fetch never settles, and a cover that waited for
// its end would stay for good.
test('a store that hangs covers nothing for an owner who knows that there is no document', async () => {
  const { raise, platform, sideBarCtrl, RootState, Settings } = aConnectedPanel(null, '')
  Object.assign(Settings, { blePairedDevice: 'C2:7A:11:00:20:27', blePinCode: '908172' })
  Object.assign(RootState.coach, { manufacturer: 'Ostrelin', make: 'Corvelle', ver: 'V1' })
  RootState.selectedFloorPlan = 'J'
  raise('ready')
  await answered()
  expect(sideBarCtrl.covers()).toEqual(['configuration'])
  sideBarCtrl.acknowledgeDownloadFailure()
  platform.fetch = () => new Promise(() => {})
  raise('ready')
  await answered()
  expect(sideBarCtrl.covers()).toEqual([])
})

// No time passes before the last check, so the state is requested at once, without the three
// seconds that the coach otherwise gets.
test('an owner who has declined an update is not kept waiting by the coach at every connection', async () => {
  const { module, raise, platform } = aConnectedPanel('V2-010227', 'V2-010127')
  platform.answer = false
  raise('ready')
  await answered()
  module.requests.length = 0
  raise('ready')
  expect(module.requests).toEqual(['version', 'state'])
})

// The first panel stores a downloaded document along with the coach it is for. The second starts
// from that storage and meets a module whose document has the same version but the make Brisal.
// Equal versions would normally end in no write, so the write shows that the coach is compared as
// well.
test('after a restart too, the document of another coach is known for one, whatever its version', async () => {
  const corvelle = { manufacturer: 'Ostrelin', make: 'Corvelle', ver: 'V1', model: 'J' }
  const first = aConnectedPanel('V1-010127', 'V1-010127')
  Object.assign(first.loader, floorPlanTable)
  first.store.documents['corvelle/v1/config.json'] = aDocument({ version: 'V1-010127' })
  first.SocketSvc.setActiveSocket('remote')
  first.loader.setFloorPlan([0x49, 0x44, 1, 0, 0, 1, 255, 255])
  await first.store.answer()
  const { storage } = first.platform
  const stored = Object.fromEntries(storage.keys().map(key => [key, String(storage.get(key))]))
  const { module, raise } = aConnectedPanel(null, 'V1-010127', stored)
  module.document = aDocument({ version: 'V1-010127', coach: { ...corvelle, make: 'Brisal' } })
  raise('ready')
  await answered()
  expect(module.requests).toContain('write')
})
