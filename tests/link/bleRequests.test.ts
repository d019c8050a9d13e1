/*
 * Checks how requests of the app become operations of the module and how the answers come back as
 * events. A table pairs a request and its data with the questions expected at the module and the
 * name of the answer; it is run row by row on a ready link, and as a whole on a link that is not
 * synced. Further tests cover refusals, addresses of IR gateways, the name of the internet
 * connection, and news that the module sends unasked.
 */
import { expect, test, vi } from 'vitest'
import { settle } from '../settle'
import { aReadyPanel } from './aModule'

const network = { index: 3, ssid: 'Camp', passphrase: 'secret-1', connected: true }
const ethernet = { ipaddress: '10.0.0.2', gateway: '10.0.0.1', netmask: '255.0.0.0', preferEthernet: true, dhcp: false }
const account = { username: 'secret-2', password: 'secret-3' }
/**
 * The command travels as JSON text inside data; the address and the command have to be taken out
 * of it again to ask the module for tcpSend.
 */
const toGateway = (controlDeviceIpAddress: string) => ({
  data: JSON.stringify({ controlDeviceIpAddress, controlCommand: 'sendir,1:1' }),
})

/** Request, what it carries, what the module is asked, the name of the answer. */
const requests: [request: string, data: unknown, asked: string[], answer?: string][] = [
  ['getServerConnectionStatus', undefined, ['getServerConnectionStatus'], 'serverConnectionStatus'],
  ['getEthernetStatus', undefined, ['getEthernetStatus'], 'getEthernetStatusSuccess'],
  ['getEthernetSettings', undefined, ['getEthernetSettings'], 'getEthernetSettingsSuccess'],
  ['setEthernetSettings', ethernet, [`setEthernetSettings ${JSON.stringify(ethernet)}`], 'setEthernetSettingsSuccess'],
  ['doWifiScan', {}, ['wifiScanStart']],
  ['wifiConnect', { method: 'new', ...network }, ['wifiConnectNew Camp secret-1']],
  ['wifiConnect', { method: 'manual', index: 3 }, ['wifiConnectManual 3']],
  ['wifiConnect', { method: 'auto', index: 3 }, []],
  ['getWifiStatus', {}, ['getWifiStatus']],
  ['saveWifiPriorityList', [network, { ...network, index: 1 }], ['setWifiPriorityListIndices [3,1]']],
  ['saveWifiPassphrase', network, ['setWifiConfig 3 Camp secret-1']],
  ['getPairedDevices', {}, ['getPairedDevices'], 'pairedDevices'],
  ['removePairedDevice', 'phone-2', ['removePairedDevice phone-2'], 'pairedDevices'],
  ['getGpsLocation', account, [`getGpsLocation ${JSON.stringify(account)}`], 'gpsLocation'],
  ['fwUpdate', 'https://bundle', ['startFirmwareUpdate https://bundle'], 'fwUpdate'],
  ['bleBroadcastOut', 'hello', ['sendBleBroadcastTest hello']],
  ['getAuthenticationLog', undefined, ['getAuthenticationLog'], 'authenticationLog'],
  ['clearAuthenticationLog', undefined, ['clearAuthenticationLog'], 'authenticationLogCleared'],
  ['tcpAV', toGateway('192.168.1.70'), ['tcpSend 192.168.1.70 sendir,1:1']],
  ['syncRgb', {}, []],
  ['constructor', {}, []],
]

test.each(requests)('%s with %j asks the module %j', async (request, data, asked, answer) => {
  const { SocketSvc, module, heard } = await aReadyPanel()
  // The operation is the first word of a question: 'wifiConnectManual 3' sets the answer of
  // wifiConnectManual. Rows with an empty list, such as the method 'auto' or the name
  // 'constructor', which plain objects inherit, must ask nothing.
  for (const question of asked) module.answers[question.split(' ')[0]] = () => 'the answer'
  SocketSvc.emit(request, data)
  await settle()
  expect(module.asked).toEqual(asked)
  expect(heard).toEqual(answer ? [[answer, 'the answer']] : [])
  // The passphrase, user name and password in the test data contain 'secret', so one search of the
  // logged arguments covers them.
  expect(JSON.stringify(vi.mocked(console.log).mock.calls)).not.toContain('secret')
})

test('before the link is synced the module is asked nothing, and only some requests are answered', async () => {
  const { SocketSvc, link, module, heard } = await aReadyPanel()
  link.isSynced = false
  // The failures are expected in the order of the table. Requests such as the Wi-Fi ones stay
  // silent, so a page hears nothing back for them.
  for (const [request, data] of requests) SocketSvc.emit(request, data)
  await settle()
  expect(module.asked).toEqual([])
  expect(heard.map(([event]) => event)).toEqual([
    'getEthernetStatusFailed',
    'getEthernetSettingsFailed',
    'setEthernetSettingsFailed',
    'getGpsLocationNack',
    'bleBroadcastNack',
    'getAuthenticationLogNack',
    'clearAuthenticationLogNack',
    'tcpAVLost',
  ])
})

