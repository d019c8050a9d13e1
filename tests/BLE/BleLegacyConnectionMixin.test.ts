/*
 * Speaks the plain text protocol with a scripted module: commands and answers are texts that end
 * with a semicolon, while longer messages follow a header that starts with Z. Each test begins
 * with a fresh link and an empty list of events. Sending needs a ticket, which is held for one
 * turn; what the module says arrives without one. The versions that the module reports decide the
 * layout of later texts and what the connection claims to support, so tests that depend on them
 * say the versions first.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import { BleConstants } from '../../classes/BLE/BleConstants'
import type { Ticket } from '../../classes/ReadAndWrite/TicketDispenser'
import { bytes } from '../bytes'
import { settle } from '../settle'
import { aPlainLink } from './aPlainLink'

const { CONFIG, AV_DATA } = BleConstants.WRITE_LOCK_TYPE

let connection: BleConnection
let module: Awaited<ReturnType<typeof aPlainLink>>['module']
let events: unknown[]

beforeEach(async () => {
  ;({ connection, module } = await aPlainLink())
  events = []
  // The listener reads the variable anew at each event, so a test can put a new list in its place
  // halfway.
  connection.on(/.+/, ({ type, args }) => events.push(args === undefined ? [type] : [type, args]))
})

const during = <Result>(turn: (ticket: Ticket) => Promise<Result>) => connection.takeTicket(turn)

// A new PIN is made six digits long: 1234 gets zeros in front, and 1234567 keeps its last six. The
// lock texts name no type, as no version is known yet. Of the id 0x19FEDB42 only 19 FE DB is sent,
// without the last byte.
test.each<[string, (ticket: Ticket) => Promise<void>]>([
  ['GET_PIN;', ticket => connection.sendGetPin(ticket)],
  ['SET_PIN:001234;', ticket => connection.sendSetPin(ticket, '1234')],
  ['SET_PIN:234567;', ticket => connection.sendSetPin(ticket, '1234567')],
  ['RESET_DEVICE;', ticket => connection.sendResetDevice(ticket)],
  ['GET_BLE_VERSION;', ticket => connection.sendGetBleVersion(ticket)],
  ['GET_STM_VERSION;', ticket => connection.sendGetStmVersion(ticket)],
  ['DEVICE_LIST;', ticket => connection.sendGetGlobalCacheDeviceList(ticket)],
  ['GET_CURRENT_STATE;', ticket => connection.sendGetCurrentState(ticket)],
  ['WRITE_LOCK;', ticket => connection.sendWriteLock(ticket, AV_DATA)],
  ['WRITE_UNLOCK;', ticket => connection.sendWriteUnlock(ticket, AV_DATA)],
  [
    'TX:\x19\xFE\xDB\x01\x02\x03\x04\x05\x06\x07\xFF;',
    ticket =>
      connection.sendCAN(ticket, {
        id: '0x19FEDB42',
        ext: true,
        data: ['0x01', '0x02', '0x03', '0x04', '0x05', '0x06', '0x07', '0xFF'],
      }),
  ],
])('says %j', async (text, send) => {
  await during(send)
  expect(module.sent).toEqual([text])
})

test('sends a message behind its header', async () => {
  // The header gives source 0x10, destination 2 and the length with its high byte first: 00 2D is
  // 45. The bytes follow in pieces of 20, 20 and 5.
  await during(ticket => connection._messageIoTx(ticket, 2, Array(45).fill(0x61)))
  expect(module.sent).toEqual(['Z:\x10:\x02:\x00\x2D:', 'a'.repeat(20), 'a'.repeat(20), 'a'.repeat(5)])
})

test('sends a frame between two messages, never inside one', async () => {
  const frame = { id: '0x19FEDB42', ext: true as const, data: ['0x41'] }
  const message = during(ticket => connection._messageIoTx(ticket, 2, Array(25).fill(0x61)))
  // Asks for the frame as soon as the header is out. It still has to wait for both pieces of the
  // message, since the module would count its bytes as part of them.
  module.takes = line => {
    if (line.startsWith('Z:')) connection.takeTicket(ticket => connection.sendCAN(ticket, frame), true)
  }
  await message
  await settle()
  expect(module.sent.map(line => line.slice(0, 3))).toEqual(['Z:\x10', 'aaa', 'aaa', 'TX:'])
})

// A lock text without a type means CONFIG, while an unknown type gives null. Plain objects inherit
// a member named constructor, so that text must not be found as a command.
test.each<[string, unknown[][]]>([
  ['PIN_AUTH_PASS;', [['pinAuthPass']]],
  ['PIN_AUTH_FAIL;', [['pinAuthFail']]],
  [
    'PIN:123456;',
    [
      ['pin', '123456'],
      ['pinChanged', '123456'],
    ],
  ],
  ['BLE:2.10;', [['bleVersion', '2.10']]],
  ['CURRENT_STATE_DONE;', [['getCurrentStateDone']]],
  ['DEV:10.0.0.7;', [['globalCacheDevice', '10.0.0.7']]],
  ['ADD:10.0.0.7;', [['addGlobalCacheDevice', '10.0.0.7']]],
  ['DIS:10.0.0.7;', [['rmGlobalCacheDevice', '10.0.0.7']]],
  ['WRITE_LOCKED:avdb;', [['writeLocked', { lockType: AV_DATA }]]],
  ['WRITE_LOCKED;', [['writeLocked', { lockType: CONFIG }]]],
  ['WRITE_UNLOCKED:none;', [['writeUnlocked', { lockType: null }]]],
  ['constructor;', []],
])('understands %s', (text, expected) => {
  module.says(text)
  expect(events).toEqual(expected)
})

test('logs nothing of a text that it does not know', () => {
  // Only the length is logged, here 11 characters, because a misspelt text may still carry a PIN.
  module.says('PIM:123456;')
  expect(console.log).toHaveBeenLastCalledWith('Unknown BLE command 11')
})

// From 2.07 on, a source address stands between the DGN and the data. Records are read by
// position, since data may hold 3A and 3B, which are also the colon and the semicolon.
test.each([
  ['2.06', 'RX:\x01\xFE\xCA\x01\x02\x03\x04\x05\x06\x07\x08;', { DGN: '1FECA', data: [1, 2, 3, 4, 5, 6, 7, 8] }],
  [
    '2.07',
    'RX:\x00\x0E\xF1\x42\x01\x02\x03\x04\x05\x06\x07\x08;',
    { DGN: '00EF1', SA: 0x42, data: [1, 2, 3, 4, 5, 6, 7, 8] },
  ],
  [
    '2.07',
    'RX:\x01\xFE\xCA\x42\x3A\x3B;',
    { DGN: '1FECA', SA: 0x42, data: [0x3a, 0x3b, 0x3b, ...Array(5).fill(undefined)] },
  ],
])('receives a frame from BLE version %s: %j', (version, record, frame) => {
  module.says(`BLE:${version};`)
  module.says(record)
  // toStrictEqual also fails on an SA that is present but undefined, which the frame of 2.06 must
  // not have.
  expect(events.at(-1)).toStrictEqual(['canRx', [frame]])
})

test('puts a message together, whatever is said in between', () => {
  module.says('Z:\x02:\x10:\x00\x16:')
  // These are 20 of the 22 bytes announced by 00 16. The version text after them is handled on its
  // own, and "B;", which is no command, completes the message.
  module.says([0x20, 0x0d, 1, 0, ...Array(16).fill(0x41)])
  module.says('STM:1.09;')
  module.says('B;')
  expect(events).toEqual([
    ['stmVersion', '1.09'],
    ['fileVersion', { fileId: 1, status: 'success', version: `${'A'.repeat(16)}B;` }],
  ])
})

test('gives up a message that gets too long', () => {
  module.says('Z:\x02:\x10:\x00\x04:')
  module.says(bytes('20 06 00'))
  // 3 + 2 bytes exceed the announced 4, so the message is dropped. The stray byte after it belongs
  // to nothing, and the next header starts afresh.
  module.says(bytes('00 00'))
  module.says(bytes('00'))
  expect(events).toEqual([])
  module.says('Z:\x02:\x10:\x00\x02:')
  module.says(bytes('20 06'))
  expect(events).toEqual([['getCurrentStateDone']])
})

test.each([
  ['PIN_AUTH_PASS;', undefined],
  ['PIN_AUTH_FAIL;', 'Invalid Pin'],
])('proves itself with the PIN as it was entered, which is answered with %s', async (text, reason) => {
  // The answer comes while the PIN is still being written, so authenticate must already be
  // listening by then.
  module.takes = () => module.says(text)
  expect(await connection.authenticate('1234').catch(reason => reason)).toBe(reason)
  expect(module.sent).toEqual(['AUTH_PIN:1234;'])
  expect(vi.getTimerCount()).toBe(0)
})

test('releases the lock that it holds, whatever others lock meanwhile', async () => {
  module.says('BLE:1.0;')
  module.says('STM:0.13;')
  await during(async ticket => {
    module.takes = () => module.says('WRITE_LOCK_GRANTED;')
    await connection.acquireWriteLock(ticket, CONFIG)
    events = []
    // While this side holds the lock, another lock changes writeLockType but raises no event. The
    // release must therefore remember its own type and send conf, not avdb.
    module.says('WRITE_LOCKED:avdb;')
    expect(events).toEqual([])
    expect(connection.writeLockType).toBe(AV_DATA)
    module.takes = () => module.says('WRITE_UNLOCKED:conf;')
    await connection.releaseWriteLock(ticket)
  })
  expect(module.sent).toEqual(['WRITE_LOCK:conf;', 'WRITE_UNLOCK:conf;'])
  expect([connection.writeLocked, connection.writeLockGranted]).toEqual([false, false])
})

test('lists the IR gateways, and asks again when it missed the beginning', async () => {
  // The first answer has no DEVICE_LIST_START, so its entry is thrown away and the list is
  // requested again.
  const answers = [
    ['DEV:1;', 'DEVICE_LIST_END;'],
    ['DEVICE_LIST_START;', 'DEV:1;', 'DEV:2;', 'DEVICE_LIST_END;'],
  ]
  module.takes = () => {
    for (const text of answers.shift() ?? []) module.says(text)
  }
  expect(await during(ticket => connection.getGlobalCacheDeviceList(ticket))).toEqual(['1', '2'])
  expect(module.sent).toEqual(['DEVICE_LIST;', 'DEVICE_LIST;'])
})

test('fails at once where it has no request', async () => {
  await expect(during(ticket => connection.getHwVersion(ticket))).rejects.toThrow()
  await expect(during(ticket => connection.getCurrentStateByDgn(ticket, '1FFBC'))).rejects.toThrow()
  // No timer is left, so the calls failed without waiting for an answer that cannot come.
  expect(vi.getTimerCount()).toBe(0)
})

/**
 * filter keeps this order, so the expected lists below must follow it.
 */
const flags = [
  'isSourceAddressSupported',
  'isAvSupported',
  'isRegisterGuidSupported',
  'isFilterCanMasksSupported',
  'isHwVersionSupported',
  'isGpsSupported',
] as const

// Both versions count. Controller 1.15 brings no hardware version or GPS here, though it does on
// the encrypted link.
test.each([
  [undefined, undefined, []],
  ['00.15', '00.13', []],
  ['1.0', '00.13', ['isAvSupported']],
  [
    '2.07',
    '0.42',
    ['isSourceAddressSupported', 'isAvSupported', 'isRegisterGuidSupported', 'isFilterCanMasksSupported'],
  ],
  [
    '2.07',
    '1.15',
    ['isSourceAddressSupported', 'isAvSupported', 'isRegisterGuidSupported', 'isFilterCanMasksSupported'],
  ],
])('with BLE version %s and controller version %s it can do so much', (ble, stm, abilities) => {
  if (ble) module.says(`BLE:${ble};`)
  if (stm) module.says(`STM:${stm};`)
  expect(flags.filter(flag => connection[flag])).toEqual(abilities)
})
