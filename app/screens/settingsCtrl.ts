import { Service } from '../core/Service'

/** The settings screens. */
export class SettingsCtrl extends Service {
  /** Hides what only support needs on the diagnostics screen. */
  hideButton = true

  toggleHideButton(): void {
    this.hideButton = !this.hideButton
  }

  /** Opens the list of the phones that are paired with the module, or closes it. */
  setShowPairedDevices(_show: boolean): void {}
}
