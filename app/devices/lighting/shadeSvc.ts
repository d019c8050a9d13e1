import type { ConfigRecord } from '../../config/CoachConfig'
import { Service } from '../../core/Service'
import type { CanData } from '../../rvc/can'

/** The window shades. So far it keeps only what the navigation and the configuration need. */
export class ShadeSvc extends Service {
  /** The shade zones in the order of their buttons; none before a configuration is loaded. */
  shadeButtons: string[] | undefined
  currentShadeZone = ''
  shades: ConfigRecord = {}
  roomButtons: string[] | undefined
  /** What must hold before the shades may move. */
  shadeObj: ConfigRecord | undefined

  /** Takes what one of the module's own outputs does with a shade. */
  P8shadeModuleStatus(_shade: string, _data: CanData): void {}
}
