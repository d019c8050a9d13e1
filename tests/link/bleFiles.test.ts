/*
 * Follows the files that a panel exchanges with its module: the configuration, the filter made
 * from it, and the push rules. Writes take the module's lock, send the files and release the lock;
 * requests with callbacks report through exactly one of done and failed. The filter tells which
 * bytes the module leaves out of CAN frames, so phone and module must hold the same one. The later
 * tests therefore check when it is read again, when it is discarded, and what can be received
 * without it.
 */
import { inflateSync } from 'node:zlib'
import { expect, test, vi } from 'vitest'
import defaultFilter from '../../app/json/defaultFilter.json'
import { VardaneFile } from '../../classes/Filter/VardaneFile'
import { packJson, unpackJson } from '../../classes/ReadAndWrite/packedJson'
import { aDocument } from '../coach'
import { settle } from '../settle'
import { aLinkedPanel, aReadyPanel, type FakeConnection } from './aModule'

/**
 * In module.asked the ids are decimal: this one is 1, and the filter's 0x86 is 134.
 */
const CONFIG = 0x01
const FILTER = 0x86
/**
 * The model name mixes a character that fits into one byte with an emoji and curly quotes that do
 * not, so a round trip tests the packing too.
 */
const document = aDocument({ version: 'V2-010127', coach: { model: 'Größe 🚐 “one”' } })
const envelope = JSON.stringify({ data: document })

/** The two ends of a request with callbacks. */
const callbacks = () => ({ done: vi.fn(), failed: vi.fn() })

/** A panel that can make filters. */
async function aFilteringPanel(abilities?: Partial<FakeConnection>) {
  const panel = await aReadyPanel(abilities)
  // A copy, so that changes made by the link cannot reach the imported JSON, which the other tests
  // share.
  panel.link.defaultFilter = structuredClone(defaultFilter)
  return panel
}

test('JSON survives a file that keeps one byte per character', () => {
  const text = JSON.stringify({ short: 'é', long: '→ 🚐', old: '\u0000\u00ff' })
  const inflated = inflateSync(packJson(text))
  // Characters up to U+00FF stay one byte each. Higher ones turn into escapes, the emoji into two
  // because it is a surrogate pair in UTF-16.
  expect(inflated.toString('latin1')).toBe('{"short":"é","long":"\\u2192 \\ud83d\\ude90","old":"\\u0000ÿ"}')
  expect(JSON.parse(unpackJson(packJson(text)))).toEqual(JSON.parse(text))
  // Long enough to catch a conversion that passes the bytes as arguments of a single call, which
  // can fail on large arrays.
  const large = JSON.stringify('é'.repeat(140_001))
  expect(unpackJson(packJson(large))).toBe(large)
})

test('a configuration goes to the module with its filter, under the write lock, and comes back as it was', async () => {
  const { SocketSvc, Settings, link, module } = await aFilteringPanel()
  const write = callbacks()
  SocketSvc.writeConfig(envelope, write.done, write.failed)
  await settle()
  expect(write.done.mock.calls).toEqual([[undefined]])
  // Keeps the first two words of each request, without the bytes. The order matters: the lock
  // comes before both files and is released after them.
  expect(module.asked.map(request => request.split(' ', 2).join(' '))).toEqual([
    'acquireWriteLock {"id":1,"name":"conf"}',
    'fileWrite 1',
    'fileWrite 134',
    'releaseWriteLock',
  ])
  const { bytes } = module.files[FILTER]
  expect([module.files[CONFIG].version, module.files[FILTER].version]).toEqual(['V2-010127', 'V2-010127'])
  expect(Array.from(bytes.subarray(0, 2))).toEqual([0xf1, 6])
  // The phone keeps the very bytes it sent, under the configuration's version. With those, a later
  // sync need not read the filter from the module.
  expect(Settings.filterFile).toEqual(new VardaneFile(FILTER, 'V2-010127', bytes))
  // Two masks exist even without a filter, so more than two prove that the new one is in force.
  expect(Object.keys(link.canPrep?.masks ?? {}).length).toBeGreaterThan(2)
  // Progress covers both files, so the two numbers meet at the sum of their sizes.
  expect([link.amountDownloaded, link.fileToWriteSize]).toEqual(
    new Array(2).fill(module.files[CONFIG].bytes.length + bytes.length),
  )

  const [read, version] = [callbacks(), callbacks()]
  SocketSvc.requestConfig(read.done, read.failed)
  SocketSvc.requestConfigVersion(version.done, version.failed)
  await settle()
  expect(read.done.mock.calls).toEqual([[{ data: document }]])
  // hasFilter is true because both files carry the same version.
  expect(version.done.mock.calls).toEqual([[{ version: 'V2-010127', hasFilter: true }]])
})

