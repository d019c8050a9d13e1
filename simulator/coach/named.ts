/** The one of this name. Where there is none, the console learns which there are. */
export function named<Item extends { name: string }>(kind: string, items: readonly Item[], name: string): Item {
  const found = items.find(item => item.name === name)
  if (!found) throw new Error(`The coach has no ${kind} ${name}, but ${items.map(({ name }) => name).join(', ')}`)
  return found
}
