/*
 * Runs the operations meant for the first modules against a simulated coach with an older module.
 * The helper waits for a ready connection and then mixes those operations into it, so the tests
 * call them like the usual ones. Ethernet settings are read back through the same connection to
 * prove that a write took effect.
 */
import { expect, test, vi } from 'vitest'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import { firstGeneration } from '../../classes/ReadAndWrite/firstGeneration'
import { aSimulatedCoach, eventually } from '../simulator/aSimulatedCoach'

/** A connection to an older module, with the operations for the first ones. */
async function aConnection() {
  const { panel, module } = aSimulatedCoach({ plain: true })
  const { bleSocketSvc } = panel
  // The connection is taken only once the socket is ready, because the mixins below change that
  // one object and not its class.
  await eventually(() => expect(bleSocketSvc.isReady).toBe(true))
  const connection = bleSocketSvc.connection as BleConnection
  firstGeneration.GeneralActionsMixin.mixin(connection)
  firstGeneration.EthernetApiMixin.mixin(connection)
  return { module, connection }
}

const addresses = { ipaddress: '10.0.0.2', gateway: '10.0.0.1', netmask: '255.0.0.0' }

test('the first modules keep their Ethernet settings in a file', async () => {
  const { module, connection } = await aConnection()
  const read = () => connection.takeTicket<unknown>(ticket => connection.getEthernetSettings(ticket))
  const macaddress = '02:7a:11:00:20:27'
  const before = { ipaddress: '192.168.1.50', gateway: '192.168.1.1', netmask: '255.255.255.0' }
  expect(await read()).toEqual({ macaddress, ...before, preferEthernet: false })

  const settings = { ...addresses, preferEthernet: true, dhcp: false }
  const written = vi.fn()
  connection.takeTicket(ticket => connection.setEthernetSettings(ticket, settings)).then(written)
  await vi.advanceTimersByTimeAsync(6900)
  // After 6.9 seconds no lock is in place, yet the caller has not been told of success. The write
  // counts as done only later.
  expect([module.files.lock, written.mock.calls.length]).toEqual([undefined, 0])
  await eventually(() => expect(written).toHaveBeenCalledOnce())
  expect(await read()).toEqual({ macaddress, ...addresses, preferEthernet: true })
})

test('an address that is none changes nothing', async () => {
  const { module, connection } = await aConnection()
  // The last part of the gateway, 300, is beyond 255. The whole set is refused, so the preference
  // for Ethernet, though valid in itself, stays at 0.
  const settings = { ...addresses, gateway: '10.0.0.300', preferEthernet: true, dhcp: false }
  const written = connection.takeTicket(ticket => connection.setEthernetSettings(ticket, settings))
  await expect(written).rejects.toThrow('Invalid Ethernet Settings')
  expect(module.ethernet.isPreferred).toBe(0)
})

test('the first modules answer within a second, or not at all', async () => {
  const { module, connection } = await aConnection()
  // The module stops answering, so only the timeout can end the request.
  module.ignore()
  const failed = vi.fn()
  connection.takeTicket(ticket => connection.getStmVersion(ticket)).catch(failed)
  await vi.advanceTimersByTimeAsync(900)
  expect(failed).not.toHaveBeenCalled()
  // The limit lies between 900 and 1100 ms, and it may reject only once.
  await vi.advanceTimersByTimeAsync(200)
  expect(failed).toHaveBeenCalledExactlyOnceWith('Timeout')
})
