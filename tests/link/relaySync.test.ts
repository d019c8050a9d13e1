/*
 * Plays the module's side of a relay connection with canned answers and checks what the panel
 * asks, in which order, and when it lets CAN frames through. `aModule` builds the answers, a test
 * swaps some of them, `relay.accepts()` sets the sync going and `relay.says()` pushes a message to
 * the panel. A filtered frame carries only the bytes that the filter names, so it can be unpacked
 * only once the module's filter is known. `link.isReady` needs a chosen floor plan besides. The
 * clock is moved by hand, so long waits cost no time.
 */
import { crc32 } from 'node:zlib'
import { expect, test, vi } from 'vitest'
import { BleConstants } from '../../classes/BLE/BleConstants'
import { VardaneFile } from '../../classes/Filter/VardaneFile'
import { bytes } from '../bytes'
import { settle } from '../settle'
import { aRemotePanel } from './aRelay'

/** A filter that lets two bytes of DGN 1FEDA through: the first and the third. */
const filter = bytes('F1 03 00 00 00 00 01 00 05 DA FE 00 0E 00 05')
/**
 * It has the same id as the module's filter, but version V1 and no DGN, so a panel that starts
 * with it has to fetch the file.
 */
const otherFilter = new VardaneFile(0x86, 'V1', bytes('F1 03 00 00 00 00 00 00'))
const hex = (block: Uint8Array) => Buffer.from(block).toString('hex')

/** A module with the newest firmware and one file, its filter, of which it gives `size` bytes at a time. */
function aModule(file = filter, size = 8) {
  // Each entry turns a request into the event and content to send back. Tests spread other entries
  // over these, or change a running relay through `Object.assign(relay.answers, ...)`.
  return {
    stmVersion: () => ['stmVersion', { version: '02.28' }],
    allVersions: () => ['allVersions', { fwN: '05.02,', fwST: '02.28', fwESP: '01.16', hw: '02.00' }],
    bleVersion: () => ['bleVersion', { version: '02.10,' }],
    deviceList: () => ['deviceList', { deviceList: ['10.0.0.1', 'tv.local'] }],
    fileVersion: ({ id }) => ['fileVersion', { version: id === 0x86 ? 'V2' : '' }],
    // Size and checksum travel as hexadecimal text: the 15 bytes of `filter` are told as 'f'.
    fileInfo: () => ['fileInfo', { size: file.length.toString(16), checksum: crc32(file).toString(16) }],
    // `subarray` stops at the end of the file: of 15 bytes, offset 0 gives 8 and offset 8 the
    // remaining 7.
    fileRead: ({ offset }) => ['fileRead', { uuid: hex(file.subarray(offset, offset + size)) }],
    getCurrentState: () => ['getCurrentStateDone'],
  } satisfies Parameters<typeof aRemotePanel>[0] extends { answers?: infer A } | undefined ? A : never
}

/**
 * Two values without their places: only mask 5 tells that they are the first and the third byte.
 */
const masked = () => [{ DGN: '1FEDA', SA: 0x80, data: [3, 100] }]

test('the panel gets in step with the module: its firmware, its filter, its gateways, its state', async () => {
  const panel = await aRemotePanel({ answers: aModule() })
  const { RootState, Settings, SocketSvc, link, relay } = panel
  Settings.filterFile = otherFilter
  const events: unknown[] = []
  for (const event of ['open', 'ready', 'device-found']) link.on(event, told => events.push([event, told?.address]))
  await relay.accepts()
  // Offset 0 is falsy, so the first read shows as plain 'fileRead' and the second as 'fileRead 8'.
  const asked = relay.heard().flatMap(([event, told]) => (told.offset ? `${event} ${told.offset}` : event))
  expect(asked.slice(0, 7)).toEqual([
    'stmVersion',
    'fileVersion',
    'fileInfo',
    'fileRead',
    'fileRead 8',
    'allVersions',
    'fileVersion',
  ])
  // Until the coach has said which one it is, it is asked again.
  expect(asked.filter(event => event === 'getCurrentState').length).toBeGreaterThan(1)
  expect([events, link.isReady]).toEqual([
    [
      ['open', undefined],
      ['device-found', '10.0.0.1'],
    ],
    false,
  ])
  // The floor plan is the last condition. 'ready' follows within 10 ms, over the same connection.
  RootState.selectedFloorPlan = 'J'
  await vi.advanceTimersByTimeAsync(10)
  expect([events.slice(2), link.isReady, RootState.serverVersion, SocketSvc.getHardwareVersion()]).toEqual([
    [['ready', undefined]],
    true,
    '05.02|02.28|01.16',
    '02.00',
  ])
  expect(Settings.filterFile).toEqual(new VardaneFile(0x86, 'V2', filter))
  // Mask 5 is binary 101, so 3 and 100 go to bytes 0 and 2 and the other bytes become 255. The
  // nulls only pad the message.
  relay.says('canMessage', [{ DGN: '1FEDA', SA: 0x80, data: [3, 100, null, null, null, null, null, null] }])
  expect(SocketSvc.processCANImpl).toHaveBeenCalledExactlyOnceWith([
    { DGN: '1FEDA', SA: 0x80, data: [3, 255, 100, 255, 255, 255, 255, 255] },
  ])
})

