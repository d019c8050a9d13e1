import type { CommandList } from '../../common/can'
import type { Condition } from '../../common/circuit'

/**
 * What a configuration says of the coach's power, and what the coach has told of it since.
 *
 * It is one record, since expressions read both at the same place: "powerSvc.power.acPower.active". Readings are texts.
 */
export interface Power {
  acPower?: AcPower
  dcPower?: DcPower
  /** The devices behind a Victron Cerbo. */
  cerbo?: { devices?: Record<string, CerboSettings> }
  lithionics?: { devices?: Record<string, LithionicsSettings> }
  /** There is a battery for each record of `dcPower` that has a type, instead of house and chassis. */
  multiBattery?: boolean
  /** "inverter", or else both sides tell of the AC lines. */
  readingsFrom?: string
  /** Switching off a charger is asked about first. */
  chargerWarning?: boolean
  chargerWarningMessage?: string

  homeAmps?: boolean
  showInverter?: boolean
  hasAgsTriggers?: boolean
  hideHvacLoad?: boolean
  hideLowVolts?: boolean
  HvacTriggerName?: string
  LowVoltsName?: string
  dalwynInsfShore?: boolean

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
  /** It stays off at night. */
  quietTime?: boolean
  agsFlag?: boolean
}

export interface AcPower {
  /** Which source feeds the coach: "shore", "generator", "inverter" ...; empty while none is known. */
  active?: string
  /** The source to go back to when the transfer switch falls silent. */
  prevActive?: string
  /** The generator feeds the coach through a power monitor. */
  specialActive?: 'gen auto' | false
  shore?: AcSource
  generator?: AcSource & GeneratorSettings
  inverter?: InverterSettings
  ags?: AgsSettings

  /** The make of the transfer switch. */
  transferSwitch?: string
  /** In amperes. */
  shoreBreakerSize?: number
  /** The number of the variable that tells that size, in hex. */
  shoreBreakerSizeCircuit?: string
  /** What sets each size, where the coach has commands of its own for that. */
  shoreBreakerSizeMessages?: Record<string, CommandList>
  breakerSizeList?: (number | string)[]
  noEMSBreakerSize?: boolean
  hideBreaker?: boolean
  hideTransferSwitch?: boolean

  /** What the owner has set on the inverter and its charger, as he chose it. */
  searchWatts?: string
  lowBatteryCutOut?: string
  vacDropOut?: string
  ampHours?: string
  batteryType?: string
  batteryTypes?: Record<string, unknown>
  /** The charger equalizes the cells of the battery. */
  batteryMaint?: boolean
  numberOfInverter?: number

  /** What the generator does, "Running" for one. */
  genText?: string
  hasGenText?: boolean
  /** The generator runs. */
  genRun?: boolean
  /** It has more states to show than on and off. */
  expandedGenStatus?: boolean
  genConfirmationMessage?: string
  primable?: boolean
  hasOrvathGenerator?: boolean
  /** Of a generator by Orvath: load in percent, temperature in °C, "OK" or "--", turns a minute, volts of its battery. */
  genLoad?: number
  genTemp?: number
  genOilPressure?: string
  genSpeed?: number
  BatteryStartVolts?: number
  /** What an Onan generator gives. */
  onan?: OnanOutput
}

export type OnanOutput = Record<'volts' | 'current' | 'frequency' | 'genLoad', number | string>

export interface AcReadings {
  volts: string
  current: string
  frequency: string
}

/** A source of AC power with its two lines. */
export interface AcSource {
  leg1?: { out?: Partial<AcReadings> }
  leg2?: { out?: Partial<AcReadings> }
  phaseStatus?: string
}

interface GeneratorSettings {
  hideGen?: boolean
  showGenHours?: boolean
  genStatusBar?: unknown
  /** While it runs, nothing is shed. */
  noShedWhenRunning?: boolean
  FFGenStatus?: boolean
}

