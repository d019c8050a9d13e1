/*
 * Checks that IR gateways on the module's device list are told to the app as found or lost, once
 * per change, also after the link is made anew.
 */
import { expect, test } from 'vitest'
import { aLinkedPanel, closing } from './aModule'

test('IR gateways are announced when they come and when they go', async () => {
  const { link, module, heard } = await aLinkedPanel({
    prepare(module) {
      module.answers.getGlobalCacheDeviceList = () => ['10.0.0.1', '10.0.0.2', '10.0.0.1']
    },
  })
  // Empties heard with splice, so a call reports the events since the previous call. That is why
  // an unchanged list can be checked as [] and the last check sees the new link's gateways alone.
  const told = () =>
    heard
      .splice(0)
      .filter(([event]) => event.startsWith('device-'))
      .map(([event, gateway]) => [event, (gateway as { address: string }).address])

  expect(heard).toContainEqual([
    'device-found',
    { protocol: 'GlobalCache', address: '10.0.0.1', port: 4998, make: 'GlobalCache', model: 'iTachIP2IR' },
  ])
  expect(told()).toEqual([
    ['device-found', '10.0.0.1'],
    ['device-found', '10.0.0.2'],
  ])
  link.gcSyncDeviceList(['10.0.0.2', '10.0.0.3'])
  expect(told()).toEqual([
    ['device-found', '10.0.0.3'],
    ['device-lost', '10.0.0.1'],
  ])
  link.gcSyncDeviceList(['10.0.0.2', '10.0.0.3'])
  expect(told()).toEqual([])

  module.connection.drop()
  await closing()
  expect(told()).toEqual([
    ['device-found', '10.0.0.1'],
    ['device-found', '10.0.0.2'],
  ])
})
