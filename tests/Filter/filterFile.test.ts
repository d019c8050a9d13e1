/*
 * Checks the binary filter that filterFile builds from a JSON filter, both byte by byte and by
 * reading it back. A small definition of one message and one type is turned into bytes for a given
 * version, and prepCanIn recovers masks and pauses from them, so writer and reader are held to the
 * same layout. A second group lets processNodeList fill in the circuits of a message from a coach
 * configuration, a step that comes before the conversion.
 */
import { describe, expect, test } from 'vitest'
import type { CoachConfig } from '../../app/config/CoachConfig'
import config from '../../app/json/config.json'
import defaultFilter from '../../app/json/defaultFilter.json'
import { dispatchTable } from '../../app/rvc/dispatchTable'
import type { FilterDefinition, FilterMessage, MessageType } from '../../classes/Filter/FilterDefinition'
import { filterFile } from '../../classes/Filter/filterFile'
import { prepCanIn } from '../../classes/Filter/prepCanIn'
import { hex } from '../bytes'

const shadeStatus: MessageType = {
  type: 'shadeStatus',
  txOverLocal: true,
  txOverRemote: false,
  saveToSdCard: true,
  byteMask: '0x19',
  blackoutPeriodSeconds: 1,
  changesOnlyPeriodSeconds: 60,
  thresholds: [{ name: 'on/off change', type: 'delta', byteOffset: 3, dataType: 'uint32', delta: 15 }],
}
const shades: FilterMessage = { DGN: '1FEDE', circuit: [1, 2], type: 'shadeStatus', commandDGNs: ['1FEDF'] }

/**
 * Overrides replace whole fields of the message or the type. The outer arrays are new on each
 * call, so a test may push to them or replace them without touching another test.
 */
function aFilter(message: Partial<FilterMessage> = {}, type: Partial<MessageType> = {}): FilterDefinition {
  return {
    Settings: { CacheResetSeconds: 300 },
    MessageTypes: [{ ...shadeStatus, ...type }],
    Messages: [{ ...shades, ...message }],
  }
}

