/*
 * Puts a panel and a simulated module through lost answers, stuck locks, damaged files and links
 * that break in the middle of a PIN change, and checks that the panel becomes usable again by
 * itself. Most cases bring the pair to a ready state, cause one failure in the module and let fake
 * time run. The outcome is read from both sides, since the phone and the module must agree on the
 * PIN, the lock and the stored files.
 */
import { expect, test, vi } from 'vitest'
import { BleConstants } from '../../classes/BLE/BleConstants'
import { aSimulatedCoach } from '../simulator/aSimulatedCoach'

const { WRITE_LOCK_TYPE, BULK_FILE_ID_CONFIG, BULK_FILE_ID_FILTER } = BleConstants

/**
 * Fractions work too: 0.1 passes 100 ms.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(1000 * seconds)

async function aReadyCoach() {
  const simulated = aSimulatedCoach()
  await pass(15)
  expect(simulated.panel.SocketSvc.isReady()).toBe(true)
  return simulated
}

/** Whether a key still reaches the bus. */
async function canSwitch({ panel, module }: Awaited<ReturnType<typeof aReadyCoach>>): Promise<boolean> {
  // The press is judged by the last command that the module has recorded 100 ms later, so it
  // covers the way from the key to the bus, not just what the panel believes.
  panel.dgnSvc.configCan('frontCeilingLight', 'pressRelease')
  await pass(0.1)
  return module.commands.at(-1)?.startsWith('1FEDB 01') === true
}

// The first two are the handshake, with the last one the panel is in step with the module.
test.each([1, 2, 3, 7, 15])(
  'a panel gets over message %i of a connection if the module does not answer',
  async message => {
    const { panel, module } = await aReadyCoach()
    module.dropLink()
    // Counting starts with the connection that follows the dropped link. After 2 seconds the panel
    // must still be stuck, which proves that the message mattered; within 20 more it has to be
    // ready. The PIN is compared as well, because silence must not be mistaken for a refused PIN.
    module.ignore(message)
    await pass(2)
    expect(panel.SocketSvc.isReady()).toBe(false)
    await pass(20)
    expect(panel.SocketSvc.isReady()).toBe(true)
    expect(panel.Settings.blePinCode).toBe(module.guard.pin)
  },
)

test('a module that never answers is asked less and less often', async () => {
  const { panel, module, platform } = await aReadyCoach()
  const link = vi.spyOn(module, 'link')
  const connections: number[] = []
  module.dropLink()
  for (let minute = 0; minute < 5; minute++) {
    link.mockClear()
    for (let second = 0; second < 60; second++) {
      // One call covers a single failure, so it is repeated every second to keep the module silent
      // on later connections too.
      module.ignore()
      await pass(1)
    }
    connections.push(link.mock.calls.length)
  }
  expect(connections[0]).toBeGreaterThan(3)
  // From the third minute on there is one attempt a minute.
  expect(connections.slice(2)).toEqual([1, 1, 1])
  // Who comes back to the app does not wait for a minute, even if it fails once more.
  platform.raise('pause')
  platform.raise('resume')
  module.ignore()
  await pass(20)
  expect(panel.SocketSvc.isReady()).toBe(true)
})

test('a lock that the module does not release ends with the link, and keys work again', async () => {
  const coach = await aReadyCoach()
  const { panel, module } = coach
  // The module misses one release and keeps the lock. Dropping the link is then what clears it,
  // which is why the lock is gone after ten more seconds without a second release from the test.
  const releaseLock = vi.spyOn(module.files, 'releaseLock').mockReturnValueOnce()
  panel.SocketSvc.emit('updateAVSelection', { zones: '[]', deviceList: '[]' })
  await pass(1)
  expect(releaseLock).toHaveBeenCalledOnce()
  expect(await canSwitch(coach)).toBe(false)
  await pass(10)
  expect([module.files.lock, await canSwitch(coach)]).toEqual([undefined, true])
})

test('keys work again after two minutes if another phone never releases its lock', async () => {
  const coach = await aReadyCoach()
  coach.module.files.takeLock(WRITE_LOCK_TYPE.AV_DATA.id)
  // The limit of two minutes is bracketed: at 119 seconds keys are still held back, at about 129
  // they work, although nothing in this test releases the lock.
  await pass(119)
  expect(await canSwitch(coach)).toBe(false)
  await pass(10)
  expect(await canSwitch(coach)).toBe(true)
})

