import { closedNames } from '../rvc/expression'

/** A record under names that a configuration chose. It has no prototype that such a name could reach. */
export function registry<T>(): Record<string, T> {
  return Object.create(null)
}

/** Whether a configuration may give something this name. */
export function isName(name: unknown): name is string {
  return typeof name === 'string' && name !== '' && !closedNames.has(name)
}

/** The text without the first occurrence of each word, one word after the other. */
export function without(text: string, ...words: string[]): string {
  return words.reduce((rest, word) => rest.replace(word, ''), text)
}
