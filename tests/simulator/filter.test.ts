/*
 * Checks that the filter deciding which bus frames a phone hears leaves out nothing that a coach
 * says. The first test runs a whole simulated coach with its panel and reads the filter back from
 * the files stored in the module. The second needs neither: it builds a filter from the
 * configuration of each coach and runs the coach alone. Both hold the rules against the frames
 * heard on the bus, by means of covers.
 */
import { expect, test, vi } from 'vitest'
import defaultFilter from '../../app/json/defaultFilter.json'
import { BleConstants } from '../../classes/BLE/BleConstants'
import { filterFile } from '../../classes/Filter/filterFile'
import { type Frame, readable } from '../../simulator/bus'
import { Coach } from '../../simulator/coach/Coach'
import { coaches } from '../../simulator/coach/CoachFile'
import { builtIn, covers, readFilter } from '../../simulator/module/filter'
import { aSimulatedCoach } from './aSimulatedCoach'

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(1000 * seconds)

test.each([{ coach: 'everything' }, { coach: 'usual', plain: true }])(
  'no device of the coach %o falls silent with the filter that a panel makes',
  async options => {
    const told: string[] = []
    const { coach, module, panel } = aSimulatedCoach({ ...options, tell: line => told.push(line) })
    const said = new Map<string, Frame>()
    // Kept by DGN and first data byte, so two instances of one DGN count as two messages, and a
    // later frame replaces the earlier one.
    coach.bus.join({ hear: frame => void said.set(`${frame.dgn} ${frame.data[0]}`, frame) })
    const heard = () => {
      const rules = readFilter(module.files.stored.get(BleConstants.BULK_FILE_ID_FILTER)?.bytes ?? new Uint8Array())
      return [...said.keys()].filter(message => rules.some(rule => covers(rule, said.get(message) as Frame)))
    }
    await pass(60)
    // Has to be read before the download, because it is the standard for the filter that follows:
    // that one may let more through, but not less.
    const before = heard()
    panel.configLoaderSvc.downloadRemoteConfig()
    await pass(20)
    expect(heard()).toEqual(expect.arrayContaining(before))
    // An empty list would satisfy arrayContaining whatever the second filter held.
    expect(before.length).toBeGreaterThan(70)

    // What nobody has thought of shows at the console, once.
    for (let i = 0; i < 2; i++) coach.send('1FE7F', [1, i])
    // The two frames differ in their second byte, 00 and 01, yet only the first is told, filled up
    // with FF to eight bytes.
    expect(told.filter(line => line.includes('no rule'))).toEqual([
      'no rule of the filter names 1FE7F 01 00 FF FF FF FF FF FF, which no phone will hear',
    ])
  },
)

test('the filter of each coach names all that its devices say', () => {
  const silenced = [...coaches.keys()].flatMap(name => {
    const coach = new Coach(() => {}, name)
    const definition = new filterFile().processNodeList(coach.configuration, structuredClone(defaultFilter))
    const rules = [...builtIn, ...readFilter(filterFile.convertFilterJsonToBin(definition, 6))]
    const unnamed = new Set<string>()
    // The first 8 characters are the DGN and the first byte, as in "1FEDB 01", so a message that
    // is repeated for 30 seconds is named once.
    const hear = (frame: Frame) => rules.some(rule => covers(rule, frame)) || unnamed.add(readable(frame).slice(0, 8))
    coach.bus.join({ hear: frame => void hear(frame) })
    coach.advance(30)
    return [...unnamed].map(message => `${name}: ${message}`)
  })
  expect(silenced).toEqual([])
})
