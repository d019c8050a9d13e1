/*
 * Turns one section of the bundled configuration, keyed by circuit number, into a list with
 * lower-case spoken names.
 */
import config from '../../app/json/config.json'

/** One circuit of the coach's configuration. */
export interface Circuit {
  number: number
  refName: string
  type?: string
  /** As people call it: "front ceiling". */
  name: string
  /**
   * False where the configuration leaves it out.
   */
  dimmable: boolean
}

interface Configured {
  refName: string
  name: string
  type?: string
  room?: string
  dimmable?: boolean
}

export function circuitsOf(section: keyof typeof config.circuits): Circuit[] {
  const circuits: Record<string, Configured> = config.circuits[section].circuits
  // A key must be wholly numeric: "12a" would become NaN. Without a room, trimming removes the
  // space left before the name.
  return Object.entries(circuits).map(([number, { refName, name, type, room = '', dimmable = false }]) => ({
    number: Number(number),
    refName,
    type,
    name: `${room} ${name.replace('<br>', ' ')}`.trim().toLowerCase(),
    dimmable,
  }))
}
