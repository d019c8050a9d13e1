import type { ACLoadClass } from '../../../classes/Power/ACLoadClass'
import type { CanData } from '../../../common/can'
import type { Circuit, CvCircuit } from '../../../common/circuit'
import type { CoachConfig } from '../../config/CoachConfig'
import { Service } from '../../core/Service'

/** The power block of the configuration, as far as it is read. */
export interface Power {
  acPower?: {
    inverter?: { hideFirmRev?: boolean }
    /** The number of the variable that tells the size of the shore breaker, in hex. */
    shoreBreakerSizeCircuit?: string
    ags?: { agsExists?: boolean }
  }
  dcPower?: {
    /** "renogy", "xantrexBattery", "goPowerShunt" ... */
    batterySystem?: string
    /** "wakespeed500" ... */
    batteryRegulator?: string
    house?: object
    chassis?: { chassisBridge?: { type?: string; hideBridge?: boolean } }
  }
  /** The coach has an automatic generator start. */
  hasAgs?: boolean
  /** The generator may start by itself: at all, for a low battery, for the climate, for want of shore power. */
  ags?: boolean
  voltBasedStart?: boolean
  climateStart?: boolean
  insufShoreStart?: boolean
}

/** What any make of solar charger offers. */
export interface SolarCharger {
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

/** Everything electrical. So far it keeps only the flags that the navigation reads. */
export class PowerSvc extends Service {
  power: Power = {}
  /** "Magnum", "Xantrex" ...; an empty record without an inverter. */
  inverter: { name?: string } = {}
  /** The Onan generator, if it is one. */
  onan: object | undefined
  /** The Calmetra battery monitors. */
  calmetra: { house?: { isDalwynCharge?: boolean } } = {}
  /** By instance. */
  solarChargers: (SolarCharger | undefined)[] = []
  /** The same ones, if they are FSI chargers. */
  fsiChargers: (SolarCharger | undefined)[] = []
  /** The one on the solar pages; an empty record without one. */
  currentSolarCharger: Partial<SolarCharger> = {}
  /** Makes of the solar chargers. */
  hasSolarChargers = false
  hasJaboniChargers = false
  hasFSIChargers = false
  goPower = false
  /** The Raza regulator; an empty record without one. */
  raza: { tempUnits?: string } = {}
  /** The Victron Cerbo devices on view: "solar", "inverter", "bms" ... */
  cerboDevices: string[] = []
  /** The generator start confirmation is open. */
  genStartRequested = false
  /** The warning that an action needs the local link is open. */
  remoteConfirm = false

  inverterPowerButton = false
  /** The energy management sheds nothing. */
  emsOverride = false
  /** The loads that may be shed. */
  emsLoads: ACLoadClass[] = []
  /** The buttons of the AC and of the DC side. */
  acUtils: Record<string, Circuit> = {}
  dcUtils: Record<string, Circuit> = {}
  powerMessage: string | undefined

  /** Builds everything electrical of a configuration. */
  populatePower(_config: CoachConfig): void {}

  /** Whether a load goes into the list of the energy management. */
  getEmsStatuses({ refName }: { refName: string }): boolean {
    return !emsStatuses.has(refName)
  }

  /** Applies a configuration variable that concerns the power. */
  processCV(_variable: CvCircuit, _data: CanData): void {}
  /** Gives the coach another automatic generator start, or takes it away. */
  processAltAgs(_variable: CvCircuit, _state: boolean): void {}

  /** Asks the inverter for its charge rate. */
  requestChargeRate(): void {}
}
