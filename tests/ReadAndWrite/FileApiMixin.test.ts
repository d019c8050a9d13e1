/*
 * Checks file transfer and write locks over a simulated BLE link. A file goes out in blocks of up
 * to 512 bytes, each acknowledged by the module, and ends with a message that holds length, CRC
 * and version; reading asks for length and CRC first and then for the blocks. The tests script the
 * module through its takes hook or fixed answers, and move fake timers by hand to reach timeouts
 * and the middle of a block. Operations run within a ticket, which has to come back even after a
 * failure.
 */
import { crc32 } from 'node:zlib'
import { beforeEach, expect, test, vi } from 'vitest'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import { BleConstants } from '../../classes/BLE/BleConstants'
import type { Ticket } from '../../classes/ReadAndWrite/TicketDispenser'
import type { MemoryBle } from '../../platform/memoryBle'
import { anOpenLink } from '../BLE/aLink'
import type { ScriptedModule } from '../BLE/ScriptedModule'
import { bytes } from '../bytes'

const { CONFIG, AV_DATA } = BleConstants.WRITE_LOCK_TYPE

let connection: BleConnection
let module: ScriptedModule
let ble: MemoryBle

beforeEach(async () => {
  ;({ connection, module, ble } = await anOpenLink())
})

/** The bytes of a file whose blocks all differ. */
const aFile = (length: number) => Array.from({ length }, (_, i) => i % 251)

/** Acknowledges every block, and the end of the file. */
function takeFile(): void {
  // An answer has the type of its request plus one, so 10 is answered by 11 and 12 by 13, and the
  // last 0 reports success.
  module.takes = (_, [type, , fileId]) => module.send(2, [type + 1, 0x20, fileId, 0])
}

test('writes a file in blocks', async () => {
  takeFile()
  const file = Uint8Array.from(aFile(1300))
  const steps: unknown[] = []
  const written = await connection.takeTicket(ticket =>
    connection.fileWrite(ticket, 1, file, 'A-1', ({ written, totalWritten, fileSize }) =>
      steps.push([written, totalWritten, fileSize]),
    ),
  )
  expect(written).toEqual({ fileId: 1 })
  // 1300 bytes make blocks of 512, 512 and 276, each led by 7 bytes that end in the offset, low
  // byte first: 00 02 00 00 is 512. The last message has 11 bytes, among them the length 14 05 00
  // 00 (1300), and then the 3 characters of A-1. The extra 1 is the prefix in front of each
  // message.
  expect(module.received.map(message => [message.slice(0, 24), message.split(' ').length])).toEqual([
    ['02: 10 20 01 00 00 00 00', 1 + 7 + 512],
    ['02: 10 20 01 00 02 00 00', 1 + 7 + 512],
    ['02: 10 20 01 00 04 00 00', 1 + 7 + 276],
    ['02: 12 20 01 14 05 00 00', 1 + 11 + 3],
  ])
  const blocks = module.received.slice(0, 3).map(message => message.slice(24))
  expect(bytes(blocks.join())).toEqual(file)
  // Progress is reported once before the first block, with nothing written yet, and then after
  // each block.
  expect(steps).toEqual([
    [0, 0, 1300],
    [512, 512, 1300],
    [512, 1024, 1300],
    [276, 1300, 1300],
  ])
})

test.each([
  ['', ['02: 12 20 86 00 00 00 00 00 00 00 00 37']],
  // The check value of CRC-32.
  [
    '31 32 33 34 35 36 37 38 39',
    ['02: 10 20 86 00 00 00 00 31 32 33 34 35 36 37 38 39', '02: 12 20 86 09 00 00 00 26 39 F4 CB 37'],
  ],
])('ends the file "%s" with its length and CRC', async (file, messages) => {
  takeFile()
  const content = file ? bytes(file) : new Uint8Array()
  await connection.takeTicket(ticket => connection.fileWrite(ticket, 0x86, content, '7'))
  expect(module.received).toEqual(messages)
})

