import type { Circuit } from '../../common/circuit'
import { processCircuitStatus } from '../screens/circuitNames'

/** The words that make a button of a refName, the first that it holds counting: "seatUp" moves the "seat". */
const directions = [
  'Up',
  'Down',
  'Toggle',
  'Forward',
  'Backward',
  'Reverse',
  'Raise',
  'Lower',
  'Open',
  'Close',
  'Recline',
  'Incline',
  'Stop',
  'Left',
  'Right',
  'Ext',
  'Ret',
]
/** The buttons that differ only by such a word are disabled together. */
const switchingWords = ['Up', 'Down', 'Forward', 'Backward', 'Reverse', 'Toggle', 'Raise', 'Lower']

export function directionOf(refName: string): string | undefined {
  return directions.find(word => refName.includes(word))
}

/** "slideUp" without its "Up". Of several such words the last one goes. */
export function withoutSwitchingWord(refName: string): string {
  const word = switchingWords.findLast(word => refName.includes(word))
  return word ? without(refName, word) : refName
}

/** Lets a circuit stand for all that its button belongs to, by its name. Diagnostics go on calling it by its own. */
export function standFor(circuit: Circuit, name: string | undefined): void {
  circuit.diagName ||= processCircuitStatus(circuit)
  circuit.name = name
}

/** The text without the first occurrence of each word, one word after the other. */
export function without(text: string, ...words: string[]): string {
  return words.reduce((rest, word) => rest.replace(word, ''), text)
}
