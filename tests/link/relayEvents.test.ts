/*
 * Checks which events pass between the panel and the relay server, and in what form. Requests are
 * emitted on SocketSvc and read back from what the relay server heard; messages from the relay
 * server are played with says() and read back from the listeners. The synced state and the
 * firmware versions are set by hand, so no module takes part.
 */
import { expect, test, vi } from 'vitest'
import { settle } from '../settle'
import { aRemotePanel } from './aRelay'

/** Synced with a module whose firmware is given. */
async function aReadyPanel(firmware: { stmVersion?: string; bleVersion?: string } = {}) {
  const panel = await aRemotePanel()
  await panel.relay.accepts()
  Object.assign(panel.link, { isSynced: true, stmVersion: '02.28', bleVersion: '05.02', ...firmware })
  panel.relay.heard()
  const heard: unknown[] = []
  // Events are kept with their value in one shared list, so the tests can check the order across
  // different events too.
  const hear = (...events: string[]) => {
    for (const event of events) panel.SocketSvc.on(event, told => heard.push([event, told]))
  }
  return Object.assign(panel, { heard, hear })
}

/**
 * The command is wrapped as JSON text, while the relay server gets its members unpacked and joined
 * by the identity of the phone.
 */
const toGateway = (controlDeviceIpAddress: string) => ({
  data: JSON.stringify({ controlDeviceIpAddress, controlCommand: 'sendir' }),
})

test('only what the relay server knows gets to it, with the identity of the phone', async () => {
  const { Settings, SocketSvc, relay } = await aReadyPanel()
  // The relay server has no use for this event, so it must not arrive there. The warning about it
  // may not repeat the passphrase, which is checked at the end.
  SocketSvc.emit('wifiConnect', { passphrase: 'secret' })
  SocketSvc.emit('remoteSwitching', { pulseWidth: '5000' })
  // The number goes out as decimal text: 0x1FFB7 is 130999.
  SocketSvc.requestCurrentStateByDgn('0x1FFB7')
  relay.says('deviceListAdd', { ip: '10.0.0.1' })
  SocketSvc.emit('tcpAV', toGateway('10.0.0.1'))
  relay.says('deviceListRemove', { ip: '10.0.0.1' })
  // The same command as before, but the gateway is off the list by now, so tcpAV appears once in
  // what was heard.
  SocketSvc.emit('tcpAV', toGateway('10.0.0.1'))
  const device = expect.objectContaining({ deviceUUIDKey: Settings.deviceUUIDKey, coachID: 'VARDANE-0042' })
  expect(relay.heard()).toEqual([
    ['remoteSwitching', { pulseWidth: '5000', device }],
    ['getCurrentStateByDgn', { dgn: '130999', device }],
    ['tcpAV', { controlDeviceIpAddress: '10.0.0.1', controlCommand: 'sendir', device }],
  ])
  expect(JSON.stringify(vi.mocked(console.warn).mock.calls)).not.toContain('secret')
})

test('what is asked without a connection is not asked later', async () => {
  const { SocketSvc, relay } = await aReadyPanel()
  relay.says('disconnect')
  // The request is dropped at once and not kept for later, so the new connection stays silent.
  SocketSvc.emit('remoteSwitching', { pulseWidth: '5000' })
  await settle()
  relay.says('connect')
  expect(relay.events()).toEqual([])
})

test('a command for a device comes back if that is no IR gateway, or if there is no connection', async () => {
  const { SocketSvc, hear, heard, relay } = await aReadyPanel()
  const [gateway, player] = ['10.0.0.1', '10.0.0.2'].map(toGateway)
  hear('tcpAVLost')
  relay.says('deviceListAdd', { ip: '10.0.0.1' })
  for (const command of [gateway, player]) SocketSvc.emit('tcpAV', command)
  relay.says('disconnect')
  SocketSvc.emit('tcpAV', gateway)
  // The command for the gateway passes the first time. The player is not on the list, so its
  // command comes back first, and the gateway's follows once the connection is gone.
  expect(heard).toEqual([player, gateway].map(command => ['tcpAVLost', command]))
})

test('what the relay server tells reaches those who listen, once, and nobody stumbles over nonsense', async () => {
  const { SocketSvc, hear, heard, relay } = await aReadyPanel()
  hear('gpsLocation', 'getGpsLocationAck', 'remoteSwitchingAck', 'remoteSwitchingNack', 'deviceFeedback')
  // A failed GPS request is told through the Ack event with the word failed. For remoteSwitching
  // the text '1' means success, and the number 1 does not. The entries from canMessage on are
  // malformed and must neither reach a listener nor throw.
  for (const [event, told] of [
    ['getGpsLocationNack'],
    ['gpsLocation', { latitude: 44 }],
    ['remoteSwitching', { success: '1' }],
    ['remoteSwitching', { success: 1 }],
    ['deviceFeedback', [1]],
    ['canMessage', 'nonsense'],
    ['canMessage', [null, { DGN: 1 }]],
    ['deviceListAdd', null],
    ['messageIo', { message: '?' }],
  ] as const) {
    relay.says(event, told)
  }
  expect(heard).toEqual([
    ['getGpsLocationAck', 'failed'],
    ['gpsLocation', { latitude: 44 }],
    ['remoteSwitchingAck', undefined],
    ['remoteSwitchingNack', undefined],
    ['deviceFeedback', [1]],
  ])
  expect(SocketSvc.isReady()).toBe(true)
})

// BLE 3.08 is the first of these versions that can clear the log. A module with STM 1.15 gives no
// answer to the listeners, not even that it lacks support.
test.each([
  [{ bleVersion: '3.07' }, [['authenticationLogNotSupported', undefined]]],
  [{ bleVersion: '3.08' }, [['authenticationLogCleared', undefined]]],
  [{ stmVersion: '1.15' }, []],
])('a module with the firmware %j is asked to clear its log', async (firmware, answers) => {
  const { SocketSvc, hear, heard, relay } = await aReadyPanel(firmware)
  hear('authenticationLogNotSupported', 'authenticationLogCleared')
  SocketSvc.clearAuthenticationLog()
  await settle()
  // The bytes of the module travel as base64 text inside messageIo. All rows get the same reply,
  // so the different outcomes come from the firmware versions alone.
  relay.says('messageIo', { message: Buffer.from('5a3a013a203a03003a29203b', 'hex').toString('base64') })
  await settle()
  expect(heard).toEqual(answers)
})

test('a phone leaves a channel, but the relay server takes it into none that it asks for', async () => {
  const { link, relay } = await aRemotePanel()
  relay.says('connect')
  link.join('VARDANE-0043')
  link.leave('VARDANE-0043')
  // Joining sends nothing and leaves the channel empty; the leave request is the one thing that
  // goes out.
  expect(relay.heard()).toEqual([['leave', expect.objectContaining({ channel: 'VARDANE-0043' })]])
  expect([link.getScreenId(), link.getChannel()]).toEqual([expect.stringMatching(/^[A-Za-z\d]{5}$/), ''])
})
