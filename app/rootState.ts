import type { CanData } from '../common/can'
import type { Circuit, CvCircuit, OptionByte } from '../common/circuit'
import { registry } from '../common/records'
import type { Coach } from './config/CoachConfig'
import { upperFirst } from './core/filters'
import type { CallLocation, ScreenName } from './core/navSvc'
import { serviceWith } from './core/Service'
import type { WheelPicker } from './core/scrollerSvc'
import type { FwUpdateReminder } from './link/firmwarePolicy'
import { processCV } from './rvc/variableEntries'
import type { Services } from './services'

class CoachState {
  /** The wheel picker that was opened last. */
  scroller: WheelPicker | undefined
  /** Load shedding is off; its readings show `emsDisableText` instead. */
  emsDisable = false

  // app/config
  /** Every configured circuit by its refName. */
  circuits: Record<string, Circuit | undefined> = registry()
  options: Record<string, OptionByte> = registry()
  hasAwningControls = false
  hasMachine = false
  /** The version of the document in force, "V2-102918". */
  configVersion: string | null = null
  /** The CAN instance of the coach's main controller module. */
  QMDInstance = 0x96
  displayMake = true
  waitForStatus = false
  /** The proprietary indicators are digital inputs. */
  digitalInputStatus = false
  /** What machinery asks for, in a configuration without warning texts of its own. */
  constantIgnitionWarning = false
  constantParkingWarning = false
  dependentIgnitionWarning = false
  dependentParkingWarning = false
  /** An option may give it other values than true and false. */
  hasTankHeater: boolean | number = false
  hasGenerator = false
  /** The controls of the generator are shown, whatever the coach's variables say. */
  forceGenerator = false
  /** The hours that the generator has run are shown with its controls. */
  showGenHours = true
  hasWifiRanger = false
  doorLocks = false
  goPowerOneBattery = false
  /** Heat pumps are configured, whatever the coach's variables say. */
  forceBrekHeatPump = false

  // app/state
  /** Values that a configuration names itself, such as the status of an indicator under its refName. */
  named = registry<unknown>()
  /** The last value of every configuration variable that says what the coach has, by refName. */
  backendOptions = registry<number>()

  // app/devices/climate
  /** The rooms with a climate key: the list of `hvacSvc`. */
  hvacButtons: string[] | undefined
  /** The engine has a block heater. */
  blockHeater = false
}

/**
 * What every screen and service reads, and the operations that they all call.
 *
 * Grouped by the folder that owns each member. Configuration expressions see all of it as `$rootScope`.
 */
export class RootState extends serviceWith(CoachState) {
  // app/core
  readonly configBuildMode: boolean
  readonly moduleType: string
  /** The name of the module in texts: "Vardane". */
  readonly moduleName: string
  /** Known only once the platform is ready. */
  production: boolean | undefined
  /** Draws the page on view; installed by the view. */
  draw: (() => void) | undefined
  #drawRequested = false
  #drawing = false
  readonly #redraw = this.services.timers.create()

  // app/rvc
  /** The app is in the foreground. */
  appState = true
  /** Nothing is sent and nothing received is routed, as while a configuration is replaced. */
  blockCan = false
  /** The phone has an identity at the relay server. */
  alreadyPaired = false
  /** The relay server is connected. */
  vardaneServerConnection = false
  quietTimeEnabled = false
  /** "CSTM: 61457", once a coach built to order has said so on the bus. */
  customCoach: string | undefined
  /** The two numbers by which a coach built to order announces itself: "0 4". */
  customFP: string | undefined

  // app/config
  coach: Coach = {}
  selectedFloorPlan: string | null = null
  /** The module's firmware versions, "05.02 | 02.28 | 01.16", or the version of the document that the relay server pushed. */
  serverVersion: string | null = null
  /** An ignition and a park-brake status have come since the app was last in the background. */
  dummyIgnitionRan = false
  dummyParkBrakeRan = false

  // app/state
  ignitionSwitchStatus = false
  /** A configuration may give it other values than 0 and 1. */
  parkBrakeStatus: boolean | number | undefined = false
  aquaHotPowerStatus = false
  waterHeaterFault = false

