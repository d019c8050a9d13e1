/*
 * Puts each AV request of the link through the states in which it may be held back: no support in
 * the module, no module at all, and a link not yet synced. Such a request does not throw; it
 * raises an event that says why. A last test covers a refused mutex release.
 */
import { expect, test, vi } from 'vitest'
import { aPanel } from '../panel'
import { settle } from '../settle'
import { aReadyPanel, closing } from './aModule'

/**
 * The second name is the event raised while the link is not synced. It cannot be built from the
 * first: canAvMutexTake turns into takeCanAvMutexNack.
 */
const operations = [
  ['getAvDevice', 'getAvDeviceNack'],
  ['setAvDevice', 'setAvDeviceNack'],
  ['readAvZoneDeviceMap', 'readAvZoneDeviceMapNack'],
  ['readAvActivityList', 'readAvActivityListNack'],
  ['writeAvActivityList', 'writeAvActivityListNack'],
  ['writeAvZoneDeviceMap', 'writeAvZoneDeviceMapNack'],
  ['canAvMutexTake', 'takeCanAvMutexNack'],
  ['canAvMutexRelease', 'releaseCanAvMutexNack'],
  ['avDatabaseHeaderRead', 'readAvDatabaseHeaderNack'],
  ['avDatabaseReadAndWrite', 'readAndWriteAvDatabaseNack'],
  ['avGetPowerStates', 'avGetPowerStatesNack'],
] as const

test('every request tells why the module does not get it', async () => {
  const old = await aReadyPanel()
  const able = await aReadyPanel({ isCanAvSupported: true })
  // This link has never had a module, which counts as no support too.
  const alone = aPanel().bleSocketSvc
  const raised = vi.spyOn(alone.listeners, 'raise')
  for (const [operation, notSynced] of operations) {
    const ask = (link: typeof alone) => (link[operation] as () => unknown)()
    // splice(0) empties each list as it is read, so one operation leaves nothing for the next.
    ask(old.link)
    expect(old.heard.splice(0)).toEqual([['canAvNotSupported', undefined]])
    ask(alone)
    expect(raised.mock.calls.splice(0)).toEqual([['canAvNotSupported']])

    able.link.isSynced = false
    ask(able.link)
    expect(able.heard.splice(0)).toEqual([[notSynced, undefined]])
    able.link.isSynced = true
    ask(able.link)
    await settle()
    expect(able.module.asked.splice(0)).toEqual([expect.stringContaining(operation)])
    expect(able.heard).toEqual([])
  }
  expect(old.module.asked).toEqual([])

  // Out of reach, the module cannot be connected again after the drop. The answer must stay
  // 'canAvNotSupported'.
  old.module.inReach = false
  old.module.connection.drop()
  await closing()
  old.heard.length = 0
  old.link.getAvDevice({ zoneIdCAN: 1, deviceIdCAN: 0 })
  expect(old.heard).toEqual([['canAvNotSupported', undefined]])
})

test('a mutex counts as released even where the module refuses', async () => {
  const { link, module } = await aReadyPanel({ isCanAvSupported: true })
  module.refuse('canAvMutexRelease', 7)
  // false says that the mutex is not held; the module's reason is only logged.
  expect(await link.canAvMutexRelease(3)).toBe(false)
  expect(console.error).toHaveBeenCalledWith('AV Database Mutex Release (7)')
})
