import type { FloorHeatPeriod, FloorHeatZone } from '../../../classes/Hvac/HvacZone'
import type { Services } from '../../services'
import type { Told } from './circuitValues'

/** How a variable that tells of a heated floor is read, by its type without "hvac". */
export const floorReaders: Record<string, (floor: FloorHeatZone, told: Told, services: Services) => void> = {
  floorheatpower(floor, { state }, { choices }) {
    choices.report(floor, { state })
  },

  /** A level, or the set temperature of a floor that has a thermostat. */
  floorheatsetpoint(floor, { value }, { choices }) {
    const isLevel = floor.components.setpoint === 'num'
    floor.waitingForNewMessage = false
    const state = value > 0 && !(isLevel && value > 100)
    const off = isLevel ? 'OFF' : 0
    choices.report(floor, { state, temp: state ? Math.min(value, floor.max ?? value) : off })
  },

  floorheatschedule: readSchedule,
}

const scheduleModes: Record<number, string> = { 1: 'manual', 2: 'schedule' }

/** What is read of a period of the schedule. */
const periodReaders: Record<string, (period: FloorHeatPeriod, told: Told, services: Services) => void> = {
  temp(period, { value }) {
    period.temp = value
  },

  starttime(period, { data }, { dgnSvc, floorHeatCtr }) {
    period.startTime = dgnSvc.formatTimeToTwelveHours(dgnSvc.hexIntoTime(data), 5)
    floorHeatCtr.timeTold(period)
  },

  endtime(period, { data }, { dgnSvc, floorHeatCtr }) {
    period.endTime = dgnSvc.formatTimeToTwelveHours(dgnSvc.hexIntoTime(data), 5)
    floorHeatCtr.timeTold(period)
  },

  enable(period, { data, state }) {
    period.enabled = state
    period.active = data[6] === 1
  },
}

/** "frontDayStartTime" is the start time of the period "day" in the room "front". */
function readSchedule(floor: FloorHeatZone, told: Told, services: Services): void {
  const { room, value, variable } = told
  const { schedule } = floor
  const time = String(variable.time ?? '')
  const field = [room, time].reduce(
    (name, part) => name.replace(part.toLowerCase(), ''),
    variable.refName.toLowerCase(),
  )
  const period = schedule?.timeOfDay?.[time]
  if (schedule && field === 'mode') {
    schedule.mode = scheduleModes[value] ?? 'off'
    const state = schedule.mode === 'manual'
    if (schedule.mode !== 'schedule') services.choices.report(floor, { state })
  } else if (period) {
    periodReaders[field]?.(period, told, services)
  } else {
    console.error('There is an error with floorHeat schedule mode')
  }
  if (period) period.waitingForNewMessage = false
}