test.each([
  ['without masks', { isFilterCanMasksSupported: false }, 0x80],
  ['without AV', { isFilterCanMasksSupported: false, isAvSupported: false }, 0x02],
])('an older module, %s, gets the filter as a text', async (_, abilities, fileId) => {
  const { link, module } = await aFilteringPanel(abilities)
  // The text names a message and its circuit. 1FEDA is the lowest 17 bits of 0x19FEDA, and 3 is
  // the key in circuits. What the module can do decides which file id it goes to.
  const circuits = { dcDim: { statusPGN: '0x19FEDA', circuits: { 3: {} } } }
  const { done, failed } = callbacks()
  link.writeConfig(JSON.stringify({ data: { ...document, circuits } }), done, failed)
  await settle()
  expect(done).toHaveBeenCalledOnce()
  expect(Buffer.from(module.files[fileId].bytes).toString()).toBe('1FEDA,3')
})

test('a write that fails leaves the filter in force, releases the lock and tells why', async () => {
  const { link, module, Settings } = await aFilteringPanel()
  const { canPrep } = link
  const write = module.answers.fileWrite
  // Just the filter fails, at a point where the configuration has already been written.
  module.answers.fileWrite = (fileId, ...file) =>
    fileId === FILTER ? Promise.reject('Timeout') : write(fileId, ...file)
  // The release fails as well, with a different reason. The caller must still hear 'Timeout', the
  // one that stopped the write.
  module.refuse('releaseWriteLock', 'Disconnected')
  const { done, failed } = callbacks()
  link.writeConfig(envelope, done, failed)
  await settle()
  expect([done.mock.calls, failed.mock.calls]).toEqual([[], [['Timeout']]])
  expect(module.asked.at(-1)).toBe('releaseWriteLock')
  // The phone adopts a filter only after the module has taken it.
  expect([link.canPrep, Settings.filterFile]).toEqual([canPrep, null])
})

test.each([
  ['an envelope that cannot be read', '{"data":', 'Forfeited'],
  ['another phone that writes', envelope, 'WriteLocked'],
])('%s keeps anything from being written', async (_, text, reason) => {
  const { link, module } = await aFilteringPanel()
  // Refused in both cases. That the broken envelope still ends in 'Forfeited' shows that the text
  // is read before the lock is asked for.
  module.refuse('acquireWriteLock', 'WriteLocked')
  const { done, failed } = callbacks()
  link.writeConfig(text, done, failed)
  await settle()
  expect(failed.mock.calls).toEqual([[reason]])
  expect(module.files).toEqual({})
})

test('without a connection every request with callbacks fails', async () => {
  const { link, module } = await aFilteringPanel()
  module.connection.drop()
  const { done, failed } = callbacks()
  link.writeConfig(envelope, done, failed)
  link.requestConfig(done, failed)
  link.requestConfigVersion(done, failed)
  link.requestPushNotificationConfig(done, failed)
  await settle()
  // Four requests, four failures: none throws or stays without an answer.
  expect([done.mock.calls.length, failed.mock.calls]).toEqual([0, new Array(4).fill(['Disconnected'])])
})