/**
 * No answer at all, which the panel can notice only by waiting, whereas 'fileInfoNack' is an
 * answer that refuses.
 */
const silence = () => undefined
const block = (content: string) => () => ['fileRead', { uuid: content }] as [string, unknown]

test.each<[string, Partial<ReturnType<typeof aModule>>]>([
  ['its version is not told', { fileVersion: silence as never }],
  ['its checksum is not told', { fileInfo: (() => ['fileInfoNack']) as never }],
])('the filter that the phone has stays in force when %s', async (_, answers) => {
  const { Settings, RootState, link, relay } = await aRemotePanel({ answers: { ...aModule(), ...answers } })
  // The last calls of `on` have to match the calls of `off`, one by one. If nothing were taken
  // off, slice(-0) would yield the whole list of `on`, and the comparison with an empty list would
  // fail.
  const [heard, unheard] = [vi.spyOn(link, 'on'), vi.spyOn(link, 'off')]
  const stored = new VardaneFile(0x86, 'V2', filter)
  Settings.filterFile = stored
  RootState.selectedFloorPlan = 'J'
  await relay.accepts()
  await vi.advanceTimersByTimeAsync(10_000)
  expect([link.isReady, Settings.filterFile]).toEqual([true, stored])
  expect(link.canPrep?.masks).toMatchObject({ '1FEDA': 5 })
  // Whoever waited for an answer has gone.
  expect(heard.mock.calls.slice(-unheard.mock.calls.length)).toEqual(unheard.mock.calls)
})

// The last row gives 15 zero bytes: the length fits, so only the checksum can give it away.
test.each<[string, Partial<ReturnType<typeof aModule>>]>([
  ['a block is empty', { fileRead: block('') as never }],
  ['a block is too long', { fileRead: block(hex(new Uint8Array(99))) as never }],
  ['a block is not answered', { fileRead: silence as never }],
  ['it is damaged', { fileRead: block(hex(new Uint8Array(filter.length))) as never }],
])('frames wait when the module has another filter than the phone, and %s', async (_, answers) => {
  const { Settings, RootState, SocketSvc, link, relay } = await aRemotePanel({ answers: { ...aModule(), ...answers } })
  // The version equals the one the module tells, so only size and checksum show that the contents
  // differ.
  Settings.filterFile = new VardaneFile(0x86, 'V2', otherFilter.bytes)
  RootState.selectedFloorPlan = 'J'
  await relay.accepts()
  await vi.advanceTimersByTimeAsync(2000)
  // The link counts as ready even without the right filter; it is the incoming frames that are
  // held back.
  expect(link.isReady).toBe(true)
  relay.says('canMessage', masked())
  expect(SocketSvc.processCANImpl).not.toHaveBeenCalled()
  Object.assign(relay.answers, aModule())
  relay.heard()
  await vi.advanceTimersByTimeAsync(10_000)
  expect([relay.events().at(-1), link.canPrep?.masks]).toEqual([
    'getCurrentState',
    expect.objectContaining({ '1FEDA': 5 }),
  ])
})

