import { beforeEach, expect, test, vi } from 'vitest'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import { bytes } from '../bytes'
import { settle } from '../settle'
import { aPlainLink } from './aPlainLink'

let connection: BleConnection
let module: Awaited<ReturnType<typeof aPlainLink>>['module']

beforeEach(async () => {
  ;({ connection, module } = await aPlainLink())
})

/** Has the module answer what it gets, each given as "command: 01 04": with replies, or with data before the reply. */
function answer(answers: Record<string, { data?: string[]; reply: string }>): void {
  module.takes = line => {
    const { data = [], reply } = answers[line] ?? {}
    for (const part of data) module.says(bytes(part), 'data')
    if (reply) module.says(bytes(reply), 'command')
  }
}

/** So many bytes of "a" as the log of the module shows them. */
const as = (count: number) => Array(count).fill('61').join(' ')

test('writes a file to an old module, which has to erase it first', async () => {
  module.says('WRITE_LOCK_GRANTED;')
  answer({
    'command: 01 04': { reply: '01 04 00' },
    [`data: ${as(12)}`]: { reply: '01 05 00' },
    [`data: ${as(8)}`]: { reply: '01 05 00' },
    'data: 41 2D 31': { reply: '01 06 00' },
  })
  const file = new Uint8Array(520).fill(0x61)
  await connection.takeTicket(ticket => connection.fileWrite(ticket, 1, file, 'A-1'))
  expect(module.sent).toEqual([
    'command: 01 04',
    'command: 01 05 00 00 00 00 00 00 02 00',
    ...Array(25).fill(`data: ${as(20)}`),
    `data: ${as(12)}`,
    'command: 01 05 00 00 02 00 00 00 00 08',
    `data: ${as(8)}`,
    'command: 01 06 48 96 4A 4B 00 00 02 08',
    'data: 41 2D 31',
  ])
})

test('writes no more of a block once the lock is lost', async () => {
  const write = () => connection.takeTicket(ticket => connection.sendFileWriteBlock(ticket, 1, 0, new Uint8Array(60)))
  await expect(write()).rejects.toBe('WriteUnlocked')
  expect(module.sent).toEqual([])
  module.says('WRITE_LOCK_GRANTED;')
  module.takes = () => module.says('WRITE_UNLOCKED;')
  await expect(write()).rejects.toBe('WriteUnlocked')
  expect(module.sent.length).toBeLessThan(4)
  expect(vi.getTimerCount()).toBe(0)
})

test('reads a file', async () => {
  answer({
    // The check value of CRC-32, for the nine digits that follow.
    'command: 83 02': { reply: '83 02 00 CB F4 39 26 00 00 00 09' },
    'command: 83 01 00 00 00 00': { data: ['31 32 33 34 35 36', '37 38 39'], reply: '83 01 00' },
  })
  const file = await connection.takeTicket(ticket => connection.fileRead(ticket, 0x83))
  expect(file).toEqual(bytes('31 32 33 34 35 36 37 38 39'))
})

test('fills up a block of which the module has sent less, and drops what does not fit', async () => {
  answer({ 'command: 01 01 00 00 02 00': { data: ['01 02', '03 04 05', '06'], reply: '01 01 00' } })
  const told = vi.fn()
  connection.on('fileReadBlock', ({ args }) => told(args.bytes))
  await connection.takeTicket(ticket => connection.sendReadFileBlock(ticket, 1, 512, 4))
  await settle()
  expect(told.mock.calls).toEqual([[bytes('01 02 06 00')]])
})

test.each([
  ['01 03 00 41 2D 31 00', { fileId: 1, version: 'A-1' }],
  ['01 03 00 41 2D 31', { fileId: 1, version: 'A-1' }],
  ['01 03 04', new Error('failed [4]')],
])('reads the version of a file from %s', async (reply, result) => {
  answer({ 'command: 01 03': { reply } })
  const version = connection.takeTicket(ticket => connection.getFileVersion(ticket, 1))
  expect(await version.catch(error => error)).toEqual(result)
})

test('tells only a status when a command fails', () => {
  const told = vi.fn()
  connection.on('fileInfo', ({ args }) => told(args))
  module.says(bytes('01 02 04 00 00 00 01 00 00 00 01'), 'command')
  module.says(bytes('01 63 00'), 'command')
  expect(told.mock.calls).toStrictEqual([[{ fileId: 1, status: 'failed [4]' }]])
})

test('sends a text to a device on the network without waiting', async () => {
  await connection.tcpSend('10.0.0.7', 'hi')
  expect(module.sent).toEqual(['command: FF 08 00 00 00 0B', 'data: 31 30 2E 30 2E 30 2E 37 2C 68 69'])
})