test('a panel away from the coach waits no longer for the end of a lock', async () => {
  const { panel, module } = await aReadyCoach()
  const { SocketSvc } = panel
  SocketSvc.setActiveSocket('remote')
  // 100 stands for never looking for the module, so the panel stays on the remote link for the
  // whole wait.
  SocketSvc.setWaitTimeForConnectedDevice(100)
  await pass(5)
  module.files.takeLock(WRITE_LOCK_TYPE.AV_DATA.id)
  await pass(119)
  // The link itself is ready here; the lock holds back the commands alone.
  expect([SocketSvc.isReady(), SocketSvc.takesCommands]).toEqual([true, false])
  await pass(10)
  expect([SocketSvc.activeSocket(), SocketSvc.takesCommands]).toEqual(['remote', true])
})

test('a damaged document is replaced as soon as the phone has another, whatever its version', async () => {
  const { panel, module } = aSimulatedCoach()
  const { stored } = module.files
  const whole = stored.get(BULK_FILE_ID_CONFIG)
  // The version stays the same and only the bytes are wrong, so a comparison of versions alone
  // would find nothing to replace.
  const damaged = { version: whole?.version ?? '', bytes: new Uint8Array(100) }
  stored.set(BULK_FILE_ID_CONFIG, damaged)
  await pass(60)
  expect(panel.SocketSvc.configDataReady).toBe(true)
  expect(stored.get(BULK_FILE_ID_CONFIG)).toMatchObject({ version: damaged.version })
  // The version is equal before and after, so the identity of the entry is what shows that it was
  // written anew.
  expect(stored.get(BULK_FILE_ID_CONFIG)).not.toBe(damaged)
})

test.each([
  ['document', BULK_FILE_ID_CONFIG],
  ['filter', BULK_FILE_ID_FILTER],
])('a %s with a wrong checksum is replaced, and the coach can be used', async (_, id) => {
  const coach = aSimulatedCoach()
  coach.module.files.damage(id)
  await pass(60)
  expect([coach.module.files.stored.get(id)?.isDamaged, coach.panel.sideBarCtrl.covers()]).toEqual([undefined, []])
  expect(await canSwitch(coach)).toBe(true)
  expect(coach.panel.lightSvc.lights.frontCeilingLight.state).toBe(true)
})

test.each([
  ['that it has taken', 'the PIN is now', 'local', '002468'],
  ['that it has taken, also from afar', 'the PIN is now', 'remote', '002468'],
  ['that never got there', '', 'local', '908172'],
] as const)('a phone gets in after the link was lost with a new PIN %s', async (_, line, socket, pin) => {
  const simulated = aSimulatedCoach({
    latency: 40,
    // The link drops as the module reports the new PIN, so the phone cannot know whether the
    // change went through and has to keep both PINs.
    tell: told => line && told.startsWith(line) && simulated.module.dropLink(),
  })
  const { module, panel } = simulated
  const { Settings, SocketSvc, bleSocketSvc, sideBarCtrl } = panel
  await pass(15)
  const entered = vi.spyOn(bleSocketSvc, 'bleAuthenticatePin')
  // Here the link breaks on the next message, before the module has taken the new PIN, so the old
  // 908172 must remain valid.
  if (!line) module.dropLink(1)
  Object.assign(sideBarCtrl, { blePin: '2468', bleRePin: '2468' })
  sideBarCtrl.bleSetPin()
  await pass(0.2)
  SocketSvc.setActiveSocket(socket)
  await pass(20)
  expect([SocketSvc.activeSocket(), SocketSvc.isReady(), Settings.blePinCode]).toEqual([socket, true, pin])
  expect([module.guard.pin, Settings.unconfirmedPin]).toEqual([pin, null])
  // A change that was made closes the page; one that was not leaves it open with an error, so that
  // the owner can try again.
  expect([sideBarCtrl.isChangingPin(), sideBarCtrl.pinError]).toEqual(
    line ? [false, undefined] : [true, 'notChangedError'],
  )
  // Two entries are enough to try the old and the new PIN once each.
  expect(entered.mock.calls.length).toBeLessThan(3)
})

test('a relay server that lets nobody in costs no PIN', async () => {
  const { module, panel, relay } = aSimulatedCoach({ latency: 40 })
  const { SocketSvc, sideBarCtrl } = panel
  await pass(15)
  module.dropLink(1)
  Object.assign(sideBarCtrl, { blePin: '2468', bleRePin: '2468' })
  sideBarCtrl.bleSetPin()
  await pass(0.2)
  // The refusals from afar come while it is still open which PIN holds. They must not make the
  // phone drop the old one, which it needs to get in locally afterwards.
  relay.isRefusing = true
  SocketSvc.setActiveSocket('remote')
  await pass(20)
  SocketSvc.setActiveSocket('local')
  await pass(20)
  expect([module.guard.pin, SocketSvc.isReady()]).toEqual(['908172', true])
})
