/*
 * Checks when a panel uses the local link to its module and when the remote one through the relay
 * server, with both played by a simulated coach. aWatchedPanel() starts a panel and waits until it
 * is ready at home; its live() lets seconds pass and its uses() tells the link in use and whether
 * it is ready. The tests then take the module, the relay server or Bluetooth away and bring them
 * back. Several of them also check what a switch must not disturb: a door being locked, a finger
 * on a key, machinery or a heater in its test.
 */
import { expect, test, vi } from 'vitest'
import type { BleConnectionFactory } from '../../classes/BLE/BleConnectionFactory'
import { HydronicHeater } from '../../simulator/coach/HydronicHeater'
import { press } from '../finger'
import { aSimulatedCoach } from '../simulator/aSimulatedCoach'

/** A panel in use, whose pages are drawn while time passes. */
async function aWatchedPanel(coach?: string) {
  const simulated = aSimulatedCoach({ coach })
  const { panel } = simulated
  const live = async (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
      // The covers are read once a second, as drawing the page would do, so whatever hangs on that
      // reading happens here too.
      panel.sideBarCtrl.covers()
      await vi.advanceTimersByTimeAsync(1000)
    }
  }
  const uses = () => [panel.SocketSvc.activeSocket(), panel.SocketSvc.isReady()]
  await live(20)
  expect(uses()).toEqual(['local', true])
  return { ...simulated, live, uses }
}

test('a panel without internet finds its module again, however long that was away', async () => {
  const { module, panel, relay, live, uses } = await aWatchedPanel()
  relay.setReach(false)
  module.setReach(false)
  await live(90)
  expect(uses()).toEqual(['remote', false])
  // Counted before the module returns, so that the slice below holds only what it is told
  // afterwards.
  const { length } = module.commands
  module.network.irGateways.push('10.0.0.7')
  module.setReach(true)
  await live(90)
  expect(uses()).toEqual(['local', true])
  // What it has missed meanwhile, it is told.
  expect(module.commands.slice(length).some(command => command.startsWith('1FF95'))).toBe(true)
  expect(Object.keys(panel.av_qv_Svc.globalCache)).toContain('10.0.0.7')
})

/** The entry door, and how its module hears of it from now on. */
function aDoorToLock({ module, panel }: Awaited<ReturnType<typeof aWatchedPanel>>) {
  const heard: number[] = []
  const { port } = module
  // The real send is kept before it is replaced, so the commands still reach the module.
  const send = port.send.bind(port)
  vi.spyOn(port, 'send').mockImplementation(content => {
    send(content)
    // The module has already noted the command at this point, so its last entry is the one just
    // sent.
    if (/^1FEDB 8[23]/.test(String(module.commands.at(-1)))) heard.push(performance.now())
  })
  const door = panel.dgnSvc.doorLocks.entry
  return {
    lock: () => panel.doorLockCtrl.canDelay(door, door.lock),
    /** What lies between its commands, in ms. */
    pauses: () => heard.slice(1).map((at, i) => Math.round((at - heard[i]) / 100) * 100),
  }
}

test.each([
  ['its module', false],
  ['that its module has another PIN', true],
])('a door that is being locked hears all of it before a panel that finds %s comes home', async (_, hasOtherPin) => {
  const watched = await aWatchedPanel('doorLocks')
  const { module, panel, live, uses } = watched
  const factory = panel.bleSocketSvc.bleConnectionFactory as BleConnectionFactory
  module.setReach(false)
  await live(90)
  // The PIN changes while the module is out of reach, so the panel learns of it only on its
  // return.
  if (hasOtherPin) module.guard.pin = '271828'
  module.setReach(true)
  const door = aDoorToLock(watched)
  // Bound before the spy is set, so that the search itself goes on as usual.
  const scan = factory.scan.bind(factory)
  const scans = vi.spyOn(factory, 'scan').mockImplementation((...search) => {
    // With the right PIN this holds at the first scan; with another one, only once the panel has
    // met the refusal. The spy is removed before the door is locked, so that it is locked once.
    if (panel.bleSocketSvc.hasOtherPin === hasOtherPin) {
      scans.mockRestore()
      door.lock()
    }
    return scan(...search)
  })
  await live(80)
  expect(door.pauses()).toEqual([400, 400])
  // With another PIN the panel still changes to the local link, but that does not become ready.
  expect(uses()).toEqual(['local', !hasOtherPin])
})

