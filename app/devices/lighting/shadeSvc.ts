import type { CanData } from '../../../common/can'
import type { ConfigRecord } from '../../../common/circuit'
import { Service } from '../../core/Service'

/** The window shades. So far it keeps only what the navigation and the configuration need. */
export class ShadeSvc extends Service {
  /** The shade zones in the order of their buttons; none before a configuration is loaded. */
  shadeButtons: string[] | undefined
  currentShadeZone = ''
  shades: Record<string, { hide?: boolean; hideDay?: boolean; hideNight?: boolean; [field: string]: unknown }> = {}
  roomButtons: string[] | undefined
  /** The room that was looked at last has no shade to show. */
  noShades = false
  /** What must hold before the shades may move. */
  shadeObj: ConfigRecord | undefined

  override forgetCoach(): void {
    this.shades = {}
    this.shadeObj = undefined
  }

  /** Finds out whether a room has a shade to show. */
  shadeRoomHide(_room: string): void {}
  /** Takes what one of the module's own outputs does with a shade. */
  P8shadeModuleStatus(_shade: string, _data: CanData): void {}
}
