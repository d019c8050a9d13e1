/*
 * Runs a panel against a simulated coach over the remote connection, and checks what the panel
 * shows and which commands reach the module. The helper aPanelFarFrom brings a panel there, while
 * the tests about the changeover itself begin with aSimulatedCoach and switch on their own. The
 * clock is a fake one that pass moves on, so the lengths of the waits decide which messages have
 * come through before an expectation.
 */
import { expect, test, vi } from 'vitest'
import { aSimulatedCoach, eventually } from './aSimulatedCoach'

/*
 * Away from the coach a panel hears the least: the module forwards some messages only once a minute, and others not until
 * their first byte changes.
 */

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

async function aPanelFarFrom(coach: string) {
  const simulated = aSimulatedCoach({ coach })
  const { SocketSvc } = simulated.panel
  // The configuration is loaded before the switch, so the tests start with a panel that already
  // knows its coach.
  await eventually(() => expect(SocketSvc.configDataReady).toBe(true))
  SocketSvc.switchConnection()
  simulated.module.setReach(false)
  // Both are asked together, since the remote socket may be the active one before it is ready.
  await eventually(() => expect([SocketSvc.activeSocket(), SocketSvc.isReady()]).toEqual(['remote', true]))
  await pass(10)
  return simulated
}

test.each(['calmetra', 'lithionics', 'renogy'])('%s: a battery keeps to its state of charge', async name => {
  const { panel } = await aPanelFarFrom(name)
  const units = new Set()
  // 150 seconds span two of the gaps of a minute between forwarded messages. The set keeps
  // whatever unit was shown at any of the samples, so a single second with another one, or with no
  // gauge, fails the test.
  for (let seconds = 0; seconds < 150; seconds++) {
    units.add(panel.powerCtrl.houseGauge()?.unit)
    await pass(1)
  }
  expect([...units]).toEqual(['%'])
})

test('a generator that was stopped is no fault, and shore power that was unplugged does not come back', async () => {
  const { coach, panel } = await aPanelFarFrom('usual')
  const { messageCenterSvc, powerSvc, webSocketSvc } = panel
  // The spy has to be in place before the power changes, or an early fault would go unseen.
  const told = vi.spyOn(messageCenterSvc, 'raiseError')
  coach.shore(false)
  coach.generator.run(true)
  // More than a minute, so that a message forwarded only once a minute has come through while the
  // generator runs. The wait after the stop is longer than a minute for the same reason.
  await pass(110)
  coach.generator.run(false)
  await pass(90)
  expect(told).not.toHaveBeenCalledWith('transferSwitch', 'generatorFault')
  // A new link makes the panel take in the state of the coach once more, which is where an
  // outdated shore power could return.
  webSocketSvc.resetSocketRemote()
  await pass(30)
  expect([webSocketSvc.isReady, powerSvc.power.acPower?.active]).toEqual([true, ''])
})

test('what the owner switches shows at once, and so does what the chassis tells', async () => {
  const { coach, panel } = await aPanelFarFrom('chassisBridge')
  const { RootState, SocketSvc, hvacSvc, powerSvc } = panel
  await pass(60)
  const { statuses } = hvacSvc.climateZones.front
  const shown = () => [statuses.coolStatus, RootState.parkBrakeStatus, powerSvc.chassisBridge?._engineRunStatus]
  const states: unknown[] = []
  for (const isOn of [true, false]) {
    // The DGN sits in the middle of the identifier: 0x19FEF900 without its last byte, cut to 17
    // bits, is 1FEF9. The byte after the instance is F1 to cool and F0 to stop.
    SocketSvc.sendCAN(['0x19FEF900', 0, isOn ? 0xf1 : 0xf0, 255, 255, 255, 255, 255, 255])
    coach.ignition(isOn)
    // The park brake goes the opposite way to the ignition, so all three shown values change
    // between the rounds and a stale one is noticed.
    coach.parkBrake(!isOn)
    // Two seconds are far less than the minute for which some messages are held back.
    await pass(2)
    states.push(shown())
  }
  expect(states).toEqual([
    [true, false, 'Active'],
    [false, true, 'Inactive'],
  ])
})

