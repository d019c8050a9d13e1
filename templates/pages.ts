/*
 * Ties the names of screens to the components that draw them, and to the help for those that have
 * some. `pages` is the source: its keys type the names that navigation knows and limit those that
 * `helpPages` may use. `satisfies` checks that the values are components yet keeps the exact keys;
 * annotated as a plain `Record<string, ...>`, it would let any string pass as a name. Names and
 * components needn't resemble each other: `lifts` and `exterior` both open `Exterior`, and
 * `technician` is the page from settings, while the Onan one is reached through `onanGenerator`.
 */
import type { FunctionComponent } from 'preact'
import { AvHome } from './av/avHome'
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
import { SondrelDiagnostics, SondrelHelp } from './diagnostics/sondrelDiagnostics'
import { DoorLockConfirm, DoorLocks } from './doorLocks/doorLocks'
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
import { Acknowledgement } from './machinery/acknowledgement'
import { Exterior } from './machinery/exterior'
import { ExteriorConfirm } from './machinery/exteriorConfirm'
import { ExteriorHelp } from './machinery/exteriorHelp'
import { Leveling, LevelingHelp } from './machinery/leveling'
import { LevelingConfirm, LevelingConfirmHelp } from './machinery/levelingConfirm'
import { LippertLeveling, LippertLevelingHelp } from './machinery/lippertLeveling'
import { MessageCenter } from './messages/messageCenter'
import { MessageCenterHelp } from './messages/messageCenterHelp'
import { NotificationGroupSettings } from './messages/notificationGroupSettings'
import { NotificationSettings } from './messages/notificationSettings'
import { Ethernet, EthernetHelp } from './network/ethernet'
import { NetworkSettings, NetworkSettingsHelp, ReconnectionTimer } from './network/networkSettings'
import { Nickname, PairedPhones, PairedPhonesHelp } from './network/pairedPhones'
import { Wifi, WifiHelp } from './network/wifi'
import { OnanGenerator } from './onanGenerator/onanGenerator'
import { ColorSelection } from './personalize/colorSelection'
import { ResetFavorites } from './personalize/resetFavorites'
import { AcSettings } from './power/acSettings'
import { AgsSettings } from './power/agsSettings'
import { CalmetraStatus, DalwynCalmetraStatus } from './power/calmetra'
import { ChassisBridge } from './power/chassisBridge'
import { ChargerWarning, DcSettings } from './power/dcSettings'
import { EmsSettings } from './power/emsSettings'
import { FsiSolar, FsiSolarController } from './power/fsiSolar'
import { CumulativeGoPower, GoControllerStatus, GoPower, GoPowerDalwyn } from './power/goPower'
import { GoPowerShuntHelp, GoPowerShuntStatus, GoPowerShuntStatus2 } from './power/goPowerShunt'
import { IcStatus, IcStatus2 } from './power/icStatus'
import { LithionicsHelp, LithionicsStatus } from './power/lithionics'
import { OrvathGenStatus } from './power/orvathGenStatus'
import {
  AcPowerHelp,
  CerboBatteryHelp,
  CerboInverterHelp,
  CerboSolarHelp,
  DcPowerHelp,
  VictronCerboHelp,
} from './power/powerHelp'
import { QuenzabarStatus } from './power/quenzabar'
import { RazaHelp, RazaRegulatorStatus } from './power/raza'
import { RelionStatus } from './power/relion'
import { RenogyStatus } from './power/renogy'
import { SolarCharger } from './power/solarCharger'
import { SolarHelp } from './power/solarHelp'
import {
  VictronCerbo,
  VictronCerboBms,
  VictronCerboBms2,
  VictronCerboInverter,
  VictronCerboInverter2,
  VictronCerboSolar,
} from './power/victronCerbo'
import { VoltaStatus } from './power/volta'
import { WakespeedStatus } from './power/wakespeed'
import { XantrexBatteryHelp, XantrexBatteryStatus } from './power/xantrexBattery'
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
import { TankDumps } from './tanks/tankDumps'

