/*
 * Gathers the parts of the platform into the one object that the rest of the panel works with.
 * Storage, device and credentials are awaited first, so that their values can be read without
 * waiting; the other parts are handed over as functions or opened on the spot.
 */
import { openBle } from './ble'
import { openCredentials } from './credentials'
import { dataFile } from './dataFile'
import { readDevice } from './device'
import { dial } from './dial'
import { dialogs } from './dialogs'
import { openLifeCycle } from './lifeCycle'
import { composeMail } from './mail'
import { watchNetwork } from './network'
import type { Platform } from './Platform'
import { page } from './page'
import { registerForPush } from './pushRegistration'
import { openPushService } from './pushService'
import { openSite } from './site'
import { openSocket } from './socket'
import { openStorage } from './storage'

/** The phone, tablet or browser that the panel runs on, with everything read that must be there from the start. */
export async function openPlatform(): Promise<Platform> {
  const [storage, device] = await Promise.all([openStorage(), readDevice()])
  // Comes after the storage, whose `isNew` decides whether the secrets of an earlier installation
  // are cleared.
  const credentials = await openCredentials(storage.isNew)
  return {
    storage,
    credentials,
    device,
    lifeCycle: openLifeCycle(),
    network: watchNetwork(),
    dialogs,
    composeMail,
    dial,
    openSite,
    page,
    // Wrapped, since a browser's fetch throws when it is called as a method of another object.
    fetch: (...request) => fetch(...request),
    dataFile,
    openSocket,
    ble: openBle(device),
    openPushService,
    registerForPush,
  }
}