/** Holds a file whose CRC it gives as `crc`. */
function keepFile(file: Buffer, crc = crc32(file)): void {
  module.takes = (_, message) => {
    // 0x0a asks for the length and CRC, which go at 4 and 8 of the answer. Any other message is
    // taken for a request of a block, with its offset at 3.
    if (message[0] === 0x0a) {
      const info = Buffer.from([0x0b, 0x20, message[2], 0, 0, 0, 0, 0, 0, 0, 0, 0])
      info.writeUInt32LE(file.length, 4)
      info.writeUInt32LE(crc, 8)
      module.send(2, info)
    } else {
      const offset = message.readUInt32LE(3)
      module.send(2, [0x09, 0x20, message[2], 0, ...file.subarray(offset, offset + 512)])
    }
  }
}

test('reads a file in blocks', async () => {
  const file = Buffer.from(aFile(1000))
  keepFile(file)
  const read = await connection.takeTicket(ticket => connection.fileRead(ticket, 0x86))
  expect(Buffer.from(read).equals(file)).toBe(true)
  // One request for length and CRC, then two for the blocks of 512 and 488 bytes.
  expect(module.received).toHaveLength(3)
})

test('a frame does not wait until a block is answered, and never gets inside one', async () => {
  const frame = { id: '0x19FEDB00', ext: true as const, data: ['0x01'] }
  const sendFrame = () => void connection.takeTicket(ticket => connection.sendCAN(ticket, frame), true)
  const { written } = ble
  let packets = 0
  ble.written = (characteristic, packet) => {
    written(characteristic, packet)
    // The fifth packet is still within the first block, so this frame has to wait for the rest of
    // it.
    if (++packets === 5) sendFrame()
  }
  // The module never answers the block here, so the write stays open and its later failure is of
  // no interest.
  connection.takeTicket(ticket => connection.fileWrite(ticket, 1, new Uint8Array(1000), '7')).catch(() => {})
  await vi.advanceTimersByTimeAsync(1)
  // Now the block is out but not acknowledged, and this frame goes at once.
  sendFrame()
  await vi.advanceTimersByTimeAsync(1)
  expect(module.received.map(message => message.slice(0, 9))).toEqual(['02: 10 20', '02: 03 20', '02: 03 20'])
})

const write = (ticket: Ticket) => connection.fileWrite(ticket, 1, new Uint8Array(600), 'A-1')
const read = (ticket: Ticket) => connection.fileRead(ticket, 1)
/**
 * Long enough for every timeout that these operations may wait for.
 */
const silence = () => vi.advanceTimersByTime(24_000)

test.each<[string, (ticket: Ticket) => Promise<unknown>, () => void, unknown]>([
  ['a block is refused', write, () => module.send(2, bytes('11 20 01 02')), 'File wrote block failed [2]'],
  ['the lock is lost', write, () => module.send(2, bytes('17 20 01 00')), 'WriteUnlocked'],
  ['a block is not answered', write, silence, 'Timeout'],
  ['the link is lost', write, () => ble.loseLink(), 'Disconnected'],
  ['the file does not exist', read, () => module.send(2, bytes('0B 20 01 04')), new Error('file does not exist')],
  [
    'the length is damaged',
    read,
    () => module.send(2, bytes('0B 20 01 00 FF FF FF FF 00 00 00 00')),
    new Error('File read failed: length'),
  ],
  ['nobody answers', read, silence, new Error('Timeout')],
])('leaves nothing behind when %s', async (_, operation, happens, reason) => {
  // Both spies are set before the operation, so that each listener it adds can be matched with its
  // removal.
  const [heard, unheard] = [vi.spyOn(connection, 'on'), vi.spyOn(connection, 'off')]
  const failed = expect(connection.takeTicket(operation)).rejects.toEqual(reason)
  await vi.advanceTimersByTimeAsync(1)
  // The file of 600 bytes needs two blocks, but the second may not go before the first is
  // acknowledged.
  expect(module.received).toHaveLength(1)
  happens()
  await vi.advanceTimersByTimeAsync(500)
  await failed
  expect(vi.getTimerCount()).toBe(0)
  expect(unheard.mock.calls).toEqual(heard.mock.calls)
  // A ticket that was not given back would keep this one waiting for good.
  expect(await connection.takeTicket(async () => 'next')).toBe('next')
})

test('a block that cannot be written fails the file', async () => {
  ble.faults.write = { error: 'write' }
  await expect(connection.takeTicket(write)).rejects.toThrow('write')
  expect(module.received).toEqual([])
})