  // app/link
  bleVersion: string | null = null
  stmVersion: string | null = null
  wifiVersion: string | null = null
  /** The choices that the owner has for being reminded of old firmware. */
  fwUpdateReminders: FwUpdateReminder[] = []
  /** "checking" until the module has told how its Wi-Fi reaches the internet. */
  wifiInternetStatus = ''
  ethernetStatus = ''
  /** The relay server has many frames to carry yet; the panel waits for a moment. */
  fullScreenLoadingPage = false
  /** What the relay server has said last: whether the phone must be paired anew, and which networks there are. */
  showPairText = false
  pairingRequired = false
  connectionList: unknown
  /** Which servers the panel and the module use; those of production until one is chosen. */
  serverSelection: 'prod' | 'dev' | undefined

  // app/devices/heaters
  /** "home", "faults", "diag", "test" or "testWarning": the sub-page of the hydronic heater's diagnostics. */
  currentAqhPage = 'home'
  /** "opMode", "coach" or "ah": what its diagnostics show. */
  currentAhDiagPage = 'opMode'
  /** "heat", "pumps" or "fans": the outputs that can be tested. */
  currentAhTestPage = 'heat'

  // app/devices/av
  /** The audio-video screen shows its zones, or the remote of one. */
  showAVzones = true
  showAVremote = false
  /** The page of the remote: the keys that play, the arrows, the digits, or the menu and its colours. */
  avNavigationButtons: 'leftControl' | 'centerControl' | 'rightControl' | 'centerRightControl' = 'centerControl'
  /** The key for a receiver's network player that was touched a moment ago. */
  avFeedbackButtonsActive = ''
  /** What stands over the remote that a phone shows beside the page. */
  headerText = ''
  /** Devices are being switched on or over: how far they are, in percent, and what they are doing. */
  displayProgressBar = false
  loadBar = 0
  loadMsg = ''

  constructor(services: Services) {
    super(services)
    const { configBuildMode, moduleType } = services.build
    this.configBuildMode = configBuildMode
    this.moduleType = moduleType
    this.moduleName = upperFirst(moduleType)
  }

  /**
   * Shows a screen, if need be on one of its zones or tabs.
   *
   * Without `footerFlag` the footer opens or closes as well; with one ("footer") it only closes.
   */
  changeScreen(screen: ScreenName, footerFlag?: 'footer', subPage?: string, callLocation?: CallLocation): void {
    const { navCtrl, navSvc } = this.services
    navSvc.changeScreen(screen, subPage, callLocation)
    if (!footerFlag || navCtrl.navigationLock) navCtrl.toggleFooter()
  }

  /** Closes the footer unless it is pinned; to be called after every change of the screens that the coach has. */
  recalculateNav(): void {
    const { navCtrl } = this.services
    if (navCtrl.navigationLock) navCtrl.toggleFooter()
  }

  get emsDisableText(): string | undefined {
    return this.emsDisable ? '---' : undefined
  }

  /** Turns off every audio-video zone. */
  masterPower(): void {
    this.services.av_qvCtrl.everyZoneOff()
  }

  /** Closes the remote that a phone shows beside the audio-video page. */
  closePhoneAv(): void {
    this.services.avCtrl.closePhoneAv()
  }

  resetDummyStatuses(): void {
    this.dummyIgnitionRan = false
    this.dummyParkBrakeRan = false
  }

  /** Routes a configuration variable as if `data` had come for it. */
  reprocessCV(variable: CvCircuit, data: CanData): void {
    processCV(this.services, variable, data)
  }

  /**
   * Shows what has changed: draws the page once at the next display frame, however many callers ask until then. A finger
   * on what has been locked is as good as gone at once.
   *
   * A request that is made while the page is being drawn waits a second: otherwise a page that changes state as it is
   * drawn would redraw itself without end.
   */
  apply(): void {
    const { gestures } = this.services
    // What has lost its link must not go on when that is back.
    if (gestures.isTouched) gestures.endIfLocked(this.services.dgnSvc.begun.isLost)
    if (this.#drawing) {
      this.#redraw.after(1000, () => this.apply())
      return
    }
    if (this.#drawRequested || !this.draw) return
    this.#drawRequested = true
    this.services.platform.page.nextFrame(() => this.#drawNow())
  }

  #drawNow(): void {
    this.#drawRequested = false
    this.#redraw.stop()
    this.#drawing = true
    try {
      this.draw?.()
    } catch (error) {
      console.error(error)
    }
    this.#drawing = false
  }
}
