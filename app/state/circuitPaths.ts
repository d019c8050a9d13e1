import { closedNames } from '../../common/records'
import { readMember } from '../rvc/expression'
import type { Services } from '../services'
import type { BackendSvc } from './backendSvc'
import { isObject, writeField } from './fields'

/** The services at which a path may start, by the names that expressions have for them. */
const roots = new Map<string, keyof Services>([
  ['$rootScope', 'RootState'],
  ['SocketSvc', 'SocketSvc'],
  ['powerSvc', 'powerSvc'],
  ['dgnSvc', 'dgnSvc'],
  ['hvacSvc', 'hvacSvc'],
  ['messageCenterSvc', 'messageCenterSvc'],
  ['tankSvc', 'tankSvc'],
  ['exteriorSvc', 'exteriorSvc'],
  ['shadeSvc', 'shadeSvc'],
  ['seatingSvc', 'seatingSvc'],
  ['radioSvc', 'radioSvc'],
  ['ventFanSvc', 'ventFanSvc'],
  ['service', 'backendSvc'],
])

export const circuitPaths = {
  /**
   * What a dotted path leads to: "ceiling" is a circuit, "ceiling.name" a field of it, "service.views" one of a service.
   *
   * A step with a "=" searches for a record by one of its fields: "dgnSvc.slides.type=slide". In a list any step but a
   * position does, by refName: "dgnSvc.slides.frontSlide". With `setup`, what is missing on the way is made.
   */
  getCircuit(this: BackendSvc, path: string, setup = false): unknown {
    const steps = path.split('.')
    if (steps.some(step => closedNames.has(step.split('=')[0]))) return undefined
    const root = roots.get(steps[0])
    let place: unknown = root ? this.services[root] : this.services.RootState.circuits
    for (const step of root ? steps.slice(1) : steps) {
      const isSearch = step.includes('=') || (Array.isArray(place) && !Object.hasOwn(place, step))
      place = isSearch ? search(place, step, setup) : enter(place, step, setup)
    }
    return place
  },
}

function enter(place: unknown, name: string, setup: boolean): unknown {
  if (!isObject(place)) return undefined
  if (setup && readMember(place, name) === undefined) writeField(place, name, {})
  return readMember(place, name)
}

/** Where nothing is found, the next step goes on from the same place. */
function search(place: unknown, step: string, setup: boolean): unknown {
  if (!isObject(place)) return place
  const [field, value] = step.includes('=') ? step.split('=') : ['', step]
  const name = field || 'refName'
  const entries = Object.keys(place).map(key => readMember(place, key))
  const records = entries.filter(isObject)
  // "bedSlide" is that slide, and not "smallbedSlide" before it.
  const found =
    records.find(record => readMember(record, name) === value) ??
    records.find(record => matches(readMember(record, name), value))
  if (found || !setup || !Array.isArray(place)) return found ?? place
  const added = { [name]: value }
  place.push(added)
  return added
}

/** More than two repetitions, a repeated group or many alternatives: the search for such a pattern could take for ever. */
const endless = /([*+?{][^*+?{]*){3}|\)[*+?{]|(\|[^|]*){9}/

/** With two repetitions it takes long in a longer text than any name is. */
const LONGEST = 200

/** Whether a text fits the sought one as a pattern; what is no pattern is sought as it stands. */
function matches(text: unknown, sought: string): boolean {
  if (typeof text !== 'string') return false
  if (text.length > LONGEST || endless.test(sought)) return text.includes(sought)
  try {
    return new RegExp(sought).test(text)
  } catch {
    return text.includes(sought)
  }
}
