import { Capacitor } from '@capacitor/core'
import { Preferences } from '@capacitor/preferences'
import type { KeyValueStore } from './Platform'

/** Where texts outlive the panel. */
interface Store {
  keys(): string[] | Promise<string[]>
  get(key: string): string | null | Promise<string | null>
  set(key: string, value: string): unknown
  remove(key: string): unknown
}

const preferences: Store = {
  keys: async () => (await Preferences.keys()).keys,
  get: async key => (await Preferences.get({ key })).value,
  set: (key, value) => Preferences.set({ key, value }),
  remove: key => Preferences.remove({ key }),
}

/** Sets the panel's texts apart from what else the page keeps in the browser, the credentials among it. */
const prefix = 'halvorn.'

/** A browser writes at once, so that nothing is lost when the page is loaded anew. */
const browserStorage: Store = {
  keys: () =>
    Object.keys(localStorage)
      .filter(key => key.startsWith(prefix))
      .map(key => key.slice(prefix.length)),
  get: key => localStorage.getItem(prefix + key),
  set: (key, value) => localStorage.setItem(prefix + key, value),
  remove: key => localStorage.removeItem(prefix + key),
}

/**
 * Every text is in memory too, so that the panel also runs where the store is full, or closed to it.
 *
 * It is new where nothing was ever stored. One that can't be read is not.
 */
export async function openStorage(): Promise<KeyValueStore & { isNew: boolean }> {
  const store = Capacitor.isNativePlatform() ? preferences : browserStorage
  const texts = new Map<string, string>()
  const attempt = async (failure: string, action: () => unknown) => {
    try {
      await action()
    } catch (error) {
      console.error(`${failure}: ${error}`)
    }
  }
  let isNew = false
  await attempt('What was stored cannot be read and counts as absent', async () => {
    const read = async (key: string) => {
      const value = await store.get(key)
      if (value !== null) texts.set(key, value)
    }
    const keys = await store.keys()
    await Promise.all(keys.map(read))
    isNew = keys.length === 0
  })
  const keep = (change: () => unknown) => void attempt('A change was not stored', change)
  return {
    isNew,
    get: key => texts.get(key) ?? null,
    set(key, value) {
      texts.set(key, value)
      keep(() => store.set(key, value))
    },
    remove(key) {
      texts.delete(key)
      keep(() => store.remove(key))
    },
    keys: () => [...texts.keys()],
  }
}
