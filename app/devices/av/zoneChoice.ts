import type { AvActivityBar } from '../../../classes/AV/AvNavigationEntry'
import type { AvScreenCtrl } from './AvScreenCtrl'

/** The zone on view. */
export const zoneChoice = {
  changeZone(this: AvScreenCtrl, zone: string): void {
    this.zone = zone
    this.getIcons()
    this.checkVolume()
    this.checkIfRemoteHasFeedback()
  },

  /** Some displays cannot be controlled, and so neither can their volume. */
  checkVolume(this: AvScreenCtrl): void {
    const { TV }: Partial<AvActivityBar> = this.navigation[this.zone]
    this.hideVolume = TV?.key.includes('No Control TV') ?? false
  },

  /** Closes the remote that a phone shows beside the page. */
  avBack(this: AvScreenCtrl): void {
    const { RootState, timers } = this.services
    this.avController = false
    timers.after(150, () => {
      RootState.headerText = 'AV'
    })
  },
}
