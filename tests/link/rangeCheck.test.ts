import { expect, test, vi } from 'vitest'
import type { BleConnectionFactory } from '../../classes/BLE/BleConnectionFactory'
import { aRemotePanel } from './aRelay'

const PAIRED = 'C0:FF:EE:00:00:42'

/** A panel on the remote link that looks for its module, which takes 500 ms each time. Both links are ready at once. */
async function aLookout(inReach: string[], stored = {}) {
  const panel = await aRemotePanel({ stored })
  const { bleSocketSvc, link } = panel
  vi.spyOn(link, 'sync').mockImplementation(async () => {
    link.isSynced = true
  })
  vi.spyOn(bleSocketSvc, 'connectPaired').mockImplementation(() => {
    Object.assign(bleSocketSvc, { isConnected: true, isAuthenticated: true, isSynced: true })
    bleSocketSvc.listeners.raise('synced')
  })
  const scan = vi.fn(async () => {
    await new Promise(done => setTimeout(done, 500))
    return new Map(inReach.map(address => [address, {}]))
  })
  bleSocketSvc.bleConnectionFactory = { scan } as unknown as BleConnectionFactory
  return Object.assign(panel, { scan })
}

/** The same after a minute, as it begins to search. */
async function aSearchingPanel(inReach: string[]) {
  const panel = await aLookout(inReach)
  await panel.relay.accepts()
  await vi.advanceTimersByTimeAsync(60_000)
  return panel
}

test.each([
  ['for a minute', {}, undefined, true, 1],
  ['for the stored time', { bleReconnectTimer: '10' }, undefined, true, 10],
  ['for the time that was chosen', { bleReconnectTimer: '10' }, 5, true, 5],
  ['for a minute if it lets nobody in, though otherwise for longer', { bleReconnectTimer: '10' }, undefined, false, 1],
  ['for a minute if it lets nobody in, though otherwise forever', { bleReconnectTimer: '100' }, undefined, false, 1],
])('the relay server is left in peace %s', async (_, stored, chosen, isLetIn, minutes) => {
  const { SocketSvc, relay, scan } = await aLookout([], stored)
  if (chosen) SocketSvc.setWaitTimeForConnectedDevice(chosen)
  if (isLetIn) await relay.accepts()
  await vi.advanceTimersByTimeAsync(60_000 * minutes - 1000)
  expect(scan).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  expect(scan).toHaveBeenCalledOnce()
})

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

test('a local link that does not last takes the panel from the relay server less and less often', async () => {
  const { SocketSvc, bleSocketSvc, relay } = await aSearchingPanel([PAIRED])
  /** Minutes on the relay server, to which the countdown leads once the local link was lost after so many seconds. */
  const minutesFromAfar = async (lasts = 50, isLetIn = true) => {
    await vi.advanceTimersByTimeAsync(1000 * lasts)
    bleSocketSvc.closeConnection()
    SocketSvc.isConnected()
    await vi.advanceTimersByTimeAsync(62_000)
    if (isLetIn) await relay.accepts()
    let seconds = 0
    for (; SocketSvc.activeSocket() === 'remote'; seconds += 20) await vi.advanceTimersByTimeAsync(20_000)
    return Math.floor(seconds / 60)
  }
  await vi.advanceTimersByTimeAsync(1000)
  const minutes: number[] = []
  for (let search = 0; search < 6; search++) minutes.push(await minutesFromAfar())
  expect(minutes).toEqual([2, 4, 8, 16, 30, 30])
  // A panel that cannot use the relay server has nothing to lose.
  expect(await minutesFromAfar(50, false)).toBeLessThan(2)
  // A local link that lasts for a minute is worth another try, also if it is lost later.
  expect([await minutesFromAfar(50), await minutesFromAfar(60)]).toEqual([30, 1])
})
