/*
 * Tests the stored texts and the credentials against a fake localStorage that is replaced before
 * each test. Opening a store a second time stands for loading the page anew, so what the second
 * one reads must have been written by the first.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { openCredentials } from '../../platform/credentials'
import { openStorage } from '../../platform/storage'

/** What a page keeps in the browser: its keys are members, as in the real one. */
class LocalStorage {
  [key: string]: unknown

  getItem(key: string) {
    // Only own members count as stored; otherwise a key such as getItem would find the method of
    // the class.
    return Object.hasOwn(this, key) ? this[key] : null
  }
  setItem(key: string, value: string) {
    this[key] = value
  }
  removeItem(key: string) {
    delete this[key]
  }
  key(index: number) {
    return Object.keys(this)[index]
  }
  get length() {
    return Object.keys(this).length
  }
}

beforeEach(() => {
  vi.stubGlobal('localStorage', new LocalStorage())
})

test('a browser has stored a text before the page can be loaded anew', async () => {
  const storage = await openStorage()
  storage.set('coachID', 'ABC')
  storage.set('activeSvc', 'local')
  storage.remove('activeSvc')
  const reloaded = await openStorage()
  // The second opening finds the coachID that the first one left, and so no longer counts as new.
  expect([storage.isNew, reloaded.isNew]).toEqual([true, false])
  expect(reloaded.get('coachID')).toBe('ABC')
  expect(reloaded.keys()).toEqual(['coachID'])
})

const fails = () => {
  throw new Error('Refused')
}

// A full store can still be read and is found empty, so it is new. One that is closed fails on
// reading as well, and then isNew is false. In both cases set and remove must not throw.
test.each([
  ['is full', true, Object.assign(new LocalStorage(), { setItem: fails })],
  ['is closed to the page', false, new Proxy({}, { get: fails, ownKeys: fails })],
])('where the store of the browser %s, the panel keeps its texts until it ends', async (_, isNew, localStorage) => {
  vi.stubGlobal('localStorage', localStorage)
  const storage = await openStorage()
  storage.set('coachID', 'ABC')
  storage.set('activeSvc', 'local')
  storage.remove('activeSvc')
  expect([storage.isNew, storage.keys()]).toEqual([isNew, ['coachID']])
  expect(storage.get('coachID')).toBe('ABC')
})

test('emptying the store leaves the credentials', async () => {
  const storage = await openStorage()
  storage.set('coachID', 'ABC')
  await (await openCredentials(false)).set('blePinCode', '012345')
  // Only what keys() lists is removed, so the PIN outlives this loop as long as it is not listed
  // there.
  for (const key of storage.keys()) storage.remove(key)

  const credentials = await openCredentials(false)
  expect(credentials.get('blePinCode')).toBe('012345')
  await credentials.set('blePinCode', null)
  expect((await openCredentials(false)).get('blePinCode')).toBeNull()
})

test('a new installation has none of the credentials that the phone has kept of an old one', async () => {
  await (await openCredentials(false)).set('blePinCode', '012345')
  expect((await openCredentials(true)).get('blePinCode')).toBeNull()
  // Opening with false once more shows that the old PIN was deleted by the opening before, not
  // merely hidden from it.
  expect((await openCredentials(false)).get('blePinCode')).toBeNull()
})
