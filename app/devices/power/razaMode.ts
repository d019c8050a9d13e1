import type { PowerCtrl } from './powerCtrl'

/** In generator mode a Raza regulator charges as much as the engine gives. The owner holds a key to switch it on. */
export const razaMode = {
  /** Asks before it switches the mode on, and switches it off at once. */
  razaGenWarning(this: PowerCtrl): void {
    const { powerSvc } = this.services
    if (powerSvc.raza?.generatorMode) powerSvc.razaGenToggle(false)
    else this.showRazaWarning = true
  },

  /** The key was held for long enough. */
  razaEnableStatus(this: PowerCtrl): void {
    this.razaEnableBtn = true
  },

  startRazaEnable(this: PowerCtrl): void {
    this.startRazaDisable()
    this.showRazaWarning = false
    this.services.powerSvc.razaGenToggle(true)
  },

  /** The key was left too soon. */
  startRazaDisable(this: PowerCtrl): void {
    this.razaEnableBtn = false
    this.resetProgress()
  },

  /** The key is held: its bar fills. */
  startProgress(this: PowerCtrl): void {
    this.razaProgress = 100
  },

  resetProgress(this: PowerCtrl): void {
    this.razaProgress = 0
  },
}