test.each<[string, Record<number, string>]>([
  ['another filter', { [CONFIG]: 'V2-010127', [FILTER]: 'V2-010227' }],
  ['no filter', { [CONFIG]: 'V2-010127' }],
])('a module may have a configuration with %s', async (_, versions) => {
  const { link, module } = await aFilteringPanel()
  // The contents do not matter, since hasFilter compares versions. 010227 next to 010127 gives
  // false, as does a missing filter, but the request itself succeeds.
  for (const [id, version] of Object.entries(versions)) module.files[Number(id)] = { version, bytes: new Uint8Array() }
  const { done, failed } = callbacks()
  link.requestConfigVersion(done, failed)
  await settle()
  expect([done.mock.calls, failed.mock.calls]).toEqual([[[{ version: 'V2-010127', hasFilter: false }]], []])
})

test.each([
  [4, [[expect.objectContaining({ version: '' })]], []],
  [1, [], [[new Error('failed [1]')]]],
])('a plain link says of a missing configuration that it has "failed [4]": [%i]', async (code, versions, failures) => {
  const { link, module } = await aFilteringPanel()
  // The code is found in the text of the error. 4 means that there is no such file, which is an
  // answer with an empty version; 1 is a real failure and is passed on as it came.
  module.refuse('getFileVersion', new Error(`failed [${code}]`))
  const { done, failed } = callbacks()
  link.requestConfigVersion(done, failed)
  await settle()
  expect([done.mock.calls, failed.mock.calls]).toEqual([versions, failures])
})

// Which bytes the module leaves out

/** One message, 1FEDA, of which bytes 0 and 2 travel. */
const filter = Uint8Array.of(0xf1, 2, 0, 0, 0, 0, 1, 0, 1, 0xda, 0xfe, 0xfe, 14, 0, 0x05, 0, 0, 0)
/**
 * The masks in force without any filter. 0xff stands for eight bytes out of eight, so these two
 * messages travel whole.
 */
const noFilter = { '15FCE': 0xff, '1FACF': 0xff }

// The columns are the module's version, the phone's, the files read, and the masks afterwards.
// Equal versions save the reading; a different or missing one on the phone causes it. If the
// module has no version, or a blank one, the phone's stored filter is not used either.
test.each<[string, string | undefined, string | undefined, string[], object]>([
  ['the same as the phone', 'V2-010127', 'V2-010127', [], { ...noFilter, '1FEDA': 5 }],
  ['another one', 'V2-010227', 'V2-010127', ['fileRead 134'], { ...noFilter, '1FEDA': 5 }],
  ['one that the phone lacks', 'V2-010127', undefined, ['fileRead 134'], { ...noFilter, '1FEDA': 5 }],
  ['none', undefined, 'V2-010127', [], noFilter],
  ['an empty one', ' ', 'V2-010127', [], noFilter],
])('the sync learns the filter of a module that has %s', async (_, onBoard, stored, read, masks) => {
  // Starts unpaired so that files and settings are in place before the sync, which runs once the
  // PIN is accepted.
  const panel = await aLinkedPanel({ paired: false })
  const { Settings, SocketSvc, link, module } = panel
  if (onBoard) module.files[FILTER] = { version: onBoard, bytes: filter }
  if (stored) Settings.filterFile = new VardaneFile(FILTER, stored, filter)
  SocketSvc.pair('VARD-0042', 'C0')
  await settle()
  link.bleAuthenticatePin('123456')
  await settle()
  expect(link.isReady).toBe(true)
  expect(module.asked.filter(request => request.startsWith('fileRead'))).toEqual(read)
  expect(link.canPrep?.masks).toEqual(masks)
})

test.each([
  ['cut off', filter.slice(0, 12), true],
  ['empty', new Uint8Array(), true],
  ['for newer panels', filter.with(1, 7), false],
])('a filter that has arrived well and is %s counts as damaged: %s', async (_, bytes, isDamaged) => {
  const { link, Settings } = await aLinkedPanel({
    prepare(module) {
      // Both files get the same version, so hasFilter depends on the damage alone.
      for (const id of [CONFIG, FILTER]) module.files[id] = { version: 'V2-010127', bytes }
    },
  })
  const { done, failed } = callbacks()
  link.requestConfigVersion(done, failed)
  await settle()
  expect([link.isReady, Settings.filterFile === null]).toEqual([true, isDamaged])
  expect(done.mock.calls).toEqual([[{ version: 'V2-010127', hasFilter: !isDamaged }]])
})

