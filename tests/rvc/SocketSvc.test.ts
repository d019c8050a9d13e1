/*
 * Tests SocketSvc with a local and a remote link, of which one is active at a time. Commands go to
 * the active link and events are heard from it; a countdown driven by redraws moves the panel to
 * the remote link, and a synced local link takes it back. Most tests raise events on a link or on
 * the platform, move the faked time and compare the frames that were sent. Ordinary commands are
 * lost without a link, whereas the end of a hold is kept for a while, so that nothing goes on
 * moving.
 */
import { expect, test, vi } from 'vitest'
import { aCoach } from '../coach'
import { press } from '../finger'
import type { Panel } from '../panel'
import { aPanel } from '../panel'
import { settle } from '../settle'

/**
 * The identifier comes first, then the data bytes, so this goes out as '19FEDB00 01 FF C8 05 FF 00
 * FF FF'. The tests pass copies, so a call that changed its array could not disturb another test.
 */
const ceilingOn = ['0x19FEDB00', 1, 0xff, 0xc8, 5, 0xff, 0, 0xff, 0xff]
const ceilingOff = ['0x19FEDB00', 1, 0xff, 0, 3, 0xff, 0, 0xff, 0xff]

/** A panel that was paired with a module. */
function aPairedPanel(stored?: Record<string, string>) {
  const panel = aPanel({ stored })
  const links = { local: panel.bleSocketSvc, remote: panel.webSocketSvc }
  const changeScreen = vi.spyOn(panel.RootState, 'changeScreen').mockReturnValue()
  // A stored PIN is what makes the panel count as paired; with null the countdown never moves it
  // to the remote link.
  panel.Settings.blePinCode = '123456'
  const { SocketSvc } = panel
  return Object.assign(panel, {
    changeScreen,
    /** Has one of the links tell an event. */
    raise(kind: 'local' | 'remote', event: string, args?: unknown) {
      links[kind].listeners.raise(event, args)
    },
    /** Redraws once a second, as the countdown does, for so many seconds. */
    drawFor(seconds: number) {
      for (let i = 0; i < seconds; i++) {
        // Called for its effect: each call lets the countdown take note of the time. The call
        // after the loop does so for the last second, so n seconds make n + 1 calls.
        SocketSvc.isConnected()
        vi.advanceTimersByTime(1000)
      }
      SocketSvc.isConnected()
    },
  })
}

test('commands go to the active link', () => {
  const panel = aPanel()
  const remote = vi.spyOn(panel.webSocketSvc, 'sendCAN')
  panel.SocketSvc.sendCAN([...ceilingOn])
  panel.SocketSvc.setActiveSocket('remote')
  panel.SocketSvc.sendCAN([...ceilingOff])
  expect(panel.sent).toEqual(['19FEDB00 01 FF C8 05 FF 00 FF FF'])
  expect(remote).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ id: '0x19FEDB00' }), false, undefined)
})

test('nothing is sent without an identifier or while the bus is blocked, nor later', () => {
  const panel = aPanel()
  panel.SocketSvc.sendCAN({})
  panel.RootState.blockCan = true
  panel.SocketSvc.sendCAN([...ceilingOn])
  panel.RootState.blockCan = false
  // Lifting the block and waiting shows that the commands were dropped, not queued.
  vi.advanceTimersByTime(10_000)
  expect(panel.sent).toEqual([])
})

test('a command that found no link is not sent later', async () => {
  const panel = aPairedPanel()
  vi.mocked(panel.bleSocketSvc.sendCAN).mockRejectedValueOnce('No connection to VARDANE')
  panel.SocketSvc.sendCAN([...ceilingOn])
  await vi.advanceTimersByTimeAsync(5000)
  // The link opens only after the failure, and even then the lost command must not follow: a light
  // switched on seconds late would surprise whoever pressed the key.
  panel.raise('local', 'open')
  expect(panel.sent).toEqual([])
})

