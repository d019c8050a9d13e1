import type { Circuit } from '../../common/circuit'

/** Makes a short name of the name of a circuit, with the help of its refName. */
type Shorten = (name: string, refName: string) => string

const shortNames = new Map<Circuit['type'], Shorten>([
  ['light', shortenLight],
  ['lightUtility', shortenLight],
  ['fan', shortenFan],
  ['lift', shortenLift],
  ['tvLift', shortenLift],
  ['awning', shortenMachinery],
  ['machine', shortenMachinery],
  ['slide', shortenMachinery],
])

/** The name of a circuit for a list of many: "Galley<br>Lights" is "Galley Lts". One without a name has its refName. */
export function processCircuitStatus({ diagName, refName, name = refName, type }: Circuit): string {
  if (diagName) return String(diagName).replace('<br>', ' ')
  return shortNames.get(type)?.(name, refName) ?? name
}

function shortenLight(name: string): string {
  if (!name.includes('Light')) return `${name.replace('<br>', ' ')} Lt`
  if (name.includes('<br>')) return name.replace('<br>Light', ' Lt')
  return name.replace('Light', 'Lt')
}

function shortenFan(name: string): string {
  const line = name.replace('<br>', ' ')
  return line.includes('Fan') ? line : `${line} Fan`
}

function shortenLift(name: string, refName: string): string {
  if (refName.includes('Up') && /UP|Up/.test(name)) return name.includes('UP') ? name : name.replace('Up', 'UP')
  if (refName.includes('Down') && !name.includes('DN')) return name.replace('Down', 'DN')
  return name
}

function shortenMachinery(name: string, refName: string): string {
  for (const [direction, short] of [
    ['Extend', 'EXT'],
    ['Retract', 'RET'],
  ]) {
    if (name.includes(direction)) return name.replace(direction, short)
    if (refName.includes(direction)) return name + short
  }
  return name
}