test('a link that is lost in the middle of a block fails the file', async () => {
  const { written } = ble
  let packets = 0
  ble.written = (characteristic, packet) => {
    // The fault is set before the packet is passed on, so the fifth packet itself is never
    // confirmed and the write hangs until the link is lost.
    if (++packets === 5) ble.faults.write = 'silence'
    written(characteristic, packet)
  }
  const failed = expect(connection.takeTicket(write)).rejects.toThrow('disconnected')
  await vi.advanceTimersByTimeAsync(1)
  expect(packets).toBe(5)
  ble.loseLink()
  await vi.advanceTimersByTimeAsync(500)
  await failed
  expect(vi.getTimerCount()).toBe(0)
})

test('a lock that is lost in the middle of a block does not cut it short', async () => {
  const { written } = ble
  let packets = 0
  ble.written = (characteristic, packet) => {
    written(characteristic, packet)
    // The module reports the lost lock once the fifth packet is through, while the rest of the
    // block is still to come.
    if (++packets === 5) module.send(2, bytes('17 20 01 00'))
  }
  await expect(connection.takeTicket(write)).rejects.toBe('WriteUnlocked')
  await connection.takeTicket(ticket => connection.sendGetPin(ticket))
  await vi.advanceTimersByTimeAsync(1)
  // The pin request arrives as a message of its own, which shows that the block before it was sent
  // to its end. No second block follows, since the lock is gone.
  expect(module.received.map(message => message.slice(0, 9))).toEqual(['02: 10 20', '02: 01 00'])
  expect(connection.isConnected).toBe(true)
})

test('a file with a wrong CRC is no file', async () => {
  // The blocks arrive complete, but the announced CRC of 1 does not match 600 zero bytes.
  keepFile(Buffer.alloc(600), 1)
  await expect(connection.takeTicket(read)).rejects.toEqual(new Error('File read failed: crc'))
})

// Only 02 grants the lock. 01 and 00 reject the request, each with its own reason.
test.each([
  ['02', undefined],
  ['01', 'WriteLocked'],
  ['00', 'WriteUnlocked'],
])('asks for a lock, which the module answers with %s', async (status, reason) => {
  module.answer({ '02: 14 20 01': `15 20 01 ${status}` })
  const lock = connection.takeTicket(ticket => connection.acquireWriteLock(ticket, CONFIG))
  expect(await lock.catch(reason => reason)).toBe(reason)
})

test('releases a lock that the module may have granted without saying so', async () => {
  const lock = expect(connection.takeTicket(ticket => connection.acquireWriteLock(ticket, CONFIG)))
  await Promise.all([lock.rejects.toBe('Timeout'), vi.advanceTimersByTimeAsync(4001)])
  // The second message gives the lock back after the timeout, as the module may hold it for this
  // client although its answer never came.
  expect(module.received).toEqual(['02: 14 20 01', '02: 16 20 01'])
})

test('releases the lock that was granted, whatever was asked for', async () => {
  module.answer({ '02: 14 20 03': '15 20 01 02', '02: 16 20 01': '17 20 01 00' })
  await connection.takeTicket(async ticket => {
    // Lock 03 was asked for, and the module granted 01. The request fails, but the connection has
    // to remember 01 as the one it holds.
    await expect(connection.acquireWriteLock(ticket, AV_DATA)).rejects.toBe('Acquired wrong lock type: conf')
    await connection.releaseWriteLock(ticket)
    // The first release has settled the matter, so this one sends nothing.
    await connection.releaseWriteLock(ticket)
  })
  expect(module.received).toEqual(['02: 14 20 03', '02: 16 20 01'])
})

test('gives back a lock that is granted once nobody waits for it any more', async () => {
  module.answer({ '02: 14 20 03': '15 20 03 01', '02: 16 20 03': '17 20 03 00' })
  await connection.takeTicket(async ticket => {
    await expect(connection.acquireWriteLock(ticket, AV_DATA)).rejects.toBe('WriteLocked')
    await connection.releaseWriteLock(ticket)
  })
  // The lock is granted after the ticket has ended. The connection has to answer by itself with a
  // release, or the module would keep a lock that nobody uses.
  module.send(2, bytes('15 20 03 02'))
  await vi.advanceTimersByTimeAsync(1)
  expect(module.received).toEqual(['02: 14 20 03', '02: 16 20 03'])
  expect(connection.writeLocked).toBe(false)
})
