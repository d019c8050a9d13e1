import type { AvActivityBar } from '../../../classes/AV/AvNavigationEntry'
import { commandIn } from '../../../classes/AV/IrCodeFile'
import { registry } from '../../../common/records'
import type { RootState } from '../../rootState'
import type { AvScreenCtrl } from './AvScreenCtrl'

/** A page of the remote. */
export type RemotePage = RootState['avNavigationButtons']

/** The pages in the order in which they are offered, each with the keys of which a device must have one. */
const pages: [RemotePage, keys: string[]][] = [
  ['centerControl', ['dPadOk']],
  ['leftControl', ['play']],
  ['rightControl', ['n1']],
  ['centerRightControl', ['row4-1', 'red']],
]

/** The way from the list of zones to the remote of one, and back. */
export const zoneChoice = {
  selectZone(this: AvScreenCtrl, zone: string): void {
    const { RootState } = this.services
    this.zone = zone
    this.navigation = registry()
    this.getIcons()
    this.checkVolume()
    RootState.showAVzones = false
    RootState.showAVremote = true
  },

  backToAVzones(this: AvScreenCtrl): void {
    const { RootState } = this.services
    RootState.showAVzones = true
    RootState.showAVremote = false
  },

  /** Some displays cannot be controlled, and so neither can their volume. */
  checkVolume(this: AvScreenCtrl): void {
    const { TV }: Partial<AvActivityBar> = this.navigation[this.zone]
    this.hideVolume = TV?.key.includes('No Control TV') ?? false
  },

  /** Shows a page of the remote. */
  switchControl(this: AvScreenCtrl, page: RemotePage): void {
    this.services.RootState.avNavigationButtons = page
  },

  /** The pages of the remote that have keys for the device on it. */
  remotePages(this: AvScreenCtrl): RemotePage[] {
    const remote = this.remote[this.zone]?.remoteIR
    return pages.filter(([, keys]) => keys.some(key => commandIn(remote, key))).map(([page]) => page)
  },

  /** Shows the first of them. */
  autoSwitchControl(this: AvScreenCtrl): void {
    const [page] = this.remotePages()
    if (page) this.switchControl(page)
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
