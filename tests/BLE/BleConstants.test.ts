/*
 * Holds tables of constants to rules that tie them together: an identifier to its reversed form,
 * lock types to their lookups, and property lists to the ids at chosen positions, where an entry
 * left out or doubled would shift what follows.
 */
import { expect, test } from 'vitest'
import { BleConstants, writeLockTypeFromId, writeLockTypeFromName } from '../../classes/BLE/BleConstants'

test('raw advertising data has the bytes of the advertised service in reverse', () => {
  const { halvornServiceAdvForward, halvornServiceAdvReversed } = BleConstants
  const bytes = Buffer.from(halvornServiceAdvForward.replaceAll('-', ''), 'hex').reverse()
  expect(bytes.toString('hex').toUpperCase()).toBe(halvornServiceAdvReversed)
})

test('a lock type is the one entry with its id and name', () => {
  const { AV_DATA, CONFIG } = BleConstants.WRITE_LOCK_TYPE
  expect([writeLockTypeFromId(3), writeLockTypeFromName('conf')]).toEqual([AV_DATA, CONFIG])
  // toEqual above would accept a copy; toBe demands the very entry of the table.
  expect(writeLockTypeFromId(3)).toBe(AV_DATA)
  // Unknown ids and a name in the wrong case give null, not an error.
  expect([writeLockTypeFromId(0), writeLockTypeFromId(6), writeLockTypeFromName('CONF')]).toEqual([null, null, null])
})

test('the last slots have the last ids', () => {
  expect(BleConstants.MESSAGE_IO_NRF_PROPERTY_AUTHENTICATION_LOG.at(-1)).toBe(0x0209)
  expect(BleConstants.MESSAGE_IO_STM_PROPERTY_PAIRED_DEVICE.at(-1)).toBe(0x0089)
  expect(BleConstants.MESSAGE_IO_STM_PROPERTY_ETHERNET_DEVICE.at(-1)).toBe(0x008e)
  expect(BleConstants.MESSAGE_IO_ESP_WIFI_PROPERTY_WIFI_CONFIG[20]).toBe(0x0023)
})
