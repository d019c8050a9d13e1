import type { FunctionComponent } from 'preact'
import { ClimateHelp, FansHelp, FloorHeatHelp } from './climate/climateHelp'
import { Fans } from './climate/fans'
import { FloorHeat } from './climate/floorHeat'
import { Hvac } from './climate/hvac'
import { CanTrace } from './diagnostics/canTrace'
import { CircuitStatus } from './diagnostics/circuitStatus'
import { CircuitStatusHelp } from './diagnostics/circuitStatusHelp'
import { ConfigTester } from './diagnostics/configTester'
import { DeviceList } from './diagnostics/deviceList'
import { DiagnosticsHelp } from './diagnostics/diagnosticsHelp'
import { HelpIndex } from './frame/helpIndex'
import { AquaGo, AquaGoHelp } from './heaters/aquaGo'
import { AquaHotDiagnostics } from './heaters/aquaHotDiagnostics'
import { AquaHotReset } from './heaters/aquaHotReset'
import { ExternalHvacDevice } from './heaters/externalHvacDevice'
import { VarioHeat } from './heaters/varioHeat'
import { Home } from './home/home'
import { HomeHelp } from './home/homeHelp'
import { Warning } from './home/warning'
import { Lights } from './lights/lights'
import { LightsHelp } from './lights/lightsHelp'
import { P8Rgbv1 } from './lights/p8rgbv1'
import { P8Rgbv2 } from './lights/p8rgbv2'
import { Rgb } from './lights/rgb'
import { ModuleRgbHelp, RgbHelp } from './lights/rgbHelp'
import { MessageCenter } from './messages/messageCenter'
import { MessageCenterHelp } from './messages/messageCenterHelp'
import { NotificationGroupSettings } from './messages/notificationGroupSettings'
import { NotificationSettings } from './messages/notificationSettings'
import { Ethernet, EthernetHelp } from './network/ethernet'
import { NetworkSettings, NetworkSettingsHelp, ReconnectionTimer } from './network/networkSettings'
import { Nickname, PairedPhones, PairedPhonesHelp } from './network/pairedPhones'
import { Wifi, WifiHelp } from './network/wifi'
import { ColorSelection } from './personalize/colorSelection'
import { ResetFavorites } from './personalize/resetFavorites'
import { AgsSettings } from './power/agsSettings'
import { Fusion, FusionHelp } from './radio/fusion'
import { JlAudio, JlAudioHelp } from './radio/jlAudio'
import { Rero } from './radio/rero'
import { Seating } from './seating/seating'
import { SeatingHelp } from './seating/seatingHelp'
import { AdvancedSettings, AdvancedSettingsHelp } from './settings/advancedSettings'
import { CustomSettings, CustomSettingsHelp } from './settings/customSettings'
import { Diagnostics } from './settings/diagnostics'
import { LandingPage, LandingPageHelp, LandingZone } from './settings/landingPage'
import { Options } from './settings/options'
import { Settings } from './settings/settings'
import { Technician } from './settings/technician'
import { Shades } from './shades/shades'
import { ShadesHelp } from './shades/shadesHelp'
import { Wizard } from './sideBar/wizard'
import { WizardHelp } from './sideBar/wizardHelp'
import { WizardWarning } from './sideBar/wizardWarning'
import { SupportEmail } from './support/supportEmail'

/** Screen name to page. A name without a page shows only the frame; a page may answer to several names. */
export const pages: Record<string, FunctionComponent> = {
  advSettings: AdvancedSettings,
  agsSettings: AgsSettings,
  aquaGo: AquaGo,
  aquahotDiagnostics: AquaHotDiagnostics,
  canTrace: CanTrace,
  circuitStatus: CircuitStatus,
  colorSelection: ColorSelection,
  configTester: ConfigTester,
  deviceList: DeviceList,
  diagnostics: Diagnostics,
  editPairedDevice: Nickname,
  ethernetSettings: Ethernet,
  externalHvacDevice: ExternalHvacDevice,
  fans: Fans,
  floorHeat: FloorHeat,
  fusion: Fusion,
  home: Home,
  homePageSelector: LandingPage,
  hvac: Hvac,
  jlAudio: JlAudio,
  lights: Lights,
  manualFloorplanSelection: Wizard,
  manualFloorplanSelectionWarning: WizardWarning,
  messageCenter: MessageCenter,
  networkSettings: NetworkSettings,
  notificationGroupSettings: NotificationGroupSettings,
  notificationSettings: NotificationSettings,
  options: Options,
  p8rgbv1: P8Rgbv1,
  p8rgbv2: P8Rgbv2,
  pairedDevices: PairedPhones,
  personalizePage: CustomSettings,
  pickSubPage: LandingZone,
  reconnectionTimerSelection: ReconnectionTimer,
  rero: Rero,
  resetAquaHotFault: AquaHotReset,
  resetFavoritesWarning: ResetFavorites,
  rgb: Rgb,
  seating: Seating,
  settings: Settings,
  shades: Shades,
  techSupportEmail: SupportEmail,
  technician: Technician,
  varioHeat: VarioHeat,
  warning: Warning,
  wifiSettings: Wifi,
}

/** Screen name to the help that covers it while help is on. */
export const helpPages: Record<string, FunctionComponent> = {
  advSettings: AdvancedSettingsHelp,
  aquaGo: AquaGoHelp,
  aquahotDiagnostics: DiagnosticsHelp,
  circuitStatus: CircuitStatusHelp,
  deviceList: HelpIndex,
  diagnostics: DiagnosticsHelp,
  ethernetSettings: EthernetHelp,
  externalHvacDevice: ClimateHelp,
  fans: FansHelp,
  floorHeat: FloorHeatHelp,
  fusion: FusionHelp,
  home: HomeHelp,
  homePageSelector: LandingPageHelp,
  hvac: ClimateHelp,
  jlAudio: JlAudioHelp,
  lights: LightsHelp,
  manualFloorplanSelection: WizardHelp,
  messageCenter: MessageCenterHelp,
  networkSettings: NetworkSettingsHelp,
  p8rgbv1: ModuleRgbHelp,
  p8rgbv2: ModuleRgbHelp,
  pairedDevices: PairedPhonesHelp,
  personalizePage: CustomSettingsHelp,
  rgb: RgbHelp,
  seating: SeatingHelp,
  settings: HelpIndex,
  shades: ShadesHelp,
  wifiSettings: WifiHelp,
}
