/*
 * Checks two things that the backend service keeps: that a refused phone retries after devices
 * were removed, and that the development mode is stored.
 */
import { expect, test, vi } from 'vitest'
import { aPanel } from '../panel'

test('a phone without a slot tries again once its owner has seen to the others', () => {
  const { backendSvc, bleSocketSvc } = aPanel()
  const retry = vi.spyOn(bleSocketSvc, 'retrySync').mockResolvedValue()
  bleSocketSvc.tooManyDevices = true
  backendSvc.setRemovingDevices(true)
  expect(retry).not.toHaveBeenCalled()
  backendSvc.setRemovingDevices(false)
  // Saying false twice must lead to one retry, not two.
  backendSvc.setRemovingDevices(false)
  expect(retry).toHaveBeenCalledOnce()
  expect(bleSocketSvc.tooManyDevices).toBe(false)
})

test.each([true, false])('the development mode %s is there after a restart', on => {
  const { backendSvc, platform } = aPanel()
  backendSvc.setDevMode(on)
  // A second panel on the same platform finds the same storage, as after a restart.
  const { backendSvc: restarted, configLoaderSvc } = aPanel({ platform })
  expect(configLoaderSvc).toBeDefined()
  expect(restarted.devMode).toBe(on)
})
