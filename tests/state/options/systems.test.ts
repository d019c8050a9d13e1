/*
 * Checks what options of type `opts` do to the systems of a coach: circuits, slides, awnings,
 * tanks, generator, radio, heaters and lights. The first two tests run tables in which a row
 * brings its own option and a function that reads the outcome from the coach. Parts that the rows
 * read, such as tanks, floor heat and radio, are put in place before the first report. The last
 * two tests send frames, as they deal with what a frame does to a name or a state.
 */
import { expect, test, vi } from 'vitest'
import type { FloorHeatZone } from '../../../classes/Hvac/HvacZone'
import { FusionRadio } from '../../../classes/Radios/FusionRadio'
import type { Coach } from '../../coach'
import { withVariables } from '../withVariables'

const relay = { type: 'relay' }
const slides = { frontSlideExtend: { type: 'slide' }, frontSlideRetract: { type: 'slide' } }
const awnings = {
  sideAwningExt: { type: 'awning' },
  sideAwningRet: { type: 'awning' },
  doorAwningExt: { type: 'awning' },
}

/** What the coach shows after its option was off, and after it was on. A system that is there goes with `hide`. */
test.each<
  [system: string, option: object, dimmers: Record<string, object>, shown: (coach: Coach) => unknown, states: unknown[]]
>([
  ['ceiling', {}, { ceiling: relay }, ({ RootState }) => RootState.circuits.ceiling?.hide, [true, false]],
  ['galleyFan', {}, { galleyFan: { type: 'fan' } }, ({ dgnSvc }) => dgnSvc.hasFans, [false, true]],
  ['frontSlide', {}, slides, ({ dgnSvc }) => dgnSvc.slides[0].hide, [true, false]],
  ['frontSlideRetract', {}, slides, ({ dgnSvc }) => dgnSvc.slides[0].buttons.frontSlideRetract.hide, [true, false]],
  ['sideAwning', {}, awnings, ({ dgnSvc }) => dgnSvc.awnings[0].hide, [true, false]],
  [
    'sideAwningExt',
    { opposite: true },
    awnings,
    ({ dgnSvc }) => dgnSvc.awnings[0].buttons.sideAwningExt.hide,
    [true, false],
  ],
  ['awningLight', {}, { awningLight: relay }, ({ RootState }) => RootState.circuits.awningLight?.hide, [true, false]],
  ['freshTank', {}, {}, ({ tankSvc }) => tankSvc.tanks.fresh.present, [true, false]],
  ['tankPump', {}, { tankPump: relay }, ({ RootState }) => RootState.circuits.tankPump?.hide, [true, false]],
  ['generator', {}, {}, ({ RootState }) => RootState.hasGenerator, [false, true]],
  ['ags', {}, {}, ({ powerSvc }) => powerSvc.power.hasAgs, [false, true]],
  ['toString', {}, {}, () => 'nothing', ['nothing', 'nothing']],
])('the option of %s %j', (system, option, dimmers, shown, states) => {
  const coach = withVariables({ has: { type: 'opts', hide: false, system, ...option } }, dimmers)
  // Gives the coach a fresh tank before the option is told, so that the row of `freshTank` has
  // something to act on.
  coach.tankSvc.processTanks({ fresh: {} })
  // Off comes before on and both act on one coach, so the second value shows that the option
  // undoes its own first effect.
  const found = [0, 1].map(value => {
    coach.report('has', value)
    return shown(coach)
  })
  // The row of `toString` reads nothing from the coach. Its system is named like a member that
  // plain objects inherit, and the row passes as long as the reports do not throw.
  expect(found).toEqual(states)
})

const heater = { type: 'relay', name: 'Burner', canMessages: { lowOn: [], highOn: [], autoOn: [] } }
/**
 * The whole object is handed on: `slideObj` equals it after a 1 and is undefined after a 0.
 */
const lockOut = { message: 'parked', type: 'slide', condition: { parkBrakeStatus: true } }

