/*
 * Plays the relay server by hand through pairing, refusal, unpairing and reconnection, and checks
 * what the phone sends and what it remembers. A connection usually runs from connect through
 * reqIdentity to ackIdentity and attemptPairing, and ends in an acceptance or a refusal. The coach
 * and the PINs live in Settings and outlast a connection. The last tests add the request to keep
 * other phones out during an update, which must be taken back later even if the app was restarted
 * in between.
 */
import { expect, test, vi } from 'vitest'
import { aPanel } from '../panel'
import { settle } from '../settle'
import { aRemotePanel } from './aRelay'

test('a phone introduces itself with what the relay server wants to know, until it is let in', async () => {
  // Stored in lower case on purpose: the channel is sent in capitals, while the identity repeats
  // the name as it was stored.
  const panel = await aRemotePanel({ stored: { coachID: 'vardane-0042' } })
  const { Settings, SocketSvc, link, platform, relay } = panel
  SocketSvc.setDevice({ ...platform.device, platform: 'android' })
  relay.says('connect')
  relay.says('reqIdentity')
  const { deviceUUIDKey } = Settings
  const phone = { platform: 'Android', deviceUUIDKey }
  const identity = { ...phone, tags: ['vardane'], device: { ...phone, coachID: 'vardane-0042' } }
  expect(JSON.parse(JSON.stringify(relay.heard()))).toEqual([
    ['ackIdentity', identity, {}],
    ['attemptPairing', { channel: 'VARDANE-0042', coachPassword: '001234', ...identity }],
  ])

  // The next attempt, ten seconds later, must read the settings anew and not repeat the old
  // request.
  Settings.coachId = 'VARDANE-0043'
  await vi.advanceTimersByTimeAsync(10_000)
  const [, [, second]] = relay.heard()
  expect(second).toMatchObject({ channel: 'VARDANE-0043', device: { coachID: 'VARDANE-0043' } })
  // The name that the relay server gives wins over the one that was asked for.
  relay.says('ackAuthorizationAccepted', { coachID: 'VARDANE-0044' })
  expect(Settings.coachId).toBe('VARDANE-0044')

  // It may be asked again although it is in.
  relay.says('reqIdentity')
  // An acceptance without a name must also end the attempts, or the phone would go on introducing
  // itself every ten seconds.
  relay.says('ackAuthorizationAccepted', {})
  relay.heard()
  expect(link.authenticating).toBe(false)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(relay.events()).not.toContain('ackIdentity')
})

const shown = { moduleAlert: true, authenticating: false, isAuthenticated: false }

// The columns are the event, the link in use afterwards, a part of the message and the coach that
// is kept. A coach that cannot be reached is remembered and the panel turns to the local link;
// refused credentials make the phone forget the coach, and it stays on the remote link.
test.each<[string, string, string, string | null]>([
  ['coachNotFound', 'local', 'not connected to the cloud server', 'VARDANE-0042'],
  ['coachOffline', 'local', 'disconnected from the server', 'VARDANE-0042'],
  ['ackAuthorizationRefused', 'remote', 'credentials', null],
])('on %s the owner is told what to do', async (event, socket, message, coachId) => {
  const { Settings, SocketSvc, link, relay } = await aRemotePanel()
  await relay.accepts()
  relay.says('reqIdentity')
  relay.says(event)
  expect([SocketSvc.activeSocket(), Settings.coachId]).toEqual([socket, coachId])
  expect(link.moduleAlertMessage).toContain(message)
  // It is not tried again in vain.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(relay.sockets).toHaveLength(1)
  SocketSvc.setActiveSocket('local')
  // The alert outlives the change of link, so the owner can still read why the remote link failed.
  expect(link).toMatchObject(shown)
  // Once there is a way to the relay server again, there is nothing left to tell.
  SocketSvc.setActiveSocket('remote')
  await settle()
  relay.says('connect')
  expect(link).toMatchObject({ moduleAlert: false, moduleAlertMessage: '' })
})

