import type { FilterDefinition, FilterMessage, MessageType } from './FilterDefinition'

/** One message of one circuit, as the module looks it up. */
interface MessageDefinition {
  /** See `FLAGS`; bits 4 to 6 hold the circuit index. */
  flags: number
  dgn: number
  circuit: number
  /** The name of the type that says how it is forwarded. */
  type: string
  /** How many DGNs it covers beyond its own. Above 0, a slot that holds this number follows the definition. */
  dgnRange: number
}

/** A command, and the numbers of the message definitions that answer it. */
interface CommandItem {
  dgn: number
  statuses: number[]
}

export const FLAGS = { dataPage: 0x01, noCircuit: 0x02, anyCircuit: 0x04, extended: 0x08 }

/** What the module forwards without any filter. Only files of version 2 repeat it. */
const nullType: MessageType = {
  type: '__nulltype__',
  txOverLocal: true,
  txOverRemote: true,
  saveToSdCard: false,
  byteMask: '0xFF',
  blackoutPeriodSeconds: 1,
  changesOnlyPeriodSeconds: 2,
  thresholds: [],
}
const nullMessages: FilterMessage[] = ['15FCE', '1FACF'].map(DGN => ({ DGN, circuit: 'dynamic', type: nullType.type }))

/** The types and, by DGN, the messages that a file of the version holds. */
export function contentOf({ Messages, MessageTypes }: FilterDefinition, version: number) {
  const messages = [...Messages]
  const types = [...MessageTypes]
  for (const message of nullMessages) {
    const index = messages.findIndex(({ DGN }) => DGN === message.DGN)
    if (version === 2) messages.splice(index < 0 ? messages.length : index, 1, message)
    else if (index >= 0) messages.splice(index, 1)
  }
  if (version === 2) {
    const index = types.findIndex(({ type }) => type === nullType.type)
    types.splice(index < 0 ? types.length : index, 1, nullType)
  }
  return { messages: messages.sort((a, b) => dgnOf(a) - dgnOf(b)), types }
}

/**
 * The definitions in the order of the file, how many the file's header counts, and the commands by DGN.
 *
 * From version 6 on, the slot behind an extended definition is counted and has a number of its own.
 */
export function numberDefinitions(messages: FilterMessage[], version: number) {
  const definitions: MessageDefinition[] = []
  const commands = new Map<string, Set<number>>()
  let count = 0
  for (const message of messages) {
    const numbers: number[] = []
    for (const definition of definitionsOf(message, version)) {
      definitions.push(definition)
      numbers.push(count++)
      if (version === 6 && definition.dgnRange) count++
    }
    for (const command of message.commandDGNs ?? []) {
      commands.set(command, new Set([...(commands.get(command) ?? []), ...numbers]))
    }
  }
  const items = [...commands].map(([DGN, statuses]): CommandItem => ({ dgn: dgnOf({ DGN }), statuses: [...statuses] }))
  return { definitions, count, commands: items.sort((a, b) => a.dgn - b.dgn) }
}

const dgnOf = ({ DGN }: { DGN: string }) => Number.parseInt(DGN, 16)

function definitionsOf(message: FilterMessage, version: number): MessageDefinition[] {
  const dgn = dgnOf(message)
  const dgnRange = version >= 4 ? dgnRangeOf(message) : 0
  const index = version >= 5 ? circuitIndexOf(message) : 0
  const flags = (dgn >> 16) | (dgnRange ? FLAGS.extended : 0) | (index << 4)
  return circuitsOf(message).map(circuit => ({
    flags: flags | circuit.flag,
    dgn,
    circuit: circuit.number,
    type: message.type,
    dgnRange,
  }))
}

function circuitsOf({ circuit }: FilterMessage): { flag: number; number: number }[] {
  if (Array.isArray(circuit)) return circuit.filter(isCircuitNumber).map(number => ({ flag: 0, number }))
  const name = String(circuit).toLowerCase()
  if (name === 'n/a' || name === '-1') return [{ flag: FLAGS.noCircuit, number: 0 }]
  if (name === 'dynamic' || name === '-2') return [{ flag: FLAGS.anyCircuit, number: 0 }]
  if (isWholeUpTo(255, circuit)) return [{ flag: 0, number: circuit }]
  console.warn(`Invalid circuit: ${circuit}`)
  return []
}

function isCircuitNumber(value: unknown, _index: number, list: unknown[]): value is number {
  const fits = isWholeUpTo(Number.POSITIVE_INFINITY, value)
  if (!fits) console.warn(`Invalid circuit value for a circuit array: ${list}`)
  return fits
}

function dgnRangeOf({ extension }: FilterMessage): number {
  const range = extension?.dgnRange ?? 0
  if (isWholeUpTo(255, range)) return range
  console.warn(`Invalid DGN range for extended message definition: ${range}`)
  return 0
}

function circuitIndexOf({ circuitIndex }: FilterMessage): number {
  if (circuitIndex === undefined) return 0
  const fits = isWholeUpTo(7, circuitIndex)
  console.log(`${fits ? 'Non-zero' : 'Invalid'} circuit index: ${circuitIndex}`)
  return fits ? circuitIndex : 0
}

function isWholeUpTo(most: number, value: unknown): value is number {
  return Number.isInteger(value) && (value as number) >= 0 && (value as number) <= most
}
