/** A copy that shares nothing with the value: its JSON form, so without operations and as plain records. */
export function unfreeze<T>(value: T): T {
  return value === undefined ? value : JSON.parse(JSON.stringify(value))
}
