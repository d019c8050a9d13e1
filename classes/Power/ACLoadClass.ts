import type { Circuit } from '../../common/circuit'

declare module '../../common/circuit' {
  interface Circuit {
    /** The energy management has switched it off for now. */
    shed?: unknown
    noShed?: unknown
    unpoweredText?: string
    unpoweredOn?: boolean
    emsLoads?: unknown
    shedMessage?: unknown
    shedMessageOverride?: unknown
    altCommand?: unknown
    canState?: number
  }
}

/** A load that the energy management may switch off when there is too little AC power. */
export class ACLoadClass implements Circuit {
  refName = ''
  name = ''
  type: Circuit['type'] = 'error'
  /** Its place on the page of the energy management, the lowest first. */
  priority = 100
  /** Its instance in status messages. */
  circuit?: number
  state: unknown = false
  hide = false
  room?: string
  /** The room that it serves, and its name with a place for that of the room. */
  targetRoom?: string
  dynamicName?: string
  dynamicNameDisplay?: string
  /** It is off for want of power, and comes back by itself. */
  shed?: boolean
  /** It is never shown as shed. */
  noShed?: boolean
  /** What is said of it in place of "Shed" while the coach has neither shore power nor generator, and that this is so. */
  unpoweredText?: string
  unpoweredOn?: boolean

  /** Takes over all that is configured. */
  constructor(load: Circuit) {
    Object.assign(this, load)
    this.name = String(load.name ?? '').replace(' (AC LOAD)', '')
    this.type = load.type || 'error'
    this.priority = Number(load.priority) || 100
  }
}