test('of two PINs the phone keeps both until the relay server takes one', async () => {
  const { Settings, relay } = await aRemotePanel()
  Settings.unconfirmedPin = '002468'
  const offered = async () => {
    await settle()
    relay.says('connect')
    relay.heard()
    relay.says('reqIdentity')
    // Two requests answer reqIdentity, first ackIdentity and then attemptPairing, so the second
    // one carries the PIN.
    return relay.heard()[1][1].coachPassword
  }
  const pins = () => [Settings.blePinCode, Settings.unconfirmedPin]
  expect(await offered()).toBe('001234')
  relay.says('ackAuthorizationRefused')
  // A refusal does not tell which PIN is right in the end, so neither is given up; the phone just
  // offers the other one next.
  expect(pins()).toEqual(['1234', '002468'])
  expect(await offered()).toBe('002468')
  relay.says('ackAuthorizationAccepted')
  // The PIN that was accepted takes the place of the old one, and nothing is left to confirm.
  expect(pins()).toEqual(['002468', null])
})

test('a relay server that does not ask who is there gets to know it all the same', async () => {
  const { relay } = await aRemotePanel()
  relay.says('connect')
  // Without reqIdentity the phone introduces itself after ten seconds, in the same order as if it
  // had been asked.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(relay.events()).toEqual(['ackIdentity', 'attemptPairing'])
})

test('a phone that was removed comes back without a coach, and waits for its owner', async () => {
  const { Settings, link, relay, sideBarCtrl } = await aRemotePanel()
  await relay.accepts()
  // The message names the phone that was removed, and one about another phone must not end this
  // connection.
  relay.says('ackRemovePair', { deviceKey: 'another phone' })
  expect(link.isAuthenticated).toBe(true)
  relay.says('ackRemovePair', { deviceKey: Settings.deviceUUIDKey })
  await settle()
  relay.heard()
  relay.says('connect')
  relay.says('reqIdentity')
  // A second socket is opened, but without a coach there is nothing to pair with, so the phone
  // says who it is and makes no attempt.
  expect([relay.sockets.length, relay.events(), link.authenticating]).toEqual([2, ['ackIdentity'], false])

  sideBarCtrl.coachId = 'vard-0042'
  // Without a PIN nothing is sent, and what the owner has typed stays in the field.
  sideBarCtrl.pairRemotely()
  expect([relay.events(), sideBarCtrl.coachId]).toEqual([[], 'vard-0042'])
  // Short PINs are filled up with zeros to six digits, so 77 leaves as 000077.
  sideBarCtrl.blePin = '77'
  sideBarCtrl.pairRemotely()
  expect(relay.heard()).toEqual([
    ['attemptPairing', expect.objectContaining({ channel: 'VARD-0042', coachPassword: '000077' })],
  ])
  // The relay server need not name the coach.
  relay.says('ackAuthorizationAccepted', {})
  expect(Settings.coachId).toBe('vard-0042')
})

test('a phone that its owner unpairs tells which coach is to forget it', async () => {
  const { Settings, SocketSvc, backendSvc, relay } = await aRemotePanel()
  await relay.accepts()
  // Gives the phone an error that belongs to this coach, to show that unpairing clears it.
  relay.says('diagnosticData', { productList: { 66: [] } })
  expect(Object.keys(backendSvc.errorList)).toEqual(['66'])
  relay.heard()
  SocketSvc.unPair()
  expect(backendSvc.errorList).toEqual({})
  // Both farewells still carry the coach, although the setting is null afterwards. They have to be
  // put together before the coach is forgotten, or the relay server could not tell whom they
  // concern.
  const device = expect.objectContaining({ coachID: 'VARDANE-0042' })
  expect([relay.heard(), Settings.coachId]).toEqual([
    [
      ['ackRemovePair', { deviceKey: Settings.deviceUUIDKey, device }],
      ['leave', { channel: 'VARDANE-0042', device }],
    ],
    null,
  ])
})

