import type { CvCircuit } from '../../../common/circuit'
import type { HvacSvc } from './hvacSvc'

/** The rooms that are shown at each value of a variable. The others in it are not. */
type RoomsByValue = Record<string, string | string[]>

/** A variable that says which rooms the home screen shows. */
interface ThermostatOption extends CvCircuit {
  thermostatsWhileEnabled?: string[]
  thermostatsWhileDisabled?: string[]
  /** Rooms that are shown while it is on, and those that are shown while it is off. */
  add?: string[]
  remove?: string[]
}

/** A variable that says which rooms have a climate key. */
interface ButtonOption extends CvCircuit {
  roomsWhileEnabled?: string[]
  roomsWhileDisabled?: string[]
  addRoom?: string[]
  removeRoom?: string[]
  multiRoomOpt?: RoomsByValue
  /** These come before the rooms that the coach has anyway. */
  rooms?: RoomsByValue
  homeThermostats?: RoomsByValue
  /** The room that comes on view at each value. */
  activeZone?: Record<string, string>
  /** The value that it had before. */
  formerValue?: number
  /** False if its rooms have no place on the home screen. */
  homeThermostat?: boolean
}

interface Change {
  shown: string[]
  hidden: string[]
}

export function chooseThermostats(hvacSvc: HvacSvc, variable: CvCircuit, state: boolean): void {
  const { thermostatsWhileEnabled, thermostatsWhileDisabled, add, remove } = variable as ThermostatOption
  const list = state ? thermostatsWhileEnabled : thermostatsWhileDisabled
  if (list) hvacSvc.thermostats = list
  else arrange(hvacSvc.thermostats, changeBy(state, add, remove) ?? changeOf(variable, state), 'behind')
}

export function chooseButtons(hvacSvc: HvacSvc, variable: CvCircuit, state: boolean, value: number): void {
  const option = variable as ButtonOption
  const { activeZone = {}, addRoom, homeThermostat, homeThermostats, multiRoomOpt, removeRoom, rooms } = option
  const list = state ? option.roomsWhileEnabled : option.roomsWhileDisabled
  if (list) {
    hvacSvc.hvacButtons = list
  } else if (rooms) {
    arrange(hvacSvc.hvacButtons, changeAt(value, rooms), 'before')
    arrange(hvacSvc.thermostats, changeAt(value, homeThermostats), 'before')
  } else {
    const change = changeBy(state, addRoom, removeRoom) ?? changeAt(value, multiRoomOpt) ?? changeOf(variable, state)
    arrange(hvacSvc.hvacButtons, change, 'behind')
    arrange(hvacSvc.thermostats, homeThermostat === false ? { ...change, shown: [] } : change, 'behind')
  }
  // Only told again, it leaves the room on view that the owner has chosen since.
  if (value !== option.formerValue) hvacSvc.currentHvacZone = activeZone[value] ?? hvacSvc.currentHvacZone
  option.formerValue = value
  keepOneOnView(hvacSvc)
}

function keepOneOnView(hvacSvc: HvacSvc): void {
  const { currentHvacZone, hvacButtons } = hvacSvc
  if (!hvacButtons) return
  hvacSvc.singleZone = hvacButtons.length <= 1
  // The vent fans are on view in place of a room.
  if (currentHvacZone !== 'fans' && !hvacButtons.includes(currentHvacZone)) {
    hvacSvc.currentHvacZone = hvacButtons[0] ?? currentHvacZone
  }
}

/** One list while it is on, the other while it is off. */
function changeBy(state: boolean, whileOn?: string[], whileOff?: string[]): Change | undefined {
  if (!whileOn || !whileOff) return undefined
  return state ? { shown: whileOn, hidden: whileOff } : { shown: whileOff, hidden: whileOn }
}

/** A value that has no rooms changes nothing. */
function changeAt(value: number, rooms: RoomsByValue = {}): Change | undefined {
  if (!Object.hasOwn(rooms, value)) return undefined
  const shown = [rooms[value]].flat()
  const all = Object.values(rooms).flat()
  return { shown, hidden: all.filter(room => !shown.includes(room)) }
}

function changeOf({ room }: CvCircuit, state: boolean): Change {
  const rooms = room ? [room] : []
  return state ? { shown: rooms, hidden: [] } : { shown: [], hidden: rooms }
}

/** A list may serve for the keys and for the home screen at once, so it stays the same one. */
function arrange(list: string[] | undefined, change: Change | undefined, place: 'before' | 'behind'): void {
  if (!list || !change) return
  const missing = change.shown.filter(room => !list.includes(room))
  const others = list.filter(room => !change.hidden.includes(room))
  list.splice(0, list.length, ...(place === 'before' ? [...missing, ...others] : [...others, ...missing]))
}
