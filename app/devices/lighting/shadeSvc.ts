import type { CanData } from '../../../common/can'
import type { ConfigRecord } from '../../../common/circuit'
import { Service } from '../../core/Service'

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
