import { Capacitor } from '@capacitor/core'
import { Preferences } from '@capacitor/preferences'
import type { KeyValueStore } from './Platform'

export function openStorage(): Promise<KeyValueStore> | KeyValueStore {
  return Capacitor.isNativePlatform() ? openPreferences() : browserStorage
}

/** Sets the panel's texts apart from what else the page keeps in the browser, the credentials among it. */
const prefix = 'halvorn.'

/** A browser writes at once, so that nothing is lost when the page is loaded anew. */
const browserStorage: KeyValueStore = {
  get: key => localStorage.getItem(prefix + key),
  set: (key, value) => localStorage.setItem(prefix + key, value),
  remove: key => localStorage.removeItem(prefix + key),
  keys: () =>
    Object.keys(localStorage)
      .filter(key => key.startsWith(prefix))
      .map(key => key.slice(prefix.length)),
}

async function openPreferences(): Promise<KeyValueStore> {
  const texts = new Map<string, string>()
  const { keys } = await Preferences.keys()
  await Promise.all(
    keys.map(async key => {
      const { value } = await Preferences.get({ key })
      if (value !== null) texts.set(key, value)
    }),
  )
  const report = (error: unknown) => console.error(`A change was not stored: ${error}`)
  return {
    get: key => texts.get(key) ?? null,
    set(key, value) {
      texts.set(key, value)
      Preferences.set({ key, value }).catch(report)
    },
    remove(key) {
      texts.delete(key)
      Preferences.remove({ key }).catch(report)
    },
    keys: () => [...texts.keys()],
  }
}
