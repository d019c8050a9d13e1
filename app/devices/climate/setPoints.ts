import { type HvacZone, isSame, type SetPointMethod } from '../../../classes/Hvac/HvacZone'
import { countAt } from '../../../common/bytes'
import type { CanData } from '../../../common/can'
import { HvacUtilities } from '../../../common/HvacUtilities'
import { Utilities } from '../../../common/Utilities'
import { holds } from '../../state/conditions'
import type { HvacSvc } from './hvacSvc'

type Direction = 'up' | 'down'

/** Where a thermostat's status has its set points, and under which names a zone keeps them. */
const places = { heat: 3, cool: 5 }
const fields = { heat: 'heatTempSetPoint', cool: 'coolTempSetPoint' } as const

/** In ms after the last touch: by then a thermostat has reported every step. */
const ANSWER_TIME = 3000

/**
 * The set points of the zones.
 *
 * A touch shows its value at once. What the thermostat reports in the next seconds may be older than the last touch, so it
 * waits; then the zone shows the value that was touched if the thermostat has reported it at all, and otherwise the latest.
 */
export const setPoints = {
  /** Steps the only set point of a zone, or the one of its two that `method` names. */
  setPointUp(this: HvacSvc, room: string, method?: SetPointMethod): void {
    step(this, room, 'up', method)
  },

  setPointDown(this: HvacSvc, room: string, method?: SetPointMethod): void {
    step(this, room, 'down', method)
  },

  /** Takes the set points from a status of one of the zone's thermostats. */
  reportSetPoints(this: HvacSvc, zone: HvacZone, data: CanData): void {
    const { stepped } = zone
    if (this.services.choices.isOutdated(zone.statuses)) return
    if (!stepped) {
      keepSetPoints(zone, data)
      this.showSetPoints(zone)
      return
    }
    const { answered, method, reported } = stepped
    const isAnswer = Number(this.setPointIn(data, method)) === Number(zone.statuses[fields[method]])
    if (isAnswer) answered.add(data[0])
    if (isAnswer || !answered.has(data[0])) reported.set(data[0], data)
  },

  /** Shows the reported set points in the unit in use. */
  showSetPoints(this: HvacSvc, zone: HvacZone): void {
    const { mirrorTempZone = '', setTempCan, setTempZone, statuses, tempCan } = zone
    if (tempCan) {
      statuses.coolTempSetPoint = this.setPointIn(tempCan, 'cool')
      statuses.heatTempSetPoint = this.setPointIn(tempCan, 'heat')
    }
    const shown = setTempZone === undefined ? tempCan : setTempCan
    if (!shown) return
    const mirrored = this.climateZones[mirrorTempZone]?.statuses.tempSetPoint
    statuses.tempSetPoint = mirrored ?? this.setPointIn(shown, shownMethod(zone)) ?? '--'
  },

  /** A set point of a status in the unit in use; undefined where it has none. */
  setPointIn(this: HvacSvc, data: CanData, method: SetPointMethod): number | string | undefined {
    const place = places[method]
    if (countAt(data, place) === undefined) return undefined
    const value = Utilities.roundHalf(HvacUtilities.hexToTemp(data[place + 1], data[place], this.tempUnits))
    return this.tempUnits === 'Celsius' ? value.toFixed(1) : value
  },
}

/** Zones may step each other; `done` has those that this touch has stepped. */
function step(hvacSvc: HvacSvc, room: string, direction: Direction, asked?: SetPointMethod, done: string[] = []): void {
  const { climateZones, services, tempUnits } = hvacSvc
  const zone = climateZones[room]
  if (!zone || done.includes(room)) return
  const method = zone.coolable ? (asked ?? 'cool') : 'heat'
  const current = zone.statuses[asked ? fields[method] : 'tempSetPoint'] ?? '--'
  if (current === '--' || isAtLimit(hvacSvc, zone, direction, current)) return
  const next = HvacUtilities.findNextSetpointNumber(current, direction, tempUnits)
  showStep(hvacSvc, zone, method, next)
  if (!asked || method === shownMethod(zone)) zone.statuses.tempSetPoint = next

  const configured = zone.canMessages?.[direction === 'up' ? 'setPointUp' : 'setPointDown']
  if (configured) {
    services.dgnSvc.canHandler(configured)
    return
  }
  const { secondSetPoint, secondSetPointCondition } = zone
  if (secondSetPoint && holds(services, room, secondSetPointCondition)) {
    step(hvacSvc, secondSetPoint, direction, undefined, [...done, room])
  }
  for (const instance of [zone.zone, zone.altZone]) {
    if (instance === undefined) continue
    services.SocketSvc.sendCAN(HvacUtilities.formatSetpointMessage(Number(instance), direction, method, tempUnits))
  }
}

function isAtLimit({ tempUnits }: HvacSvc, zone: HvacZone, direction: Direction, current: number | string): boolean {
  return direction === 'up'
    ? HvacUtilities.atMaxSetPoint(zone.stopTempMax, current, tempUnits)
    : HvacUtilities.atMinSetPoint(zone.stopTempMin, current, tempUnits)
}

/** Shows the new set point, and waits for the thermostat to report it. */
function showStep(hvacSvc: HvacSvc, zone: HvacZone, method: SetPointMethod, value: number | string): void {
  hvacSvc.services.choices.choose(zone.statuses, { [fields[method]]: value })
  zone.stepped?.answer.stop()
  const answer = hvacSvc.services.coachTimers.after(ANSWER_TIME, () => {
    const { reported = [] } = zone.stepped ?? {}
    zone.stepped = undefined
    for (const [, data] of reported) hvacSvc.reportSetPoints(zone, data)
  })
  zone.stepped = { method, reported: new Map(), answered: new Set(), answer }
}

/** The one that a zone with a single set point shows. */
function shownMethod({ coolable, setPoint }: HvacZone): SetPointMethod {
  return coolable || setPoint === 'cool' ? 'cool' : 'heat'
}

function keepSetPoints(zone: HvacZone, data: CanData): void {
  const isShown = isSame(zone.setTempZone, data[0])
  if (isShown) zone.setTempCan = withKnownSetPoints(data, zone.setTempCan)
  if (!isShown || isSame(zone.zone, data[0])) zone.tempCan = withKnownSetPoints(data, zone.tempCan)
}

/** A status may leave out a set point; the last one then stays. */
function withKnownSetPoints(data: CanData, before: CanData = data): CanData {
  const known = [...data]
  for (const place of Object.values(places)) {
    if (countAt(data, place) === undefined) known.splice(place, 2, before[place], before[place + 1])
  }
  return known
}