test('frames are read by the filter that another phone has given the module, under the same version', async () => {
  const { link, module, Settings } = await aReadyPanel()
  expect(link.canPrep?.masks).toEqual(noFilter)
  // Byte 14 is the mask of 1FEDA. The phone's copy says 0xff and the module's 0x05, under one
  // version, so comparing versions would not reveal the difference. The release of the
  // configuration lock must lead to a new reading.
  Settings.filterFile = new VardaneFile(FILTER, 'V2-010127', filter.with(14, 0xff))
  module.files[FILTER] = { version: 'V2-010127', bytes: filter }
  module.connection.tell('writeUnlocked', { lockType: { id: 1, name: 'conf' } })
  await settle()
  expect(link.canPrep?.masks).toEqual({ ...noFilter, '1FEDA': 5 })
})

test('until the filter is known, only those frames are read that it never shortens', async () => {
  const { SocketSvc, module } = await aReadyPanel()
  module.files[FILTER] = { version: 'V2-010127', bytes: filter }
  // The panel learns that the filter may have changed but cannot fetch it, so its masks are in
  // doubt.
  module.refuse('fileRead', new Error('File read failed: crc'))
  module.connection.tell('writeUnlocked', { lockType: { id: 1, name: 'conf' } })
  await settle()
  const whole = { DGN: '1FACF', SA: 1, data: [0x49, 0x44] }
  // Both frames arrive in one event. 1FEDA may have been shortened and is dropped; 1FACF travels
  // whole under any filter and gets through.
  module.connection.tell('canRx', [{ DGN: '1FEDA', SA: 1, data: [3, 100] }, whole])
  expect(SocketSvc.processCANImpl).toHaveBeenCalledExactlyOnceWith([expect.objectContaining(whole)])
})

// The push rules

const rules = () => ({
  FaultConditions: [
    { ID: 2, Severity: 'Caution', DGN: '0x1FFB7', NotificationIntervalMinutes: 1, Conditions: [] },
    { ID: 1, Severity: 'Caution', DGN: '0x1AAFD', NotificationIntervalMinutes: 1, Conditions: [] },
  ],
})

test('the push rules go to the module in two forms, and can be read back', async () => {
  const { SocketSvc, link, module, heard } = await aFilteringPanel()
  SocketSvc.emit('savePushNotificationConfig', rules())
  await settle()
  expect(heard).toEqual([['savePushNotificationConfigSuccess', undefined]])
  expect(module.asked[0]).toBe('acquireWriteLock {"id":5,"name":"push"}')
  expect(Array.from(module.files[0x84].bytes.subarray(0, 5))).toEqual([0xb7, 2, 2, 0, 1])
  // Push rules have no version of their own, so the time of the write in ms serves as one.
  expect(module.files[0x84].version).toBe(String(Date.now()))
  const { done, failed } = callbacks()
  link.requestPushNotificationConfig(done, failed)
  await settle()
  // The rules were saved in the order 2, 1 and come back sorted by ID.
  expect(done.mock.calls[0][0].data.FaultConditions.map(({ ID }: { ID: number }) => ID)).toEqual([1, 2])
})

test('push rules that the module does not take are reported, and an older module is asked nothing', async () => {
  const { SocketSvc, module, heard } = await aFilteringPanel()
  module.refuse('fileWrite', 'WriteUnlocked')
  SocketSvc.emit('savePushNotificationConfig', rules())
  await settle()
  // The failure is told as an event with the module's reason, and the lock is released all the
  // same.
  expect([heard, module.asked.at(-1)]).toEqual([
    [['savePushNotificationConfigFailed', 'WriteUnlocked']],
    'releaseWriteLock',
  ])
  module.asked = []
  module.connection.pushNotificationsFileVersionSupported = undefined
  // The listener runs inside emit, so its exception reaches the caller directly. It comes before
  // any request, and no second failure event follows: heard still has the one from above.
  expect(() => SocketSvc.emit('savePushNotificationConfig', rules())).toThrow('Invalid version')
  expect([module.asked, heard.length]).toEqual([[], 1])
})