// Thirty seconds pass before each case begins, so the 90 of the third bring the age to exactly 120
// seconds, which is already too old. Setting the clock an hour ahead must not count as age.
test.each<[string, (panel: ReturnType<typeof aPairedPanel>) => void, number]>([
  ['goes out once, over the link that opens first', () => {}, 1],
  ['goes out also if a clock was set meanwhile', () => vi.setSystemTime(Date.now() + 3_600_000), 1],
  ['is forgotten after two minutes', () => vi.advanceTimersByTime(90_000), 0],
  ['goes out however its coach is spelt', ({ Settings }) => Object.assign(Settings, { coachId: 'VARD-0042' }), 1],
  ['never reaches another coach', ({ Settings }) => Object.assign(Settings, { knownCoachId: 'VARDANE-0043' }), 0],
])('the end of a hold that found no link %s', (_, meanwhile, times) => {
  const panel = aPairedPanel()
  const send = vi.fn(async () => {})
  panel.SocketSvc.stopLater(send)
  vi.advanceTimersByTime(30_000)
  meanwhile(panel)
  // The remote link opens first and gets the command although the local one is active; the opening
  // of the local link then finds nothing left to send.
  panel.raise('remote', 'open')
  panel.raise('local', 'open')
  expect(send.mock.calls).toEqual(Array(times).fill([panel.webSocketSvc]))
})

test('the end of a hold goes out at once where another link has opened meanwhile', () => {
  const panel = aPairedPanel()
  const send = vi.fn(async () => {})
  // A link that is already authenticated will raise no further 'open' to wait for, so the command
  // has to go out within the call itself.
  panel.bleSocketSvc.isAuthenticated = true
  panel.SocketSvc.stopLater(send)
  expect(send.mock.calls).toEqual([[panel.bleSocketSvc]])
})

// Only a key that sent something on press has a movement to stop. Without a press command the
// release is itself the action, and repeating it later would switch something nobody is touching
// any more.
test.each([
  ['that moves something until it is released', { press: ['can,0x19FEDB00,1,0xC8,0,0,0,0,0,0'] }, 1],
  ['that switches something as it is released', {}, 0],
])('of a short press on a key %s, the end is sent later: %i', async (_, beginning, times) => {
  const jack = { refName: 'jack', type: 'light', ...beginning, pressRelease: ['can,0x19FEDB00,1,0,0,0,0,0,0,0'] }
  const coach = aCoach({ circuits: { dcDim: { circuits: { 1: jack } } } })
  const finger = press(coach, 'jack')
  vi.advanceTimersByTime(300)
  vi.mocked(coach.bleSocketSvc.sendCAN).mockRejectedValueOnce('Disconnected')
  // The link must count as lost before the finger lifts; otherwise the failed stop could be sent
  // again at once instead of waiting for 'open'.
  coach.bleSocketSvc.isAuthenticated = false
  finger.lift()
  await settle()
  // Drops what was sent while the finger was down, so only the frames sent after the reopening are
  // compared.
  coach.sent.length = 0
  coach.bleSocketSvc.listeners.raise('open')
  expect(coach.sent).toEqual(Array(times).fill('19FEDB00 01 00 00 00 00 00 00 00'))
})

// After 1500 ms the touch is a hold, after 300 ms still a tap. The first row counts the start and
// the stop, which makes 2; in the other rows nothing has begun, so the closing lock must not send
// their release commands.
test.each([
  ['stops what a finger moves', 1500, { press: ['can,0x19FEDB00,1,1'], holdRelease: ['can,0x19FEDB00,1,0'] }, 2],
  ['starts nothing that waits for the end of a tap', 300, { pressRelease: ['can,0x19FEDB00,1,1'] }, 0],
  ['starts nothing that waits for the end of a hold', 1500, { holdRelease: ['can,0x19FEDB00,1,1'] }, 0],
])('a lock that closes under a finger %s', (_, ms, commands, sent) => {
  const jack = { refName: 'jack', type: 'light', ...commands }
  const coach = aCoach({ circuits: { dcDim: { circuits: { 1: jack } } } })
  press(coach, 'jack', { isLocked: () => coach.RootState.parkBrakeStatus === true })
  vi.advanceTimersByTime(ms)
  coach.RootState.parkBrakeStatus = true
  coach.RootState.apply()
  expect(coach.sent).toHaveLength(sent)
})

test('what steps again and again can wait until the link has sent the last step', async () => {
  const { SocketSvc, bleSocketSvc } = aPanel()
  // The command fails after 100 ms instead of succeeding, so isSending has to be cleared on
  // failure too; otherwise whatever waits for it would never step again.
  vi.mocked(bleSocketSvc.sendCAN).mockImplementationOnce(() => new Promise((_, fail) => setTimeout(fail, 100)))
  SocketSvc.sendCAN([...ceilingOn])
  expect(SocketSvc.isSending).toBe(true)
  await vi.advanceTimersByTimeAsync(100)
  expect(SocketSvc.isSending).toBe(false)
})

