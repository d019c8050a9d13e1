import { AvScreenCtrl } from './AvScreenCtrl'
import { activityIcon, iconOrder } from './activityIcons'

/** The audio-video screen. */
export class AvQvCtrl extends AvScreenCtrl {
  readonly av = this.services.av_qv_Svc
  readonly iconOrder = iconOrder

  getImage(kind: string): string {
    return activityIcon(kind)
  }
}
