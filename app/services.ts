/*
 * Builds the object through which the panel's services and screen controllers reach one another. A
 * table maps names to classes, the `Services` type is derived from that table, and
 * `createServices` turns each entry into a getter that replaces itself with the instance it
 * creates. Constructors receive this same object, so reading a name inside one creates that
 * dependency first and the creation order follows from the reads. Two constructors must therefore
 * not need each other, though methods that run later may read in both directions.
 */
import { Choices } from '../common/Choices'
import { Timers } from '../common/timers'
import type { Platform } from '../platform/Platform'
import { type BuildSettings, buildSettings } from './build'
import { ConfigFixerSvc } from './config/configFixerSvc'
import { ConfigLoaderSvc } from './config/configLoaderSvc'
import { ConfigTesterSvc } from './config/configTesterSvc'
import { ManualFloorplanSelectionCtrl } from './config/manualFloorplanSelectionCtrl'
import { ColorSvc } from './core/colorSvc'
import { GestureEngine } from './core/gestures'
import { forgetLeftCoach } from './core/leavingCoach'
import { MarqueeMarkCtrl } from './core/marqueeMarkCtrl'
import { MarqueeMarkSvc } from './core/marqueeMarkSvc'
import { NavCtrl } from './core/navCtrl'
import { NavSvc } from './core/navSvc'
import { RemoteHelp } from './core/remoteHelp'
import { Settings } from './core/Settings'
import { ScrollerSvc } from './core/scrollerSvc'
import { AvQvSvc } from './devices/av/av_qv_Svc'
import { AvQvCtrl } from './devices/av/av_qvCtrl'
import { AvCtrl } from './devices/av/avCtrl'
import { AvSvc } from './devices/av/avSvc'
import { RadioCtrl } from './devices/av/radioCtrl'
import { RadioSvc } from './devices/av/radioSvc'
import { ReroSvc } from './devices/av/reroSvc'
import { SocketDataSvc } from './devices/av/socketDataSvc'
import { FloorHeatCtr } from './devices/climate/floorHeatCtr'
import { HvacPaneCtrl } from './devices/climate/hvacPaneCtrl'
import { HvacSvc } from './devices/climate/hvacSvc'
import { VentFanSvc } from './devices/climate/ventFanSvc'
import { DoorLockCtrl } from './devices/exterior/doorLockCtrl'
import { ExteriorCtrl } from './devices/exterior/exteriorCtrl'
import { ExteriorSvc } from './devices/exterior/exteriorSvc'
import { LevelingSvc } from './devices/exterior/levelingSvc'
import { AquaGoCtrl } from './devices/heaters/aquaGoCtrl'
import { AquaHotSvc } from './devices/heaters/aquaHotSvc'
import { ExternalHvacDeviceCtrl } from './devices/heaters/externalHvacDeviceCtrl'
import { VarioHeatCtrl } from './devices/heaters/varioHeatCtrl'
import { LightControl } from './devices/lighting/lightControl'
import { LightSvc } from './devices/lighting/lightSvc'
import { PowerCtrl } from './devices/power/powerCtrl'
import { PowerSvc } from './devices/power/powerSvc'
import { SeatingCtrl } from './devices/seating/seatingCtrl'
import { SeatingSvc } from './devices/seating/seatingSvc'
import { ShadeSvc } from './devices/shades/shadeSvc'
import { SondrelCtrl } from './devices/tanks/sondrelCtrl'
import { TankSvc } from './devices/tanks/tankSvc'
import { BleSocketSvc } from './link/bleSocketSvc'
import { WebSocketSvc } from './link/webSocketSvc'
import { RootState } from './rootState'
import { DgnSvc } from './rvc/dgnSvc'
import { EvalSvc } from './rvc/evalSvc'
import { Sliders } from './rvc/Sliders'
import { SocketSvc } from './rvc/SocketSvc'
import { SocketCanSvc } from './rvc/socketCanSvc'
import { BackendCtrl } from './screens/backendCtrl'
import { EmailCtrl } from './screens/emailCtrl'
import { FavoritesSvc } from './screens/favoritesSvc'
import { HomeCtrl } from './screens/HomeCtrl'
import { SettingsCtrl } from './screens/settingsCtrl'
import { SideBarCtrl } from './screens/sideBarCtrl'
import { BackendSvc } from './state/backendSvc'
import { MessageCenterSvc } from './state/messageCenterSvc'
import { NotificationSvc } from './state/notificationSvc'