/** A panel that has gone over to the remote link for want of Bluetooth, and is to look for no module. */
async function aPanelWithoutBluetooth(coach?: string) {
  const watched = await aWatchedPanel(coach)
  const { SocketSvc, bleSocketSvc } = watched.panel
  SocketSvc.setWaitTimeForConnectedDevice(100)
  bleSocketSvc.bluetoothChanged({ status: 'disabled' })
  await watched.live(90)
  expect(watched.uses()).toEqual(['remote', true])
  return watched
}

test('a door that is locked right before the local link is ready hears all of it, and then the panel comes home', async () => {
  const watched = await aPanelWithoutBluetooth('doorLocks')
  const { bleSocketSvc } = watched.panel
  const door = aDoorToLock(watched)
  // The door is locked from within the sync, a moment that waiting for some seconds could not hit
  // reliably. Later calls run the real method again.
  vi.spyOn(bleSocketSvc, 'syncAvDataVersion').mockImplementationOnce(async () => door.lock())
  bleSocketSvc.bluetoothChanged({ status: 'enabled' })
  await watched.live(20)
  expect(door.pauses()).toEqual([400, 400])
  expect(watched.uses()).toEqual(['local', true])
})

test('a panel comes home only once no finger rests on a key', async () => {
  const { panel, live, uses } = await aPanelWithoutBluetooth()
  const finger = press(panel, 'frontCeilingLight')
  panel.bleSocketSvc.bluetoothChanged({ status: 'enabled' })
  // Five seconds with the finger down leave the remote link in use and ready; the change follows
  // only after the lift.
  await live(5)
  expect(uses()).toEqual(['remote', true])
  finger.lift()
  await live(10)
  expect(uses()).toEqual(['local', true])
})

test('at home machinery waits for the chassis, of which a relay server that was lost could not tell', async () => {
  const { coach, panel, relay, live, uses } = await aPanelWithoutBluetooth('machinery')
  const { RootState, bleSocketSvc, exteriorCtrl } = panel
  RootState.waitForStatus = true
  relay.setReach(false)
  await live(5)
  // The relay server is gone by now, so the panel cannot hear of the ignition before it is at
  // home.
  coach.ignition(true)
  const isLocked: unknown[] = []
  // The lock is read at the very moment of "ready", since a later look would miss machinery that
  // was free for an instant. The single entry expected below also means that "ready" is raised
  // once.
  bleSocketSvc.on('ready', () => isLocked.push(exteriorCtrl.machineryKey('lift', 'bedLiftRaise').isLocked?.()))
  bleSocketSvc.bluetoothChanged({ status: 'enabled' })
  await live(20)
  expect([uses(), isLocked, RootState.ignitionSwitchStatus]).toEqual([['local', true], [true], true])
})

test('a remote link that works stays in use while the module has no slot for the phone', async () => {
  const { coach, module, panel, live, uses } = await aPanelWithoutBluetooth('hydronicHeater')
  const { RootState } = panel
  module.phones.slots.fill(undefined)
  module.phones.fill()
  panel.navSvc.changeScreen('aquahotDiagnostics')
  panel.aquaHotSvc.setCurrentAqhPage('test')
  panel.bleSocketSvc.bluetoothChanged({ status: 'enabled' })
  // Looking after each second catches a short lapse that a check at the end would miss.
  for (let second = 0; second < 90; second++) {
    await live(1)
    // Without it, machinery would be locked.
    expect(RootState.dummyIgnitionRan).toBe(true)
  }
  expect([uses(), panel.sideBarCtrl.covers()]).toEqual([['remote', true], []])
  // The heater is still in its test, so the vain attempts at home have not ended what runs over
  // the remote link.
  expect(coach.find(HydronicHeater).isInTest).toBe(true)
})

