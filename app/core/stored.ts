import type { KeyValueStore } from '../../platform/Platform'

/**
 * A stored number, or null.
 *
 * Like `storedJson`, it takes a text of the wrong form for an absent one, with a line in the log.
 */
export function storedNumber(storage: KeyValueStore, key: string): number | null {
  return storedJson(storage, key, value => typeof value === 'number')
}

/**
 * A stored JSON value, or null: `storedJson(platform.storage, 'customHome', Array.isArray)`.
 *
 * `fits` says whether it has the form that the caller goes on with.
 */
export function storedJson<T>(
  storage: Pick<KeyValueStore, 'get'>,
  key: string,
  fits: (value: unknown) => value is T,
): T | null {
  const text = storage.get(key)
  if (text === null) return null
  try {
    const value: unknown = JSON.parse(text)
    if (fits(value)) return value
  } catch {
    // Not JSON at all: the same as a value of the wrong form.
  }
  console.warn(`What is stored as ${key} cannot be read and counts as absent`)
  return null
}
