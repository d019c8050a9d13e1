import type { CanData } from '../../../common/can'
import type { Circuit, CvCircuit } from '../../../common/circuit'
import type { CoachConfig } from '../../config/CoachConfig'
import { Service } from '../../core/Service'

export interface HvacZone {
  /** "externalDevice": a climate device of another maker, with a screen of its own. */
  type?: string
  name?: string
  hidden?: boolean
  checkDcDimForEms?: boolean
  heatPumpIcon?: string
  /** The speeds that its compressor leaves to the fan. */
  compressorFanSpeeds?: unknown
  /** Pictures in place of the usual ones. */
  images?: { heatPump?: HeatImages; aquaHot?: Partial<HeatImages> }
}

export interface HeatImages {
  button: string
  indicator: string
  /** They follow the name of the hydronic heater. */
  updatedByAHName?: boolean
}

/** The climate zones. So far it keeps only what the navigation and the router read. */
export class HvacSvc extends Service {
  /** Room name to climate zone. */
  Hvac: Record<string, HvacZone> = {}
  /** Thermostat instance to room name. */
  zones: Record<string, string> = {}
  /** The rooms in the order of their buttons, "fans" and "floorHeat" among them; none before a configuration is loaded. */
  hvacButtons: string[] | undefined
  currentHvacZone = 'front'
  /** "hvacButtons[0]" opens the climate screen on the first room, whichever was on view before. */
  defaultHvacSubpage: string | false = false
  tempUnits: 'Fahrenheit' | 'Celsius' = 'Fahrenheit'
  homeTempOn = false
  hasHeatPump = false
  /** The circuits that tell what runs in a zone, those of the heat sources, and the one behind the fan slider. */
  indicators: Record<string, Circuit> = {}
  fuelSource: Record<string, Circuit> = {}
  sliderCircuit: Partial<Circuit> = {}
  /** Said of a zone that the generator does not feed. */
  hvacOvrdeMessage: string | undefined

  /** Applies a configuration variable that concerns the climate. */
  processCV(_variable: CvCircuit, _data: CanData): void {}
  /** Takes the state of a zone's indicator from one of the module's own outputs. */
  processP8Indicators(_data: CanData, _circuit: Circuit): void {}

  /** Builds the climate zones of a configuration. */
  populateHvac(_config: CoachConfig): void {}
}
