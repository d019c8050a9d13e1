import { canHaveNickname, type PairedPhone } from '../../classes/ReadAndWrite/PairedDevicesApiMixin'
import type { SettingsCtrl } from './settingsCtrl'

const LONGEST_NICKNAME = 9
/** In ms: how long the module may take for its answer. It has ten slots to read. */
const PATIENCE = 30_000

/** The phones that have paired with the module. Their nicknames stay on this phone. */
export const pairedPhones = {
  setShowPairedDevices(this: SettingsCtrl, show: boolean): void {
    this.deviceToDelete = undefined
    if (!show) return
    this.pairedDevices = []
    ask(this, 'getPairedDevices', {})
  },

  /** Removes the phone that the owner was asked about. */
  deletePairedDevice(this: SettingsCtrl): void {
    const { deviceToDelete } = this
    this.deviceToDelete = undefined
    if (deviceToDelete && !this.pairedDeviceScan) ask(this, 'removePairedDevice', deviceToDelete.guid)
  },

  isThisPhone(this: SettingsCtrl, { guid }: PairedPhone): boolean {
    return guid === this.services.SocketSvc.getDevice().deviceUUIDKey
  },

  /** Opens the page for the nickname of a phone. */
  editPairedDevice(this: SettingsCtrl, phone: PairedPhone): void {
    this.deviceToEdit = phone
    this.isNicknameRefused = false
    this.editMessage = phone.customName
      ? 'Erase the name or leave it blank and press "OK" to reset to default.  You may also rename to another nickname of 1-9 characters.'
      : 'You may also choose a nickname of 1-9 characters.  This will only show on your device.'
    this.services.RootState.changeScreen('editPairedDevice', 'footer')
  },

  /** Takes a nickname for that phone; an empty one gives it back its own name. */
  editSavedDeviceNickname(this: SettingsCtrl, nickname: string): void {
    const { deviceToEdit: phone, services } = this
    const { storage } = services.platform
    if (!phone || !canHaveNickname(phone.guid)) return
    const isTooLong = nickname.length > LONGEST_NICKNAME
    this.isNicknameRefused = isTooLong || !(nickname || phone.customName)
    if (this.isNicknameRefused) {
      this.editMessage = isTooLong
        ? 'That name is too long.  (Max of 9 characters)'
        : 'That name is too short.  (Min of 1 character)'
      return
    }
    phone.customName = nickname || undefined
    if (nickname) storage.set(phone.guid, nickname)
    else storage.remove(phone.guid)
    services.RootState.changeScreen('pairedDevices', 'footer')
  },
}

/** Follows the list of phones. */
export function hearPairedPhones(settings: SettingsCtrl): void {
  settings.services.SocketSvc.on('pairedDevices', (phones: PairedPhone[]) => {
    if (!Array.isArray(phones)) throw new TypeError('This is no list of phones')
    settings.pairedDevices = phones
    settings.pairedDeviceScan = false
    settings.phonesWait.stop()
  })
}

/** The answer is the list. */
function ask(settings: SettingsCtrl, request: 'getPairedDevices' | 'removePairedDevice', data: unknown): void {
  settings.pairedDeviceScan = true
  settings.pairedDevicesFailed = false
  settings.phonesWait.after(PATIENCE, () => {
    settings.pairedDeviceScan = false
    settings.pairedDevicesFailed = true
  })
  settings.services.SocketSvc.emit(request, data)
}
