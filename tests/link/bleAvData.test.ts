/*
 * Checks how a phone and its module keep one AV selection in step: the phone's choice is written,
 * another phone's choice is read, and the versions decide which side wins. The fake module holds
 * its files by number, so a test can look at the AV file or put another phone's content there. A
 * writeUnlocked event is the hint that the file may have changed. The reading follows after a
 * delay, which is why those tests move the faked time instead of just settling.
 */
import { expect, test, vi } from 'vitest'
import { packJson, unpackJson } from '../../classes/ReadAndWrite/packedJson'
import { settle } from '../settle'
import { aReadyPanel } from './aModule'

/**
 * 145 in decimal, which is how the file shows up in module.asked.
 */
const AV = 0x91
/**
 * Both fields hold JSON as text inside the outer JSON. The curly quotes do not fit into one byte,
 * so they also test the escaping in packJson.
 */
const selection = { zones: '{"Salon":{}}', deviceList: '{"tv":{"deviceName":"TV “big”"}}' }
const others = { zones: '{"Bedroom":{}}', deviceList: '{}' }
const avdb = { lockType: { id: 3, name: 'avdb' } }

async function aPanelWithAv() {
  const panel = await aReadyPanel()
  // Counts writes to whichever file. onBoard throws as long as the module has no AV file, so call
  // it after a write or after putting one there.
  const writes = () => panel.module.asked.filter(request => request.startsWith('fileWrite')).length
  const onBoard = () => JSON.parse(unpackJson(panel.module.files[AV].bytes))
  return Object.assign(panel, { writes, onBoard })
}

test('a selection goes to the module once, and again after a failure', async () => {
  const { SocketSvc, Settings, link, module, writes, onBoard } = await aPanelWithAv()
  module.refuse('acquireWriteLock', 'WriteLocked')
  SocketSvc.emit('updateAVSelection', selection)
  await settle()
  // Without the lock nothing is written, but the phone has already stored the selection.
  expect([writes(), JSON.parse(Settings.avData ?? '')]).toEqual([0, selection])
  delete module.answers.acquireWriteLock
  // The first round writes what the failure left undone; the other two find the module up to date.
  for (let i = 0; i < 3; i++) {
    SocketSvc.emit('updateAVSelection', selection)
    await settle()
  }
  expect([writes(), onBoard()]).toEqual([1, selection])
  // The version is the time of the write in ms, as text, and phone, link and file must agree on
  // it. Comparing with Date.now() works because the faked clock has not moved since.
  expect([Settings.avDataVersion, link.avDataVersion, module.files[AV].version]).toEqual(
    new Array(3).fill(String(Date.now())),
  )
  expect(link.avData).toEqual({ ...selection, status: 'cached' })
})

test('a module without AV gets no selection, which other phones would take for a configuration', async () => {
  const { SocketSvc, Settings, module } = await aReadyPanel({ isAvSupported: false })
  SocketSvc.emit('updateAVSelection', selection)
  await settle()
  expect([module.asked, JSON.parse(Settings.avData ?? '')]).toEqual([[], selection])
})

test('what another phone selects is read after a while, once', async () => {
  const { link, module, heard, Settings } = await aPanelWithAv()
  // Pins down whatever part of the wait is random, so that the limits below hold in each run.
  vi.spyOn(Math, 'random').mockReturnValue(0.99)
  const theirs = { version: '2', bytes: packJson(JSON.stringify(others)) }
  module.files[AV] = theirs
  const { connection } = module
  connection.tell('writeUnlocked', avdb)
  // A new lock right after the release means that the file may be changing again, so the panel
  // does not read it now.
  connection.tell('writeLocked', avdb)
  await vi.advanceTimersByTimeAsync(3000)
  expect(module.asked).toEqual([])

  // Two releases of the AV lock lead to one reading, and the release of another lock adds none.
  // Nothing is asked for 2499 ms; then the version comes first and the file after it.
  connection.tell('writeUnlocked', avdb)
  connection.tell('writeUnlocked', avdb)
  connection.tell('writeUnlocked', { lockType: { id: 1, name: 'conf' } })
  await vi.advanceTimersByTimeAsync(2499)
  expect(module.asked.filter(request => request.includes('145'))).toEqual([])
  await vi.advanceTimersByTimeAsync(5000)
  expect(module.asked.filter(request => request.includes('145'))).toEqual(['getFileVersion 145', 'fileRead 145'])
  expect(heard.at(-1)).toEqual(['updateAVRemotes', { ...others, status: 'read' }])
  expect([link.avDataVersion, Settings.avDataVersion]).toEqual(['2', '2'])
})