interface InverterSettings {
  /** The make, or those of two units. */
  type?: string | string[]
  /** The charger takes its commands only with a byte of 255. */
  charger255?: boolean
  /** Its DC readings are those of the house battery. */
  dcPowerFromHouseBattery?: boolean
  /** It has a bridge, whose firmware is shown. */
  bridgeState?: boolean
  leg1?: LegSettings
  leg2?: LegSettings
  hideCharger?: boolean
  hideChargeRate?: boolean
  hideFirmRev?: boolean
  hideInputFreq?: boolean
  hideInverterControl?: boolean
  hideModel?: boolean
  hideShoreBreakerControl?: boolean
  hideVolts?: boolean
  hideXantrexSettings?: boolean
}

interface LegSettings {
  displayName?: string
  hide?: boolean
  chargeStatus?: string
}

/** The automatic generator start, or that of the engine (AES). */
export interface AgsSettings {
  agsExists?: boolean
  hasAes?: boolean
  agsName?: string
  /** What the pages call it. */
  name?: string
  /** The controller that keeps its settings, where it is not the main one. */
  instance?: number
  /** The refName of the circuit that switches it, where the coach has one. */
  altAGS?: string
  agsButtons?: AgsButton[] | Record<string, AgsButton>
  quietTimeStartValue?: TimeOfDay
  quietTimeEndValue?: TimeOfDay
  voltBasedStartTime?: number | string
  voltBasedStartVoltage?: number | string
  voltBasedShutoffVoltage?: number | string
  voltBasedShutoffTime?: number | string
  voltBasedMinRunTime?: number | string
  voltBasedMaxRunTime?: number | string
  numberOfRetries?: number | string
  timeBetweenRetries?: number | string
  /** The hours that the generator has run. */
  genRunTimeHours?: number | string
}

export interface TimeOfDay {
  /** "9:30 pm" */
  value?: string
  /** 0 to 23. */
  hour?: number
  minutes?: number
}

export interface AgsButton {
  name?: string
  [field: string]: unknown
}

export interface DcPower {
  house?: BatterySettings
  chassis?: BatterySettings & { chassisBridge?: ChassisBridgeSettings }
  /** "renogy", "xantrexBattery", "goPowerShunt" ... */
  batterySystem?: string
  /** "wakespeed500", "raza" or "none". */
  batteryRegulator?: string
  solar?: SolarSettings
  /** In amperes: what the owner can set on a Volta. */
  voltaBreakerSize?: number[]
  /** Of Go Power!. */
  numOfShunts?: number
  goPowerShuntColor?: string
  /** The title of the Xantrex batteries. */
  clusterTitle?: string
  hideBatterySystem?: boolean
  hideBatteryRegulator?: boolean
  dcWarningCondition?: Condition
  dcWarningMessage?: string
  batteryState?: string
  /** Of a Volta. */
  boardTemperature?: number | string
}

interface BatterySettings {
  hide?: boolean
  batteryName?: string
  /** The DC instance of its Calmetra monitor. */
  calmetraInst?: number
  dalwynMY23Charging?: boolean
}

/** One of several batteries: a record of `dcPower` in a coach with `multiBattery`. */
export interface BatteryBank {
  type: string
  hide?: boolean
  display?: string
  maxVolts?: number
  /** The DC instance of the battery. */
  case?: number
}

export interface ChassisBridgeSettings {
  type?: string
  hideBridge?: boolean
  color?: string
  pageTitle?: string
  title?: string
  /** "basic" for one that tells little. */
  moduleType?: string
  /** "hideSpeed" and the like. */
  [option: string]: unknown
}

export interface SolarSettings {
  /** The makes of the controllers in their order; the first place is for none. */
  chargers?: string[]
  goPowerChargers?: string[]
  fsiChargers?: string[]
  jaboniChargers?: string[]
  /** In amperes, 10 or 30, in the same order. */
  controllerType?: number[]
  /** The only controller tells its instance on the bus. */
  dynamicSingleCharger?: boolean
  /** An option of the coach says whether there is a Go Power!. */
  waitForOption?: boolean
  cumulativeCharger?: boolean
  genericSolar?: boolean
  hideStatus?: boolean
}

export interface CerboSettings {
  name?: string
  /** The lines of its widget: a label, the name of the reading and its unit. */
  widgetInfo?: [label: string, reading: string, unit: string][]
  image?: string
  hide?: boolean
  hideLeg2?: boolean
}

export interface LithionicsSettings {
  name?: string
  hide?: boolean
  hideVolts?: boolean
  [flag: string]: unknown
}