// A blank file version means that there is no filter to fetch, so 'fileInfo' and 'fileRead' stay
// out of the lists. Version 2.9 gets 'allVersions', the others 'bleVersion' instead.
test.each([
  ['0.35', ['stmVersion', 'bleVersion', 'fileVersion', 'deviceList', 'getCurrentState'], [3, 100]],
  ['none', ['stmVersion', 'bleVersion', 'fileVersion', 'deviceList', 'getCurrentState'], [3, 100]],
  ['2.9', ['stmVersion', 'fileVersion', 'allVersions', 'fileVersion', 'deviceList', 'getCurrentState'], undefined],
])('a main controller of version %s is asked only what it knows', async (version, requests, data) => {
  const answers = {
    ...aModule(),
    stmVersion: () => ['stmVersion', { version }] as [string, unknown],
    fileVersion: () => ['fileVersion', { version: ' ' }] as [string, unknown],
  }
  const { RootState, SocketSvc, link, relay } = await aRemotePanel({ answers })
  RootState.selectedFloorPlan = 'J'
  await relay.accepts()
  expect(relay.events().filter(event => event !== 'canMessage')).toEqual(requests)
  relay.says('canMessage', masked())
  const frame = { DGN: '1FEDA', SA: 0x80, data: data ?? [3, 100] }
  // With no filter in force a frame passes as it came, with no 255 filled in.
  expect(SocketSvc.processCANImpl).toHaveBeenCalledExactlyOnceWith([frame])
  expect(link.isReady).toBe(true)
})

test('a connection that is lost in mid-sync leaves nothing behind, and the next one syncs anew', async () => {
  const answers = { ...aModule(), fileRead: silence as never }
  const { RootState, SocketSvc, link, relay } = await aRemotePanel({ answers })
  RootState.selectedFloorPlan = 'J'
  await relay.accepts()
  expect(relay.events()).toContain('fileRead')
  // Until the filter is known, nobody knows which bytes a frame has.
  relay.says('canMessage', masked())
  expect(SocketSvc.processCANImpl).not.toHaveBeenCalled()
  // The answers are restored before the connection ends, so that the second sync can finish.
  // `settle` lets the panel deal with the loss before the next connection is accepted.
  Object.assign(relay.answers, aModule())
  relay.says('disconnect')
  await settle()
  await relay.accepts()
  // Exactly one 'stmVersion' means that the sync starts from the beginning, with no leftover of
  // the first one running beside it.
  expect([relay.events().filter(event => event === 'stmVersion'), link.isReady]).toEqual([['stmVersion'], true])
})

test('a filter is read in one piece, even if another one follows at once', async () => {
  const { RootState, link, relay } = await aRemotePanel({ answers: aModule() })
  RootState.selectedFloorPlan = 'J'
  await relay.accepts()
  // Only the last byte differs: 07 is binary 111 and lets the first three bytes through. Version
  // and length stay the same, so the checksum has to tell the two files apart.
  Object.assign(relay.answers, aModule(bytes('F1 03 00 00 00 00 01 00 05 DA FE 00 0E 00 07')))
  for (const _ of ['one phone', 'another']) {
    link.configUnlocked({ lockType: BleConstants.WRITE_LOCK_TYPE.CONFIG })
    await vi.advanceTimersByTimeAsync(5)
  }
  await vi.advanceTimersByTimeAsync(500)
  expect(link.canPrep?.masks).toMatchObject({ '1FEDA': 7 })
})

test.each<[string, () => [string, unknown] | undefined]>([
  ['stmVersion', silence],
  ['stmVersion', () => ['stmVersion', {}]],
  ['allVersions', silence],
  ['deviceList', silence],
  ['getCurrentState', silence],
])('a panel that is not told %s asks again over another connection', async (request, answer) => {
  const { RootState, link, relay } = await aRemotePanel({ answers: { ...aModule(), [request]: answer } })
  RootState.selectedFloorPlan = 'J'
  await relay.accepts()
  expect(link.isReady).toBe(false)
  Object.assign(relay.answers, aModule())
  // Two minutes cover the wait for the answer and for the new connection. Two sockets in all mean
  // that just one was opened anew.
  await vi.advanceTimersByTimeAsync(120_000)
  expect(relay.sockets).toHaveLength(2)
  await relay.accepts()
  expect(link.isReady).toBe(true)
})