test.each([
  ['newer', '1', selection],
  ['older', '9', others],
])('a selection that had to wait for another phone reaches the module if it is %s', async (_, version, kept) => {
  const { SocketSvc, Settings, module, onBoard } = await aPanelWithAv()
  module.refuse('acquireWriteLock', 'WriteLocked')
  SocketSvc.emit('updateAVSelection', selection)
  await settle()
  delete module.answers.acquireWriteLock
  module.files[AV] = { version, bytes: packJson(JSON.stringify(others)) }
  // The other phone's release sets the waiting selection going again. Against version '1' it wins
  // and is written; against '9' the module's content replaces it on the phone. Either way both
  // sides end up equal.
  module.connection.tell('writeUnlocked', avdb)
  await vi.advanceTimersByTimeAsync(3000)
  expect([onBoard(), JSON.parse(Settings.avData ?? '')]).toEqual([kept, kept])
})

test('what the module has, but nobody can read, does not take the place of what the phone has', async () => {
  const { Settings, module } = await aPanelWithAv()
  Settings.avData = JSON.stringify(others)
  // Valid JSON, but zones holds a list instead of an object. The file is read, then ignored.
  module.files[AV] = { version: '2', bytes: packJson('{"zones":"[]","deviceList":"{}"}') }
  module.connection.tell('writeUnlocked', avdb)
  await vi.advanceTimersByTimeAsync(5000)
  expect(module.asked.join()).toContain('fileRead 145')
  expect(Settings.avData).toBe(JSON.stringify(others))
})

test('a link that is lost leaves nothing to be read later', async () => {
  const { module } = await aPanelWithAv()
  module.connection.tell('writeUnlocked', avdb)
  module.connection.drop()
  await vi.advanceTimersByTimeAsync(5000)
  // One version request in the five seconds after the drop, and no reading of the file.
  expect(module.asked.filter(request => request.includes('145'))).toEqual(['getFileVersion 145'])
})

test('the release of this phone’s own lock reads nothing, least of all after a failure', async () => {
  const { SocketSvc, Settings, module } = await aPanelWithAv()
  module.refuse('fileWrite', 'Timeout')
  // The module reports the release of this phone's own lock like any other. Taking it for another
  // phone's would fetch the module's older state although the write has just failed, and endanger
  // the new selection.
  module.answers.releaseWriteLock = () => module.connection.tell('writeUnlocked', avdb)
  SocketSvc.emit('updateAVSelection', selection)
  await vi.advanceTimersByTimeAsync(3000)
  expect(module.asked.join()).not.toContain('getFileVersion 145')
  expect(JSON.parse(Settings.avData ?? '')).toEqual(selection)
})

test.each<[string, string | null, string, object, string[]]>([
  ['the same version', '5', '5', { ...others, status: 'cached' }, []],
  ['none in the module', null, '', { ...selection, status: 'new' }, []],
  ['a newer one on the phone', '6', '5', { ...others, status: 'cached' }, ['fileWrite 145']],
  ['a newer one in the module', '4', '5', { zones: '{}', status: 'read' }, ['fileRead 145']],
])('phone and module agree on their AV data: %s', async (_, stored, onBoard, told, asked) => {
  const { SocketSvc, Settings, link, module, heard } = await aPanelWithAv()
  if (stored) Object.assign(Settings, { avData: JSON.stringify(others), avDataVersion: stored })
  module.files[AV] = { version: onBoard, bytes: packJson('{"zones":"{}"}') }
  // The panel synced before the file was put there, so the version that the link would have learnt
  // is set by hand.
  link.avDataVersion = onBoard
  SocketSvc.emit('getAV', selection)
  await settle()
  expect(heard).toEqual([['updateAVRemotes', told]])
  // 13 characters are just enough for 'fileWrite 145' and cut off the bytes behind it. 'fileRead
  // 145' is one shorter, hence the trim.
  expect(
    module.asked.filter(request => request.startsWith('file')).map(request => request.slice(0, 13).trim()),
  ).toEqual(asked.map(request => request.slice(0, 13)))
})

test('a selection counts in whichever form the phone has stored it, and the module gets it in its own', async () => {
  const { SocketSvc, Settings, link, writes, onBoard } = await aPanelWithAv()
  // The stored form wraps the selection twice and adds customAV. The same zones and devices still
  // count as unchanged, so nothing is written.
  Object.assign(Settings, {
    avData: JSON.stringify({ data: { avData: { ...others, customAV: true } } }),
    avDataVersion: '6',
  })
  SocketSvc.emit('updateAVSelection', others)
  await settle()
  expect(writes()).toBe(0)
  // Now the phone's '6' is newer than the module's '5', so getAV writes. What arrives has neither
  // the wrapping nor customAV.
  link.avDataVersion = '5'
  SocketSvc.emit('getAV', selection)
  await settle()
  expect(onBoard()).toEqual(others)
})
