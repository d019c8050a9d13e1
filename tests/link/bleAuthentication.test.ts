/*
 * Drives PIN entry over a Bluetooth link against a fake module and checks what the link, the
 * settings and the side bar show afterwards. Most tests script the module's answers in the prepare
 * step, before the link first authenticates, and replace module.answers later to let another
 * attempt succeed. Requests run asynchronously, so settle() has to be awaited between an action
 * and its check. Countdowns and retries run on faked time, which the tests move by hand.
 */
import { expect, test, vi } from 'vitest'
import { settle } from '../settle'
import { ADDRESS, aLinkedPanel, closing, type FakeModule, PIN } from './aModule'

/** The module refuses the PIN, as it does on a real link: first the event, then the failure. */
const refusing =
  (event: 'pinAuthFail' | 'pinAuthDeny', lockOut?: { minutes: string; seconds: string }) => (module: FakeModule) => {
    // The event is told before the throw, so the link already has the lock-out time when the
    // request fails.
    module.answers.authenticate = () => {
      // biome-ignore lint/suspicious/noExplicitAny: the two events differ in whether the time may be missing
      module.connection.tell(event, lockOut as any)
      // A bare string, not an Error: the tests look for the same text in authenticationLastError.
      throw event === 'pinAuthFail' ? 'Invalid Pin' : 'Reject Pin'
    }
  }

/** A panel whose owner has entered a PIN that the module refuses. */
async function afterWrongPin(prepare: (module: FakeModule) => void) {
  // With nothing paired, no PIN goes out until the owner enters one. The first settle() lets the
  // connection come up; a PIN entered before that would end in 'Disconnected'.
  const panel = await aLinkedPanel({ paired: false, prepare })
  panel.SocketSvc.pair('VARD-0042', ADDRESS)
  await settle()
  panel.link.bleAuthenticatePin('111111')
  await settle()
  return panel
}

test('after a wrong PIN the time until the next one is counted down', async () => {
  const { link, Settings, module } = await afterWrongPin(refusing('pinAuthFail', { minutes: '01', seconds: '02' }))
  expect(link).toMatchObject({ isConnected: true, authenticating: false, authenticationLastError: 'Invalid Pin' })
  // A refused PIN is not stored, yet the connection stays up for the next attempt.
  expect([Settings.blePinCode, link.isPaired]).toEqual([null, false])

  const shown = () => [link.pinCountdownMinutes, link.pinCountdownSeconds]
  // The texts '01' and '02' have become numbers, 62 s in total. After 3 s, 59 s are left; another
  // 60 s run past the end, where the count stays at 0 instead of turning negative.
  expect(shown()).toEqual([1, 2])
  vi.advanceTimersByTime(3000)
  expect(shown()).toEqual([0, 59])
  vi.advanceTimersByTime(60_000)
  expect(shown()).toEqual([0, 0])

  module.answers.authenticate = () => undefined
  link.bleAuthenticatePin('654321')
  await settle()
  expect([link.isReady, Settings.blePinCode, link.authenticationLastError]).toEqual([true, '654321', ''])
})

test('a lock-out that has ended while the phone slept is over', async () => {
  const { link } = await afterWrongPin(refusing('pinAuthDeny', { minutes: '04', seconds: '30' }))
  // Moves the clock by an hour without firing a timer, as sleep does. The next tick must show
  // 0:00, so the rest has to come from the clock: counting ticks would give 4:29.
  vi.setSystemTime(Date.now() + 3_600_000)
  vi.advanceTimersByTime(1000)
  expect([link.pinCountdownMinutes, link.pinCountdownSeconds]).toEqual([0, 0])
})

test('a refusal without a time shows none', async () => {
  const { link } = await afterWrongPin(refusing('pinAuthDeny'))
  vi.advanceTimersByTime(10_000)
  // -1 means that no time is known, unlike 0, which is a countdown that has ended. Ten seconds
  // must not change it.
  expect(link).toMatchObject({
    authenticationLastError: 'Reject Pin',
    pinCountdownMinutes: -1,
    pinCountdownSeconds: -1,
  })
})

test('what one module refused does not keep the owner out of another', async () => {
  const { SocketSvc, link } = await afterWrongPin(refusing('pinAuthDeny', { minutes: '04', seconds: '30' }))
  // The first module's lock-out of 270 s is still running here. The new address must start without
  // its error and its countdown.
  SocketSvc.pair('VARD-0043', 'C0:FF:EE:00:00:43')
  await settle()
  vi.advanceTimersByTime(1000)
  expect(link).toMatchObject({
    isConnected: true,
    authenticationLastError: '',
    pinCountdownMinutes: 0,
    pinCountdownSeconds: 0,
  })
})

