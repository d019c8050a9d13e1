import type { FunctionComponent } from 'preact'
import { CanTrace } from './diagnostics/canTrace'
import { DeviceList } from './diagnostics/deviceList'
import { CustomHomeHelp } from './frame/customHomeHelp'
import { HelpIndex } from './frame/helpIndex'
import { Lights } from './lights/lights'
import { LightsHelp } from './lights/lightsHelp'
import { Rgb } from './lights/rgb'
import { RgbHelp } from './lights/rgbHelp'
import { ColorSelection } from './personalize/colorSelection'

/** Screen name to page. A name without a page shows only the frame; a page may answer to several names. */
export const pages: Record<string, FunctionComponent> = {
  canTrace: CanTrace,
  colorSelection: ColorSelection,
  deviceList: DeviceList,
  lights: Lights,
  rgb: Rgb,
}

/** Screen name to the help that covers it while help is on. */
export const helpPages: Record<string, FunctionComponent> = {
  deviceList: HelpIndex,
  home: CustomHomeHelp,
  lights: LightsHelp,
  rgb: RgbHelp,
  settings: HelpIndex,
}
