import type { CanData, CommandList } from '../../common/can'
import type { Circuit, Condition, ConditionRule } from '../../common/circuit'
import type { Timer } from '../../common/timers'

/** The number of a device on the bus as a configuration writes it: 3 or "03". */
export type Instance = number | string

/** Whether both are given and the same number. */
export function isSame(one: Instance | undefined, other: Instance | undefined): boolean {
  return one !== undefined && other !== undefined && Number(one) === Number(other)
}

/** A text that an expression chooses: "expression::if true::if false". */
interface ChosenText {
  conditional: string
}

/** What a climate zone can do; an expression is replaced by its result once the zone is made. */
export const HVAC_SYSTEMS = ['aquaHot', 'heatable', 'heatPump', 'compressor', 'coolable', 'syncable'] as const
type Capabilities = { [system in (typeof HVAC_SYSTEMS)[number]]?: Condition }

/** Which of its two set points. */
export type SetPointMethod = 'cool' | 'heat'

export type FanSpeed = 'high' | 'med' | 'low' | 'auto'

/** The speeds that the owner is offered, and what each is called where it isn't named after itself. */
export interface FanSpeeds extends Partial<Record<FanSpeed, boolean>> {
  /** "cv": a variable of the coach tells the speed, and the thermostat only whether the fan runs by itself. */
  status?: 'cv' | 'zone'
  /** That variable. */
  cvRefName?: string
  /** Not even that. */
  ignoreFanMode?: boolean
  HighInfo?: FanSpeedInfo
  MedInfo?: FanSpeedInfo
  LowInfo?: FanSpeedInfo
  AutoInfo?: FanSpeedInfo
}

type FanSpeedInfo = { displayName?: string } & Partial<ChosenText>

interface HeatImages {
  button: string
  indicator: string
  /** They follow the name of the hydronic heater. */
  updatedByAHName?: boolean
}

/** What a zone's thermostat has said last. */
export interface ZoneStatuses {
  /** "Auto", "Low", "Med", "High", "fanSlider" or "", once known. */
  fanSp: string | false
  fanMode?: 'auto' | 'manual'
  coolStatus: boolean
  heatPumpStatus: boolean
  aquaHotStatus: boolean
  auto?: boolean
  off?: boolean
  /** In the owner's unit: whole degrees Fahrenheit, a text with one decimal in Celsius, "--" until known. */
  tempSetPoint: number | string
  coolTempSetPoint?: number | string
  heatTempSetPoint?: number | string
}

export const DEFAULT_HVAC_STATUSES: Readonly<ZoneStatuses> = {
  fanSp: false,
  coolStatus: false,
  heatPumpStatus: false,
  aquaHotStatus: false,
  tempSetPoint: '--',
}

interface Indicator {
  status: boolean
}

/** What runs in a zone now. */
export interface ZoneIndicators {
  AC: Indicator
  fan: Indicator & { speed: string }
  AH: Indicator
  Cust: Indicator
  HP: Indicator
  manual?: Indicator
}

export const DEFAULT_HVAC_INDICATORS: Readonly<ZoneIndicators> = {
  AC: { status: false },
  fan: { status: false, speed: 'off' },
  AH: { status: false },
  Cust: { status: false },
  HP: { status: false },
}

export const DEFAULT_HVAC_FAN_SPEEDS: Readonly<FanSpeeds> = { high: true, med: false, low: true, auto: true }

/** What a zone shows: a set point with its arrows, the temperature, and whose frames light its keys. */
interface ZoneComponents {
  setpoint: boolean
  temperature: boolean
  statuses: 'zones' | 'circuits'
}

/** A mode of a zone that its configuration adds. */
interface CustomButton {
  name?: string
  image?: string
  indicator?: string
  hide?: boolean
  /** The thermostat that tells whether it is on. Zones with the same one share the mode. */
  custZone?: Instance
  state?: boolean
}

/** The fan speeds that a zone does not offer while `conditional` holds. */
interface HiddenFans {
  conditional: string
  /** "high", "med", "low", "auto" or "all". */
  speeds?: string[]
  /** Circuits, each with the fields that are false meanwhile and true otherwise. */
  removeMoreFans?: Record<string, string[]>[]
}

/** A set point that the owner has just stepped. */
interface SteppedSetPoint {
  method: SetPointMethod
  /** The set points that each of its thermostats has reported since, and those thermostats that have the step. */
  reported: Map<number, CanData>
  answered: Set<number>
  /** Runs until the thermostats must have answered. */
  answer: Timer
}

/** The modes of a zone's devices: "cool", "heatPump", "aquaHot", "auto" or "off". */
export interface OpModes {
  zone: string
  AHZone: string
  HPZone: string
  /** As the thermostat has sent it. */
  opModeByte?: number
}

/** One climate zone: the record of its room in the configuration, completed, with what its devices have reported. */
export interface HvacZone extends Capabilities {
  refName: string
  /** "basic", "advanced", "nonRvc", or "externalDevice": a climate device of another maker, with a screen of its own. */
  type?: string

