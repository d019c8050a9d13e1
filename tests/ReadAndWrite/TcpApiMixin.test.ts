/*
 * Queues texts for a TCP address while the link is busy and follows them out as module messages.
 * Texts queued together share one fate: they leave in order, or fail from the first that cannot be
 * sent.
 */
import { beforeEach, expect, test } from 'vitest'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import { anOpenLink } from '../BLE/aLink'
import type { ScriptedModule } from '../BLE/ScriptedModule'
import { settle } from '../settle'

let connection: BleConnection
let module: ScriptedModule

beforeEach(async () => {
  ;({ connection, module } = await anOpenLink())
})

test('texts that wait for the link leave together and in order', async () => {
  let free = () => {}
  // This turn holds the link until free is called, which gets its real function only once the turn
  // has begun.
  const transfer = connection.takeTicket(() => new Promise<void>(resolve => (free = resolve)))
  const sent = ['a', 'b', 'c'].map(text => connection.tcpSend('10.0.0.7', text))
  await settle()
  expect(module.received).toEqual([])
  free()
  // Waiting for the first text alone shows that the others leave without a turn of their own in
  // between.
  await Promise.all([transfer, sent[0]])
  await settle()
  expect(module.received).toEqual(['02: 18 20 0A 00 00 07 61', '02: 18 20 0A 00 00 07 62', '02: 18 20 0A 00 00 07 63'])
  expect(await Promise.all(sent)).toHaveLength(3)
})

test('what follows a text that cannot be sent is lost with it, and says so', async () => {
  const send = connection.sendTcpData
  // Only "b", byte 0x62, is refused. "c" then fails for the same reason without being sent, while
  // "d", queued later, goes out.
  connection.sendTcpData = (ticket, dest, bytes) =>
    bytes[0] === 0x62 ? Promise.reject('write') : send.call(connection, ticket, dest, bytes)
  const sent = ['a', 'b', 'c'].map(text => connection.tcpSend('10.0.0.7', text))
  expect(await Promise.allSettled(sent)).toMatchObject([
    { status: 'fulfilled' },
    { reason: 'write' },
    { reason: 'write' },
  ])
  await connection.tcpSend('10.0.0.7', 'd')
  await settle()
  expect(module.received).toEqual(['02: 18 20 0A 00 00 07 61', '02: 18 20 0A 00 00 07 64'])
})
