import { isDue } from '../../common/Moment'
import { storedJson } from '../core/stored'
import type { BleSocketSvc } from './bleSocketSvc'

/**
 * What the panel expects of a module's firmware, and the bundles with which a module updates itself.
 *
 * All versions are compared as texts, in the form in which modules tell them: "05.02" is below "5.1".
 */
const target = { ble: '05.02', esp: '01.16' }

const firstHardware = {
  stm: '01.23',
  /** Modules below it lack the certificates of the relay server, and cannot be updated over BLE. */
  oldestSTM: '01.17',
  latest: 'vardane_bundle_N05.01_S01.25_E01.15.qpk',
  /** For modules whose BLE firmware is too old for the usual bundle. */
  latestFromOldBLE: 'vardane_bundle_N05.01(BL%2BSD%2BAPP)_S01.25_E01.15.qpk',
  previous: 'vardane_bundle_N03.16(SD%2BAPP)_S01.20_E01.12a.qpk',
}

const laterHardware: typeof firstHardware = {
  stm: '02.28',
  oldestSTM: '02.096',
  latest: 'vardane_bundle_N05.02_S02.28_E01.16.qpk',
  latestFromOldBLE: 'vardane_bundle_N05.01(BL%2BSD%2BAPP)_S02.19_E01.15.qpk',
  previous: 'vardane_bundle_N03.16(SD%2BAPP)_S02.11h_E01.13.qpk',
}

const latestESP = 'vardane_bundle_E01.16.qpk'
/** From this BLE firmware on a module takes the usual bundle. */
const usualBundleSince = '05.01'

/** In ms: what an update with the present bundles takes. */
const INSTALL_TIME = 140_000
const DAY = 86_400_000

/** When the owner wants to hear of old firmware again. */
export interface FwUpdateReminder {
  id: number
  text: string
  /** In ms from the choice on. */
  addedTime: number
  enabledTime: number
  /** The one that the owner chose. */
  isUserAnswer: boolean
}

const reminders: FwUpdateReminder[] = [
  { id: 0, text: 'Remind me next time I connect', addedTime: 0, enabledTime: 0, isUserAnswer: true },
  { id: 1, text: 'Remind me in 1 day', addedTime: DAY, enabledTime: 0, isUserAnswer: false },
  { id: 2, text: 'Remind me in 1 week', addedTime: 7 * DAY, enabledTime: 0, isUserAnswer: false },
]

/** Of modules that don't tell theirs. */
export const FIRST_HARDWARE = '01.00'

const joined = (...versions: (string | null)[]) => versions.join(' | ')

