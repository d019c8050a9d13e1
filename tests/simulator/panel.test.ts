/*
 * Follows a panel through its life with a module: loading the configuration, switching a light,
 * losing the link, pairing when no slot is free, and learning of faults from afar. The module and
 * the coach are disturbed directly, and the tests then wait for the panel to recover by itself,
 * looking at the state of its services rather than at a screen.
 */
import { expect, test, vi } from 'vitest'
import { aSimulatedCoach, eventually } from './aSimulatedCoach'

test('a panel loads the configuration from the module, and follows the coach', async () => {
  const { panel, coach, module } = aSimulatedCoach()
  await eventually(() => expect(panel.SocketSvc.configDataReady).toBe(true))
  const { frontCeilingLight } = panel.lightSvc.lights
  panel.dgnSvc.configCan('frontCeilingLight', 'pressRelease')
  await eventually(() => expect(frontCeilingLight).toMatchObject({ state: true, value: 100 }))
  // The toggle for light 01 has FB as level and 05 as command, and FF fills it up to eight bytes.
  expect(module.commands.at(-1)).toBe('1FEDB 01 FF FB 05 FF 00 FF FF')
  // Here the coach changes the light without a command from the panel, which has to learn it from
  // the status on the bus.
  coach.light('front ceiling', 40)
  await eventually(() => expect(frontCeilingLight).toMatchObject({ state: true, value: 40 }))
})

test('a panel connects again by itself when the link is lost in mid-sync, and when the coach comes back', async () => {
  const { panel, module } = aSimulatedCoach()
  const { bleSocketSvc } = panel
  module.dropLink(8)
  // This needs console.log to be a mock, which the test does not see to itself.
  await eventually(() => expect(console.log).toHaveBeenCalledWith(`Link lost: ${module.address}`))
  // Shows that the link went before the sync was complete; otherwise this would only be an
  // ordinary new connection.
  expect(bleSocketSvc.isSynced).toBe(false)
  await eventually(() => expect(bleSocketSvc.isReady).toBe(true))

  module.setReach(false)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(bleSocketSvc.isReady).toBe(false)
  module.setReach(true)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(bleSocketSvc.isReady).toBe(true)
})

test('a phone without a slot removes another one over its open link, and comes in', async () => {
  const { panel, module } = aSimulatedCoach()
  const { SocketSvc, Settings, backendSvc, bleSocketSvc } = panel
  // The slots are filled before the clock moves on, so the panel finds no room when it first
  // connects.
  module.phones.fill()
  await eventually(() => expect(bleSocketSvc.tooManyDevices).toBe(true))
  // Also after a link that was lost, and one over which the module has said nothing.
  module.dropLink()
  module.ignore()
  await vi.advanceTimersByTimeAsync(20_000)

  const listed = vi.fn()
  SocketSvc.on('pairedDevices', listed)
  backendSvc.setRemovingDevices(true)
  SocketSvc.emit('getPairedDevices', {})
  SocketSvc.emit('removePairedDevice', 'guest-4')
  // The list comes twice: as the answer to the request, and again after the removal.
  await eventually(() => expect(listed).toHaveBeenCalledTimes(2))
  // Slots count from 0, so guest-4 had the one with index 3. The same slot goes to this phone
  // afterwards.
  expect(module.phones.slots[3]).toBeUndefined()
  backendSvc.setRemovingDevices(false)
  await eventually(() => expect(bleSocketSvc.isReady).toBe(true))
  expect(module.phones.slots[3]?.guid).toBe(Settings.deviceUUIDKey)
})

test('a panel away from the coach learns which of its devices fail, and that they are well again', async () => {
  const { panel, coach } = aSimulatedCoach()
  const { SocketSvc, backendSvc } = panel
  await eventually(() => expect(SocketSvc.isReady()).toBe(true))
  // The device fails while the panel is still near, and the switch follows at once, so the fault
  // has to show over the remote connection.
  coach.faults.fail('TANK_STATUS', 1)
  SocketSvc.switchConnection()
  // An error list without an entry for 0x48 counts as no faults.
  const faults = () => Object.values(backendSvc.errorList[0x48]?.ErrorList ?? {}).map(({ currentData }) => currentData)
  const fault = { DSA: 'Water/Waste Tank System', fmi: 'Failure not identifiable' }
  await eventually(() => expect(faults()).toEqual([expect.objectContaining(fault)]))
  coach.faults.mend()
  await eventually(() => expect(faults()).toEqual([]))
})