test.each([
  ['at once', PIN],
  ['also after a restart', null],
])('a PIN that was changed on another phone is asked for, %s', async (_, pin) => {
  const { link, module, sideBarCtrl, Settings } = await aLinkedPanel({ pin, prepare: refusing('pinAuthFail') })
  expect([link.isConnected, sideBarCtrl.covers()]).toEqual([true, ['pairing']])
  // Nobody has typed anything yet, so the text explains why a PIN is needed. The complaint about
  // an invalid one comes only after an attempt by the owner.
  expect(sideBarCtrl.pinMessages()).toEqual(["This phone doesn't have the module's current PIN. Please enter it."])
  link.bleAuthenticatePin('111111')
  await settle()
  expect(sideBarCtrl.pinMessages()).toEqual(['Invalid pin entered!', 'Please try again.'])
  module.answers.authenticate = () => undefined
  link.bleAuthenticatePin('654321')
  await settle()
  expect([link.isReady, Settings.blePinCode]).toEqual([true, '654321'])
})

test('a module that no longer takes a PIN is synced again with the next one', async () => {
  const { link, module, heard } = await aLinkedPanel()
  // This refusal arrives unasked on a link that was ready, and takes effect at once, without
  // settle().
  module.connection.tell('pinAuthFail', { minutes: '00', seconds: '00' })
  expect([link.isReady, link.hasOtherPin]).toEqual([false, true])
  // Emptied so that a 'ready' found below comes from the new PIN and not from the first sync.
  heard.length = 0
  link.bleAuthenticatePin('654321')
  await settle()
  expect(heard.map(([event]) => event)).toContain('ready')
})

test('a phone keeps its PIN while the module takes none, and comes in as soon as it does', async () => {
  const { link, module, Settings } = await aLinkedPanel({
    prepare: refusing('pinAuthDeny', { minutes: '04', seconds: '30' }),
  })
  module.answers.authenticate = () => undefined
  // The lock-out lasts 270 s. At 269 s the PIN is still stored and no second connection was made;
  // at 271 s the link is ready without any input.
  await vi.advanceTimersByTimeAsync(269_000)
  expect([Settings.blePinCode, module.connections.length]).toEqual([PIN, 1])
  await vi.advanceTimersByTimeAsync(2000)
  expect(link.isReady).toBe(true)
})

test('a module that does not answer keeps its pairing, and is connected anew', async () => {
  const { link, module, Settings } = await aLinkedPanel({
    prepare: module => module.refuse('authenticate', 'Timeout'),
  })
  // A timeout says nothing about the PIN, so PIN and pairing stay and just the connection is
  // replaced.
  expect(link).toMatchObject({ isConnected: false, authenticationLastError: 'Timeout', isPaired: true })
  expect([module.connection.state, Settings.blePinCode]).toEqual(['closing', PIN])
  module.answers.authenticate = () => undefined
  await closing()
  expect(link.isReady).toBe(true)
})

test('a PIN is sent once, however often the owner touches the key', async () => {
  const { link, module, SocketSvc } = await aLinkedPanel({ paired: false })
  // There is no connection yet. This attempt fails and is not made up for later, as the single
  // request below shows.
  link.bleAuthenticatePin(PIN)
  expect(link.authenticationLastError).toBe('Disconnected')
  SocketSvc.pair('VARD-0042', 'C0')
  await settle()
  // These three calls come while the first request is still under way, the fourth one below when
  // the phone is already in.
  for (let i = 0; i < 3; i++) link.bleAuthenticatePin(PIN)
  await settle()
  link.bleAuthenticatePin(PIN)
  await settle()
  expect(module.asked.filter(request => request.startsWith('authenticate'))).toEqual([`authenticate ${PIN}`])
  expect(link.authenticationLastError).toBe('none')
})

test('a new PIN is told to the caller only once the module has it', async () => {
  const { link, module } = await aLinkedPanel()
  const changed = vi.fn()
  await link.bleSetPin('2468', changed)
  expect(changed.mock.calls).toEqual([['2468']])
  module.refuse('setPin', 'Timeout')
  await expect(link.bleSetPin('1357', changed)).rejects.toBe('Timeout')
  module.connection.drop()
  await expect(link.bleSetPin('1357', changed)).rejects.toBe('Disconnected')
  expect(changed).toHaveBeenCalledOnce()
})

test.each([
  ['new', '001357', 1],
  ['old', '002468', 0],
])('a PIN whose change was not confirmed counts if the module then has the %s one', async (_, onBoard, calls) => {
  const { link, module } = await aLinkedPanel()
  // After a timeout the phone cannot know which PIN the module holds, so getPin decides. The
  // module fills up to six digits: '1357' matches '001357' and the caller is told, while '002468'
  // means that the old one still counts.
  module.refuse('setPin', 'Timeout')
  module.answers.getPin = () => onBoard
  const changed = vi.fn()
  await link.bleSetPin('1357', changed).catch(() => {})
  expect(changed).toHaveBeenCalledTimes(calls)
})
