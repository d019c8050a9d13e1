import type { LinkEventArgs } from '../../classes/ReadAndWrite/LinkEvents'
import type { SideBarCtrl } from './sideBarCtrl'

/** In ms: how long the module may be silent during an update. */
const SILENCE = 60_000
/** In ms: until the remote link lets the phone in, it is asked again and again. */
const RETRY = 4000
/** In ms: an installation cannot be followed, so its progress is that of the time that it takes. */
const INSTALL_START = 2000
const INSTALL_STEP = 7000
/** Where the end of an update is noted for the next start of the panel. */
const OUTCOME = 'recentlyUpdatedFirmware'

const download = 'The module could not download the firmware. Please check its internet connection and try again.'
const memory = 'The module could not store the firmware. Please power cycle the module and try again.'
const damaged = 'The firmware arrived damaged. Please try again.'
const unknown = 'The module could not install the firmware. Please try again.'
const silent = 'The module has stopped answering. Please stay close to it and try again.'

/** What a module reports when an update fails, and what the owner reads. The place in this list is the code for support. */
const errors: [report: string, reason: string][] = [
  ['inflateInit', memory],
  ['external flash erase queue', memory],
  ['external flash erase', memory],
  ['http get file', download],
  ['inflate', damaged],
  ['external flash write queue', memory],
  ['nordic checksum', damaged],
  ['stm checksum', damaged],
  ['espressif checksum', damaged],
  ['write last update date', memory],
  ['mem alloc', memory],
  ['external flash write', memory],
  ['retry failed', download],
  ['http', download],
]

/** Has the module update its own firmware. */
export const firmwareUpdate = {
  /** Starts it with the firmware that the owner has chosen, or "latestESP". Only the local link can. */
  async fwUpdate(this: SideBarCtrl, given?: string): Promise<void> {
    const type = given ?? this.firmwareType
    const { Settings, SocketSvc, bleSocketSvc } = this.services
    this.updateRetry.stop()
    const bundle = bleSocketSvc.getVersionsToUpdateTo(type)
    if (!bundle || !bleSocketSvc.openConnection()) {
      this.setWarnings('notConnected')
      return
    }
    const { hardwareNeedsReplaced } = bleSocketSvc
    // The page says what helps a module that cannot update itself.
    bleSocketSvc.fwOutOfDateWarning = hardwareNeedsReplaced
    if (hardwareNeedsReplaced) return
    if (SocketSvc.activeSocket() === 'remote' && !SocketSvc.isAuthenticated()) {
      this.updateRetry.after(RETRY, () => this.fwUpdate(type))
      return
    }
    console.warn(`The module is to update itself with ${bundle}`)
    SocketSvc.blockRemoteConnection()
    this.updateStatus = ''
    this.fwUpdateError = ''
    bleSocketSvc.updatingFirmware = true
    awaitNews(this)
    try {
      await bleSocketSvc.bleFwUpdate(bundle)
      for (const version of ['bleVersion', 'stmVersion', 'wifiVersion', 'serverVersion'] as const) {
        Settings[version] = null
      }
    } catch {
      endUpdate(this, silent)
    }
  },
}

/** Follows the module on its way to new firmware. */
export function hearFirmwareUpdate(sideBar: SideBarCtrl): void {
  const { SocketSvc, bleSocketSvc, platform } = sideBar.services
  if (platform.storage.get(OUTCOME) === 'true') {
    console.warn('The module has updated its firmware')
    platform.storage.remove(OUTCOME)
  }
  bleSocketSvc.on('ready', () => compareFirmware(sideBar))
  // The module tells it over Bluetooth alone, whichever link is active.
  bleSocketSvc.on('fwUpdateStatus', ({ status, percent = 0, message }: LinkEventArgs<'fwUpdateStatus'>) => {
    sideBar.fwUpdateError = ''
    bleSocketSvc.updatingFirmware = true
    // A status of newer modules says no more than that the update goes on.
    if (status !== 'Unknown') {
      sideBar.updateStatus = status
      sideBar.updatePercentage = percent
    }
    if (status === 'Error') {
      const code = errors.findIndex(([report]) => report === message)
      sideBar.errorCode += `${sideBar.errorCode && ','}${code}`
      endUpdate(sideBar, errors[code]?.[1] ?? unknown)
      return
    }
    sideBar.errorCode = ''
    if (sideBar.updateStatus === 'Installing') {
      SocketSvc.unblockRemoteConnection()
      install(sideBar)
    } else {
      awaitNews(sideBar)
      if (SocketSvc.activeSocket() === 'remote') SocketSvc.switchConnection()
    }
  })
}

/** New firmware shows that an update went well, whatever the module could not tell of it. */
function compareFirmware(sideBar: SideBarCtrl): void {
  const { Settings, SocketSvc, bleSocketSvc, platform } = sideBar.services
  const { firmware: before, updateStatus } = sideBar
  const { bleVersion, stmVersion, wifiVersion } = Settings
  // In the middle of an update, the Wi-Fi chip may be too busy to answer.
  sideBar.firmware = [bleVersion, stmVersion, wifiVersion].map((version, i) => version ?? before[i])
  const isNew = before.some((version, i) => version && version !== sideBar.firmware[i])
  // After "Installing" the panel starts anew by itself.
  if (!isNew || updateStatus === 'Installing') return
  if (bleSocketSvc.updatingFirmware) {
    SocketSvc.unblockRemoteConnection()
    restart(sideBar)
  } else if (sideBar.fwUpdateError) {
    sideBar.fwUpdateError = ''
    sideBar.errorCode = ''
    platform.storage.set(OUTCOME, 'true')
  }
}

/** Gives up unless the module is heard of again. */
function awaitNews(sideBar: SideBarCtrl): void {
  sideBar.updateProgress.stop()
  sideBar.updateEnd.after(SILENCE, () => endUpdate(sideBar, silent))
}

/** Waits until the module has installed the firmware, then starts the panel anew. */
function install(sideBar: SideBarCtrl): void {
  const { bleSocketSvc } = sideBar.services
  sideBar.updateEnd.stop()
  sideBar.updateProgress.after(INSTALL_START, () => {
    sideBar.updateProgress.every(INSTALL_STEP, () => {
      sideBar.updatePercentage += 5
    })
    sideBar.updateEnd.after(bleSocketSvc.appRestartTimerLength, () => restart(sideBar))
  })
}

/** Lets the panel start anew after an update. */
function restart({ services }: SideBarCtrl): void {
  const { page, storage } = services.platform
  storage.set(OUTCOME, 'true')
  page.restart()
}

/** Tells the owner why the update has failed, on the page from which the next one starts. */
function endUpdate(sideBar: SideBarCtrl, reason: string): void {
  const { SocketSvc, bleSocketSvc, platform } = sideBar.services
  platform.storage.set(OUTCOME, 'false')
  sideBar.updateProgress.stop()
  sideBar.updateEnd.stop()
  SocketSvc.unblockRemoteConnection()
  sideBar.fwUpdateError = reason
  bleSocketSvc.updatingFirmware = false
  bleSocketSvc.fwOutOfDateWarning = true
  bleSocketSvc.checkConnectionsForFwPage()
}
