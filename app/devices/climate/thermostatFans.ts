import { DEFAULT_HVAC_FAN_SPEEDS, type HvacZone, type ZoneStatuses } from '../../../classes/Hvac/HvacZone'
import { bits } from '../../../common/bytes'
import type { CanData } from '../../../common/can'
import { holds } from '../../state/conditions'
import type { HvacSvc } from './hvacSvc'
import type { Status } from './thermostats'

export const isFanAuto = ([, operation]: CanData) => bits(operation, 4, 1) === 0

/** The fan as a status tells it; where something else tells the speed, that stays. */
export function fanIn(hvacSvc: HvacSvc, { data, room, zone }: Status): Pick<ZoneStatuses, 'fanSp' | 'fanMode'> {
  const { status, ignoreFanMode } = zone.compressorFanSpeeds ?? {}
  const isToldElsewhere = status === 'cv' || hasFanThermostat(hvacSvc, room, zone)
  return {
    fanSp: isToldElsewhere ? zone.statuses.fanSp : fanSpeedIn(zone, data),
    fanMode: isFanAuto(data) && !(status === 'cv' && ignoreFanMode) ? 'auto' : 'manual',
  }
}

/** In half percents. A speed that the zone doesn't have counts as the next lower one. */
function fanSpeedIn({ compressorFanSpeeds, statuses }: HvacZone, data: CanData): ZoneStatuses['fanSp'] {
  const { high, med } = compressorFanSpeeds ?? DEFAULT_HVAC_FAN_SPEEDS
  const speed = data[2]
  if (isFanAuto(data)) return 'Auto'
  if (speed > 200) return 'High'
  if (speed === 200) return high === false ? statuses.fanSp : 'High'
  return med && speed > 100 && speed <= 150 ? 'Med' : 'Low'
}

function hasFanThermostat({ services }: HvacSvc, room: string, { fanZone, fanZoneCondition }: HvacZone): boolean {
  return fanZone !== undefined && holds(services, room, fanZoneCondition)
}

/** Some thermostats tell of nothing but the fan of a zone. */
export function readFan(hvacSvc: HvacSvc, data: CanData): void {
  const room = hvacSvc.fanZones[data[0]]
  const zone = hvacSvc.climateZones[room]
  if (!zone || zone.compressorFanSpeeds?.status === 'cv' || !hasFanThermostat(hvacSvc, room, zone)) return
  zone.statuses.fanSp = fanSpeedIn(zone, data)
}

/** Some vent fans hang on a thermostat, and some cannot run by themselves while a zone that lists them heats or cools. */
export function runVentFans({ climateZones, services }: HvacSvc, { data, room, zone }: Status): void {
  const { fans } = services.ventFanSvc
  const own = fans[zone.fanControlName ?? '']?.fanModes
  if (own && room.includes('Fan')) own.currentMode = data[1] === 0 ? 'manual' : 'auto'
  for (const name of zone.disable?.fans ?? []) {
    const modes = fans[name]?.fanModes
    if (modes?.auto?.disableCondition !== 'hvac') continue
    const listing = Object.values(climateZones).filter(({ disable }) => disable?.fans?.includes(name))
    modes.auto.disabled = listing.some(({ statuses }) => isActive(statuses))
    if (modes.auto.disabled) modes.currentMode = 'manual'
  }
}

const isActive = ({ auto, aquaHotStatus, heatPumpStatus, coolStatus }: ZoneStatuses) =>
  auto || aquaHotStatus || heatPumpStatus || coolStatus
