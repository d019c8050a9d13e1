import type { CvCircuit, Override } from '../../common/circuit'
import { closedNames, isRecord } from '../../common/records'
import { readMember } from '../rvc/expression'
import type { BackendSvc } from './backendSvc'
import { counts } from './conditions'
import { writeField } from './fields'

/** The mark on an overridden target: `overriddenInfo`, or for its field `hide` alone "overriddenInfo.hide". */
export interface OverriddenInfo {
  isOverridden: true
  overriddenBy: CvCircuit
  overridden: Override
  priority?: number
  /** Puts the target's own values back. */
  undo: () => void
}

/** The fields of an override that are not for its target. */
const notForTarget = new Set<unknown>([...closedNames, 'destRefName', '_setupCircuit'])

export const overrides = {
  /** Undoes them all, the latest first: the configuration that has them is about to be replaced. */
  endOverrides(this: BackendSvc): void {
    for (const { undo } of [...this.activeOverrides].reverse()) undo()
  },
}

/** Applies the overrides of a variable that went on, or undoes them. One that this causes has its turn afterwards. */
export function overrideCircuits(service: BackendSvc, variable: CvCircuit, state: boolean): void {
  const { awaitedOverrides } = service
  awaitedOverrides.push(() => overrideInTurn(service, variable, state))
  // Those that were there before run already.
  if (awaitedOverrides.length > 1) return
  for (; awaitedOverrides.length > 0; awaitedOverrides.shift()) {
    try {
      awaitedOverrides[0]()
    } catch (error) {
      console.error(error)
    }
  }
}

function overrideInTurn(service: BackendSvc, variable: CvCircuit, state: boolean): void {
  const { hide, override = [] } = variable
  if (state && (hide || !counts(service.services, variable))) return
  const entries = [override].flat()
  // The last one first, since two may concern the same field.
  if (!state) entries.reverse()
  for (const entry of entries) {
    const { destRefName, _setupCircuit } = entry
    const target = service.getCircuit(String(destRefName), _setupCircuit)
    if (!isRecord(target)) {
      console.error(`Could not find circuit ${destRefName} to override. Please check the override destRefName syntax.`)
    } else if (state) {
      applyOverride(service, variable, entry, target)
    } else {
      undoOverride(service, variable, entry, target)
    }
  }
}

function applyOverride(
  service: BackendSvc,
  variable: CvCircuit,
  entry: Override,
  target: Record<string, unknown>,
): void {
  const { activeOverrides, services } = service
  const { priority } = entry
  const mark = markOf(entry)
  const present = target[mark] as OverriddenInfo | undefined
  if (present && isSingle(entry)) {
    writeField(target, entry._key, present.overridden._value)
    return
  }
  if (present) {
    if ((priority ?? Infinity) >= (present.priority ?? Infinity)) return
    overrideInTurn(service, present.overriddenBy, false)
  }
  const undos = valuesOf(entry, target).map(([name, value]) => writeField(target, name, value))
  const info: OverriddenInfo = {
    isOverridden: true,
    overriddenBy: variable,
    overridden: entry,
    priority,
    undo() {
      activeOverrides.delete(info)
      delete target[mark]
      for (const undo of undos) undo()
    },
  }
  // Not enumerable: the mark is no value of the target.
  Object.defineProperty(target, mark, { value: info, configurable: true })
  activeOverrides.add(info)
  services.RootState.recalculateNav()
}

/** Only the variable that made an override undoes it. It may come in another record of the same name. */
function undoOverride(
  { services }: BackendSvc,
  { refName }: CvCircuit,
  entry: Override,
  target: Record<string, unknown>,
): void {
  const present = target[markOf(entry)] as OverriddenInfo | undefined
  if (present?.overriddenBy.refName !== refName) return
  present.undo()
  services.RootState.recalculateNav()
}

function isSingle(entry: Override): entry is Override & { _key: string } {
  return entry._key !== undefined && entry._value !== undefined
}

function markOf(entry: Override): string {
  return isSingle(entry) ? `overriddenInfo.${entry._key}` : 'overriddenInfo'
}

/** What an override gives its target, by field. */
function valuesOf(entry: Override, target: object): [string, unknown][] {
  if (isSingle(entry)) return [[entry._key, entry._value]]
  return fieldsOf(entry).map(([name, value]) => [name, laidOver(readMember(target, name), value)])
}

/** A configured value over the present one: records are merged, anything else takes its place. */
function laidOver(present: unknown, value: unknown): unknown {
  if (Array.isArray(value)) return [...value]
  if (typeof value !== 'object') return value
  const record: Record<string, unknown> = isRecord(present) ? { ...present } : {}
  for (const [name, member] of fieldsOf(value ?? {})) record[name] = laidOver(record[name], member)
  return record
}

function fieldsOf(record: object): [string, unknown][] {
  return Object.entries(record).filter(([name]) => !notForTarget.has(name))
}
