/*
 * Takes a phone through a module whose slots are all taken: the right PIN leads to tooManyDevices,
 * slot 3 is emptied over the same link, and the newcomer ends up in it.
 */
import { expect, test, vi } from 'vitest'
import { aCoach, eventually } from '../simulator/aCoach'

test('a phone without a slot removes another one over its open link, and comes in', async () => {
  const { panel, module } = await aCoach()
  const { SocketSvc, Settings, backendSvc, bleSocketSvc } = panel
  module.phones.fill()
  bleSocketSvc.bleAuthenticatePin(module.guard.pin)
  await eventually(() => expect(bleSocketSvc.tooManyDevices).toBe(true))

  const listed = vi.fn()
  SocketSvc.on('pairedDevices', listed)
  backendSvc.setRemovingDevices(true)
  SocketSvc.emit('getPairedDevices', {})
  SocketSvc.emit('removePairedDevice', 3)
  // One list answers the question, the other follows the removal.
  await eventually(() => expect(listed).toHaveBeenCalledTimes(2))
  expect(module.phones.slots[3]).toBeUndefined()
  backendSvc.setRemovingDevices(false)
  await eventually(() => expect(bleSocketSvc.isReady).toBe(true))
  expect(module.phones.slots[3]?.guid).toBe(Settings.deviceUUIDKey)
})
