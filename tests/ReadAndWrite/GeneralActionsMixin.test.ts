/*
 * Sends requests over an opened link to a scripted module and checks the bytes that go out, the
 * value made of the reply and what is left running afterwards. A connection, its module and the
 * BLE layer beneath them are set up anew for each test, so scripted answers do not carry over.
 * Operations run inside takeTicket, which hands them the ticket that they pass on to the
 * connection. Time moves only when a test advances it, so the timer checks need vitest's fake
 * timers to be active.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import type { Ticket } from '../../classes/ReadAndWrite/TicketDispenser'
import type { MemoryBle } from '../../platform/memoryBle'
import { anOpenLink } from '../BLE/aLink'
import type { ScriptedModule } from '../BLE/ScriptedModule'
import { bytes } from '../bytes'

let connection: BleConnection
let module: ScriptedModule
let ble: MemoryBle

beforeEach(async () => {
  ;({ connection, module, ble } = await anOpenLink())
})

type Operation = (ticket: Ticket) => Promise<unknown>

// A row holds a name, the operation, the request expected, the scripted reply and the result. The
// number before the colon is the one that module.send takes first. Numbers travel with the low
// byte first: 0x0181 goes out as 81 01, and 0x1FEF3 as F3 FE 01. Texts are ASCII, so 33 2E 31
// behind a head of four bytes reads as 3.1. The registration puts the lengths 03 02 before the
// bytes of "Pad" and "G1".
test.each<[string, Operation, string, string, unknown]>([
  ['BLE version', ticket => connection.getBleVersion(ticket), '01: 01 00 00 01', '21 20 00 01 33 2E 31', '3.1'],
  ['controller version', ticket => connection.getStmVersion(ticket), '02: 01 00 00 01', '21 20 00 01 32 2E 31', '2.1'],
  ['Wi-Fi version', ticket => connection.getWifiVersion(ticket), '03: 01 00 00 01', '21 20 00 01 31 2E 31', '1.1'],
  ['hardware version', ticket => connection.getHwVersion(ticket), '02: 01 00 05 01', '21 20 05 01 31 2E 32', '1.2'],
  ['PIN', ticket => connection.getPin(ticket), '02: 01 00 01 01', '21 20 01 01 30 31', '01'],
  [
    'start of a repeated frame',
    ticket => connection.startIntervalMessage(ticket, 0x0181, [1, 1]),
    '02: 00 00 81 01 01 01',
    '09 00 81 01 00 01 01',
    bytes('09 00 81 01 00 01 01'),
  ],
  [
    'end of a repeated frame',
    ticket => connection.stopIntervalMessage(ticket, 0x0181, [1, 5]),
    '02: 00 00 81 01 01 05',
    '09 00 81 01 00 01 05',
    bytes('09 00 81 01 00 01 05'),
  ],
  [
    'repeated frame',
    ticket => connection.getParamater(ticket, 0x0180),
    '02: 01 00 80 01',
    '21 20 80 01',
    bytes('21 20 80 01'),
  ],
  [
    'server connection',
    ticket => connection.getServerConnectionStatus(ticket),
    '02: 0A 00',
    '0A 00 01 01',
    { status: 'connected', transport: 'wifi' },
  ],
  [
    'registration',
    ticket => connection.registerGuid(ticket, 'Pad', 'G1'),
    '02: 0B 00 03 02 50 61 64 47 31',
    '22 20 04',
    { status: 'success' },
  ],
  [
    'state of a DGN',
    ticket => connection.getCurrentStateByDgn(ticket, '0x1FEF3'),
    '02: 24 20 F3 FE 01',
    '06 20',
    undefined,
  ],
])('%s', async (_, operation, request, reply, result) => {
  // The reply is keyed by the exact request, so this one line checks the outgoing bytes as well as
  // the decoding.
  module.answer({ [request]: reply })
  expect(await connection.takeTicket(operation)).toEqual(result)
  // A timer still pending here would be a timeout that outlived its operation.
  expect(vi.getTimerCount()).toBe(0)
})

// The PIN 1234 goes out as 30 30 31 32 33 34, filled up with zeros to six digits. The fifth byte
// of the reply decides: 01 rejects with "failed [1]", 00 resolves without a value.
test('a PIN that the module refuses is not set', async () => {
  module.answer({ '02: 00 00 01 01 30 30 31 32 33 34': '09 00 01 01 01 30 30 31 32 33 34' })
  await expect(connection.takeTicket(ticket => connection.setPin(ticket, '1234'))).rejects.toBe('failed [1]')
  module.answer({ '02: 00 00 01 01 30 30 31 32 33 34': '09 00 01 01 00 30 30 31 32 33 34' })
  expect(await connection.takeTicket(ticket => connection.setPin(ticket, '1234'))).toBeUndefined()
})

// The third byte of the reply is the outcome. Here 01 rejects with a status object, where 04 in
// the table above means success.
test('a phone that finds no room is told so', async () => {
  module.answer({ '02: 0B 00 01 01 41 42': '22 20 01' })
  const registration = connection.takeTicket(ticket => connection.registerGuid(ticket, 'A', 'B'))
  await expect(registration).rejects.toEqual({ status: 'failed [1]' })
})

test('the replies to frames that are repeated at the same time are told apart', async () => {
  const ends: number[] = []
  for (const place of [0x0180, 0x0181]) {
    // Both requests are urgent, so they can be under way together. The one for 0x0180 gets no
    // answer, and its empty handler keeps a later rejection from going unhandled.
    connection
      .takeTicket(ticket => connection.stopIntervalMessage(ticket, place, [1, 5]), true)
      .then(
        () => ends.push(place),
        () => {},
      )
  }
  await vi.advanceTimersByTimeAsync(1)
  // The bytes 81 01 name 0x0181, so this reply may settle only the second request.
  module.send(2, bytes('09 00 81 01 00 01 05'))
  await vi.advanceTimersByTimeAsync(1)
  expect(ends).toEqual([0x0181])
})

test('lists the IR gateways in the order of their slots', async () => {
  module.answer({
    '02: 01 00 8A 00': '21 20 8A 00 00 00 00 00',
    '02: 01 00 8B 00': '21 20 8B 00 0A 00 00 07',
    '02: 01 00 8C 00': '21 20 8C 00 00 00 00 00',
    '02: 01 00 8D 00': '21 20 8D 00 0A 00 00 03',
    '02: 01 00 8E 00': '21 20 8E 00 00 00 00 00',
  })
  const list = await connection.takeTicket(ticket => connection.getGlobalCacheDeviceList(ticket))
  expect(list).toEqual(['10.0.0.7', '10.0.0.3'])
})

test('has the state replayed until all of it is there', async () => {
  module.answer({ '02: 05 20': '06 20' })
  // Two refusals and then a consent make three requests in total, the first one included.
  const complete = vi.fn().mockReturnValueOnce(false).mockReturnValueOnce(false).mockReturnValue(true)
  const replay = connection.takeTicket(ticket => connection.getCurrentState(ticket, complete))
  // A repeat within the first 249 ms would be too early, as the module needs time to send its
  // state.
  await vi.advanceTimersByTimeAsync(249)
  expect(module.received).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(2000)
  await replay
  expect(module.received).toEqual(['02: 05 20', '02: 05 20', '02: 05 20'])
  expect(vi.getTimerCount()).toBe(0)
})

test('what another phone has caused does not cut a request short', async () => {
  const { written } = ble
  // The hook works for one packet only: it puts the original function back, passes the packet on,
  // and then has the module speak before the next packet can be prepared in a later task. That
  // message looks just like the answer to the request still going out.
  ble.written = (characteristic, packet) => {
    ble.written = written
    written(characteristic, packet)
    queueMicrotask(() => module.send(2, bytes('09 00 81 01 00 01 01')))
  }
  // With its head of four bytes the request is 21 bytes long, one more than a BLE write carries at
  // the default MTU.
  const frame = Array(17).fill(1)
  await connection.takeTicket(ticket => connection.startIntervalMessage(ticket, 0x0181, frame))
  await connection.takeTicket(ticket => connection.sendGetPin(ticket))
  await vi.advanceTimersByTimeAsync(1)
  expect(module.received).toEqual([`02: 00 00 81 01${' 01'.repeat(17)}`, '02: 01 00 01 01'])
  expect(connection.isConnected).toBe(true)
})

test('gives up on a state that never is complete', async () => {
  module.answer({ '02: 05 20': ['06 20', '06 20'] })
  const replay = connection.takeTicket(ticket => connection.getCurrentState(ticket, () => false))
  // The expectation is attached before time advances, so the rejection already has a handler when
  // it comes.
  const failed = expect(replay).rejects.toBe('Timeout')
  await vi.advanceTimersByTimeAsync(10_000)
  await failed
  expect(vi.getTimerCount()).toBe(0)
})