/** Screen name to page. A page may answer to several names. */
export const pages = {
  acSettings: AcSettings,
  acknowledgement: Acknowledgement,
  advSettings: AdvancedSettings,
  agsSettings: AgsSettings,
  aquaGo: AquaGo,
  aquahotDiagnostics: AquaHotDiagnostics,
  calmetraStatus: CalmetraStatus,
  canTrace: CanTrace,
  chargerDisableWarning: ChargerWarning,
  chassisBridge: ChassisBridge,
  circuitStatus: CircuitStatus,
  colorSelection: ColorSelection,
  configTester: ConfigTester,
  dalwynCalmetraStatus: DalwynCalmetraStatus,
  cumulativeCharger: CumulativeGoPower,
  dcSettings: DcSettings,
  deviceList: DeviceList,
  diagnostics: Diagnostics,
  doorLockConfirm: DoorLockConfirm,
  doorLocks: DoorLocks,
  editPairedDevice: Nickname,
  emsSettings: EmsSettings,
  ethernetSettings: Ethernet,
  exterior: Exterior,
  exteriorConfirm: ExteriorConfirm,
  externalHvacDevice: ExternalHvacDevice,
  fans: Fans,
  floorHeat: FloorHeat,
  fsiSolarCharger: FsiSolar,
  fsiSolarController: FsiSolarController,
  fusion: Fusion,
  goControllerStatus: GoControllerStatus,
  goPowerShuntStatus: GoPowerShuntStatus,
  goPowerShuntStatus2: GoPowerShuntStatus2,
  goSolarCharger: GoPower,
  goSolarChargerDalwyn: GoPowerDalwyn,
  home: Home,
  homePageSelector: LandingPage,
  hvac: Hvac,
  icStatus: IcStatus,
  icStatus2: IcStatus2,
  jlAudio: JlAudio,
  leveling: Leveling,
  levelingConfirm: LevelingConfirm,
  lifts: Exterior,
  lights: Lights,
  lippertLeveling: LippertLeveling,
  lithionicsStatus: LithionicsStatus,
  manualFloorplanSelection: Wizard,
  manualFloorplanSelectionWarning: WizardWarning,
  messageCenter: MessageCenter,
  networkSettings: NetworkSettings,
  notificationGroupSettings: NotificationGroupSettings,
  notificationSettings: NotificationSettings,
  onanGenerator: OnanGenerator,
  options: Options,
  orvathGenStatus: OrvathGenStatus,
  p8rgbv1: P8Rgbv1,
  p8rgbv2: P8Rgbv2,
  pairedDevices: PairedPhones,
  personalizePage: CustomSettings,
  pickSubPage: LandingZone,
  quenzabarStatus: QuenzabarStatus,
  razaRegulatorStatus: RazaRegulatorStatus,
  reconnectionTimerSelection: ReconnectionTimer,
  relionStatus: RelionStatus,
  renogyStatus: RenogyStatus,
  rero: Rero,
  resetAquaHotFault: AquaHotReset,
  resetFavoritesWarning: ResetFavorites,
  rgb: Rgb,
  seating: Seating,
  settings: Settings,
  shades: Shades,
  solarCharger: SolarCharger,
  sondrelDiagnostics: SondrelDiagnostics,
  tankDumps: TankDumps,
  techSupportEmail: SupportEmail,
  technician: Technician,
  varioHeat: VarioHeat,
  vdAVZone: AvHome,
  victronCerbo: VictronCerbo,
  victronCerboBms: VictronCerboBms,
  victronCerboBms2: VictronCerboBms2,
  victronCerboInverter: VictronCerboInverter,
  victronCerboInverter2: VictronCerboInverter2,
  victronCerboSolar: VictronCerboSolar,
  voltaStatus: VoltaStatus,
  wakespeedStatus: WakespeedStatus,
  warning: Warning,
  wifiSettings: Wifi,
  xantrexBatteryStatus: XantrexBatteryStatus,
} satisfies Record<string, FunctionComponent>

/** Where a key can lead. Another name would show only the frame. */
declare module '../app/core/navSvc' {
  // Merges the keys of `pages` into the `Screens` interface of `navSvc`, so a screen added above
  // becomes a known name there without a second list, and one that is removed turns its typed uses
  // into compile errors. Only the names count, which is why the values are `unknown`. It is purely
  // a type and leaves nothing at run time, so a name that arrives as an unchecked string still
  // needs a test. The help below is `Partial`: a screen such as `onanGenerator` may lack an entry,
  // so a lookup can give undefined, but a help entry for a name that isn't in `pages` doesn't
  // compile.
  interface Screens extends Record<keyof typeof pages, unknown> {}
}

/** Screen name to the help that covers it while help is on. */
export const helpPages: Partial<Record<keyof typeof pages, FunctionComponent>> = {
  acSettings: AcPowerHelp,
  advSettings: AdvancedSettingsHelp,
  aquaGo: AquaGoHelp,
  aquahotDiagnostics: DiagnosticsHelp,
  circuitStatus: CircuitStatusHelp,
  cumulativeCharger: SolarHelp,
  dcSettings: DcPowerHelp,
  deviceList: HelpIndex,
  diagnostics: DiagnosticsHelp,
  emsSettings: AcPowerHelp,
  ethernetSettings: EthernetHelp,
  exterior: ExteriorHelp,
  exteriorConfirm: ExteriorHelp,
  externalHvacDevice: ClimateHelp,
  fans: FansHelp,
  floorHeat: FloorHeatHelp,
  fsiSolarCharger: SolarHelp,
  fsiSolarController: SolarHelp,
  fusion: FusionHelp,
  goPowerShuntStatus: GoPowerShuntHelp,
  goPowerShuntStatus2: GoPowerShuntHelp,
  goSolarCharger: SolarHelp,
  home: HomeHelp,
  homePageSelector: LandingPageHelp,
  hvac: ClimateHelp,
  icStatus: DcPowerHelp,
  icStatus2: DcPowerHelp,
  jlAudio: JlAudioHelp,
  lifts: ExteriorHelp,
  leveling: LevelingHelp,
  levelingConfirm: LevelingConfirmHelp,
  lights: LightsHelp,
  lippertLeveling: LippertLevelingHelp,
  lithionicsStatus: LithionicsHelp,
  manualFloorplanSelection: WizardHelp,
  messageCenter: MessageCenterHelp,
  networkSettings: NetworkSettingsHelp,
  p8rgbv1: ModuleRgbHelp,
  p8rgbv2: ModuleRgbHelp,
  pairedDevices: PairedPhonesHelp,
  personalizePage: CustomSettingsHelp,
  razaRegulatorStatus: RazaHelp,
  rgb: RgbHelp,
  seating: SeatingHelp,
  settings: HelpIndex,
  shades: ShadesHelp,
  solarCharger: SolarHelp,
  sondrelDiagnostics: SondrelHelp,
  victronCerbo: VictronCerboHelp,
  victronCerboBms: CerboBatteryHelp,
  victronCerboBms2: CerboBatteryHelp,
  victronCerboInverter: CerboInverterHelp,
  victronCerboInverter2: CerboInverterHelp,
  victronCerboSolar: CerboSolarHelp,
  wifiSettings: WifiHelp,
  xantrexBatteryStatus: XantrexBatteryHelp,
}
