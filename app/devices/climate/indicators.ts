import type { HvacZone, ZoneIndicators } from '../../../classes/Hvac/HvacZone'
import type { CanData } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'
import { initialCaps } from '../../core/filters'
import { entryOf } from '../../state/fields'
import type { HvacSvc } from './hvacSvc'

declare module '../../../common/circuit' {
  interface Circuit {
    /** The page has no notice of its state. */
    hideHvacMessage?: unknown
    enabled?: unknown
    disabled?: unknown
    message?: unknown
  }
}

/** A load, output or variable that tells what runs in a zone. */
export interface Indicator extends Circuit {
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

/** What runs in the zones and what they are set to, as far as circuits tell it. */
export const indicators = {
  processIndicators(this: HvacSvc, [, , level]: CanData, circuit: Circuit): void {
    const indicator = circuit as Indicator
    const { dualCompressors, refName, system } = indicator
    const isOn = level > 0
    if (isFan(indicator)) {
      const tellsAll = /fanspeed/i.test(refName)
      for (const { indicators } of zonesOf(this, indicator)) {
        const { fan } = indicators
        fan.speed = tellsAll ? speedAt(level, indicator) : speedAfter(fan, indicator, isOn)
      }
    } else if (system !== 'AH' || hasRule(indicator) || this.Hvac.aquahotBurner?.name === 'Furnace') {
      showUnit(this, indicator, isOn, dualCompressors)
    }
  },

  /** The same for the module's own outputs. */
  processP8Indicators(this: HvacSvc, data: CanData, circuit: Circuit): void {
    const indicator = circuit as Indicator
    const isOn = (data[6] & 1) === 1
    if (isFan(indicator)) {
      const isLinked = this.services.RootState.circuits[indicator.link ?? '']?.state
      for (const { indicators } of zonesOf(this, indicator)) {
        if (isOn || !isLinked) indicators.fan.speed = speedAfter(indicators.fan, indicator, isOn)
      }
    } else {
      showUnit(this, indicator, isOn)
    }
    circuit.state = Number(isOn)
  },

  /** Takes the state of a zone without a thermostat, or of a key of another maker's device, from a load. */
  hvacStatus(this: HvacSvc, [, , level]: CanData, { refName, room = '' }: Circuit): void {
    if (showDeviceKey(this, room, refName, level)) return
    const { choices } = this.services
    const { customButton, statuses } = this.climateZones[room] ?? {}
    if (!statuses) return
    if (customButton && refName === 'customButton') choices.report(customButton, { state: level > 0 })
    if (!/fan/i.test(refName)) {
      choices.report(statuses, { [refName as 'coolStatus']: level > 0 })
      return
    }
    const speed = initialCaps(refName.toLowerCase().replace('fan', ''))
    if (level > 0) choices.report(statuses, { fanSp: speed })
    // Each speed has a load of its own, so those of the others are off.
    else if (!statuses.fanSp || statuses.fanSp === speed) choices.report(statuses, { fanSp: 'off' })
  },

  /** Two keys of the climate: byte 1 says which, byte 3 whether it is on. */
  MODULE_OPTION_STATUS(this: HvacSvc, [, option, , value]: CanData): void {
    const key = this.services.dgnSvc.hvacUtilities[moduleOptions[option]]
    if (key) this.services.choices.report(key, { state: value === 1 })
  },
}

/** Shows the state of a key of another maker's device, "coolStatus" for its key "cool"; tells whether it has that key. */
export function showDeviceKey({ Hvac }: HvacSvc, room: string, statusName: string, value: number): boolean {
  const { buttons = {} } = (Hvac[room] ?? {}) as Partial<HvacZone>
  const key = entryOf(buttons, statusName.replace('Status', ''))
  if (!key) return false
  key.state = value > 0
  if ('canState' in key) key.canState = value
  return true
}

const isFan = ({ system = '' }: Indicator) => /fan/i.test(system)

const hasRule = ({ condition }: Indicator) => [condition].flat().some(rule => rule?.conditional)

/** It may tell of several rooms. */
function zonesOf({ climateZones, services }: HvacSvc, { refName, room }: Indicator): HvacZone[] {
  return [room ?? []].flat().flatMap(name => {
    if (!climateZones[name]) services.dgnSvc.throwError(`${refName} tells of ${name}, which is no climate zone`)
    return climateZones[name] ?? []
  })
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
  const { RootState, evalSvc } = hvacSvc.services
  let status = isOn || Boolean(RootState.circuits[secondCompressor]?.state)
  if (hasRule(indicator)) {
    // It may also write another room or system.
    evalSvc.circuitStateConditional(indicator)
    status = isOn && Boolean(indicator.state)
  }
  const { additionalRooms = [], system } = indicator
  const unit = units.find(unit => unit === system)
  const zones = zonesOf(hvacSvc, indicator)
  const others = additionalRooms.flatMap(room => hvacSvc.climateZones[room] ?? [])
  for (const { indicators } of [...zones, ...others]) if (unit) indicators[unit].status = status
  for (const { indicators, manualStatus, statuses } of zones) {
    const { auto, coolStatus, heatPumpStatus } = statuses
    if (manualStatus) indicators.manual = { status: isOn && !auto && !coolStatus && !heatPumpStatus }
  }
}
