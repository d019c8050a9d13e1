/*
 * Checks what Settings keeps, where it keeps it and when it reads it again. Ordinary values go to
 * the platform's storage and the PINs to its credentials, and a restart is played by building a
 * second panel on the same MemoryPlatform. The credentials answer asynchronously, so a PIN that
 * still lies readable in the storage may be removed there only after they have confirmed it.
 */
import { expect, test, vi } from 'vitest'
import { VardaneFile } from '../../classes/Filter/VardaneFile'
import { MemoryPlatform } from '../../platform/memory'
import { aPanel } from '../panel'

/**
 * The platform outlives the panel, so a second call with the same one reads back what the first
 * one stored.
 */
function settingsOn(platform: MemoryPlatform) {
  return aPanel({ platform }).Settings
}

test('settings survive a restart under their own keys', () => {
  const platform = new MemoryPlatform()
  const settings = settingsOn(platform)
  settings.coachId = 'ABC123'
  settings.stmVersion = '01.15'
  settings.filterFile = new VardaneFile(0x86, 'V2-102918', Uint8Array.of(1, 0xff))
  settings.avDataString = '{}'
  // Setting null removes the key from the store instead of writing a text such as "null", and the
  // next start reads null again.
  settings.stmVersion = null

  expect(platform.storage.get('coachID')).toBe('ABC123')
  expect(platform.storage.keys()).not.toContain('stmVersion')
  const restarted = settingsOn(platform)
  expect(restarted.coachId).toBe('ABC123')
  expect(restarted.stmVersion).toBeNull()
  expect(restarted.filterFile).toEqual(settings.filterFile)
  // This value lives in memory only and is therefore undefined after the restart.
  expect(restarted.avDataString).toBeUndefined()
})

test('what others change in the store is seen after the next start', () => {
  const platform = new MemoryPlatform({ stored: { cachedFloorPlan: '{"data":{}}' } })
  const settings = settingsOn(platform)
  platform.storage.remove('cachedFloorPlan')
  // The value was read at the start and is answered from memory, so removing the key behind its
  // back shows only in the next panel.
  expect(settings.cachedFloorPlan).toBe('{"data":{}}')
  expect(settingsOn(platform).cachedFloorPlan).toBeNull()
})

test('the PIN stays out of the store, so that emptying the store leaves it', async () => {
  const platform = new MemoryPlatform()
  const settings = settingsOn(platform)
  settings.blePinCode = '012345'
  await vi.waitFor(() => expect(platform.credentials.get('blePinCode')).toBe('012345'))
  expect(platform.storage.keys()).toEqual([])
  expect(settingsOn(platform).blePinCode).toBe('012345')
})

test('a PIN that the module may have taken is kept beside the other, until one of them is set', async () => {
  const platform = new MemoryPlatform()
  const settings = settingsOn(platform)
  settings.blePinCode = '012345'
  settings.unconfirmedPin = '002468'
  const restarted = settingsOn(platform)
  expect([restarted.blePinCode, restarted.unconfirmedPin, platform.storage.keys()]).toEqual(['012345', '002468', []])
  // Setting either PIN settles the doubt: the unconfirmed one is dropped, whichever of the two
  // turned out right.
  restarted.blePinCode = '002468'
  expect(settingsOn(platform).unconfirmedPin).toBeNull()
})

test('a readable PIN moves to the credentials and goes once they have confirmed it', async () => {
  const platform = new MemoryPlatform({ stored: { blePinCode: '012345' } })
  // The promise stays open until `confirm` is called, which gives time to look at the store in
  // between.
  let confirm = () => {}
  const set = vi.spyOn(platform.credentials, 'set').mockReturnValue(new Promise(done => (confirm = done)))

  expect(settingsOn(platform).blePinCode).toBe('012345')
  expect(set).toHaveBeenCalledWith('blePinCode', '012345')
  // A turn of the microtask queue lets a removal that did not wait for the confirmation show
  // itself.
  await Promise.resolve()
  expect(platform.storage.get('blePinCode')).toBe('012345')
  confirm()
  await vi.waitFor(() => expect(platform.storage.get('blePinCode')).toBeNull())
})

test('a readable PIN stays where the credentials refuse it', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const platform = new MemoryPlatform({ stored: { blePinCode: '012345' } })
  vi.spyOn(platform.credentials, 'set').mockRejectedValue(new Error('locked'))
  settingsOn(platform)
  await vi.waitFor(() => expect(log).toHaveBeenCalledWith('The PIN was not stored: Error: locked'))
  // Removing the readable copy after a refusal would lose the only PIN the panel has.
  expect(platform.storage.get('blePinCode')).toBe('012345')
})
