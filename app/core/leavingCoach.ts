import type { Platform } from '../../platform/Platform'
import type { Services } from '../services'

/** Stored as soon as the panel gives its coach up, until nothing of that is left. */
const MARK = 'unpaired'
/** What stays: the panel's identity, the coach whose other phones have yet to be let in again, and the help that is under way. */
const kept = ['deviceUUIDKey', 'blockedCoach', 'remoteHelp', 'remoteHelpRoom']
/** In ms: how long the link has to close. */
const PATIENCE = 10_000

/**
 * Starts the panel anew, so that nothing in memory outlives the coach.
 *
 * The link closes first: a phone would keep it, and with it its place at the module.
 */
export async function leaveCoach({ platform, timers }: Services, closed: Promise<void> | undefined): Promise<void> {
  platform.storage.set(MARK, 'true')
  await Promise.race([Promise.allSettled([closed]), new Promise<void>(done => timers.after(PATIENCE, done))])
  platform.page.restart()
}

/** Empties the stores of a panel that has given its coach up. To be called before any service reads them. */
export function forgetLeftCoach({ storage, credentials }: Platform): void {
  if (storage.get(MARK) === null) return
  for (const key of storage.keys()) if (key !== MARK && !kept.includes(key)) storage.remove(key)
  const pins = ['blePinCode', 'unconfirmedPin'].map(name => credentials.set(name, null))
  // If the panel is ended before this, its next start does it all again.
  Promise.allSettled(pins).then(() => storage.remove(MARK))
}
