import type { SideBarCtrl } from './sideBarCtrl'

/** In ms: how long a module takes until phones can connect to it again. */
const RESET_TIME = 10_000

export const resets = {
  /** Restarts the module, if it can be told to. */
  async bleResetDevice(this: SideBarCtrl): Promise<void> {
    const { bleSocketSvc } = this.services
    try {
      await bleSocketSvc.bleResetDevice()
      this.resettingModule = true
      this.resetNotice.after(RESET_TIME, () => {
        this.resettingModule = false
      })
    } catch {
      this.setWarnings('notConnected')
    }
  },

  /** Takes the AV data of the configuration again, in place of the owner's own. */
  resetCustomAV(this: SideBarCtrl): void {
    const { storage, page } = this.services.platform
    storage.set('customAV', 'false')
    page.restart()
  },
}
