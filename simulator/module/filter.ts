import type { FilterDefinition, MessageType } from '../../classes/Filter/FilterDefinition'
import type { Frame } from '../bus'
import { fourBytes, readU16, readU32, twoBytes } from '../bytes'

/** How the messages of one kind reach the phones. */
export interface Policy {
  /** Bit i is set when data byte i travels. */
  mask: number
  /** Seconds between two messages, and those after which one that says nothing new goes out all the same. */
  blackout: number
  changesOnly: number
  /** Whether it is for phones in the coach, and for those away from it. */
  isLocal: boolean
  isRemote: boolean
  /** A change counts only in these fields, and from `delta` on. Without any, every change counts. */
  thresholds: { place: number; width: number; isBigEndian: boolean; isSigned: boolean; delta: number }[]
}

/** One circuit of one message, or all of them. */
interface Rule {
  dgn: number
  /** How many DGNs it covers beyond its own. */
  range: number
  circuit: number | undefined
  /** The data byte that holds the circuit, if the message has any. */
  circuitPlace: number | undefined
  policy: Policy
  /** Commands after which it does not wait. */
  commands: number[]
}

const MAGIC = 0xf1
const [HEADER, RULE, COMMAND] = [8, 6, 6]
const [HIGH_PAGE, NO_CIRCUIT, ANY_CIRCUIT, EXTENDED] = [0x01, 0x02, 0x04, 0x08]
/** By the code of a field's type: one, two, four and four bytes, the last one signed. */
const widths = [1, 2, 4, 4]
const SIGNED = 3

/** These messages always reach the phones: the configuration variables and which coach this is. */
const always: Policy = { mask: 0xff, blackout: 1, changesOnly: 2, isLocal: true, isRemote: true, thresholds: [] }
export const builtIn: Rule[] = [0x15fce, 0x1facf].map(dgn => ({ ...wholeMessage(dgn), policy: always }))

function wholeMessage(dgn: number): Omit<Rule, 'policy'> {
  return { dgn, range: 0, circuit: undefined, circuitPlace: 0, commands: [] }
}

/** Reads a filter file of any version. */
export function readFilter(file: Uint8Array): Rule[] {
  const [magic, version] = file
  if (magic !== MAGIC) return []
  const rules: (Rule | undefined)[] = []
  const count = readU16(file, 6)
  const numbersExtensions = version >= 6
  for (let place = HEADER; rules.length < count; place += RULE) {
    const [flags, , , circuit] = file.subarray(place)
    const isExtended = Boolean(flags & EXTENDED)
    const policyPlace = readU16(file, place + 4)
    const rule = {
      dgn: ((flags & HIGH_PAGE) << 16) | readU16(file, place + 1),
      range: isExtended ? file[place + RULE] : 0,
      circuit: flags & (NO_CIRCUIT | ANY_CIRCUIT) ? undefined : circuit,
      circuitPlace: flags & NO_CIRCUIT ? undefined : (flags >> 4) & 7,
      policy: version === 2 ? readFirstPolicy(file, policyPlace) : readPolicy(file, policyPlace),
      commands: [],
    }
    // Nothing is known of a message without a policy.
    rules.push(policyPlace ? rule : undefined)
    if (!isExtended) continue
    place += RULE
    if (numbersExtensions) rules.push(undefined)
  }

  const commands = readU16(file, 4)
  for (let i = 0; i < readU16(file, commands); i++) {
    const place = commands + 2 + COMMAND * i
    const [low, packed, list] = [0, 2, 4].map(offset => readU16(file, place + offset))
    for (let j = 0; j < packed >> 1; j++) rules[readU16(file, list + 2 * j)]?.commands.push(((packed & 1) << 16) | low)
  }
  return rules.filter(rule => rule !== undefined)
}

function readPolicy(file: Uint8Array, place: number): Policy {
  const bits = readU32(file, place + 1) & 0xffffff
  return {
    mask: file[place],
    blackout: bits & 511,
    changesOnly: (bits >> 9) & 511,
    isLocal: Boolean(bits & (1 << 18)),
    isRemote: Boolean(bits & (1 << 19)),
    thresholds: readThresholds(file, place + 4),
  }
}

/** As the first modules have it: what says nothing new goes out as often as all the rest. */
function readFirstPolicy(file: Uint8Array, place: number): Policy {
  const bits = readU16(file, place + 1)
  return {
    mask: file[place],
    blackout: bits & 511,
    changesOnly: 0,
    isLocal: Boolean(bits & (1 << 9)),
    isRemote: Boolean(bits & (1 << 10)),
    thresholds: readThresholds(file, place + 3),
  }
}

