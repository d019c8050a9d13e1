import { beforeEach, expect, test, vi } from 'vitest'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import { settle } from '../settle'
import { anOpenLink } from './aLink'
import type { ScriptedModule } from './ScriptedModule'

const READ = '01: 2A 20 00 02 09 02'
const ENTRY = 'C0 01 02 03 04 05 02 00 00 00 00 00 00 00 00 00'
const entry = (badPinCount: number) => ({
  macAddress: [0xc0, 1, 2, 3, 4, 5],
  badPinCount,
  secsSinceFirstBadPin: 0,
  secsSinceLastBadPin: 0,
})

let connection: BleConnection
let module: ScriptedModule
const counts = () => connection._authenticationLog.map(({ badPinCount }) => badPinCount)

beforeEach(async () => {
  ;({ connection, module } = await anOpenLink())
  module.answer({ [READ]: `2B 20 00 02 09 02 00 02 10 00 ${ENTRY} 01 02 10 00 ${ENTRY}` })
  await connection.takeTicket(ticket => connection.getAuthenticationLog(ticket))
})

test('keeps the log up to date', () => {
  connection._handleAuthenticationLogUpdated(0, entry(7))
  connection._handleAuthenticationLogUpdated(2, entry(8))
  expect(counts()).toEqual([7, 2, 8])
  expect(module.received).toEqual([READ])
})

test('reads it anew where entries are missing, and outlives a failure', async () => {
  connection._handleAuthenticationLogUpdated(0, entry(7))
  connection._handleAuthenticationLogUpdated(5, entry(8))
  await settle()
  expect(counts()).toEqual([2, 2])
  module.answer({})
  connection._handleAuthenticationLogUpdated(5, entry(8))
  await vi.advanceTimersByTimeAsync(10_000)
  expect(counts()).toEqual([2, 2])
  expect(module.received).toEqual([READ, READ, READ])
})

test('is empty once the module has cleared it', async () => {
  const clear = () => connection.takeTicket(ticket => connection.clearAuthenticationLog(ticket))
  const failed = expect(clear()).rejects.toBe('Timeout')
  await vi.advanceTimersByTimeAsync(10_000)
  await failed
  expect(counts()).toEqual([2, 2])
  module.answer({ '01: 28 20': '29 20' })
  await clear()
  expect(counts()).toEqual([])
})
