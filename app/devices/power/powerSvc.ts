import type { ACLoadClass } from '../../../classes/Power/ACLoadClass'
import type { CanData } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'
import { registry } from '../../../common/records'
import { addOperations, Service } from '../../core/Service'
import { automaticStart } from './automaticStart'
import { powerQueries } from './powerQueries'

/** The power block of the configuration, as far as it is read. */
export interface Power {
  acPower?: {
    inverter?: { hideFirmRev?: boolean }
    /** The number of the variable that tells the size of the shore breaker, in hex. */
    shoreBreakerSizeCircuit?: string
    /** The automatic generator start, or that of the engine (AES). */
    ags?: {
      agsExists?: boolean
      hasAes?: boolean
      name?: string
      /** The controller that keeps its settings, where it is not the main one. */
      instance?: number
      /** The refName of the circuit that switches it, where the coach has one. */
      altAGS?: string
    }
    generator?: { hideGen?: boolean; genStatusBar?: unknown }
    onan?: object
    /** The generator runs. */
    genRun?: boolean
    /** What the generator does, "Running" for one, and which source feeds the coach, "shore" for one. */
    genText?: string
    active?: string
    /** It has more states to show than on and off. */
    expandedGenStatus?: boolean
  }
  dcPower?: {
    /** "renogy", "xantrexBattery", "goPowerShunt" ... */
    batterySystem?: string
    /** "wakespeed500" ... */
    batteryRegulator?: string
    house?: object
    chassis?: { chassisBridge?: { type?: string; hideBridge?: boolean } }
  }
  genExist?: boolean
  /** The coach has an automatic generator start. */
  hasAgs?: boolean
  /** The climate can start the generator. */
  hasHvacTriggers?: boolean
  /** The ignition has to be switched on and off before the automatic start can be switched on. */
  agsIgnition?: boolean
  /** The generator may start by itself: at all, for a low battery, for the climate, for want of shore power. */
  ags?: boolean
  voltBasedStart?: boolean
  climateStart?: boolean
  insufShoreStart?: boolean
}

/** What any make of solar charger offers. */
interface SolarCharger {
  getSourceAddress(): number | undefined
  setFirmwareRevision(revision: number): void
  readDiagnosticInfo(data: CanData): void
  getChargerColor(): void
}

/** Loads that have a place of their own on the page of the energy management. */
const emsStatuses = new Set([
  'electricStatus',
  'waterHtrElectricStatus',
  'dryerStatus',
  'dishStatus',
  'frontFHStatus',
  'rearFHStatus',
  'rearACStatus',
  'rearHPStatus',
  'midACStatus',
  'midHPStatus',
  'frontACStatus',
  'frontHPStatus',
  'blockHeaterStatus',
  'frontAquaHot',
  'rearAquaHot',
])

export const START_QUESTION = 'Please confirm operation: <br> Would you like to start the generator?'

type Operations = typeof automaticStart & typeof powerQueries

export interface PowerSvc extends Operations {}

/** Everything electrical. So far it has the automatic start, and what other services and the pages ask of the power. */
export class PowerSvc extends Service {
  power: Power = {}
  /** "Magnum", "Xantrex" ...; an empty record without an inverter. */
  inverter: { name?: string } = {}
  /** The Onan generator, if it is one. */
  onan: object | undefined
  /** The Calmetra battery monitors. */
  calmetra: { house?: { isDalwynCharge?: boolean } } = {}
  /** The solar chargers, by instance. */
  solarChargers: (SolarCharger | undefined)[] = []
  /** Those of the solar chargers that are made by FSI, by instance. */
  fsiChargers: (SolarCharger | undefined)[] = []
  /** The solar charger on view; an empty record without one. */
  currentSolarCharger: Partial<SolarCharger> = {}
  hasSolarChargers = false
  hasJaboniChargers = false
  hasFSIChargers = false
  goPower = false
  /** The Raza regulator; an empty record without one. */
  raza: { tempUnits?: string } = {}
  /** The Victron Cerbo devices on view: "solar", "inverter", "bms" ... */
  cerboDevices: string[] = []
  /** The makes of the solar chargers in their order, as an option of the coach says. */
  solarControlArray: string[] | undefined
  hideGoPower = false
  /** The generator start confirmation is open. */
  genStartRequested = false
  /** What the generator start confirmation asks. */
  genConfirmationMessage = START_QUESTION
  /** An indicator of the coach reports a fault of the generator. */
  genFaultStatus = false
  /** An indicator of the coach reports a fault of the inverter. */
  inverterFaultStatus = false
  /** Of the generator's page, which turns red with a fault. */
  genBackgroundColor = 'rgba(0,0,0,.4)'
  /** The generator feeds the coach. */
  generatorInput = false
  /** The warning that an action needs the local link is open. */
  remoteConfirm = false
  /** The owner is told how to make the engine ready for its automatic start. */
  aesNotice = false

  inverterPowerButton = false
  /** The energy management sheds nothing. */
  emsOverride = false
  /** The loads that may be shed. */
  emsLoads: ACLoadClass[] = []
  /** The buttons of the AC side. */
  acUtils: Record<string, Circuit> = {}
  /** The buttons of the DC side. */
  dcUtils: Record<string, Circuit> = {}
  powerMessage: string | undefined

  override forgetCoach(): void {
    this.inverterPowerButton = false
    this.emsLoads = []
    this.acUtils = registry()
    this.dcUtils = registry()
    this.powerMessage = undefined
    this.solarControlArray = undefined
    this.hideGoPower = false
    this.genConfirmationMessage = START_QUESTION
  }

  /** Whether a load goes into the list of the energy management. */
  getEmsStatuses({ refName }: { refName: string }): boolean {
    return !emsStatuses.has(refName)
  }

  /** Takes from the status of the generator whether it runs: some coaches tell only that, others every step of a start. */
  GENERATOR_STATUS_1([status]: CanData): void {
    const { acPower = {} } = this.power
    acPower.genRun = acPower.expandedGenStatus === false ? status === 3 : status !== 0
    this.power.acPower = acPower
    this.services.hvacSvc.raiseGenError()
  }
}

addOperations(PowerSvc, automaticStart, powerQueries)