  // The devices that serve it
  zone?: Instance
  zones?: Instance[]
  AHZone?: Instance
  HPZone?: Instance
  custZone?: Instance
  /** Stands in for `zone` while its condition holds. */
  altZone?: Instance
  altZoneCondtion?: Condition
  /** `zone` counts meanwhile, too. */
  fixAquaHot?: boolean
  /** Only this one tells the set point that is shown where there is one for both heating and cooling. */
  setTempZone?: Instance
  fanZone?: Instance
  fanZoneCondition?: Condition
  thermostatCircuit?: Instance
  tm510Zone?: string
  varioHeatButtonZone?: Instance
  varioHeatIndicatorZone?: Instance
  /** Which value stands for it when the generator does not feed all zones, and when that locks it. */
  genOvrdeZone?: number
  genOvrdeCondition?: Partial<ConditionRule>

  // Texts
  name?: string
  display?: string
  messageCenterRoom?: string
  heatPumpText?: string
  coolText?: string
  heatPumpIcon?: string
  /** The heat key says this while `furnaceTextCondition` holds. */
  furnaceText?: string
  furnaceTextCondition?: Condition
  images?: { heatPump?: HeatImages; aquaHot?: Partial<HeatImages>; [device: string]: Partial<HeatImages> | undefined }

  // What it is configured to do
  canMessages?: Record<string, CommandList | undefined>
  customButton?: CustomButton
  /** The keys of another maker's device. */
  buttons?: Record<string, { state?: boolean; canState?: number }>
  compressorFanSpeeds?: FanSpeeds
  hideFansOnCondition?: HiddenFans
  hasSlider?: boolean
  minFanSliderValue?: number | string | ChosenText
  fanSliderStepValue?: number | string | ChosenText
  /** Bounds in the unit in use, for the expressions of configurations. */
  tempMin?: number
  tempMax?: number
  /** The bounds of its set point, always in Fahrenheit. */
  stopTempMin?: number
  stopTempMax?: number
  /** "cool": it shows the set point for cooling although it cannot cool. */
  setPoint?: string
  /** It shows the set point of that room. */
  mirrorTempZone?: string
  /** A room whose set point is stepped with its own. */
  secondSetPoint?: string
  secondSetPointCondition?: Condition
  /** The rooms that a sync from here reaches, by the device that it sets there. */
  hvacRoomsToSync?: string[]
  hvacHPRoomsToSync?: string[]
  hvacAHRoomsToSync?: string[]
  /** The vent fan that this thermostat runs. */
  fanControlName?: string
  /** The vent fans that cannot run by themselves while it heats or cools. */
  disable?: { fans?: string[] }
  /** Keys that do nothing while their condition holds: "cool", "heatPump", "fanHigh" ... */
  disableButton?: Record<string, Condition>
  /** What cannot be switched on while the generator does not feed it: "cool", "heatPump", "AH", "auto" ... */
  disabledOpModes?: string[]
  /** "ac": its heat gives way to air conditioners that cool. */
  override?: string
  hideAuto?: boolean
  autoRemoveZone?: boolean
  hidden?: boolean
  remoteTempSensorError?: boolean
  /** Its sensor is reported also where the zone has no key. */
  forceTempSensor?: boolean
  checkDcDimForEms?: boolean
  /** Its fan is shown as on or off, whatever its speed. */
  forceFanIndicatorsOn?: boolean
  /** Its fan is shown as its thermostat tells it; and what its middle speed is called where it has no "Med". */
  FFE2FanIndicators?: { variableFanValue?: string }

  // What is known of it now
  statuses: ZoneStatuses
  indicators: ZoneIndicators
  components: ZoneComponents
  autoOrOff?: 'both' | 'auto' | 'off' | false
  /** The measured temperature; "--" while it is not known. */
  temp?: number | string
  /** The status that said it; undefined while its sensor gives no sensible reading. */
  ambientCan?: CanData
  /** True while its sensor gives no sensible reading, in a zone that then has to be run by hand. */
  tempOverride?: boolean
  stepped?: SteppedSetPoint
  /** What each of its devices is set to; a text where a variable of the coach tells it. */
  opMode?: OpModes | string
  /** The heat that the coach has chosen where it has both. */
  hpToggle?: 'aquaHot' | 'heatPump' | ''
  /** Whether its fan runs by itself, as its thermostat and as a variable of the coach tell it. */
  fanOpMode?: 'auto' | 'manual'
  isManualFan?: 'auto' | 'manual'
  /** In percent, where it has a slider. */
  fanValue?: number
  hiddenFans?: Record<string, boolean>
  hideFans?: boolean
  /** It runs at night, or dries the air; and whether its key or its indicator says so. */
  nightStatus?: boolean
  nightIndicator?: boolean
  dehumidStatus?: boolean
  dehumidIndicator?: boolean
  secondStageHeat?: boolean
  /** The gateway that it hangs on has fallen silent. */
  dometicGatewayDisconnected?: boolean
  /** Runs out when the gateway must have repeated that the room's sensor has failed. */
  remoteTempSensorErrorTimer?: Timer
  /** Its TM510 controller has it active. */
  tm510State?: boolean
  varioHeatStatus?: boolean
  varioHeatIndicator?: boolean
  /** The last status with its set points, and that of `setTempZone`. */
  tempCan?: CanData
  setTempCan?: CanData
  /** The owner has just touched one of its modes: its next status may be older, and tells only of the fan. */
  delayStatus?: boolean

