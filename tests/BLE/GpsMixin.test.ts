/*
 * Fetches the location from a scripted module that answers one exact request with a status, JSON
 * or both.
 */
import { beforeEach, expect, test } from 'vitest'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import { anOpenLink } from './aLink'
import type { ScriptedModule } from './ScriptedModule'

let connection: BleConnection
let module: ScriptedModule

beforeEach(async () => {
  ;({ connection, module } = await anOpenLink())
})

test.each([
  ['the location', ['26 20 00', '27 20 7B 22 61 22 3A 31 7D'], { a: 1 }],
  ['the location alone', ['27 20 7B 22 61 22 3A 31 7D'], { a: 1 }],
  ['a refusal', ['26 20 04'], 'file does not exist'],
])('gets %s', async (_, replies, result) => {
  // After 25 20 come the lengths of username and password, 02 02, then "me" and "pw" as text.
  // Status 04 becomes the rejection reason.
  module.answer({ '02: 25 20 02 02 6D 65 70 77': replies })
  const location = connection.takeTicket(ticket =>
    connection.getGpsLocation(ticket, { username: 'me', password: 'pw' }),
  )
  expect(await location.catch(reason => reason)).toEqual(result)
})
