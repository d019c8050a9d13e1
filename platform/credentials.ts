import { SecureStorage } from '@aparajita/capacitor-secure-storage'
import type { CredentialStore } from './Platform'

/**
 * The keychain or keystore of a phone. A browser has none: there the page's own storage stands in.
 *
 * An iPhone keeps the secrets of a deleted app for the next installation, which must not take them for its own.
 */
export async function openCredentials(isNewInstallation: boolean): Promise<CredentialStore> {
  const secrets = new Map<string, string>()
  try {
    if (isNewInstallation) await SecureStorage.clear()
    for (const name of await SecureStorage.keys()) {
      const secret = await SecureStorage.getItem(name)
      if (secret !== null) secrets.set(name, secret)
    }
  } catch (error) {
    console.error(`The credentials cannot be read and count as absent: ${error}`)
  }
  return {
    get: name => secrets.get(name) ?? null,
    async set(name, secret) {
      if (secret === null) {
        secrets.delete(name)
        await SecureStorage.removeItem(name)
      } else {
        secrets.set(name, secret)
        await SecureStorage.setItem(name, secret)
      }
    },
  }
}
