/** Names that no configuration reads or writes: they lead from data to code, or from one service to all others. */
export const closedNames: ReadonlySet<unknown> = new Set(['constructor', 'prototype', '__proto__', 'services'])

/** Whether a configuration may give something this name. */
export function isName(name: unknown): name is string {
  return typeof name === 'string' && name !== '' && !closedNames.has(name)
}

/** A record under names that a configuration chose. It has no prototype that such a name could reach. */
export function registry<T>(): Record<string, T> {
  return Object.create(null)
}

/** Whether a configured value means yes. Its rules write numbers and texts as well: 1, "true", and "false" for no. */
export function isYes(value: unknown): boolean {
  return typeof value === 'string' ? !/^\s*(false|0)?\s*$/i.test(value) : Boolean(value)
}

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

/** The records that stand in a configured one, by their names. Whatever else is there is left out. */
export function recordsIn<T extends object>(table: Record<string, T> | undefined): Record<string, T> {
  return Object.fromEntries(Object.entries(table ?? {}).filter(([name, entry]) => isName(name) && isRecord(entry)))
}

/** What a record has under a name that was put together or comes from a configuration. */
export function fieldOf<T>(table: Record<string, T>, name: string): T | undefined
export function fieldOf(record: object, name: string): unknown
export function fieldOf(record: object, name: string): unknown {
  return Object.hasOwn(record, name) ? record[name as keyof typeof record] : undefined
}