test('the end of a hold is kept when the link is lost once more', async () => {
  const panel = aPairedPanel()
  // The first opening sends and fails, so the command is kept; the second sends it with success,
  // and the third finds nothing, which makes two calls.
  const send = vi.fn(async () => {}).mockRejectedValueOnce('Disconnected')
  panel.SocketSvc.stopLater(send)
  for (let i = 0; i < 3; i++) {
    panel.raise('local', 'open')
    await vi.advanceTimersByTimeAsync(1000)
  }
  expect(send).toHaveBeenCalledTimes(2)
})

test.each<[string, (panel: Panel) => void]>([
  ['the remote link takes over', panel => panel.SocketSvc.setActiveSocket('remote')],
  ['the bus is blocked', panel => panel.configLoaderSvc.downloadRemoteConfig()],
  ['the coach is unpaired', panel => panel.SocketSvc.unPair()],
])('a command is finished before %s', (_, happens) => {
  const panel = aPanel()
  // Left alone, the three messages would go out at 0, 200 and 500 ms. The interruption sends the
  // rest at once, in the order of their delays and not of the object: pause comes before off.
  panel.dgnSvc.canHandler({
    on: { message: 'can,0x19FEDB00,1,2,3,4,5,6,7,8' },
    off: { delay: 500, message: 'can,0x19FEDB00,1,0,0,0,0,0,0,0' },
    pause: { delay: 200, message: 'can,0x19FEDB00,1,1,1,1,1,1,1,1' },
  })
  happens(panel)
  const finished = ['01 02 03 04 05 06 07 08', '01 01 01 01 01 01 01 01', '01 00 00 00 00 00 00 00']
  expect(panel.sent).toEqual(finished.map(data => `19FEDB00 ${data}`))
  vi.advanceTimersByTime(1000)
  // The timers of the messages sent early must be gone, or these would go out twice.
  expect(panel.sent).toHaveLength(3)
})

test('a pulse keeps its time while the app is put away for a moment, and what takes longer is finished at once', () => {
  const panel = aPanel()
  Object.assign(panel.bleSocketSvc, { isConnected: true, isAuthenticated: true, isSynced: true })
  const setActive = vi.spyOn(panel.bleSocketSvc, 'setActive')
  const text = (byte: number) => `can,0x19FEDB00,${byte},0,0,0,0,0,0,0`
  // Sends its two texts at 300 and 600 ms, which is short enough to go on through the pause; the
  // close message, due at 8000 ms, is sent as the pause begins.
  panel.dgnSvc.canDelay([text(1), text(2)], 300)
  panel.dgnSvc.canHandler({ open: { message: text(3) }, close: { delay: 8000, message: text(4) } })
  const told = () => panel.sent.map(frame => Number(frame.split(' ')[1]))
  panel.platform.raise('pause')
  vi.advanceTimersByTime(350)
  panel.platform.raise('resume')
  vi.advanceTimersByTime(249)
  // At 599 ms the second text is still due, and until it has gone the local link is not renewed,
  // although the app is already back.
  expect([told(), setActive.mock.calls]).toEqual([[3, 4, 1], []])
  vi.advanceTimersByTime(1)
  expect([told(), setActive.mock.calls]).toEqual([
    [3, 4, 1, 2],
    [[false], [true]],
  ])
})

test('after a minute without its module the panel goes over to the remote link, and stays there until it finds it', () => {
  const panel = aPairedPanel()
  const { SocketSvc, changeScreen } = panel
  // Sixty seconds take the countdown to 0 and still leave the local link active; the change comes
  // with the next second, which also sets the countdown to 30.
  panel.drawFor(60)
  expect([SocketSvc.connectionCountDown, SocketSvc.activeSocket()]).toEqual([0, 'local'])
  panel.drawFor(1)
  expect([SocketSvc.connectionCountDown, SocketSvc.activeSocket()]).toEqual([30, 'remote'])
  expect(changeScreen).toHaveBeenCalledExactlyOnceWith('home', 'footer')
  expect([panel.bleSocketSvc.active, panel.webSocketSvc.active]).toEqual([false, true])

  panel.drawFor(200)
  expect([SocketSvc.connectionCountDown, SocketSvc.activeSocket()]).toEqual([30, 'remote'])
  // Even a remote link that was connected and then lost does not send the panel back to the local
  // one.
  panel.webSocketSvc.isConnected = true
  panel.drawFor(1)
  panel.webSocketSvc.isConnected = false
  panel.drawFor(200)
  expect(SocketSvc.activeSocket()).toBe('remote')

  // Choosing the local link by hand starts a full countdown again, so 61 seconds lead to the
  // remote link once more.
  SocketSvc.setActiveSocket('local')
  panel.drawFor(61)
  expect(SocketSvc.activeSocket()).toBe('remote')
})

