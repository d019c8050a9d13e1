import type { SideBarCtrl } from './sideBarCtrl'

/**
 * What stands before the automatic start of the generator (AGS), or of the engine (AES): it may run where nobody is near,
 * so it is switched on only over the local link and by a long press. It is switched off at once.
 */
export const generatorStart = {
  /** Switches it off, or begins the way to switch it on. */
  startAgs(this: SideBarCtrl): void {
    const { RootState, powerSvc } = this.services
    const { shoreSense } = RootState.circuits
    const { power } = powerSvc
    powerSvc.remoteWarning(() => {
      // On shore power it is taken off whatever the panel knows of it.
      if (shoreSense?.state) power.ags = true
      if (power.ags) powerSvc.agsToggle()
      else if (power.agsIgnition && !shoreSense) this.agsIgnition = true
      else warn(this)
    })
  },

  /** The ignition went off after it was on. */
  cycleIgnition(this: SideBarCtrl): void {
    if (!this.agsIgnition) return
    this.agsIgnition = false
    warn(this)
  },

  /** The key was held for long enough. */
  agsEnableStatus(this: SideBarCtrl): void {
    this.agsEnableButton = true
  },

  startAGSEnable(this: SideBarCtrl): void {
    const { powerSvc } = this.services
    // The page may be gone by the time that the finger leaves.
    if (!this.agsWarning) return
    this.cancelAgs()
    powerSvc.remoteWarning(() => {
      if (!powerSvc.power.ags) powerSvc.agsToggle()
    })
  },

  startAGSDisable(this: SideBarCtrl): void {
    this.agsEnableButton = false
  },

  /** Leaves it off. */
  cancelAgs(this: SideBarCtrl): void {
    this.agsEnableButton = false
    this.agsWarning = false
    this.agsIgnition = false
    this.services.powerSvc.aesNotice = false
  },
}

function warn(sideBar: SideBarCtrl): void {
  const { powerSvc } = sideBar.services
  if (powerSvc.power.acPower?.ags?.hasAes) powerSvc.aesNotice = true
  sideBar.agsWarning = true
}
