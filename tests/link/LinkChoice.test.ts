import { expect, test, vi } from 'vitest'
import type { BleConnectionFactory } from '../../classes/BLE/BleConnectionFactory'
import { HydronicHeater } from '../../simulator/coach/HydronicHeater'
import { aSimulatedCoach } from '../simulator/aSimulatedCoach'

/** A panel in use, whose pages are drawn while time passes. */
async function aWatchedPanel(coach?: string) {
  const simulated = aSimulatedCoach({ coach })
  const { panel } = simulated
  const live = async (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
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
  const { module, relay, live, uses } = await aWatchedPanel()
  relay.setReach(false)
  module.setReach(false)
  await live(90)
  expect(uses()).toEqual(['remote', false])
  module.setReach(true)
  await live(90)
  expect(uses()).toEqual(['local', true])
})

test('a door that is being locked hears all of it before the panel comes home', async () => {
  const { module, panel, live, uses } = await aWatchedPanel('doorLocks')
  const factory = panel.bleSocketSvc.bleConnectionFactory as BleConnectionFactory
  module.setReach(false)
  await live(90)
  module.setReach(true)
  const { length } = module.commands
  const scan = factory.scan.bind(factory)
  vi.spyOn(factory, 'scan').mockImplementationOnce((...search) => {
    const door = panel.dgnSvc.doorLocks.entry
    panel.doorLockCtrl.canDelay(door, door.lock)
    return scan(...search)
  })
  await live(60)
  const steps = module.commands.slice(length).filter(command => /^1FEDB 8[23]/.test(command))
  expect(steps.map(step => step.slice(6, 17))).toEqual(['83 FF C8 03', '82 FF C8 01', '82 FF C8 03'])
  expect(uses()).toEqual(['local', true])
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
  expect(heater.isInTest).toBe(true)
  relay.setReach(false)
  await live(180)
  relay.setReach(true)
  await live(20)
  expect([uses(), heater.isInTest]).toEqual([['remote', true], false])
})

test('a panel that is to look for no module does so only while the relay server is out of reach', async () => {
  const { module, panel, relay, live, uses } = await aWatchedPanel()
  panel.SocketSvc.setWaitTimeForConnectedDevice(100)
  module.setReach(false)
  await live(90)
  module.setReach(true)
  await live(600)
  expect(uses()).toEqual(['remote', true])
  relay.setReach(false)
  await live(50)
  expect(uses()).toEqual(['remote', false])
  await live(50)
  expect(uses()).toEqual(['local', true])
})

test('a module that is connected again and again, but never ready, is tried for a minute', async () => {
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