describe('the bytes of a filter file', () => {
  // Versions 4 and 6 write this range as a second slot of six bytes after each definition, while
  // version 3 gets the same input and leaves it out.
  const extended = { extension: { dgnRange: 3 }, circuitIndex: 1 }

  // Offsets count from the first byte, low byte first. In version 3 the head takes 8 bytes and two
  // definitions 6 each, so the type is at 20 (14 00). Type and threshold take 5 + 6 bytes, which
  // puts the commands at 31 (1F 00), and 8 bytes later the list of definitions is at 39 (27 00).
  // Version 4 counts 2 definitions and lists them as 0 and 1; version 6 counts all 4 slots, so the
  // same two are 0 and 2.
  test.each<[string, number, Partial<FilterMessage>, string[]]>([
    [
      'version 3',
      3,
      extended,
      [
        'F1 03 2C 01 1F 00 02 00',
        '01 DE FE 01 14 00',
        '01 DE FE 02 14 00',
        '19 01 78 14 01',
        '01 1A 0F 00 00 00',
        '01 00 DF FE 05 00 27 00',
        '00 00 01 00',
      ],
    ],
    [
      'version 2, which repeats what the module forwards anyway',
      2,
      {},
      [
        'F1 02 2C 01 2E 00 04 00',
        '05 CE 5F 00 2A 00',
        '05 CF FA 00 2A 00',
        '01 DE FE 01 20 00',
        '01 DE FE 02 20 00',
        '19 01 02 01',
        '01 1A 0F 00 00 00',
        'FF 01 06 00',
        '01 00 DF FE 05 00 36 00',
        '02 00 03 00',
      ],
    ],
    [
      'version 4, where slots of ranges are not counted',
      4,
      extended,
      [
        'F1 04 2C 01 2B 00 02 00',
        '09 DE FE 01 20 00',
        '03 00 00 00 00 00',
        '09 DE FE 02 20 00',
        '03 00 00 00 00 00',
        '19 01 78 14 01',
        '01 1A 0F 00 00 00',
        '01 00 DF FE 05 00 33 00',
        '00 00 01 00',
      ],
    ],
    [
      'version 6',
      6,
      extended,
      [
        'F1 06 2C 01 2B 00 04 00',
        '19 DE FE 01 20 00',
        '03 00 00 00 00 00',
        '19 DE FE 02 20 00',
        '03 00 00 00 00 00',
        '19 01 78 14 01',
        '01 1A 0F 00 00 00',
        '01 00 DF FE 05 00 33 00',
        '00 00 02 00',
      ],
    ],
  ])('%s', (_, version, message, bytes) => {
    const file = filterFile.convertFilterJsonToBin(aFilter(message), version)
    expect(hex(file)).toBe(bytes.join(' '))
    // The reader knows 15FCE and 1FACF even when the file does not define them; of these versions,
    // only 2 writes them out.
    expect(prepCanIn.createFromBinary(file).masks).toEqual({ '15FCE': 0xff, '1FACF': 0xff, '1FEDE': 0x19 })
  })

  test('a command lists every message that answers it once, the others only their own', () => {
    const filter = aFilter()
    filter.Messages = [
      { ...shades, DGN: '1FEDE', commandDGNs: ['1FEDF', '1FEDB'] },
      { ...shades, DGN: '1FEDA', circuit: 'N/A', commandDGNs: ['1FEDB', '1FEDB'] },
      { ...shades, DGN: '0FEFC', circuit: 7, type: 'unknown', commandDGNs: undefined },
    ]
    const file = hex(filterFile.convertFilterJsonToBin(filter, 3))
    // Definitions are sorted by DGN, whatever the order of the messages. The unknown type leaves
    // the offset 00 00, and N/A becomes circuit 0 with 03 in front instead of 01.
    expect(file).toContain('00 FC FE 07 00 00 03 DA FE 00 20 00 01 DE FE 01 20 00 01 DE FE 02 20 00')
    // 1FEDB lists definitions 1, 2 and 3, with 1 just once although 1FEDA names the command twice.
    // Its list is at 57 (39 00), and three entries of two bytes later that of 1FEDF is at 63 (3F
    // 00).
    expect(file).toMatch(/02 00 DB FE 07 00 39 00 DF FE 05 00 3F 00 01 00 02 00 03 00 02 00 03 00$/)
  })

  // In a list, 300 keeps its low byte, 300 - 256 = 44 (2C), but as a single circuit it gives no
  // definition, so the type directly follows the count 00 00. Periods are clamped, 600 to FF and
  // -5 to 00. Two of the four thresholds are dropped. A delta is as wide as its data type, low
  // byte first even for bigEndian, so -2 is FE FF FF FF, and a delta of 0 becomes 1.
  test.each<[string, Partial<FilterMessage>, Partial<MessageType>, string]>([
    ['a circuit above 255 in a list', { circuit: [300] }, {}, '01 DE FE 2C 0E 00 19 01 78 14 01'],
    ['circuits that are none', { circuit: [5, 'x', -1] }, {}, '01 DE FE 05 0E 00 19 01 78 14 01'],
    ['a single circuit above 255', { circuit: 300 }, {}, '00 00 19 01 78 14 01'],
    ['a period that is too long', {}, { blackoutPeriodSeconds: 600 }, '19 FF 79 14 01'],
    ['a period below 0', {}, { changesOnlyPeriodSeconds: -5 }, '19 01 00 14 01'],
    [
      'thresholds without a code',
      {},
      {
        thresholds: [
          { ...shadeStatus.thresholds[0], dataType: 'float' },
          { ...shadeStatus.thresholds[0], type: 'ratio' },
          { ...shadeStatus.thresholds[0], dataType: 'int32', delta: -2, byteOrientation: 'bigEndian' },
          { ...shadeStatus.thresholds[0], dataType: 'uint8', delta: 0 },
        ],
      },
      '19 01 78 14 02 01 9B FE FF FF FF 01 18 01 01 00 DF FE',
    ],
  ])('%s', (_, message, type, bytes) => {
    expect(hex(filterFile.convertFilterJsonToBin(aFilter(message, type), 6))).toContain(bytes)
  })

  test('what the module cannot take is refused', () => {
    expect(() => filterFile.convertFilterJsonToBin(aFilter(), 7)).toThrow('Invalid version 7')
    // Each circuit needs a definition of 6 bytes, 66,000 in all, which is more than the 65,535
    // that a two-byte offset can reach.
    const circuit = Array.from({ length: 11_000 }, (_, number) => number)
    expect(() => filterFile.convertFilterJsonToBin(aFilter({ circuit }), 6)).toThrow('too large')
  })
})