/** Their number comes first. */
function readThresholds(file: Uint8Array, place: number): Policy['thresholds'] {
  const thresholds: Policy['thresholds'] = []
  let next = place + 1
  for (let i = 0; i < file[place]; i++) {
    const info = file[next + 1]
    const width = widths[info & 7]
    const delta = [...file.subarray(next + 2, next + 2 + width)].reduce((sum, byte, j) => sum + byte * 256 ** j, 0)
    const [isBigEndian, isSigned] = [Boolean(info & 0x80), (info & 7) === SIGNED]
    thresholds.push({ place: (info >> 3) & 15, width, isBigEndian, isSigned, delta })
    next += 2 + width
  }
  return thresholds
}

/** The sections of a configuration: the message of each, and its circuits by their numbers. */
type Sections = Record<string, { statusPGN?: string; circuits: object }>

/** The file that a panel leaves on a module, here with every message for all its circuits. */
export function makeFilter({ Settings, MessageTypes, Messages }: FilterDefinition, sections: Sections): Uint8Array {
  // With -1 in place of a number a configuration says that a message has no circuits.
  const withoutCircuits = Object.values(sections).flatMap(({ statusPGN = '', circuits }) =>
    '-1' in circuits ? (Number.parseInt(statusPGN, 16) >> 8) & 0x1ffff : [],
  )
  const messages = Messages.filter(({ DGN }) => !builtIn.some(({ dgn }) => dgn === Number.parseInt(DGN, 16)))
  const places = new Map<string, number>()
  let end = HEADER + RULE * messages.length
  const types = MessageTypes.flatMap(type => {
    const bytes = typeBytes(type)
    places.set(type.type, end)
    end += bytes.length
    return bytes
  })
  const rules = messages.flatMap(({ DGN, type, circuitIndex = 0 }) => {
    const dgn = Number.parseInt(DGN, 16)
    const flags = (withoutCircuits.includes(dgn) ? NO_CIRCUIT : ANY_CIRCUIT) | (dgn >> 16) | (circuitIndex << 4)
    return [flags, ...twoBytes(dgn), 0, ...twoBytes(places.get(type) ?? 0)]
  })

  const commands = [...new Set(messages.flatMap(({ commandDGNs = [] }) => commandDGNs))]
  const answers = commands.map(command =>
    messages.flatMap((message, i) => (message.commandDGNs?.includes(command) ? i : [])),
  )
  let list = end + 2 + COMMAND * commands.length
  const items = commands.flatMap((command, i) => {
    const dgn = Number.parseInt(command, 16)
    const place = list
    list += 2 * answers[i].length
    return [...twoBytes(dgn), ...twoBytes((answers[i].length << 1) | (dgn >> 16)), ...twoBytes(place)]
  })
  const header = [MAGIC, 6, ...twoBytes(Settings.CacheResetSeconds), ...twoBytes(end), ...twoBytes(messages.length)]
  return Uint8Array.from(
    [header, rules, types, twoBytes(commands.length), items, answers.flat().flatMap(twoBytes)].flat(),
  )
}

function typeBytes(type: MessageType): number[] {
  const links = Number(type.txOverLocal) | (Number(type.txOverRemote) << 1) | (Number(type.saveToSdCard) << 2)
  const bits = type.blackoutPeriodSeconds | (type.changesOnlyPeriodSeconds << 9) | (links << 18)
  const thresholds = type.thresholds.flatMap(({ byteOffset, dataType, delta }) => {
    const code = ['uint8', 'uint16', 'uint32', 'int32'].indexOf(dataType)
    return [1, (byteOffset << 3) | code, ...fourBytes(delta).slice(0, widths[code])]
  })
  return [Number.parseInt(type.byteMask, 16), ...fourBytes(bits).slice(0, 3), type.thresholds.length, ...thresholds]
}

/** The circuit that a message is about. */
export const circuitOf = ({ circuitPlace }: Pick<Rule, 'circuitPlace'>, { data }: Frame): number | undefined =>
  circuitPlace === undefined ? undefined : data[circuitPlace]

export function covers({ dgn, range, circuit, circuitPlace }: Rule, frame: Frame): boolean {
  if (frame.dgn < dgn || frame.dgn > dgn + range) return false
  return circuit === undefined || circuitOf({ circuitPlace }, frame) === circuit
}

/** Whether a message says something new, as its policy sees it. */
export function isNews({ mask, thresholds }: Policy, before: readonly number[], now: readonly number[]): boolean {
  if (!thresholds.length) return now.some((byte, i) => mask & (1 << i) && byte !== before[i])
  return thresholds.some(({ place, width, isBigEndian, isSigned, delta }) => {
    const read = (data: readonly number[]) => {
      const bytes = data.slice(place, place + width)
      if (isBigEndian) bytes.reverse()
      const value = bytes.reduce((sum, byte, i) => sum + byte * 256 ** i, 0)
      return isSigned ? value | 0 : value
    }
    return Math.abs(read(now) - read(before)) >= delta
  })
}
