import type { ConfiguredCircuits } from '../../common/circuit'
import type { FilterDefinition, MessageType, Threshold } from './FilterDefinition'
import { contentOf, numberDefinitions } from './messageDefinitions'
import { statusCircuits } from './statusCircuits'

const LONGEST_PERIOD = 511
/** Every place in the file is a number of 16 bits. */
const LARGEST_FILE = 0xffff

/** The file that tells the module which CAN traffic to forward, over which link, how often, and which bytes of it. */
export class filterFile {
  static readonly FILTER_FILE_MAGIC_ID = 0xf1
  static readonly FILTER_FILE_VERSION_2 = 2
  static readonly FILTER_FILE_VERSION_3 = 3
  static readonly FILTER_FILE_VERSION_4 = 4
  static readonly FILTER_FILE_VERSION_5 = 5
  static readonly FILTER_FILE_VERSION_6 = 6
  static readonly FILTER_FILE_HEADER_SIZE = 8
  static readonly MESSAGE_DEFINITION_STRUCT_SIZE = 6
  static readonly FILTER_DATA_TYPE_UINT8 = 0
  static readonly FILTER_DATA_TYPE_UINT16 = 1
  static readonly FILTER_DATA_TYPE_UINT32 = 2
  static readonly FILTER_DATA_TYPE_INT32 = 3
  static readonly THRESHOLD_DELTA_TYPE_ID = 1
  static readonly COMMAND_LIST_HEADER_SIZE = 2
  static readonly COMMAND_ITEM_STRUCT_SIZE = 6
  static readonly STATUS_MESSAGE_DEFINITION_INDEX_SIZE = 2

  /** Without the thresholds that follow it. */
  static MESSAGE_TYPE_DEFINITION_STRUCT_SIZE(version: number): number {
    if (![2, 3, 4, 5, 6].includes(version)) throw new Error(`Invalid version ${version}`)
    return version === 2 ? 4 : 5
  }

  static THRESHOLD_DELTA_DEFINITION_STRUCT_SIZE(width: number): number {
    return 2 + width
  }

  /** Gives every message the circuits that the coach has of it, in the given definition itself. */
  processNodeList(config: ConfiguredCircuits, definition: FilterDefinition): FilterDefinition {
    const circuits = statusCircuits(config)
    for (const message of definition.Messages) message.circuit = circuits.get(message.DGN) ?? 'dynamic'
    console.log('Updated filter file ', definition)
    return definition
  }

  /** The bytes that the module keeps. A definition that is too large for the form is refused. */
  static convertFilterJsonToBin(definition: FilterDefinition, version: number): Uint8Array {
    const typeSize = filterFile.MESSAGE_TYPE_DEFINITION_STRUCT_SIZE(version)
    const content = contentOf(definition, version)
    const { definitions, count, commands } = numberDefinitions(content.messages, version)
    const types = content.types.map(type => ({ ...type, thresholds: type.thresholds.flatMap(encoded) }))

    // Where everything lies: header, definitions, types with their thresholds, commands, lists of status numbers
    const slots = definitions.length + definitions.filter(({ dgnRange }) => dgnRange).length
    const typeOffsets = new Map<string, number>()
    let end = filterFile.FILTER_FILE_HEADER_SIZE + slots * filterFile.MESSAGE_DEFINITION_STRUCT_SIZE
    for (const { type, thresholds } of types) {
      if (!typeOffsets.has(type)) typeOffsets.set(type, end)
      end += typeSize
      for (const { width } of thresholds) end += filterFile.THRESHOLD_DELTA_DEFINITION_STRUCT_SIZE(width)
    }
    const commandList = end
    end += filterFile.COMMAND_LIST_HEADER_SIZE + commands.length * filterFile.COMMAND_ITEM_STRUCT_SIZE
    const statusLists = commands.map(({ statuses }) => {
      const offset = end
      end += statuses.length * filterFile.STATUS_MESSAGE_DEFINITION_INDEX_SIZE
      return offset
    })
    if (end > LARGEST_FILE) throw new Error(`The filter is too large for the module: ${end} bytes`)

    const file = new ByteWriter(end)
    file.write(filterFile.FILTER_FILE_MAGIC_ID, 1)
    file.write(version, 1)
    file.write(definition.Settings.CacheResetSeconds, 2)
    file.write(commandList, 2)
    file.write(count, 2)
    for (const { flags, dgn, circuit, type, dgnRange } of definitions) {
      file.write(flags, 1)
      file.write(dgn, 2)
      file.write(circuit, 1)
      file.write(typeOffsets.get(type) ?? 0, 2)
      if (dgnRange) file.write(dgnRange, filterFile.MESSAGE_DEFINITION_STRUCT_SIZE)
    }
    for (const type of types) {
      file.write(Number.parseInt(type.byteMask, 16), 1)
      file.write(policyOf(type, version), typeSize - 2)
      file.write(type.thresholds.length, 1)
      for (const { info, delta, width } of type.thresholds) {
        file.write(filterFile.THRESHOLD_DELTA_TYPE_ID, 1)
        file.write(info, 1)
        file.write(delta, width)
      }
    }
    file.write(commands.length, 2)
    for (const [index, { dgn, statuses }] of commands.entries()) {
      file.write(dgn, 2)
      file.write((dgn >> 16) | (statuses.length << 1), 2)
      file.write(statusLists[index], 2)
    }
    for (const number of commands.flatMap(({ statuses }) => statuses)) {
      file.write(number, filterFile.STATUS_MESSAGE_DEFINITION_INDEX_SIZE)
    }
    return file.bytes
  }
}

