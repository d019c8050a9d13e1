/*
 * Checks how the connection reads and writes the Ethernet settings, against a scripted module that
 * answers known requests with fixed bytes. Both operations run within a ticket from takeTicket.
 * Writing sends the priority and the addresses as two separate messages, and the result is built
 * from what the module reports back.
 */
import { beforeEach, expect, test } from 'vitest'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import { anOpenLink } from '../BLE/aLink'
import type { ScriptedModule } from '../BLE/ScriptedModule'

const settings = {
  dhcp: false,
  ipaddress: '10.0.0.2',
  gateway: '10.0.0.1',
  netmask: '255.0.0.0',
  preferEthernet: true,
}
const SET_PRIORITY = '02: 00 00 7F 00 01'
/**
 * After the DHCP byte come address, gateway and netmask with four bytes each, in the order they
 * are written: 0A 00 00 02 is 10.0.0.2.
 */
const SET_CONFIGURATION = '02: 00 00 02 01 00 0A 00 00 02 0A 00 00 01 FF 00 00 00'
/**
 * The same addresses as in the settings, under the names that the results use.
 */
const addresses = { staticIpAddress: '10.0.0.2', staticGateway: '10.0.0.1', staticSubnetMask: '255.0.0.0' }

let connection: BleConnection
let module: ScriptedModule

beforeEach(async () => {
  ;({ connection, module } = await anOpenLink())
})

test('reads the settings of the port', async () => {
  module.answer({
    '02: 0A 20 83': '0B 20 83 00 06 00 00 00 20 AF BB 2B',
    '02: 08 20 83 00 00 00 00': '09 20 83 00 0A 0B 0C 0D 0E 0F',
    '02: 01 00 02 01': '21 20 02 01 01 00 0A 00 00 02 0A 00 00 01 FF 00 00 00 C0 A8 01 32 C0 A8 01 01 FF FF FF 00',
    '02: 01 00 7F 00': '21 20 7F 00 01',
  })
  expect(await connection.takeTicket(ticket => connection.getEthernetSettings(ticket))).toEqual({
    macAddress: '0A:0B:0C:0D:0E:0F',
    dhcp: true,
    dynamicIpAddress: '192.168.1.50',
    dynamicGateway: '192.168.1.1',
    dynamicSubnetMask: '255.255.255.0',
    ...addresses,
    preferEthernet: true,
  })
})

const set = (changed = {}) =>
  connection.takeTicket(ticket => connection.setEthernetSettings(ticket, { ...settings, ...changed }))

test.each([
  ['09 00 7F 00 00 00', false],
  ['09 00 7F 00', true],
])('writes the settings and tells what the module made of them: %s', async (notice, preferEthernet) => {
  module.answer({
    [SET_PRIORITY]: notice,
    [SET_CONFIGURATION]: '09 00 02 01 00 00 0A 00 00 02 0A 00 00 01 FF 00 00 00',
  })
  // True was asked for in both rows. The first notice ends in 00, and the result follows the
  // module with false; the second has no such byte, and the result stays true.
  expect(await set()).toEqual({ preferEthernet, error: false, dhcp: false, ...addresses })
})

test('fails with what the module has when it refuses the addresses', async () => {
  module.answer({
    [SET_PRIORITY]: '09 00 7F 00 00 01',
    [SET_CONFIGURATION]: '09 00 02 01 01 00 0A 00 00 02 0A 00 00 01 FF 00 00 00',
  })
  // The refusal is the 01 after the message number in the second notice. The promise is rejected
  // with the settings themselves, not with an Error, so a caller can show what is in force.
  await expect(set()).rejects.toEqual({ error: true, dhcp: false, ...addresses })
})

test.each([
  { netmask: undefined },
  { ipaddress: '10.0.0' },
  { ipaddress: '10.0.0.2.1' },
  { gateway: '10.0.0.256' },
  { gateway: '10.0.0.x' },
  { netmask: '255..0.0' },
])('sends nothing when an address is none: %o', async changed => {
  await expect(set(changed)).rejects.toEqual(new Error('Invalid Ethernet Settings'))
  // All addresses are checked before the first message, so not even the priority is changed when
  // one of them is bad.
  expect(module.received).toEqual([])
})