test.each([
  ['that had lost its module', false],
  ['whose owner has just wanted to go over to the relay server', true],
])('a panel %s shows the alert about that at home: %s', async (_, isAsked) => {
  const { module, panel, live, uses } = await aWatchedPanel()
  module.hasInternet = false
  if (isAsked) {
    panel.SocketSvc.setActiveSocket('remote')
  } else {
    module.setReach(false)
    await live(70)
    expect(panel.webSocketSvc.moduleAlert).toBe(true)
    module.setReach(true)
  }
  await live(40)
  // An alert raised by the outage is gone once the panel is at home, while one that answers the
  // owner's wish stays to be read.
  expect([uses(), panel.webSocketSvc.moduleAlert]).toEqual([['local', true], isAsked])
})

test('a panel far from its coach comes back when the relay server does, and ends the test of the heater', async () => {
  const { coach, module, panel, relay, live, uses } = await aWatchedPanel('hydronicHeater')
  module.setReach(false)
  await live(90)
  expect(uses()).toEqual(['remote', true])
  panel.navSvc.changeScreen('aquahotDiagnostics')
  panel.aquaHotSvc.setCurrentAqhPage('test')
  await live(5)
  const heater = coach.find(HydronicHeater)
  // Without this check, a heater that never started its test would pass at the end.
  expect(heater.isInTest).toBe(true)
  relay.setReach(false)
  await live(180)
  relay.setReach(true)
  await live(20)
  expect([uses(), heater.isInTest]).toEqual([['remote', true], false])
})

test.each([
  ['the relay server is out of reach', false],
  ['the relay server lets it in, but nothing comes from the module', true],
])('a panel that is to look for no module does so only while %s', async (_, isLetIn) => {
  const { module, panel, relay, live, uses } = await aWatchedPanel()
  panel.SocketSvc.setWaitTimeForConnectedDevice(100)
  module.setReach(false)
  await live(90)
  module.setReach(true)
  // The module is within reach for these ten minutes, but a remote link that works gives no reason
  // to look for it.
  await live(600)
  expect(uses()).toEqual(['remote', true])
  const connect = relay.connect.bind(relay)
  // Holds back "stmVersion" and passes on other events, so the panel is let in without hearing
  // this from the module. It takes effect only for connections made from here on, hence the reset
  // below.
  vi.spyOn(relay, 'connect').mockImplementation((say, lose) =>
    connect((event, told) => event !== 'stmVersion' && say(event, told), lose),
  )
  if (isLetIn) panel.webSocketSvc.resetSocketRemote()
  else relay.setReach(false)
  // After 50 s without a ready link the panel still waits; within the next 50 it has gone home.
  await live(50)
  expect(uses()).toEqual(['remote', false])
  await live(50)
  expect(uses()).toEqual(['local', true])
})

test('a module that is connected again and again, but never ready, is tried for a minute', async () => {
  // aWatchedPanel() is of no use here, as it demands a ready local link after 20 s. The link is
  // dropped each time the module says that a phone is connected, so it never gets as far as being
  // ready.
  const simulated = aSimulatedCoach({
    latency: 150,
    tell: line => line === 'a phone is connected' && simulated.module.dropLink(),
  })
  const { SocketSvc, sideBarCtrl } = simulated.panel
  for (let second = 0; second < 80; second++) {
    sideBarCtrl.covers()
    await vi.advanceTimersByTimeAsync(1000)
  }
  expect([SocketSvc.activeSocket(), SocketSvc.isReady()]).toEqual(['remote', true])
})