/** Writes numbers one after another, low byte first. */
class ByteWriter {
  readonly bytes: Uint8Array
  #place = 0

  constructor(size: number) {
    this.bytes = new Uint8Array(size)
  }

  /** Of the value only 32 bits count; wider fields are filled up with zeros. */
  write(value: number, width: number): void {
    for (let byte = 0; byte < Math.min(width, 4); byte++) this.bytes[this.#place + byte] = value >>> (8 * byte)
    this.#place += width
  }
}

/** Periods, links and storage of a type, packed into the bits behind its mask. */
function policyOf(type: Omit<MessageType, 'thresholds'>, version: number): number {
  const links = Number(type.txOverLocal) | (Number(type.txOverRemote) << 1)
  const blackout = secondsOf('blackoutPeriodSeconds', type.blackoutPeriodSeconds)
  if (version === 2) return blackout | (links << 9)
  const changesOnly = secondsOf('changesOnlyPeriodSeconds', type.changesOnlyPeriodSeconds)
  return blackout | (changesOnly << 9) | (links << 18) | (Number(type.saveToSdCard) << 20)
}

function secondsOf(name: string, seconds: number): number {
  if (seconds > LONGEST_PERIOD) console.warn(`${name} out of high range: ${seconds}`)
  if (seconds < 0) console.warn(`${name} out of low range: ${seconds}`)
  return Math.min(Math.max(seconds, 0), LONGEST_PERIOD)
}

const dataTypes: Record<string, { code: number; width: number }> = {
  uint8: { code: filterFile.FILTER_DATA_TYPE_UINT8, width: 1 },
  uint16: { code: filterFile.FILTER_DATA_TYPE_UINT16, width: 2 },
  uint32: { code: filterFile.FILTER_DATA_TYPE_UINT32, width: 4 },
  int32: { code: filterFile.FILTER_DATA_TYPE_INT32, width: 4 },
}

/** Nothing for a threshold that the file has no code for: the type goes without it. */
function encoded({ type, dataType, byteOffset, byteOrientation, delta }: Threshold) {
  const field = dataTypes[dataType]
  if (type !== 'delta') console.warn(`Unknown threshold type: ${type}`)
  else if (!field) console.warn(`Unknown data type: ${dataType}`)
  else {
    const bigEndian = byteOrientation === 'bigEndian' ? 0x80 : 0
    return [{ info: bigEndian | (byteOffset << 3) | field.code, delta: delta || 1, width: field.width }]
  }
  return []
}
