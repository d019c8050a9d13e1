import type { Circuit, CircuitSection, ConfigRecord } from '../../common/circuit'
import { registry } from '../../common/records'
import type { CoachOption } from '../config/CoachConfig'
import { HomeDiv } from '../core/HomeDiv'
import { addOperations, type Joined, serviceWith } from '../core/Service'
import type { TvLift } from '../devices/exterior/Machinery'
import type { ActionItem } from '../devices/lighting/Light'
import type { Services } from '../services'
import { canVariables } from './canVariables'
import { chassis } from './chassis'
import { circuitPaths } from './circuitPaths'
import { connectionProbes, startProbes } from './connectionProbes'
import { type DeviceFaultReport, readFaultReport } from './deviceFaults'
import { homeScreen } from './homeScreen'
import { indicators } from './indicators'
import { loadStatuses } from './loadStatuses'
import { generatorClimate } from './options/climate'
import { fanLids } from './options/fans'
import { optionFrames } from './options/frames'
import { bedLift } from './options/machinery'
import { emsLoadNames } from './options/power'
import { systemInformation } from './options/values'
import { outputStatuses } from './outputStatuses'
import { type OverriddenInfo, overrides } from './overrides'
import { variables } from './variables'

/** The widgets of the home screen in their fixed sequence. One that was not made yet is an empty record. */
export type HomeLayout = Record<'divViews' | 'activeViews', number> &
  Record<
    | 'lightingDiv'
    | 'seatingDiv'
    | 'shadeDiv'
    | 'locksDiv'
    | 'tvLiftDiv'
    | 'homeUtilDiv'
    | 'actionDiv'
    | 'hvacDiv'
    | 'solarChargerDiv'
    | 'goPowerDiv'
    | 'tanksDiv'
    | 'powerDiv',
    Partial<HomeDiv>
  >

export type HomeWidget = Exclude<keyof HomeLayout, 'divViews' | 'activeViews'>

const operations = [
  bedLift,
  canVariables,
  chassis,
  circuitPaths,
  connectionProbes,
  emsLoadNames,
  fanLids,
  generatorClimate,
  homeScreen,
  indicators,
  loadStatuses,
  optionFrames,
  outputStatuses,
  overrides,
  systemInformation,
  variables,
] as const
export interface BackendSvc extends Joined<typeof operations> {}

const usualIcons = {
  home: 'vardane/home.svg',
  hvac: 'vardane/hvac.svg',
  fans: 'vardane/fanWhite.svg',
  seating: 'fonts/seat_ico-01.svg',
  rero: 'vardane/radio_ico.svg',
  fusionRadio: 'fusionRadio/fusionLogo.svg',
  lights: 'vardane/light.svg',
  p8rgbv2: 'vardane/rgbGrey.svg',
  avZone: 'vardane/av_ico.svg',
  shades: 'fonts/shade_ico.svg',
  messageCenter: 'vardane/messages.svg',
  settings: 'vardane/sett.svg',
  exterior: 'vardane/sAndA.svg',
  lifts: 'fonts/lifts_ico-01.svg',
  leveling: 'vardane/levelingIcon.svg',
  doorLocks: 'fonts/door_ico.svg',
  powerPage: 'vardane/agsIcon.svg',
  acSettings: 'vardane/acPower.svg',
  dcSettings: 'vardane/dcPower.svg',
}

class CoachState {
  /** Screen or footer key to whether it is shown. */
  views: Record<string, boolean> = {
    home: true,
    hvac: true,
    rero: false,
    expand: true,
    lights: true,
    avZone: false,
    shades: false,
    emsPage: true,
    settings: true,
    exterior: true,
    doorLocks: false,
    powerPage: false,
    acSettings: false,
    dcSettings: false,
    diagnosticsPage: false,
  }
  /** Screen or footer key to its icon under public/img. */
  icons: Record<string, string> = { ...usualIcons }
  /** The footer goes to the exterior page without asking first. */
  exteriorConfirmDisable = false

