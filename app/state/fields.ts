import { closedNames } from '../../common/records'
import { Service } from '../core/Service'
import { readMember } from '../rvc/expression'

/**
 * Writes a field that a configuration names, and returns what puts the old one back.
 *
 * It never takes the place of an operation or of a setting of the build, nor in a service that of a record by a value.
 */
export function writeField(record: object, name: string, value: unknown): () => void {
  const owner = ownerOf(record, name)
  if (isFixed(owner, name, value)) {
    console.error(`A configuration cannot change ${name}`)
    return () => {}
  }
  const before = Object.getOwnPropertyDescriptor(owner, name)
  owner[name] = value
  return () => {
    if (before) Object.defineProperty(owner, name, before)
    else delete owner[name]
  }
}

/** What RootState has no field for is in its `named`. */
function ownerOf(record: object, name: string): Record<string, unknown> {
  const isNamed = record instanceof Service && 'named' in record && !(name in record)
  return (isNamed ? record.named : record) as Record<string, unknown>
}

function isFixed(owner: Record<string, unknown>, name: string, value: unknown): boolean {
  if (closedNames.has(name) || (name in owner && !Object.hasOwn(owner, name))) return true
  const current = owner[name]
  if (typeof current === 'function') return true
  return owner instanceof Service && (name in owner.services.build || (isObject(current) && !isObject(value)))
}

/** What a table of a service has under a name that a configuration chose. */
export function entryOf<T>(table: Record<string, T>, name: string): T | undefined {
  return readMember(table, name) as T | undefined
}

/** A record, a list or a device. */
export function isObject(value: unknown): value is object {
  return typeof value === 'object' && value !== null
}
