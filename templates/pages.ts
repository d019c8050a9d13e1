import type { FunctionComponent } from 'preact'
import { CanTrace } from './diagnostics/canTrace'
import { CircuitStatus } from './diagnostics/circuitStatus'
import { CircuitStatusHelp } from './diagnostics/circuitStatusHelp'
import { DeviceList } from './diagnostics/deviceList'
import { HelpIndex } from './frame/helpIndex'
import { Home } from './home/home'
import { HomeHelp } from './home/homeHelp'
import { Warning } from './home/warning'
import { Lights } from './lights/lights'
import { LightsHelp } from './lights/lightsHelp'
import { Rgb } from './lights/rgb'
import { RgbHelp } from './lights/rgbHelp'
import { ColorSelection } from './personalize/colorSelection'
import { ResetFavorites } from './personalize/resetFavorites'

/** Screen name to page. A name without a page shows only the frame; a page may answer to several names. */
export const pages: Record<string, FunctionComponent> = {
  canTrace: CanTrace,
  circuitStatus: CircuitStatus,
  colorSelection: ColorSelection,
  deviceList: DeviceList,
  home: Home,
  lights: Lights,
  resetFavoritesWarning: ResetFavorites,
  rgb: Rgb,
  warning: Warning,
}

/** Screen name to the help that covers it while help is on. */
export const helpPages: Record<string, FunctionComponent> = {
  circuitStatus: CircuitStatusHelp,
  deviceList: HelpIndex,
  home: HomeHelp,
  lights: LightsHelp,
  rgb: RgbHelp,
  settings: HelpIndex,
}