test.each([
  [6, 'local', 60],
  [6, 'remote', 30],
  [3, 'remote', 30],
  // This version tells only how often a message may come.
  [2, 'local', undefined],
] as const)(
  'by a filter of version %i, a message is held back on the %s link for %s s at most',
  (version, link, pause) => {
    const filter = aFilter()
    // The same DGN now has one type per link, and each link has to find its own. The pause is the
    // longer of the two periods: 60 out of 1 and 60 on the local link, 30 out of 30 and 20 on the
    // remote one.
    const fromAfar = { txOverLocal: false, txOverRemote: true, blackoutPeriodSeconds: 30, changesOnlyPeriodSeconds: 20 }
    filter.MessageTypes.push({ ...shadeStatus, ...fromAfar, type: 'fromAfar' })
    filter.Messages.push({ ...shades, type: 'fromAfar' })
    const read = prepCanIn.createFromBinary(filterFile.convertFilterJsonToBin(filter, version))
    // 1FEDF is only a command in this filter, not a message, so it has no pause in any version.
    expect([read.pauseOf('1FEDE', link), read.pauseOf('1FEDF', link)]).toEqual([pause, undefined])
  },
)

describe('the circuits of a coach', () => {
  // Negative keys are markers for the whole message: -1 gives N/A and -2 gives dynamic even beside
  // real numbers, while -3 on its own gives an empty list.
  test.each<[string, Record<string, { statusPGN?: string; circuits: object }>, FilterMessage['circuit']]>([
    ['numbers, each once', { a: { circuits: { 2: {}, 1: {} } }, b: { circuits: { 2: {}, 3: {} } } }, [1, 2, 3]],
    ['a letter circuit is on the output of its number', { a: { circuits: { '12a': {} } } }, [12]],
    ['no number applies', { a: { circuits: { 1: {}, '-1': {} } }, b: { circuits: { 3: {} } } }, 'N/A'],
    ['any number may come', { a: { circuits: { 5: {}, '-2': {} } } }, 'dynamic'],
    ['none is meant', { a: { circuits: { '-3': {} } } }, []],
    ['the message is not configured', {}, 'dynamic'],
    [
      'only a circuit that does not name another message',
      { a: { circuits: { 1: {}, 2: { statusPGN: '0x18FEDE00' } } }, b: { statusPGN: '', circuits: { 3: {} } } },
      [1],
    ],
  ])('%s', (_, sections, circuit) => {
    // A section reports on 1FEDE unless it says otherwise, as 0x19FEDE00 carries that DGN. The
    // statusPGN of a circuit goes before that of its section: 0x18FEDE00 is DGN 0FEDE, so circuit
    // 2 drops out.
    const named = Object.entries(sections).map(([name, section]) => [name, { statusPGN: '0x19FEDE00', ...section }])
    const coach = { circuits: Object.fromEntries(named) } as CoachConfig
    expect(new filterFile().processNodeList(coach, aFilter()).Messages[0].circuit).toEqual(circuit)
  })

  test('the module forwards whatever the panel reads in the default coach', () => {
    const keys: Record<string, string | undefined> = config.DGN.status
    const read = dispatchTable.map(({ dgn = '', read }) => read && keys[dgn]).filter(key => key)
    // Without its type, a message would stay with the module.
    const types = defaultFilter.MessageTypes.map(({ type }) => type)
    const forwarded = defaultFilter.Messages.filter(({ type }) => types.includes(type)).map(({ DGN }) => DGN.slice(1))
    // Without this, an empty list of keys would pass the next check without comparing anything.
    expect(read.length).toBeGreaterThan(5)
    expect(read.filter(key => !forwarded.some(dgn => dgn.startsWith(key as string)))).toEqual([])
  })

  test.each([2, 3, 6])('the default coach and filter make the same file every time, version %i', version => {
    const filter = structuredClone(defaultFilter) as FilterDefinition
    const build = () => {
      // The return value is dropped and the filter itself is converted, so the circuits are
      // expected to be filled in place. The second build therefore starts from what the first one
      // left and must still give the same bytes.
      new filterFile().processNodeList(config as unknown as CoachConfig, filter)
      return filterFile.convertFilterJsonToBin(filter, version)
    }
    const file = build()
    expect(build()).toEqual(file)
    expect(prepCanIn.createFromBinary(file).masks).toMatchObject({ '1FEDA': 0x5f, '1FFB7': 0xff, '1FEDE': 0x19 })
  })
})