test.each<[string, (panel: Panel) => void]>([
  [
    'no module is paired',
    panel => {
      panel.Settings.blePinCode = null
    },
  ],
  ['the app is in the background', panel => panel.platform.raise('pause')],
  [
    'the owner is freeing a phone slot',
    panel => {
      panel.bleSocketSvc.tooManyDevices = true
    },
  ],
  [
    'the module updates its firmware',
    panel => {
      panel.bleSocketSvc.updatingFirmware = true
    },
  ],
])('the links stay as they are while %s', (_, given) => {
  const panel = aPairedPanel()
  given(panel)
  // Far longer than the 61 seconds after which a paired panel in the foreground changes over.
  panel.drawFor(200)
  expect(panel.SocketSvc.activeSocket()).toBe('local')
})

test('going to the background ends a running countdown, and coming back starts a new one', () => {
  const panel = aPairedPanel()
  panel.drawFor(50)
  panel.platform.raise('pause')
  // With the 50 seconds before, this would be more than enough to change over if background time
  // counted. After the return another 60 seconds must pass in full, so nothing of the first
  // countdown is carried over.
  panel.drawFor(100)
  expect(panel.SocketSvc.activeSocket()).toBe('local')
  panel.platform.raise('resume')
  panel.drawFor(60)
  expect(panel.SocketSvc.activeSocket()).toBe('local')
  panel.drawFor(1)
  expect(panel.SocketSvc.activeSocket()).toBe('remote')
})

test('a pause stops what a finger keeps moving before it closes the link', () => {
  const panel = aPairedPanel()
  const { RootState, SocketSvc, bleSocketSvc } = panel
  const order: unknown[] = []
  vi.spyOn(panel.gestures, 'endHold').mockImplementation(() => {
    SocketSvc.sendCAN([...ceilingOff])
    // Notes the state at the very moment the hold ends: the stop has been sent, and both flags are
    // still true. Clearing appState or closing the link earlier could keep the stop from going
    // out.
    order.push([...panel.sent], RootState.dummyIgnitionRan, RootState.appState)
  })
  vi.spyOn(bleSocketSvc, 'closeConnection').mockImplementation(() => void order.push('closed', RootState.appState))
  RootState.dummyIgnitionRan = true

  panel.platform.raise('pause')
  expect(order).toEqual([['19FEDB00 01 FF 00 03 FF 00 FF FF'], true, true, 'closed', false])
  expect(RootState.dummyIgnitionRan).toBe(false)
})

test('the app comes back on the local link', () => {
  const panel = aPairedPanel()
  panel.SocketSvc.setActiveSocket('remote')
  panel.platform.raise('pause')
  panel.platform.raise('resume')
  expect(panel.SocketSvc.activeSocket()).toBe('local')
  expect(panel.RootState.appState).toBe(true)

  const setActive = vi.spyOn(panel.bleSocketSvc, 'setActive')
  panel.SocketSvc.setActiveSocket('local')
  // The local link is active already, so choosing it again leaves it alone; coming back to the
  // app, by contrast, switches it off and on to renew it.
  expect(setActive.mock.calls).toEqual([])
  panel.platform.raise('resume')
  expect(setActive.mock.calls).toEqual([[false], [true]])
})

test('events are heard from the active link, and the local link takes over when it is synced', () => {
  const panel = aPairedPanel()
  const heard: unknown[] = []
  panel.SocketSvc.on('wifiStatus', args => heard.push(args))
  panel.raise('local', 'wifiStatus', 1)
  panel.raise('remote', 'wifiStatus', 2)
  panel.SocketSvc.setActiveSocket('remote')
  panel.raise('local', 'wifiStatus', 3)
  panel.raise('remote', 'wifiStatus', 4)
  // The local link is heard for this event even while the remote one is active, and becomes the
  // active one, so 5 arrives while 2 and 3 were ignored.
  panel.raise('local', 'synced')
  panel.raise('local', 'wifiStatus', 5)
  expect(heard).toEqual([1, 4, 5])
  expect(panel.platform.storage.get('activeSvc')).toBe('local')
})

