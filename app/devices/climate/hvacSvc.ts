import { Service } from '../../core/Service'

export interface HvacZone {
  /** "externalDevice": a climate device of another maker, with a screen of its own. */
  type?: string
  name?: string
  hidden?: boolean
  checkDcDimForEms?: boolean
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
}
