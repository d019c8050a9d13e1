/** Frozen records, and what gives each its fields back. */
const frozen = new WeakMap<object, () => void>()

/** Lets everything that is written to a record pass without effect, until it is unfrozen. */
export function freeze(record: object): void {
  if (frozen.has(record)) return
  const fields = Object.getOwnPropertyDescriptors(record)
  const prototype = Object.getPrototypeOf(record)
  for (const [name, { value }] of Object.entries(fields)) {
    Object.defineProperty(record, name, { get: () => value, set() {} })
  }
  // A field that the record lacks would be looked for, and so written, here.
  Object.setPrototypeOf(record, new Proxy(prototype ?? {}, { set: () => true }))
  frozen.set(record, () => {
    Object.setPrototypeOf(record, prototype)
    Object.defineProperties(record, fields)
  })
}

export function thaw(record: object): void {
  frozen.get(record)?.()
  frozen.delete(record)
}