test('a charger that was switched off can be switched on again', async () => {
  const { module, panel } = await aPanelFarFrom('usual')
  const { inverter } = panel.powerSvc
  await pass(60)
  inverter.charger(1)
  await pass(5)
  expect(inverter.chargerStatus[0]).toBe('Disabled')
  // The same argument as before: what the call does depends on the charger status that the panel
  // knows, so a stale status would send the first command again.
  inverter.charger(1)
  await pass(5)
  expect(inverter.chargerStatus[0]).not.toBe('Disabled')
  // The set drops repeats, so it counts different commands: one to switch off and one to switch
  // on.
  expect(new Set(module.commands.filter(command => command.startsWith('1FFC5'))).size).toBe(2)
})

test('a floor whose heat is switched on and at once off again is shown as it is', async () => {
  const { panel } = await aPanelFarFrom('usual')
  const { floorHeatCtr } = panel
  // Takes the second entry of the list, and of that entry its second element, the floor itself.
  const [, [, floor]] = floorHeatCtr.floors
  await pass(30)
  floorHeatCtr.btnFloor(floor)
  // The coach has told that it is on by then, and the phone not yet heard it.
  await pass(0.1)
  floorHeatCtr.btnFloor(floor)
  // Long enough for the late news of the first touch to arrive too, which must not turn the floor
  // on again.
  await pass(8)
  expect(floor.state).toBe(false)
})

test('a door is locked by the first touch, while the panel has yet to hear how the coach is', async () => {
  const { module, panel } = aSimulatedCoach({ coach: 'doorLocks', latency: 150 })
  const { SocketSvc, dgnSvc, doorLockCtrl, sideBarCtrl } = panel
  await pass(30)
  SocketSvc.switchConnection()
  await eventually(() => expect(sideBarCtrl.covers()).toEqual([]))
  // Makes sure that the touch falls into the gap that is tested: nothing covers the controls any
  // more, but the socket is not ready. The latency of 150 keeps this gap open.
  expect(SocketSvc.isReady()).toBe(false)
  const { entry } = dgnSvc.doorLocks
  doorLockCtrl.canDelay(entry, entry.lock)
  await pass(3)
  // A single touch makes three commands, and none of them may be lost or doubled.
  expect(module.commands.filter(command => command.startsWith('1FEDB'))).toHaveLength(3)
})

test('a panel that is let into another coach has no controls until that has told who it is', async () => {
  const { module, panel } = aSimulatedCoach({ latency: 40 })
  const { RootState, SocketSvc, bleSocketSvc } = panel
  const circuits = () => Object.keys(RootState.circuits).length
  await pass(15)
  SocketSvc.switchConnection()
  await eventually(() => expect(SocketSvc.isAuthenticated()).toBe(true))
  expect(circuits()).toBeGreaterThan(0)

  SocketSvc.unPair()
  const { name } = module
  // Under another name the same module passes for another coach. The old name is kept, to be put
  // back further down.
  Object.assign(module, { name: 'VARD-271828' })
  await pass(1)
  SocketSvc.pair('VARDANE-271828', module.guard.pin)
  await eventually(() => expect(SocketSvc.isAuthenticated()).toBe(true))
  // Looked at as soon as the phone is authenticated: the circuits of the coach before must be
  // gone, and those of the new one come only later.
  expect(circuits()).toBe(0)
  await pass(10)
  expect([circuits() > 0, bleSocketSvc.connection]).toEqual([true, undefined])

  Object.assign(module, { name })
  SocketSvc.switchConnection()
  await eventually(() => expect(SocketSvc.isAuthenticated()).toBe(true))
  // Going back is a change of coach as well, so the circuits have to be dropped again.
  expect(circuits()).toBe(0)
  await pass(10)
  expect(circuits()).toBeGreaterThan(0)
})

test('a phone that the relay server has refused comes in with the PIN alone', async () => {
  const { module, panel, relay } = await aPanelFarFrom('usual')
  const { Settings, SocketSvc, sideBarCtrl, webSocketSvc } = panel
  relay.isRefusing = true
  webSocketSvc.resetSocketRemote()
  await pass(5)
  // The refusal has cost the panel its coach id, so it needs to be paired anew once the server
  // lets it in.
  expect([SocketSvc.isConnected(), Settings.coachId]).toEqual([false, null])
  relay.isRefusing = false
  webSocketSvc.resetSocketRemote()
  await pass(5)
  sideBarCtrl.blePin = module.guard.pin
  sideBarCtrl.pairRemotely()
  // The id comes back through the pairing, and has to be the one that the relay holds.
  await eventually(() => expect([SocketSvc.isReady(), Settings.coachId]).toEqual([true, relay.coachId]))
})