  // Variants that one place reads

  /** Its speed of the fan shows as it was touched, since nothing reports it. */
  fakeStatus?: boolean
  noHeatFan?: boolean
  manualStatus?: unknown
  /** It has keys for what the combi heater and the air heater can do. */
  varioHeatButton?: boolean
  trumaNight?: boolean
  trumaDehumid?: boolean
  furnaceName?: string
  /** It only heats, with the hydronic heater. */
  AHOnly?: boolean
  aquaHotInAuto?: boolean
  /** The hydronic heater feeds it instead of the heater of `originalAHZone`. */
  overrideAquaHotOption?: boolean
  originalAHZone?: HvacZone['AHZone']
  /** The notice on its page. */
  hvacWarningMessage?: string
  waterHeaterSourceMessage?: string
  hideTemps?: boolean
  hideCurrTemp?: boolean
  showTempErr?: boolean
  hideOps?: boolean
  showSingleNavButton?: boolean
  topMode?: unknown
  bottomMode?: unknown
}

/** An air conditioner: the room that it serves and its make. One of type "fan" is a vent fan. */
export interface AirConEntry {
  refName: string
  controller?: string
  type?: string
}

/** A heated floor. */
export interface FloorHeatZone {
  zone: Instance
  display?: string
  /** "floorHeatAdvanced", "floorheatnumonly" or "showtemp", in any case; basic without one. */
  type?: string
  /** Its set point, or the level of a basic one. */
  temp?: number | string
  max?: number
  thermostatCircuit?: Instance
  disable?: Condition
  hide?: boolean
  override?: string
  sensorErrorMessage?: boolean
  on?: CommandList
  off?: CommandList
  setUp?: CommandList
  setDown?: CommandList
  schedule?: FloorHeatSchedule

  state: boolean
  /** The temperature of the floor. */
  ambient?: number | string
  components: FloorHeatComponents
  hasThermostat?: boolean
  /** The last status with its set point, where a thermostat tells it. */
  tempCan?: CanData
  waitingForNewMessage?: boolean
  /** The picture on its key. */
  icon?: string
  /** The picture beside what says that it heats. */
  indicator?: string
  /** What its key says where it has no name. */
  buttonName?: string
  /** Its key works as older panels had it. */
  jurnMode?: boolean
  aquaHotSourceNeeded?: unknown
}

export interface FloorHeatComponents {
  /** A temperature, or the number of a level. */
  setpoint: 'temp' | 'num'
  temperature: boolean
  ambientTemp: boolean
  powerButton: boolean
  statuses: 'zones' | 'cv'
}

interface FloorHeatSchedule {
  /** The owner can choose between it and his own setting. */
  available?: boolean
  /** "manual", "schedule" or "off". */
  mode?: string
  canMessages?: Record<string, CommandList>
  timeOfDay: Record<string, FloorHeatPeriod>
}

export interface FloorHeatPeriod {
  temp?: number | string
  startTime?: string
  endTime?: string
  enabled?: boolean
  active?: boolean
  /** A step was sent, and is not reported yet. */
  waitingForNewMessage?: boolean
  canMessages?: Record<string, CommandList>
}

export interface FloorHeat {
  display?: string
  type?: string
  hidden?: boolean
  state?: boolean
  temp?: number | string
  max?: number
  zones: Record<string, FloorHeatZone>
}

/** The burner of the hydronic heater. */
interface BurnerRecord {
  name?: string
  displayName?: string
  circuit?: number
  statusPGN?: string
  hidden?: boolean
  dalwynFurnaceName?: unknown
  /** The energy management has its electric element, though it is called a furnace. */
  specialEmsFurnace?: boolean
}

/** The climate section of a configuration: its zones by room, and beside them what several zones share. */
export interface ClimateBlock {
  aquahotBurner?: BurnerRecord
  floorHeat?: FloorHeat
  /** By the number of the air conditioner. */
  AirCon?: Record<string, AirConEntry>
  sharedZones?: { aquaHot?: string[] | Record<string, string[]> }
  manipulateThermistorReadings?: { conditional?: Condition; formula?: string; roomsToDisplay?: string[] }
  /** Thermostat to the room whose indicators it tells, and the condition under which it does. */
  dometicIndicatorZones?: Record<string, string> & { dometicCondition?: Condition }
  /** Temperature sensor to the rooms that it measures; made of the zones. */
  rooms?: Record<string, string[]>
  [room: string]: unknown
}

/** The settings of the engine's block heater. */
export interface BlockHeaterInfo {
  on?: string
  off?: string
  disable?: Condition
  conditions?: Record<string, unknown>
  /** It may run beside an air conditioner. */
  skipACCheck?: boolean
}

/** The circuits behind the temperature sensors. */
export type ThermostatCircuits = Record<string, Circuit> | null
