import { expect, test, vi } from 'vitest'
import { aPanel } from '../panel'

test('the panel tries the link again once a phone has made room', () => {
  const { backendSvc, bleSocketSvc } = aPanel()
  const retry = vi.spyOn(bleSocketSvc, 'retrySync').mockResolvedValue()
  bleSocketSvc.tooManyDevices = true
  backendSvc.setRemovingDevices(true)
  expect(retry).not.toHaveBeenCalled()
  bleSocketSvc.deviceRemoved = true
  backendSvc.setRemovingDevices(false)
  backendSvc.setRemovingDevices(false)
  expect(retry).toHaveBeenCalledOnce()
  expect(bleSocketSvc).toMatchObject({ tooManyDevices: false, deviceRemoved: false })
})

test.each([true, false])('the development mode %s is there after a restart', on => {
  const { backendSvc, platform } = aPanel()
  backendSvc.setDevMode(on)
  const { backendSvc: restarted, configLoaderSvc } = aPanel({ platform })
  expect(configLoaderSvc).toBeDefined()
  expect(restarted.devMode).toBe(on)
})
