import type { ConfigRecord } from '../../config/CoachConfig'
import { Service } from '../../core/Service'

/** The window shades. So far it keeps only what the navigation and the configuration need. */
export class ShadeSvc extends Service {
  /** The shade zones in the order of their buttons; none before a configuration is loaded. */
  shadeButtons: string[] | undefined
  currentShadeZone = ''
  shades: ConfigRecord = {}
  roomButtons: ConfigRecord = {}
  /** The interlock record of each shade. */
  shadeObj: ConfigRecord = {}
}
