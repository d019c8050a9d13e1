import { Service } from '../core/Service'

/** The state of the coach as its frames tell it, and which systems and screens it has. */
export class BackendSvc extends Service {
  /** Screen or footer key to whether it is shown. */
  views: Record<string, boolean> = {}
  /** The same keys, and "settings", to an icon under public/. */
  icons: Record<string, string> = {}
  /** How many icons the footer shows. */
  numIcons = 0
  /** The home screen is being customised. */
  customizeHome = false
  /** Phones are being removed because the module holds too many. */
  removingDevices = false
  /** The footer goes to the exterior page without asking first. */
  exteriorConfirmDisable = false
  devMode = false
  /** Whether the phone reaches the internet, whether the status server answers, whether the module is connected to it. */
  internetConnection: boolean | null = null
  serverConnection: boolean | null = null
  moduleConnection: boolean | null = null
}