test('a relay server out of reach is tried fifteen times in a row, and then less and less often', async () => {
  const { link, relay } = await aRemotePanel()
  const fail = async () => {
    relay.says('connect_error')
    await settle()
  }
  // The first socket is already open, so fourteen failures bring the count to fifteen. The
  // fifteenth failure opens none at once, and the pauses begin.
  for (let i = 1; i < 15; i++) await fail()
  expect(relay.sockets).toHaveLength(15)
  await fail()
  expect(relay.sockets).toHaveLength(15)
  // The pause grows by a second with each failure and stays at ten.
  for (const seconds of [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 10]) {
    await vi.advanceTimersByTimeAsync(1000 * seconds - 1)
    const before = relay.sockets.length
    await vi.advanceTimersByTimeAsync(1)
    // The count is taken one millisecond before the pause ends, so the new socket must appear
    // exactly at its end. The seconds are compared with themselves so that a failure shows which
    // pause it was.
    expect([seconds, relay.sockets.length]).toEqual([seconds, before + 1])
    await fail()
  }
  // A phone that is no longer active on this link must not go on trying.
  link.setActive(false)
  const before = relay.sockets.length
  await vi.advanceTimersByTimeAsync(60_000)
  expect(relay.sockets).toHaveLength(before)
})

/** A panel on the local link, and what the relay server hears of it apart from farewells once it has asked who is there. */
async function aLocalPanel() {
  const panel = await aRemotePanel()
  panel.SocketSvc.setActiveSocket('local')
  const answers = () => {
    panel.relay.says('connect')
    panel.relay.says('reqIdentity')
    const heard = panel.relay.heard().map(([event, { channel }]) => `${event} ${channel}`)
    // Farewells are left out because they say nothing about the request that is being tested.
    return heard.filter(request => !request.startsWith('leave'))
  }
  return Object.assign(panel, { answers })
}

test('a phone that updates the module has the others kept out, and lets them in again', async () => {
  const { SocketSvc, answers, relay } = await aLocalPanel()
  SocketSvc.blockRemoteConnection()
  expect(answers()).toEqual(['blockRemoteConnection VARDANE-0042'])
  SocketSvc.unblockRemoteConnection()
  // On the local link the connection serves this one request, so it is closed as soon as the
  // others are let in.
  expect([answers(), relay.sockets.at(-1)?.connected]).toEqual([['unblockRemoteConnection VARDANE-0042'], false])
  // An update that fails at once asks for both before the relay server has asked who is there.
  SocketSvc.blockRemoteConnection()
  SocketSvc.unblockRemoteConnection()
  // The later request replaces the one that was still waiting; sending both would keep the others
  // out for a moment for nothing.
  expect(answers()).toEqual(['unblockRemoteConnection VARDANE-0042'])
})

test('the others are let in once the relay server is in reach, also after an unpairing and a restart', async () => {
  const { SocketSvc, answers, platform, relay, timers } = await aLocalPanel()
  SocketSvc.blockRemoteConnection()
  answers()
  SocketSvc.unblockRemoteConnection()
  // The connection fails before the request is out. The attempts must go on although the local
  // link is in use, or the other phones would stay locked out.
  relay.says('connect_error')
  const { length } = relay.sockets
  await vi.advanceTimersByTimeAsync(60_000)
  expect(relay.sockets.length).toBeGreaterThan(length)

  SocketSvc.unPair()
  // Stops the timers of the first panel and empties the list of sockets, so that what follows
  // comes from the restarted app.
  timers.stop()
  relay.sockets.splice(0)
  // Object.values() reads every member of the new panel, so one that is built on first use comes
  // to life as well.
  Object.values(aPanel({ platform }))
  await vi.advanceTimersByTimeAsync(10_000)
  // The coach was unpaired before the restart, yet the request still names its channel, so it has
  // to be stored together with the coach that it is meant for.
  expect(answers()).toEqual(['unblockRemoteConnection VARDANE-0042'])
  // After one more restart on the same storage no socket is opened for a minute, which shows that
  // the request was struck off once it had been sent.
  Object.values(aPanel({ platform }))
  const { length: all } = relay.sockets
  await vi.advanceTimersByTimeAsync(60_000)
  expect(relay.sockets).toHaveLength(all)
})

test('a phone on the remote link that has let the others in comes in itself', async () => {
  const { SocketSvc, relay } = await aRemotePanel()
  SocketSvc.unblockRemoteConnection()
  relay.says('connect')
  relay.says('reqIdentity')
  await vi.advanceTimersByTimeAsync(10_000)
  // The unblocking goes first, and after that the phone pairs in the usual order over the same
  // connection.
  expect(relay.events()).toEqual(['unblockRemoteConnection', 'ackIdentity', 'attemptPairing'])
})
