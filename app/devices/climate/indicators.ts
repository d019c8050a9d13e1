import type { HvacZone, ZoneIndicators } from '../../../classes/Hvac/HvacZone'
import type { CanData } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'
import type { HvacSvc } from './hvacSvc'

/** A load, output or variable that tells what runs in a zone. */
interface Indicator extends Circuit {
  /** "AC", "HP", "AH" or "Cust"; "Fan" for a fan. */
  system?: string
  /** The speed of the fan while it is on. */
  speed?: string
  /** Where one circuit tells all speeds: the level from which on the fan runs at each. */
  low?: number
  med?: number
  high?: number
  /** The circuit of a second compressor. */
  dualCompressors?: string
  /** Another output that runs the fan at the same speed. */
  link?: string
  /** More rooms where the same runs. */
  additionalRooms?: string[]
}

const moduleOptions: Record<number, string> = { 7: 'quietMode', 10: 'interiorHeat' }

const units = ['AC', 'HP', 'AH', 'Cust'] as const

/** What runs in the zones, as far as circuits tell it. */
export const indicators = {
  processIndicators(this: HvacSvc, [, , level]: CanData, circuit: Circuit): void {
    const indicator = circuit as Indicator
    const { dualCompressors, refName, system } = indicator
    const isOn = level > 0
    if (isFan(indicator)) {
      const fan = zoneOf(this, indicator)?.indicators.fan
      if (fan) fan.speed = /fanspeed/i.test(refName) ? speedAt(level, indicator) : speedAfter(fan, indicator, isOn)
    } else if (system !== 'AH' || hasRule(indicator) || this.Hvac.aquahotBurner?.name === 'Furnace') {
      showUnit(this, indicator, isOn, dualCompressors)
    }
  },

  /** The same for the module's own outputs. */
  processP8Indicators(this: HvacSvc, data: CanData, circuit: Circuit): void {
    const indicator = circuit as Indicator
    const isOn = (data[6] & 1) === 1
    if (isFan(indicator)) {
      const fan = zoneOf(this, indicator)?.indicators.fan
      const isLinked = this.services.RootState.circuits[indicator.link ?? '']?.state
      if (fan && (isOn || !isLinked)) fan.speed = speedAfter(fan, indicator, isOn)
    } else {
      showUnit(this, indicator, isOn)
    }
    circuit.state = Number(isOn)
  },

  /** Two keys of the climate: byte 1 says which, byte 3 whether it is on. */
  MODULE_OPTION_STATUS(this: HvacSvc, [, option, , value]: CanData): void {
    const key = this.services.dgnSvc.hvacUtilities[moduleOptions[option]]
    if (key) key.state = value === 1
  },
}

const isFan = ({ system = '' }: Indicator) => /fan/i.test(system)

const hasRule = ({ condition }: Indicator) => [condition].flat().some(rule => rule?.conditional)

/** Of several rooms it is the one on view. */
function zoneOf({ climateZones, currentHvacZone, services }: HvacSvc, indicator: Indicator): HvacZone | undefined {
  const rooms = [indicator.room ?? []].flat()
  const room = rooms.length > 1 ? rooms.find(room => room === currentHvacZone) : rooms[0]
  if (room === undefined) return undefined
  if (!climateZones[room]) services.dgnSvc.throwError(`${indicator.refName} tells of ${room}, which is no climate zone`)
  return climateZones[room]
}

/** Without `med` there are two speeds. */
function speedAt(level: number, { low, high, med = high }: Indicator): string {
  if (low === undefined || high === undefined || med === undefined) return level === 0 ? 'Off' : 'On'
  if (level >= high) return 'High'
  if (level >= med) return 'Med'
  return level >= low ? 'Low' : 'Off'
}

/** Each speed has a circuit of its own, and all but one of them are off. */
function speedAfter(fan: ZoneIndicators['fan'], { speed = '' }: Indicator, isOn: boolean): string {
  if (isOn) return speed
  return fan.speed === speed ? 'Off' : fan.speed
}

function showUnit(hvacSvc: HvacSvc, indicator: Indicator, isOn: boolean, secondCompressor = ''): void {
  const { RootState, dgnSvc } = hvacSvc.services
  let status = isOn || Boolean(RootState.circuits[secondCompressor]?.state)
  if (hasRule(indicator)) {
    // It may also write another room or system.
    dgnSvc.circuitStateConditional(indicator)
    status = isOn && Boolean(indicator.state)
  }
  const { additionalRooms = [], system } = indicator
  const unit = units.find(unit => unit === system)
  const zone = zoneOf(hvacSvc, indicator)
  for (const shown of [zone, ...additionalRooms.map(room => hvacSvc.climateZones[room])]) {
    if (shown && unit) shown.indicators[unit].status = status
  }
  if (zone?.manualStatus) {
    const { auto, coolStatus, heatPumpStatus } = zone.statuses
    zone.indicators.manual = { status: isOn && !auto && !coolStatus && !heatPumpStatus }
  }
}