/** Whether the module's firmware is up to date, and what the owner is told if not. */
export const firmwarePolicy = {
  /** What is expected depends on the hardware. */
  setFwUpdateVersions(this: BleSocketSvc): void {
    const { stm, oldestSTM } = expectedFirmware(this)
    this.currentBLEVersion = target.ble
    this.currentSTMVersion = stm
    this.currentESPVersion = target.esp
    this.replaceHardwareIfOlderThanSTMVersion = oldestSTM
  },

  /** Publishes the versions that the sync has read, and judges them. */
  setServerVersion(this: BleSocketSvc): void {
    const { RootState, Settings } = this.services
    const { bleVersion, stmVersion, wifiVersion } = Settings
    const serverVersion = joined(bleVersion, stmVersion, wifiVersion)
    Object.assign(RootState, { serverVersion, stmVersion, bleVersion, wifiVersion })
    Settings.serverVersion = serverVersion
    this.setFwUpdateVersions()
    this.fwIsOutOfDate = firmwareOutOfDateCheck(this)
    const carriesNoUpdate = this.connection?.type === 'connectionTypeLegacy'
    this.hardwareNeedsReplaced = carriesNoUpdate || (stmVersion ?? '') < this.replaceHardwareIfOlderThanSTMVersion
    // The page on it stays open when the link was lost meanwhile.
    this.fwOutOfDateWarning = this.fwIsOutOfDate && (this.fwOutOfDateWarning || checkFwReminderTime(this))
    if (this.fwOutOfDateWarning) this.checkConnectionsForFwPage()
  },

  // The owner's answers

  readFwUpdateReminders(this: BleSocketSvc): FwUpdateReminder[] {
    return storedJson(this.services.platform.storage, 'fwUpdateReminders', Array.isArray) ?? structuredClone(reminders)
  },

  /** Kept once the page is closed. */
  setChoice(this: BleSocketSvc, { id }: Pick<FwUpdateReminder, 'id'>): void {
    for (const reminder of this.services.RootState.fwUpdateReminders) {
      reminder.isUserAnswer = reminder.id === id
      reminder.enabledTime = reminder.isUserAnswer ? Date.now() + reminder.addedTime : 0
    }
  },

  closeFwUpdateScreen(this: BleSocketSvc): void {
    const { RootState, platform } = this.services
    platform.storage.set('fwUpdateReminders', JSON.stringify(RootState.fwUpdateReminders))
    this.fwOutOfDateWarning = false
  },

  callSupport(this: BleSocketSvc): void {
    const { platform, build } = this.services
    platform.dial(build.supportTelephone)
  },

  // The update

  /** The address of the bundle "latest", "previous" or "latestESP"; empty before the first sync. */
  getVersionsToUpdateTo(this: BleSocketSvc, type: string): string | undefined {
    return Object.hasOwn(this.fwBundles, type) ? this.fwBundles[type] : undefined
  },

  /** Has the module update itself with the bundle at an address. How it fares comes as "fwUpdateStatus". */
  bleFwUpdate(this: BleSocketSvc, bundle: string): Promise<void> {
    return this.inTurn((ticket, connection) => connection.startFirmwareUpdate(ticket, bundle))
  },

  getHardwareVersion(this: BleSocketSvc): string {
    return this.hwVersion
  },

  /**
   * Finds out whether the module can reach the firmware store, and again and again while the page on old firmware is open.
   *
   * The answers come as those to the settings pages.
   */
  checkConnectionsForFwPage(this: BleSocketSvc): void {
    const { RootState, settingsCtrl } = this.services
    const ask = () => {
      this.emit('getWifiStatus', {})
      settingsCtrl.checkEthernetStatus()
    }
    RootState.wifiInternetStatus = 'checking'
    RootState.ethernetStatus = ''
    this.internetCheck.after(5000, () => {
      ask()
      this.internetCheck.every(30_000, () => (this.fwOutOfDateWarning ? ask() : this.internetCheck.stop()))
    })
  },
}

function expectedFirmware({ hwVersion }: BleSocketSvc): typeof firstHardware {
  return hwVersion === FIRST_HARDWARE ? firstHardware : laterHardware
}

/** Whether the module needs an update. Also finds the bundles for it. */
function firmwareOutOfDateCheck(link: BleSocketSvc): boolean {
  const { Settings, build } = link.services
  const { currentBLEVersion, currentSTMVersion, currentESPVersion } = link
  const [ble, stm] = [Settings.bleVersion, Settings.stmVersion].map(text => text ?? '')
  // A broken Wi-Fi chip may never have told its version, and an update would not mend it.
  const esp = Settings.wifiVersion ?? currentESPVersion
  const { latest, latestFromOldBLE, previous } = expectedFirmware(link)
  const address = (bundle: string) => `${build.firmwareStore}/${bundle}`
  link.updateToFirmwareVersions = joined(currentBLEVersion, currentSTMVersion, currentESPVersion)
  link.fwBundles = {
    latest: address(ble < usualBundleSince ? latestFromOldBLE : latest),
    previous: address(previous),
    latestESP: address(latestESP),
  }
  link.appRestartTimerLength = INSTALL_TIME
  return stm < currentSTMVersion || ble < currentBLEVersion || esp < currentESPVersion
}

/** Whether it is time to remind the owner. */
function checkFwReminderTime({ services }: BleSocketSvc): boolean {
  const chosen = services.RootState.fwUpdateReminders.findLast(({ isUserAnswer }) => isUserAnswer)
  return chosen !== undefined && isDue(chosen.enabledTime - chosen.addedTime, chosen.addedTime)
}
