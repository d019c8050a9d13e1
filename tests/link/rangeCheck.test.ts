import { expect, test, vi } from 'vitest'
import type { BleConnectionFactory } from '../../classes/BLE/BleConnectionFactory'
import { aRemotePanel } from './aRelay'

const PAIRED = 'C0:FF:EE:00:00:42'

/** A panel that has been on the remote link for a minute and now looks for its module, which takes 500 ms each time. */
async function aSearchingPanel(inReach: string[]) {
  const panel = await aRemotePanel()
  await panel.relay.accepts()
  const scan = vi.fn(async () => {
    await new Promise(done => setTimeout(done, 500))
    return new Map(inReach.map(address => [address, {}]))
  })
  panel.bleSocketSvc.bleConnectionFactory = { scan } as unknown as BleConnectionFactory
  await vi.advanceTimersByTimeAsync(60_000 + 20_000)
  return Object.assign(panel, { scan })
}

test.each([
  ['the paired module', [PAIRED], 'local', 1],
  ['another module', ['C0:FF:EE:00:00:43'], 'remote', 4],
])('%s in reach', async (_, inReach, socket, scans) => {
  const { SocketSvc, scan } = await aSearchingPanel(inReach)
  await vi.advanceTimersByTimeAsync(60_000)
  expect([SocketSvc.activeSocket(), scan.mock.calls.length]).toEqual([socket, scans])
  expect(scan).toHaveBeenCalledWith(500, false)
})

test('a scan that ends after the link was left changes nothing', async () => {
  const { SocketSvc, scan } = await aSearchingPanel([PAIRED])
  SocketSvc.setActiveSocket('local')
  await vi.advanceTimersByTimeAsync(60_000)
  expect([SocketSvc.activeSocket(), scan.mock.calls.length]).toEqual(['local', 1])
})

test('an owner who never wants it looked for ends the search that runs', async () => {
  const { SocketSvc, scan } = await aSearchingPanel([])
  SocketSvc.setWaitTimeForConnectedDevice(100)
  await vi.advanceTimersByTimeAsync(600_000)
  expect(scan).toHaveBeenCalledTimes(1)
})