/** What an option with a name or kind of its own leaves after one report. */
test.each<[refName: string, option: object, value: number, read: (coach: Coach) => unknown, expected: unknown]>([
  ['sensorOpt', { system: 'tanks' }, 3, ({ tankSvc }) => tankSvc.tankSensor, 'seelevel'],
  ['sensorOpt', { system: 'tanks' }, 9, ({ tankSvc }) => tankSvc.tankSensor, 'pads'],
  [
    'tankNameOption',
    { system: 'greyTank', canState: 2, target: 'fresh', targetDisplayName: 'SPARE', setHide: true },
    2,
    ({ tankSvc: { tanks } }) => [tanks.fresh.title, tanks.grey.present],
    ['SPARE', false],
  ],
  ['slideConditionOpt', { system: 'any', slide: lockOut }, 1, ({ exteriorSvc }) => exteriorSvc.slideObj, lockOut],
  ['slideConditionOpt', { system: 'any', slide: lockOut }, 0, ({ exteriorSvc }) => exteriorSvc.slideObj, undefined],
  [
    'floorOpt',
    { system: 'floorHeat', room: ['front'] },
    0,
    ({ hvacSvc }) => hvacSvc.Hvac.floorHeat?.zones.front.hide,
    true,
  ],
  [
    'fusionOpt',
    { system: 'volume' },
    6,
    ({ radioSvc }) => (radioSvc.radio as FusionRadio).shownVolumeZones,
    ['zone2', 'zone4'],
  ],
  [
    'fusionOpt',
    { system: 'source', source: ['USB', '__proto__'], sourceCommand: [['can,0x1']] },
    1,
    ({ radioSvc }) => radioSvc.radio?.commands,
    { USB: ['can,0x1'] },
  ],
  [
    'startOpt',
    { hide: true, system: ['shortMessage', 'longMessage'], longMessage: 'Is the door open?' },
    1,
    ({ powerSvc }) => powerSvc.genConfirmationMessage,
    'Is the door open?',
  ],
  [
    'nameOpt',
    { NameChanges: { diesel: { conditional: '$rootScope.appState::a::b', a: 'Gas' } } },
    1,
    ({ RootState }) => RootState.circuits.diesel?.name,
    'Gas',
  ],
  [
    'nameOpt',
    { NameChanges: { diesel: { conditional: 'nonsense(' } } },
    1,
    ({ RootState }) => RootState.circuits.diesel?.name,
    'Burner',
  ],
  ['apply', {}, 1, ({ RootState }) => typeof RootState.apply, 'function'],
])('the option %s %j at %i', (refName, option, value, read, expected) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // The name in the row becomes the name of the variable. In the last row that name is `apply`,
  // and `RootState.apply` has to be a function still.
  const coach = withVariables({ [refName]: { type: 'opts', ...option } }, { diesel: heater })
  const { hvacSvc, radioSvc, tankSvc } = coach
  // The grey tank starts as present, so the false that its row expects has to come from the
  // option.
  tankSvc.processTanks({ fresh: {}, grey: { present: true } })
  // Floor heat and radio are set by hand and before the report, because the option changes the
  // objects that it finds at that moment.
  hvacSvc.Hvac.floorHeat = { zones: { front: {} as FloorHeatZone } }
  radioSvc.radio = new FusionRadio(coach)
  coach.report(refName, value)
  // In the row with two sources there is one list of commands, so `USB` gets it and `__proto__`
  // leaves no entry. A condition that cannot be read leaves the heater its name "Burner".
  expect(read(coach)).toEqual(expected)
})

test('the key of a heat source tells its mode', () => {
  const { RootState, backendSvc } = withVariables({ any: { type: 'opts' } }, { diesel: heater })
  const names = [1, 12, 7, 0].map(value => {
    // The variable is made up on the spot and carries the name of the circuit, which is how the
    // value in the third byte finds `diesel`.
    backendSvc.processCV({ refName: 'diesel', type: 'opts' }, [0, 0, value, 0, 0, 0, 0, 0])
    return [RootState.circuits.diesel?.name, RootState.circuits.diesel?.autoState]
  })
  // The mode is put after the plain name and replaces an earlier one, so 12 gives "Burner<br>
  // Auto" without a trace of "Low". 7 changes nothing, and 0 takes the mode away.
  expect(names).toEqual([
    ['Burner<br> Low', false],
    ['Burner<br> Auto', true],
    ['Burner<br> Auto', true],
    ['Burner', false],
  ])
})

test('of two things on one output the one that the coach has gets its frames', () => {
  const { RootState, receive, report } = withVariables(
    { porch: { type: 'opts', system: 'porchLight' } },
    {},
    {
      circuits: {
        dcLoad: {
          circuits: { '12a': { refName: 'porchLight', type: 'light' }, '12b': { refName: 'stepLight', type: 'light' } },
        },
      },
    },
  )
  // The frame is for output 12, which `12a` and `12b` share, and the 200 turns on whichever light
  // receives it.
  const states = () => {
    receive('1FFBD', [12, 0, 200])
    return [RootState.circuits.porchLight?.state, RootState.circuits.stepLight?.state]
  }
  // The option of `porchLight` has not said yet that the coach has it, so the frame goes to
  // `stepLight`.
  expect(states()).toEqual([undefined, true])
  report('porch', 1)
  // `stepLight` is already on from the first frame; what this second one adds is the state of
  // `porchLight`.
  expect(states()).toEqual([true, true])
})