test('only the local link is asked which configuration the module has', () => {
  const { SocketSvc, bleSocketSvc, webSocketSvc } = aPanel()
  const asked: string[] = []
  Object.assign(bleSocketSvc, { requestConfigVersion: () => asked.push('local') })
  Object.assign(webSocketSvc, { requestConfigVersion: () => asked.push('remote') })
  const request = () => SocketSvc.requestConfigVersion(vi.fn(), vi.fn())
  request()
  SocketSvc.setActiveSocket('remote')
  request()
  expect(asked).toEqual(['local'])
})

test('frames of either link reach the receive router', () => {
  const { SocketSvc, bleSocketSvc, webSocketSvc } = aPanel()
  const frames = [{ DGN: '1FEDA', SA: 0x81, data: [1, 0, 0, 0, 0, 0, 0, 0] }]
  // Comes before the mock is in place and must not fail; it is not counted. The mock set
  // afterwards has to be reached by both links, though they existed before it.
  bleSocketSvc.processCAN(frames)
  SocketSvc.processCANImpl = vi.fn()
  bleSocketSvc.processCAN(frames)
  webSocketSvc.processCAN(frames)
  expect(SocketSvc.processCANImpl).toHaveBeenCalledTimes(2)
})

test.each([
  ['that it was given first', 'test-device'],
  ['of its own, where it has the backup of another phone', 'another'],
])('the phone has the identity %s', (_, uuid) => {
  const panel = aPanel()
  const firstKey = `test-device${Date.now()}`
  expect(panel.SocketSvc.getDevice().deviceUUIDKey).toBe(firstKey)
  expect(panel.RootState.alreadyPaired).toBe(false)

  vi.advanceTimersByTime(1000)
  panel.Settings.coachId = 'AB12'
  panel.SocketSvc.setDevice({ ...panel.platform.device, uuid })
  // The key joins the identity with the time at which it was made. The same identity keeps its
  // first key even a second later, while another one gets a new key with the present time.
  const deviceUUIDKey = uuid === 'another' ? `another${Date.now()}` : firstKey
  expect(panel.SocketSvc.getDevice()).toMatchObject({ uuid, deviceUUIDKey, coachID: 'AB12' })
  expect(panel.RootState.alreadyPaired).toBe(true)
  expect(panel.platform.storage.get('deviceUUIDKey')).toBe(deviceUUIDKey)
})

// The wait is never shorter than the given time: 100 seconds stay 100 with a pause of 30, whereas
// 10 seconds become 45. If the pause is unknown or there is no filter, 10 seconds become 75.
test.each([
  ['its own time is longer than any pause of its message', 100_000, { pauseOf: () => 30 }, 100],
  ['the module may hold its message back for longer', 10_000, { pauseOf: () => 30 }, 45],
  ['the filter does not tell for how long', 10_000, { pauseOf: () => undefined }, 75],
  ['there is no filter', 10_000, undefined, 75],
])('a device counts as silent once it could have been heard: %s', (_, ms, canPrep, seconds) => {
  const { SocketSvc, bleSocketSvc, timers } = aPanel()
  Object.assign(bleSocketSvc, { isConnected: true, isAuthenticated: true, isSynced: true, canPrep })
  const action = vi.fn()
  const isSilentAfter = (time: number) => {
    // Stops one millisecond short, so an action that runs too early fails the test as surely as
    // one that runs too late.
    vi.advanceTimersByTime(1000 * time - 1)
    expect(action).not.toHaveBeenCalled()
    vi.advanceTimersByTime(1)
    expect(action).toHaveBeenCalledOnce()
  }
  const timer = timers.create()
  SocketSvc.awaitSilence(timer, ms, action)
  isSilentAfter(seconds)

  action.mockClear()
  SocketSvc.awaitSilence(timer, ms, action)
  vi.advanceTimersByTime(5000)
  // While the link is not synced nothing can be heard, so silence proves nothing: the action must
  // not run in these 300 seconds, and the 5 before them do not count. After 'ready' the whole wait
  // starts anew.
  bleSocketSvc.isSynced = false
  vi.advanceTimersByTime(300_000)
  bleSocketSvc.isSynced = true
  bleSocketSvc.listeners.raise('ready')
  isSilentAfter(seconds)
})