/** Every service and screen controller of the panel, under the name by which the others know it. */
const classes = {
  RootState,
  timers: Timers,
  /** What the devices of a coach start runs on these. They end with it: see `dataReset`. */
  coachTimers: Timers,
  /** What an owner has chosen, until his coach reports it. */
  choices: Choices,
  Settings,
  gestures: GestureEngine,
  remoteHelp: RemoteHelp,
  navSvc: NavSvc,
  navCtrl: NavCtrl,
  scrollerSvc: ScrollerSvc,
  colorSvc: ColorSvc,
  marqueeMarkSvc: MarqueeMarkSvc,
  marqueeMarkCtrl: MarqueeMarkCtrl,

  SocketSvc,
  dgnSvc: DgnSvc,
  evalSvc: EvalSvc,
  socketCanSvc: SocketCanSvc,

  configFixerSvc: ConfigFixerSvc,
  configLoaderSvc: ConfigLoaderSvc,
  configTesterSvc: ConfigTesterSvc,
  manualFloorplanSelectionCtrl: ManualFloorplanSelectionCtrl,

  backendSvc: BackendSvc,
  messageCenterSvc: MessageCenterSvc,
  notificationSvc: NotificationSvc,

  bleSocketSvc: BleSocketSvc,
  webSocketSvc: WebSocketSvc,

  HomeCtrl,
  favoritesSvc: FavoritesSvc,
  settingsCtrl: SettingsCtrl,
  backendCtrl: BackendCtrl,
  emailCtrl: EmailCtrl,
  sideBarCtrl: SideBarCtrl,

  avSvc: AvSvc,
  avCtrl: AvCtrl,
  av_qv_Svc: AvQvSvc,
  av_qvCtrl: AvQvCtrl,
  socketDataSvc: SocketDataSvc,
  radioSvc: RadioSvc,
  radioCtrl: RadioCtrl,
  sliders: Sliders,
  reroSvc: ReroSvc,
  hvacSvc: HvacSvc,
  hvacPaneCtrl: HvacPaneCtrl,
  floorHeatCtr: FloorHeatCtr,
  ventFanSvc: VentFanSvc,
  exteriorSvc: ExteriorSvc,
  exteriorCtrl: ExteriorCtrl,
  levelingSvc: LevelingSvc,
  doorLockCtrl: DoorLockCtrl,
  aquaHotSvc: AquaHotSvc,
  aquaGoCtrl: AquaGoCtrl,
  varioHeatCtrl: VarioHeatCtrl,
  externalHvacDeviceCtrl: ExternalHvacDeviceCtrl,
  lightSvc: LightSvc,
  lightControl: LightControl,
  seatingSvc: SeatingSvc,
  seatingCtrl: SeatingCtrl,
  shadeSvc: ShadeSvc,
  powerSvc: PowerSvc,
  powerCtrl: PowerCtrl,
  tankSvc: TankSvc,
  sondrelCtrl: SondrelCtrl,
}

/**
 * Derived from the table, so a new entry there is typed here at once. `platform` and `build` are
 * added by hand because no class creates them.
 */
export type Services = { [N in keyof typeof classes]: InstanceType<(typeof classes)[N]> } & {
  /** What the panel takes from the phone or browser. */
  platform: Platform
  /** The settings of this build. */
  build: BuildSettings
}

/** One object per service, created when it is first read; a test gives its own in place of any of them. */
export function createServices(given: Partial<Services> & { platform: Platform }): Services {
  // Runs while no service exists yet, which is why it gets the platform itself; whatever it
  // changes there is done before any constructor runs.
  forgetLeftCoach(given.platform)
  // The cast promises more than is there: at this point the object holds only `build`. The two
  // loops below add the rest, `platform` coming from `given`.
  const services = { build: buildSettings } as Services
  for (const [name, Service] of Object.entries(classes)) {
    // Declared inside the loop, so each name has its own flag. `timers` and `coachTimers` share a
    // class but still become two separate instances.
    let creating = false
    Object.defineProperty(services, name, {
      configurable: true,
      enumerable: true,
      get() {
        // Catches circular construction, which would otherwise recurse until the stack overflows.
        // `BackendSvc` reads `SocketSvc` in its constructor; if that constructor read `backendSvc`
        // in turn, the flag of `backendSvc` would still be set and the error would name it.
        if (creating) throw new Error(`${name} is needed while it is being created`)
        creating = true
        const value = new Service(services)
        // Replaces the getter, so later reads return this instance without coming here again.
        // Attributes that are left out keep their values, so the property stays configurable and
        // enumerable. Listing the values of `services`, or spreading it, thus creates whatever was
        // not read before.
        Object.defineProperty(services, name, { value, writable: true })
        return value
      },
    })
  }
  // Must follow the loop above: defined on the empty object first, these properties would not be
  // configurable, and adding a getter over them would throw. A plain assignment would throw as
  // well, since the getters have no setter. A replaced class is never constructed from here, and a
  // key given as undefined counts as a replacement too.
  for (const [name, value] of Object.entries(given)) Object.defineProperty(services, name, { value, writable: true })
  return services
}
