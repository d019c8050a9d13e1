/*
 * Checks how the app finds out which link of the chain is broken: the phone's internet, the cloud,
 * or the module at the cloud. A replaced fetch plays the servers, and the fake clock starts the
 * probes. Other tests set the three results by hand and look at what the owner is told and whether
 * the remote link is taken.
 */
import { expect, test, vi } from 'vitest'
import { aPanel } from '../panel'

const module = (reply: string, status = 200) => ({ 'status/VARDANE-123456': new Response(reply, { status }) })

test.each<[why: string, servers: Record<string, Response>, online: boolean, found: unknown[]]>([
  ['all is well', module('{"connected":true}'), true, [true, true, true]],
  ['the module is away', module('{"connected":false}'), true, [true, true, false]],
  ['the answer cannot be read', module('<html>'), true, [true, true, false]],
  ['the cloud is down', module('{"connected":true}', 503), true, [true, false, false]],
  ['the cloud cannot be reached', {}, true, [true, false, false]],
  ['the phone has no network', module('{"connected":true}'), false, [false, null, false]],
  ['the internet answers with an error', { icons: new Response('', { status: 404 }) }, true, [false, null, false]],
])('when %s', async (_, servers, online, found) => {
  // The stored name starts with VARD, but the server is asked for VARDANE with the same number.
  const { backendSvc, platform } = aPanel({ stored: { BLEName: 'VARD-123456' } })
  platform.network.online = online
  platform.fetch = async address => {
    const server = Object.keys(servers).find(end => String(address).endsWith(end))
    // The body of a Response can be read only once, and the probes may ask several times, so each
    // gets a copy.
    if (server) return servers[server].clone()
    if (String(address).endsWith('icons')) return new Response('{}')
    throw new TypeError('No network')
  }
  await vi.advanceTimersByTimeAsync(10_001)
  const { internetConnection, serverConnection, moduleConnection } = backendSvc
  // The module counts as connected only when the value is exactly true; a null or undefined
  // becomes false here.
  expect([internetConnection, serverConnection, moduleConnection === true]).toEqual(found)
})

test.each<[string, (boolean | null)[], string | RegExp, boolean]>([
  ['the phone is off line', [false, null, false], /^Your phone/, false],
  ['the cloud is down', [true, false, false], /^The Halvorn Cloud/, false],
  ['the module is not at the cloud', [true, true, false], /^Your Vardane module/, true],
  ['nothing is missing', [true, true, true], '', false],
  ['nothing is known yet', [null, null, null], '', false],
])('when %s, the owner who goes over to the remote link is told so', (_, found, text, isModuleMissing) => {
  const { SocketSvc, backendSvc, webSocketSvc } = aPanel()
  const [internetConnection, serverConnection, moduleConnection] = found
  Object.assign(backendSvc, { internetConnection, serverConnection, moduleConnection })
  // Starts as true, so the cases where the module is not to blame show that it is taken back.
  webSocketSvc.moduleNotConnectedToCloud = true
  backendSvc.checkIfReadyForRemote()
  expect(webSocketSvc.moduleAlertMessage).toMatch(text)
  // An empty text matches any message, so for those cases only this line proves that there is no
  // alert.
  expect([webSocketSvc.moduleAlert, webSocketSvc.moduleNotConnectedToCloud]).toEqual([text !== '', isModuleMissing])
  expect(SocketSvc.activeSocket()).toBe(text === '' ? 'remote' : 'local')
})

test('no module is asked about before one is paired, and the servers for development are asked when chosen', async () => {
  const { RootState, backendSvc, bleSocketSvc, build, platform } = aPanel()
  const asked: string[] = []
  platform.fetch = async address => {
    asked.push(String(address))
    return new Response('{}')
  }
  // Without a paired name the answer is false and no request goes out; the list at the end holds
  // just the later one.
  await expect(backendSvc.checkServerStatus()).resolves.toBe(false)
  bleSocketSvc.BLEName = 'VARD-1/../2'
  RootState.serverSelection = 'dev'
  await expect(backendSvc.checkServerStatus()).resolves.toBe(true)
  // The slashes in the name are encoded, so it remains one step of the path.
  expect(asked).toEqual([`${build.developmentStatusServer}/VARDANE-1%2F..%2F2`])
})

test('an answer that never comes is given up, and nothing else is asked until then', async () => {
  const { backendSvc, platform } = aPanel()
  let requests = 0
  // This promise settles only when the caller aborts, as with a server that never answers.
  platform.fetch = (_, { signal } = {}) => {
    requests++
    return new Promise((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)))
  }
  const after = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms)
    return [requests, backendSvc.internetConnection]
  }
  // The waits add up: the first request leaves at 5 s, is still open at 14.999 s and is given up
  // at 15 s, ten seconds after it began. The next one follows at 20 s.
  expect([await after(5000), await after(9999), await after(1), await after(5000)]).toEqual([
    [1, null],
    [1, null],
    [1, false],
    [2, false],
  ])
})
