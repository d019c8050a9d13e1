import { DEFAULT_HVAC_FAN_SPEEDS, type HvacZone, type ZoneStatuses } from '../../../classes/Hvac/HvacZone'
import { bits } from '../../../common/bytes'
import type { CanData } from '../../../common/can'
import type { CvCircuit } from '../../../common/circuit'
import { evaluated, holds } from '../../state/conditions'
import { writeField } from '../../state/fields'
import type { HvacSvc } from './hvacSvc'

// A thermostat tells the speed of a fan in byte 2 of its status, in half percents, and in byte 1 whether it is automatic

export const isFanAuto = ([, operation]: CanData) => bits(operation, 4, 1) === 0

/** The fan of a zone as a status tells it; where something else tells the speed, that stays. */
export function fanIn(hvacSvc: HvacSvc, room: string, data: CanData): Pick<ZoneStatuses, 'fanSp' | 'fanMode'> {
  const zone = hvacSvc.climateZones[room]
  const { status, ignoreFanMode } = zone.compressorFanSpeeds ?? {}
  const isToldElsewhere = status === 'cv' || hasFanThermostat(hvacSvc, room, zone)
  return {
    fanSp: isToldElsewhere ? zone.statuses.fanSp : fanSpeedIn(zone, data),
    fanMode: isFanAuto(data) && !(status === 'cv' && ignoreFanMode) ? 'auto' : 'manual',
  }
}

/** Some thermostats tell of nothing but the fan of a zone. */
export function readFan(hvacSvc: HvacSvc, data: CanData): void {
  const room = hvacSvc.fanZones[data[0]]
  const zone = hvacSvc.climateZones[room]
  if (!zone || zone.compressorFanSpeeds?.status === 'cv' || !hasFanThermostat(hvacSvc, room, zone)) return
  hvacSvc.services.choices.report(zone.statuses, { fanSp: fanSpeedIn(zone, data) })
}

function hasFanThermostat({ services }: HvacSvc, room: string, { fanZone, fanZoneCondition }: HvacZone): boolean {
  return fanZone !== undefined && holds(services, room, fanZoneCondition)
}

/** A speed that the zone doesn't have counts as the next lower one. */
function fanSpeedIn({ compressorFanSpeeds, statuses }: HvacZone, data: CanData): ZoneStatuses['fanSp'] {
  const { high, med } = compressorFanSpeeds ?? DEFAULT_HVAC_FAN_SPEEDS
  const speed = data[2]
  if (isFanAuto(data)) return 'Auto'
  if (speed > 200) return 'High'
  if (speed === 200) return high === false ? statuses.fanSp : 'High'
  return med && speed > 100 && speed <= 150 ? 'Med' : 'Low'
}

// In other coaches a variable tells it

/** Speeds by the value that tells them. */
type Speeds = Record<number, string>

const usual: Speeds = { 0: 'Auto', 1: 'Low', 2: 'High', 100: 'Low', 150: 'Med', 200: 'High' }
const three: Speeds = { ...usual, 2: 'Med', 3: 'High', 200: 'Med' }

/** A make of air conditioner with values of its own. */
interface Make {
  name: string
  speeds: Speeds
  /** What tells whether its fan runs by itself. */
  mode: 'isManualFan' | 'fanOpMode'
}

const houghton: Make = {
  name: 'Houghton',
  speeds: { 0: 'Auto', 66: 'Low', 132: 'Med', 200: 'High' },
  mode: 'fanOpMode',
}
const makes: Record<string, Make | undefined> = {
  aventa: { name: 'Aventa', speeds: { 0: 'Auto', 50: 'Low', 100: 'Med', 200: 'High' }, mode: 'isManualFan' },
  houghton,
  gree: houghton,
}

function speedOfMake({ name, speeds, mode }: Make, zone: HvacZone, value: number): ZoneStatuses['fanSp'] {
  if (zone[mode] === 'auto') return 'Auto'
  if (speeds[value]) return speeds[value]
  console.warn(`${name} HVAC sending abnormal CV value`, value)
  return zone.statuses.fanSp
}

function usualSpeed({ statuses }: HvacZone, value: number, { speed, threeSp }: CvCircuit): ZoneStatuses['fanSp'] {
  if (statuses.fanMode === 'auto') return 'Auto'
  // A speed may have a variable of its own.
  if (speed) return value === 1 ? String(speed) : statuses.fanSp
  return (threeSp ? three : usual)[value] ?? ''
}

/** How fast the fans of the zones run, and the speeds that the owner is offered. */
export const fanSpeeds = {
  /** Takes the speed in the variable for one or more rooms. */
  fanSpeed(this: HvacSvc, rooms: string[], data: CanData, variable: CvCircuit): void {
    const value = data[2] === 0xff ? 0 : data[2]
    const units = Object.values(this.Hvac.AirCon ?? {})
    for (const room of rooms) {
      const zone = this.climateZones[room]
      if (!zone) continue
      const make = makes[units.find(({ refName }) => refName === room)?.controller ?? '']
      const fanSp = make ? speedOfMake(make, zone, value) : usualSpeed(zone, value, variable)
      this.services.choices.report(zone.statuses, { fanSp })
    }
  },

  /** Hides the speeds that a zone does not offer at present. */
  checkFanConditions(this: HvacSvc, zone: HvacZone): void {
    if (!zone.hideFansOnCondition) return
    const { conditional, removeMoreFans = [], speeds = [] } = zone.hideFansOnCondition
    const hides = holds(this.services, zone.refName, conditional)
    zone.hiddenFans = hides ? Object.fromEntries(speeds.map(speed => [speed, true])) : {}
    zone.hideFans = hides && speeds.includes('all')
    for (const [refName, fields] of removeMoreFans.flatMap(Object.entries<string[]>)) {
      const circuit = this.services.RootState.circuits[refName]
      if (circuit) for (const field of fields) writeField(circuit, field, !hides)
    }
  },

  /** Gives the speeds of a zone the names that its configuration has for them at present. */
  checkCompressorFanSpeedsConditional(this: HvacSvc, { compressorFanSpeeds = {}, refName }: HvacZone): void {
    const { HighInfo, MedInfo, LowInfo, AutoInfo } = compressorFanSpeeds
    for (const info of [HighInfo, MedInfo, LowInfo, AutoInfo]) {
      if (!info?.conditional) continue
      const name = evaluated(this.services, refName, () => this.services.evalSvc.processHvacConditional(info).condition)
      info.displayName = name as string | undefined
    }
  },
}