  // What the configuration says, as its records stand there
  circuits: Record<string, CircuitSection> = { dcDim: { circuits: {} } }
  actionItems: ActionItem[] | undefined
  /** The choices on the options page. */
  options: CoachOption[] = []
  nameArray: ConfigRecord = {}
  canVariables: ConfigRecord | undefined
  genStatusBar: unknown
  systemInfo: ConfigRecord = {}
  /** The solar pages want the charger's configuration status. */
  requestSolarConfigStatus = false
  /** The tank option that was applied last, in lower case. */
  lastTankVal = ''
  tvList: Record<string, TvLift> = registry()
  /** The names of some loads follow the room that they serve. */
  dynamicEmsLoadNames = false
  /** An option says that the coach has no fault indicator for its generator. */
  genFaultOptOff = false
  /** "showButton", "bedMoving", "hideButton" or "resetLift". */
  bedLiftStatus: string | null = null
}

/** The state of the coach as its frames tell it, and which systems and screens it has. */
export class BackendSvc extends serviceWith(CoachState) {
  contentAreaObj: HomeLayout = {
    divViews: 1,
    activeViews: 1,
    lightingDiv: new HomeDiv(1, 'lightingDiv'),
    seatingDiv: {},
    shadeDiv: {},
    locksDiv: {},
    tvLiftDiv: {},
    homeUtilDiv: {},
    actionDiv: {},
    hvacDiv: {},
    solarChargerDiv: {},
    goPowerDiv: {},
    tanksDiv: {},
    powerDiv: {},
  }
  /** The widgets that the home screen can draw, as the view has told; the coach gets no others. */
  readonly drawnWidgets = new Set<HomeWidget>()
  /** The home screen is being customised. */
  customizeHome = false
  /** The circuit whose command waits on the warning page. */
  currentWarning: Circuit | undefined
  readonly climateRetry = this.services.timers.create()
  /** Phones are being removed because the module holds too many. */
  removingDevices = false
  devMode = false

  // What the coach reports
  ignitionSwitchStatus = false
  parkBrakeStatus = false
  /** The colours of an indicator, by its value. */
  readonly indicatorColors = ['rgba(0,0,0,1)', 'rgba(65,150,57,1)', 'rgba(236,255,78,1)', 'rgba(166,16,2,1)']
  /** The faults that devices report, by source address. */
  errorList: Record<string, DeviceFaultReport> = {}

  /** The types of the variables that another one locks, by refName. */
  readonly lockedCV = new Map<string, Circuit['type']>()
  /** The overrides in force, in the order in which they were made. */
  readonly activeOverrides = new Set<OverriddenInfo>()
  /** The override that is being made or undone, and those that it has caused meanwhile. */
  readonly awaitedOverrides: (() => void)[] = []

  /** Whether the phone reaches the internet, whether the status server answers, whether the module is connected to it. */
  internetConnection: boolean | null = null
  serverConnection: boolean | null = null
  moduleConnection: boolean | null = null

  constructor(services: Services) {
    super(services)
    startProbes(this)
    services.SocketSvc.on('diagnosticData', report => {
      this.errorList = readFaultReport(report)
    })
  }

  /** While it is on, a panel that is not in production reads the configurations that are being tried out. */
  setDevMode(on: boolean): void {
    this.services.platform.storage.set('devMode', String(on))
    this.devMode = on
  }

  /** Once its owner is done, a phone for which the module had no slot tries again: another one may have made room, too. */
  setRemovingDevices(removing: boolean): void {
    const { bleSocketSvc } = this.services
    this.removingDevices = removing
    if (removing || !bleSocketSvc.tooManyDevices) return
    bleSocketSvc.tooManyDevices = false
    bleSocketSvc.retrySync()
  }
}

addOperations(BackendSvc, operations)
