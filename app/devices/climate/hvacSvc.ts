import type { Alde } from '../../../classes/Heaters/Alde'
import type { Truma } from '../../../classes/Heaters/Truma'
import type { VarioHeat } from '../../../classes/Heaters/VarioHeat'
import type {
  BlockHeaterInfo,
  ClimateBlock,
  HvacZone,
  Instance,
  ThermostatCircuits,
} from '../../../classes/Hvac/HvacZone'
import type { Circuit, Condition } from '../../../common/circuit'
import { registry } from '../../../common/records'
import { addOperations, type Joined, serviceWith } from '../../core/Service'
import { heaterFaults } from '../heaters/heaterFaults'
import { heaters } from '../heaters/heaters'
import { heatSources } from '../heaters/heatSources'
import { airConditionerStatuses } from './airConditioners'
import { ambientTemperature } from './ambientTemperature'
import { circuitValues } from './circuitValues'
import { climateModel } from './climateModel'
import { fanSpeeds } from './fanSpeeds'
import { gateways } from './gateways'
import { indicators } from './indicators'
import { setPoints } from './setPoints'
import { temperatureUnits } from './temperatureUnits'
import { thermostats } from './thermostats'
import { zoneLookups } from './zoneLookups'
import { zoneMessages } from './zoneMessages'
import { zoneSync } from './zoneSync'

const operations = [
  airConditionerStatuses,
  ambientTemperature,
  circuitValues,
  climateModel,
  fanSpeeds,
  gateways,
  heaterFaults,
  heatSources,
  heaters,
  indicators,
  setPoints,
  temperatureUnits,
  thermostats,
  zoneLookups,
  zoneMessages,
  zoneSync,
] as const
export interface HvacSvc extends Joined<typeof operations> {}

class CoachState {
  /** The climate section of the configuration. */
  Hvac: ClimateBlock = {}
  /** The zones in it, by room. */
  climateZones: Record<string, HvacZone> = registry()

  // From the number in a frame to who is meant
  /** Thermostat to room, with "AH", "HP" or "Cust" behind it where it is that part of the zone, or to "floorheat" and a floor. */
  zones: Record<number, string> = {}
  /** Thermostats of hydronic heat that an option has given to a room. */
  additionalZones: Record<number, string> = {}
  floorHeatZoneNumbers: Record<number, string> = {}
  /** Temperature sensor to the rooms and floors that it measures. */
  sensorRooms: Record<string, string[]> = {}
  /** Thermostat that tells only of a fan to the room of the fan. */
  fanZones: Record<number, string> = {}
  /** Zone 1 to 4 of a TM510 controller to the refName of ours. */
  tm510Zones: Record<number, string> = {}
  thermostatCircuits: ThermostatCircuits = null
  /** Room to its second temperature sensor. */
  altThermostatObj: Record<string, Instance> | undefined
  dometicIndicatorZones: ClimateBlock['dometicIndicatorZones']
  dometicCondition: Condition = true

  // What the screens show
  /** The rooms in the order of their keys, "fans" and "floorHeat" among them; none before a configuration is loaded. */
  hvacButtons: string[] | undefined
  /** The rooms that the home screen shows, and those that share one thermostat there. */
  thermostats: string[] | undefined
  sharedWidgetThermostats: string[][] | undefined
  currentHvacZone = 'front'
  /** There is no zone to choose. */
  singleZone = false
  /** "hvacButtons[0]" opens the climate screen on the first room, whichever was on view before. */
  defaultHvacSubpage: string | false = false
  /** "two": heating and cooling have a set point each. "cv": both are read from thermostats. */
  hvacSettings: { setPoints?: string; hvacStatuses?: string } | false = false
  hasHeatPump = false
  /** "advanced" once any zone is; the type of the last one otherwise. */
  overAllHvacType = 'undefined'
  blockHeaterInfo: BlockHeaterInfo = {}

  // Circuits that concern the climate, by refName, for the expressions of configurations
  /** They tell what runs in a zone. */
  indicators: Record<string, Circuit> = registry()
  /** The heat sources of the hydronic heater. */
  fuelSource: Record<string, Circuit> = registry()
  /** The one behind the fan slider. */
  sliderCircuit: Partial<Circuit> = {}
  /** Said of a zone that the generator does not feed. */
  hvacOvrdeMessage: string | undefined

  /** The record in `Hvac` that describes the air heater. */
  varioHeatZone: string | undefined
  varioHeat: VarioHeat | undefined
  /** The climate device of another maker. */
  externalDevice: Truma | Alde | undefined

  /** Temperature sensor to what it measures, "--" while it has failed. Formulas of configurations read it. */
  zoneTemp: Record<number, number | string> = {}
  /** The burner of the hydronic heater runs, as its load tells. */
  aquahotBurner = false
  /** A schedule of the coach runs the climate; until that ends, nothing else is shown. */
  showScheduleMode = false

  /** How many rooms the generator feeds, the value that says which one rests while it runs, and that room: "Front". */
  roomLimitOnGen: number | undefined
  namedOnGen: number | undefined
  activeDisabled = ''
  disabledStatus = ''
}

/** The climate of the coach: its zones, heated floors and what serves them. */
export class HvacSvc extends serviceWith(CoachState) {
  /** The home screen shows the climate although it has no screen. */
  homeTempOn = false
  tempUnits: 'Fahrenheit' | 'Celsius' =
    this.services.platform.storage.get('tempUnits') === 'Celsius' ? 'Celsius' : 'Fahrenheit'
  /** Runs out when the gateway of the `dometicIndicatorZones` has fallen silent. */
  readonly gatewaySilence = this.services.coachTimers.create()
  /** Runs out when for a second neither a thermostat nor an air conditioner has spoken. */
  readonly blockHeaterWindow = this.services.timers.create()

  // For the expressions of configurations: whether there is a climate screen, an air heater, and heaters that are silent
  get isHvac(): boolean {
    return this.services.backendSvc.views.hvac
  }

  get hasVarioHeat(): boolean {
    return this.varioHeat !== undefined
  }

  get noAction(): boolean {
    return !this.services.tankSvc.aquaGoActiveLight
  }

  get varioHeatDisconnected(): boolean {
    return !this.varioHeat?.isHeard
  }
}

addOperations(HvacSvc, operations)
