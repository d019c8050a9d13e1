import type { FloorHeatPeriod, FloorHeatZone } from '../../../classes/Hvac/HvacZone'
import type { CommandList } from '../../../common/can'
import { HvacUtilities } from '../../../common/HvacUtilities'
import type { Timer } from '../../../common/timers'
import { serviceWith } from '../../core/Service'

/** In ms: a floor that has not told its new level by then can be stepped again. */
const ANSWER_TIME = 1500

type Direction = 'up' | 'down'

class CoachState {
  /** The floor whose schedule is being edited. */
  currentFloorHeat: string | undefined
  /** The period whose begin or end was stepped last, until it tells that. */
  steppedTime: FloorHeatPeriod | undefined
}

/** The keys of the heated floors. */
export class FloorHeatCtr extends serviceWith(CoachState) {
  readonly #timeAnswer = this.services.coachTimers.create()
  /** What waits for its new level, each with the end of that. */
  #waiting = new WeakMap<FloorHeatZone | FloorHeatPeriod, Timer>()

  /** The floors that are shown, by name. In a coach that has any options, only its own option hides a floor. */
  get floors(): [name: string, floor: FloorHeatZone][] {
    const { dgnSvc, hvacSvc } = this.services
    const { disableOptions } = dgnSvc
    const hasOptions = Object.keys(disableOptions).length > 0
    return Object.entries(hvacSvc.Hvac.floorHeat?.zones ?? {}).filter(([name, { hide }]) =>
      hasOptions ? disableOptions[`${name}FloorHeat`]?.state !== false : !hide,
    )
  }

  /** Switches a floor over: by the commands of the state that it is in, or of the new one where it has `jurnMode`. */
  btnFloor(floor: FloorHeatZone): void {
    if (!floor.components.powerButton) return
    const { choices, dgnSvc } = this.services
    if (floor.jurnMode) choices.choose(floor, { state: !floor.state })
    dgnSvc.canHandler(floor.state ? floor.on : floor.off)
  }

  /** Goes over to a mode, "manual" or "schedule"; the floor goes off if it is in that mode already. */
  setMode({ off, schedule }: FloorHeatZone, mode: string): void {
    this.services.dgnSvc.canHandler(schedule?.mode === mode ? off : schedule?.canMessages?.[mode])
  }

  /** Steps the level or the temperature of a floor, which is shown at once. */
  step(floor: FloorHeatZone, direction: Direction): void {
    const { choices, dgnSvc, hvacSvc } = this.services
    const isLevel = floor.components.setpoint === 'num'
    const stepping = direction === 'up' ? floor.setUp : floor.setDown
    const commands = isLevel ? levelStep(floor, direction) : stepping
    if (!commands) return
    if (isLevel) this.#wait(floor)
    if (commands !== stepping) {
      choices.choose(floor, { state: direction === 'up' })
    } else if (!Number.isNaN(Number(floor.temp))) {
      const unit = isLevel ? 'Fahrenheit' : hvacSvc.tempUnits
      choices.choose(floor, { temp: HvacUtilities.findNextSetpointNumber(floor.temp ?? 0, direction, unit) })
    }
    dgnSvc.canHandler(commands)
  }

  /** Steps the level of a period in the schedule that is being edited. */
  stepPeriod(floor: FloorHeatZone, period: FloorHeatPeriod, direction: Direction): void {
    const level = Number(period.temp)
    const isAtEnd = direction === 'up' ? level >= (floor.max ?? Infinity) : level <= 1
    if (period.waitingForNewMessage || isAtEnd) return
    this.#wait(period)
    this.services.dgnSvc.canHandler(period.canMessages?.[direction === 'up' ? 'tempUp' : 'tempDown'])
  }

  /** Steps the begin or the end of a period, by its commands such as "endTimeUp". */
  stepTime(period: FloorHeatPeriod, commands: string): void {
    this.steppedTime = period
    this.#timeAnswer.after(ANSWER_TIME, () => this.timeTold(period))
    this.services.dgnSvc.canHandler(period.canMessages?.[commands])
  }

  timeTold(period: FloorHeatPeriod): void {
    if (this.steppedTime === period) this.steppedTime = undefined
  }

  /** Whether a floor is being heated. Some have a load beside the status. */
  showFloorHeatIcon(name: string): boolean {
    const { [`${name}FHStatus`]: status, [`${name}FHDcLoadStatus`]: load } = this.services.RootState.circuits
    return Boolean(status?.state && (!load || load.state))
  }

  #wait(stepped: FloorHeatZone | FloorHeatPeriod): void {
    const timer = this.#waiting.get(stepped) ?? this.services.coachTimers.create()
    this.#waiting.set(stepped, timer)
    stepped.waitingForNewMessage = true
    timer.after(ANSWER_TIME, () => {
      stepped.waitingForNewMessage = false
    })
  }
}

/** Below the first level a floor is off. */
function levelStep(floor: FloorHeatZone, direction: Direction): CommandList | undefined {
  const { max = Infinity, off, on, setDown, setUp, state, temp, waitingForNewMessage } = floor
  const isAtEnd = direction === 'up' ? Number(temp) >= max : temp === 'OFF'
  if (waitingForNewMessage || isAtEnd) return undefined
  if (direction === 'up') return setUp && (state || !on) ? setUp : on
  return setDown && (!off || (state && Number(temp) !== 1)) ? setDown : off
}