test('an older module is not asked for what it cannot do', async () => {
  const { SocketSvc, link, module, heard } = await aReadyPanel({
    isGpsSupported: false,
    isBleBroadcastSupported: false,
    isAuthenticationLoggingSupported: false,
    isGetCurrentStateByDgnSupported: false,
  })
  // Not synced and not supported at once: the answer must be the one about support, not the Nack
  // that the previous test expects from an unsynced link.
  link.isSynced = false
  for (const request of ['getGpsLocation', 'bleBroadcastOut', 'getAuthenticationLog', 'clearAuthenticationLog']) {
    SocketSvc.emit(request, {})
  }
  SocketSvc.requestCurrentStateByDgn('0x1FEF3')
  await settle()
  expect(module.asked).toEqual([])
  expect(heard.map(([event]) => event)).toEqual([
    'gpsNotSupported',
    'bleBroadcastNotSupported',
    'authenticationLogNotSupported',
    'authenticationLogNotSupported',
    'getCurrentStateByDgnNotSupported',
  ])
})

test('a request that fails is answered only where the page waits for it', async () => {
  const { SocketSvc, module, heard } = await aReadyPanel()
  for (const operation of ['getEthernetStatus', 'getGpsLocation', 'getPairedDevices'])
    module.refuse(operation, 'Timeout')
  for (const request of ['getEthernetStatus', 'getGpsLocation', 'getPairedDevices']) SocketSvc.emit(request, {})
  await settle()
  // All three operations were refused, yet one event is heard: the failures of getGpsLocation and
  // getPairedDevices pass without an answer.
  expect(heard).toEqual([['getEthernetStatusFailed', 'Timeout']])
})

test('a command for a device on the network comes back if it is lost', async () => {
  const { SocketSvc, module, heard } = await aReadyPanel()
  const command = toGateway('192.168.1.70')
  module.refuse('tcpSend', 'Disconnected')
  SocketSvc.emit('tcpAV', command)
  await settle()
  // The event carries the whole command as it was sent, not the reason 'Disconnected'.
  expect(heard).toEqual([['tcpAVLost', command]])
})

// Rejected are an octet above 255, three octets, a host name, text after the address, and null,
// which the cast lets past the type check. The errors come out of emit itself, and the module is
// asked nothing.
test.each(['192.168.1.256', '192.168.1', 'tv.local', '192.168.1.70,80', null])('%s is no IR gateway', async address => {
  const { SocketSvc, module } = await aReadyPanel()
  expect(() => SocketSvc.emit('tcpAV', toGateway(address as string))).toThrow('no address')
  expect(() => SocketSvc.emit('tcpAV', { data: 'no JSON' })).toThrow(SyntaxError)
  await settle()
  expect(module.asked).toEqual([])
})

test('the way of the module to the internet has a name', async () => {
  const { link, module } = await aReadyPanel()
  const told = (networks: unknown) => {
    module.answers.getWifiSavedNetworks = () => networks
    link.getConnectedNetwork()
    return settle()
  }
  await told([{ ssid: 'Home' }, network])
  expect([link.connectedNetwork, link.networkConnection]).toEqual([network, 'Camp'])
  // No saved network is marked as connected here, so the last known name stays instead of being
  // emptied.
  await told([{ ssid: 'Home' }])
  expect(link.networkConnection).toBe('Camp')
  module.connection.tell('serverConnectionStatus', { status: 'connected', transport: 'ethernet' })
  // Camp is connected again, but the reported transport 'ethernet' decides the name.
  await told([network])
  expect([link.networkConnection, link.getServerConnectionStatus()]).toEqual([
    'Ethernet',
    { status: 'connected', transport: 'ethernet' },
  ])
})

test('news of the module reach the app under their own names', async () => {
  const { SocketSvc, module } = await aReadyPanel()
  const listener = vi.fn()
  SocketSvc.on('fwUpdateStatus', listener)
  module.connection.tell('fwUpdateStatus', { status: 'Downloading', percent: 42 })
  expect(listener.mock.calls).toEqual([[{ status: 'Downloading', percent: 42 }]])
})

const entry = { macAddress: [1, 2, 3, 4, 5, 6], badPinCount: 1, secsSinceFirstBadPin: 9, secsSinceLastBadPin: 9 }

test.each([
  [{ status: 'success', index: 2, entry }, [`_handleAuthenticationLogUpdated 2 ${JSON.stringify(entry)}`]],
  [{ status: 'failed [1]', index: 2, entry }, []],
  [{ status: 'success' }, []],
])('the log of phones follows %j', async (update, asked) => {
  const { module } = await aReadyPanel()
  // The check follows without waiting, so the update has to be handled during tell. It is passed
  // on when the status is 'success' and an entry is there; a failure with an entry, or a success
  // without one, leads to nothing.
  module.connection.tell('authenticationLogUpdated', update as never)
  expect(module.asked).toEqual(asked)
})
