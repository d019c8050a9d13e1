import type { Circuit } from '../../common/circuit'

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
  hide = false;
  [field: string]: unknown

  /** Takes over all that is configured. */
  constructor(load: Circuit) {
    Object.assign(this, load)
    this.name = (load.name ?? '').replace(' (AC LOAD)', '')
    this.type = load.type || 'error'
    this.priority = Number(load.priority) || 100
  }
}
