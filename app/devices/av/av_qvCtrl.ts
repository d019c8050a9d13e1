import { commandIn } from '../../../classes/AV/IrCodeFile'
import type { RootState } from '../../rootState'
import { AvScreenCtrl } from './AvScreenCtrl'
import { activityIcon, iconOrder } from './activityIcons'

/** A page of the remote. */
export type RemotePage = RootState['avNavigationButtons']

/** The pages in the order in which they are offered, each with the keys of which a device must have one. */
const pages: [RemotePage, keys: string[]][] = [
  ['centerControl', ['dPadOk']],
  ['leftControl', ['play']],
  ['rightControl', ['n1']],
  ['centerRightControl', ['row4-1', 'red']],
]

/** The audio-video screen: a list of zones, from which a touch leads to the remote of one. */
export class AvQvCtrl extends AvScreenCtrl {
  readonly av = this.services.av_qv_Svc
  readonly iconOrder = iconOrder
  readonly repeatDelay = 750
  readonly progress = this.services.RootState

  override forgetCoach(): void {
    super.forgetCoach()
    this.backToAVzones()
  }

  getImage(kind: string): string {
    return activityIcon(kind)
  }

  selectZone(zone: string): void {
    const { RootState } = this.services
    this.changeZone(zone)
    RootState.showAVzones = false
    RootState.showAVremote = true
  }

  backToAVzones(): void {
    const { RootState } = this.services
    RootState.showAVzones = true
    RootState.showAVremote = false
  }

  /** Shows a page of the remote. */
  switchControl(page: RemotePage): void {
    this.services.RootState.avNavigationButtons = page
  }

  /** The pages of the remote that have keys for the device on it. */
  remotePages(): RemotePage[] {
    const remote = this.remote[this.zone]?.remoteIR
    return pages.filter(([, keys]) => keys.some(key => commandIn(remote, key))).map(([page]) => page)
  }

  /** Shows the first page of the remote that has keys for the device on it. */
  override autoSwitchControl(): void {
    const [page] = this.remotePages()
    if (page) this.switchControl(page)
  }
}
