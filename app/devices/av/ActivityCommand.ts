import { isRecord } from '../../../common/records'

/** What a command of an activity is for. */
export enum commandTypeEnum {
  GatherInfo,
  Condition,
  Action,
  Respond,
}

/** What a callback gets, by the names of its parameters; a bare value is for one that asks for "0". */
export type Mapping = unknown

// biome-ignore lint/suspicious/noExplicitAny: each callback has parameters of its own
export type Callback = (...args: any[]) => unknown

/** A function of an activity, which gets its arguments by the names of its parameters. */
export class ActivityCommand {
  type: number

  constructor(
    type: keyof typeof commandTypeEnum,
    readonly func: Callback,
    /** What it gets where no mapping has a better value: one value or a list. "${room}" in a text is filled in. */
    readonly args?: unknown,
    readonly scope?: unknown,
    /** To be given in code that is minified, which renames parameters. */
    readonly argNames = parametersOf(func),
  ) {
    this.type = commandTypeEnum[type]
  }

  run(mappings: readonly Mapping[] = []): unknown {
    const defaults = [this.args ?? []].flat()
    if (mappings.length === 0) return this.func.apply(this.scope, defaults)
    const entries = mappings.flatMap(mapping => Object.entries(isRecord(mapping) ? mapping : [mapping]))
    const count = Math.max(this.argNames.length, defaults.length)
    const args = Array.from({ length: count }, (_, i) => argument(this.argNames[i], defaults[i], entries))
    return this.func.apply(this.scope, args)
  }
}

/** Of all that the mappings have for a parameter, the last counts. */
function argument(name: string | undefined, usual: unknown, entries: [string, unknown][]): unknown {
  return entries.reduce<unknown>((found, [key, value]) => {
    const pair = isRecord(value) ? value : {}
    if (key === name) return value
    if (name !== undefined && pair.key === name) return pair.value
    if (typeof usual === 'string') {
      const [place, filling] = usual.includes(`\${${key}}`) ? [key, value] : [pair.key, pair.value]
      return usual.replaceAll(`\${${place}}`, () => String(filling))
    }
    return usual ?? found
  }, undefined)
}

const textsAndComments = /\/\*[\s\S]*?\*\/|\/\/.*|(['"`])(?:\\[\s\S]|(?!\1)[^\\])*\1/g

/** The names of a function's parameters, without what they are by default: "room" for "_room_ = 1". */
function parametersOf(func: Callback): string[] {
  const source = String(func).replace(textsAndComments, '')
  const [, single] = /^(?:async\s+)?([\w$]+)\s*=>/.exec(source) ?? []
  if (single) return [bare(single)]
  const parameters = ['']
  let depth = 0
  for (const character of source.slice(source.indexOf('('))) {
    if (')]}'.includes(character)) depth--
    if (depth === 0 && character === ')') break
    if (depth === 1 && character === ',') parameters.push('')
    else if (depth > 0) parameters[parameters.length - 1] += character
    if ('([{'.includes(character)) depth++
  }
  return parameters.map(bare).filter(Boolean)
}

const bare = (parameter: string) =>
  parameter
    .replace(/=[\s\S]*/, '')
    .trim()
    .replace(/^_(.*)_$/, '$1')
