import { Utilities } from '../../common/Utilities'
import type { RoomRecord } from '../config/CoachConfig'

/** "Living room"; the empty text for an absent one. */
export const capitalize = Utilities.capitalizeString

/** "House battery"; unlike `capitalize` it leaves the rest of the text as it is. */
export const upperFirst = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)

const smallWords = new Set(
  'a and the for nor but yet so at around by after along from of on to with without'.split(' '),
)

/**
 * A name of the configuration as the screens show it: front_bedroom is "Front Bedroom".
 *
 * One with a capital letter of its own keeps its letters. In records it is the `displayName` that is changed, in place.
 */
export function initialCaps<T>(value: T): T
export function initialCaps(value: unknown): unknown {
  if (typeof value === 'string') return titleOf(value)
  if (Array.isArray(value)) return value.map(initialCaps)
  if (isNamed(value)) value.displayName = titleOf(value.displayName)
  return value
}

function isNamed(value: unknown): value is { displayName: string } {
  return typeof (value as { displayName?: unknown } | null | undefined)?.displayName === 'string'
}

function titleOf(name: string): string {
  const text = name.replaceAll('_', ' ').trim()
  if (/\p{Lu}/u.test(text)) return text
  const words = text.split(' ')
  return words.map(word => (smallWords.has(word) ? word : upperFirst(word))).join(' ')
}

/** Leaves out whatever has `hide` set, at any depth of a list. A list without such records comes back itself. */
export function hide<T>(list: T[]): T[]
export function hide<T>(value: T): T | undefined
export function hide(value: unknown): unknown {
  if (!Array.isArray(value)) return isHidden(value) ? undefined : value
  if (!holdsHidden(value)) return value
  return value.map(entry => hide(entry)).filter(entry => entry !== undefined && entry !== null)
}

function isHidden(value: unknown): boolean {
  return (value as { hide?: unknown } | null | undefined)?.hide === true
}

function holdsHidden(list: unknown[]): boolean {
  return list.some(entry => (Array.isArray(entry) ? holdsHidden(entry) : isHidden(entry)))
}

type ConfiguredRoom = string | Partial<RoomRecord>

/**
 * The complete records of rooms that a configuration lists by name or by a partly filled record.
 *
 * Records are completed in place; a list of nothing else comes back itself.
 */
export function expandRoomArray(rooms: ConfiguredRoom[]): RoomRecord[]
export function expandRoomArray(rooms: ConfiguredRoom[] | undefined): RoomRecord[] | undefined
export function expandRoomArray(rooms: ConfiguredRoom[] | undefined): RoomRecord[] | undefined {
  if (!rooms) return undefined
  if (!Array.isArray(rooms)) throw new Error(`expandRoomArray must be an array for ${rooms}`)
  const records = rooms.map(room => completed(typeof room === 'string' ? { name: room } : room))
  return rooms.some(room => typeof room === 'string') ? records : (rooms as RoomRecord[])
}

function completed(room: Partial<RoomRecord>): RoomRecord {
  room.name ??= room.refName
  room.refName ??= room.name
  room.displayName ??= initialCaps(room.name)
  room.hide ??= false
  return room as RoomRecord
}
