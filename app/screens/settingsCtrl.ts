import { Service } from '../core/Service'

/** The settings screens. */
export class SettingsCtrl extends Service {
  /** Hides what only support needs on the diagnostics screen. */
  hideButton = true

  toggleHideButton(): void {
    this.hideButton = !this.hideButton
  }
}
