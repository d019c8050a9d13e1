/*
 * Sends raw option frames to a coach and looks at what they change: option states, hidden
 * circuits, pages, names and the input of the generator. `withOptions` puts controller 5 under
 * E210 and adds `tell`, which sends the bytes of that controller, while `receive` stays available
 * for other frames. Rules in the circuits read `$rootScope.options`, so an option has to be told
 * before its effect on a circuit can be seen.
 */
import { expect, test, vi } from 'vitest'
import type { OptionByte } from '../../../common/circuit'
import { fieldOf } from '../../../common/records'
import { aCoach, type ConfigPart } from '../../coach'

/** A coach whose controller 5 tells options, each in a byte or under a mask, and what option frames it then sends. */
function withOptions(options: Record<string, object>, { circuits, ...document }: ConfigPart = {}) {
  // The circuits of the caller are spread first, so tables such as `dcDim` stay beside E210, while
  // an E210 of the caller would be replaced.
  const coach = aCoach({
    ...document,
    circuits: { ...circuits, E210: { circuits: { 5: { refName: 'controller', type: 'options', ...options } } } },
  })
  // The 5 goes in front, so the first argument lands in `byte1` and the second in `byte2`:
  // `tell(0, 12)` sends 5, 0, 12.
  return Object.assign(coach, { tell: (...bytes: number[]) => coach.receive('1E210', [5, ...bytes]) })
}

test.each<[why: string, fields: object, byte: number, state: number]>([
  ['a whole byte', {}, 12, 12],
  ['a bit', { bitmask: '00001100' }, 4, 1],
  ['two bits that say more than on', { bitmask: '00001100' }, 8, 8],
  ['a bit under a hexadecimal mask and its shift', { bitmask: '0x30', bitshift: 4 }, 0x1f, 1],
  ['a bit under a hexadecimal mask without its shift', { bitmask: '0x30' }, 0x10, 0x10],
  ['a bit under a number', { bitmask: 1 }, 3, 1],
])('an option in %s', (_, fields, byte, state) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { RootState, tell } = withOptions({ byte2: { refName: 'option', ...fields } })
  // The 0 fills `byte1`, as the option sits in `byte2`. Of 0x1f the mask 0x30 leaves 0x10, which
  // the shift of 4 turns into 1; without a shift it stays 0x10. Under 00001100 a 4 gives 1 but an
  // 8 gives 8, so the result is not simply the masked bits moved down, which would be 2.
  tell(0, byte)
  expect((RootState.options as Record<string, OptionByte>).option.state).toBe(state)
})

test('an option of the coach hides a light and a page at once', () => {
  // One byte has two effects here: it sets the state that the `disable` rule of `ceiling` reads,
  // and through `cv` it shows or hides the page.
  const hasLights = { refName: 'hasLights', cv: { refName: 'lightsPage', type: 'optsPage', pages: 'lights' } }
  const ceiling = {
    refName: 'ceiling',
    type: 'light',
    room: 'front',
    disable: '$rootScope.options.hasLights.state === 0',
  }
  const { backendSvc, lightSvc, tell } = withOptions(
    { byte1: hasLights },
    { views: { lights: true }, circuits: { dcDim: { circuits: { 3: ceiling } } } },
  )
  const shown = () => [backendSvc.views.lights, !lightSvc.getCurrentLights()[0].hide]
  tell(0)
  expect(shown()).toEqual([false, false])
  tell(1)
  expect(shown()).toEqual([true, true])
})

test('the variable of an option gets the frame that it has, with the value of the option', () => {
  // The three 7s are there to be replaced. The first two come out as null and the third as the
  // told value 9, while 1 to 5 pass through unchanged.
  const cv = { refName: 'speeds', type: 'optsAcFans', room: 'front', can: [7, 7, 7, 1, 2, 3, 4, 5] }
  const { backendSvc, tell } = withOptions({ byte1: { refName: 'fanOption', cv } })
  const processCV = vi.spyOn(backendSvc, 'processCV')
  tell(9)
  expect(processCV.mock.calls[0][1]).toEqual([null, null, 9, 1, 2, 3, 4, 5])
})

test('a frame of an unknown controller, or of one that tells no options, changes nothing', () => {
  const lamp = { refName: 'lamp', disable: true, hideMe: true }
  const { RootState, receive } = withOptions(
    { byte1: { refName: 'option' } },
    { circuits: { dcDim: { circuits: { 3: lamp } } } },
  )
  receive('1E210', [6, 1])
  // Controller 5 is still known after this, but it no longer counts as one that tells options,
  // which is the second case of the test.
  Object.assign(RootState.circuits.controller as object, { type: 'triggers' })
  receive('1E210', [5, 1])
  // The lamp is a probe: with `disable` and `hideMe` both true, a frame that was taken up would
  // have hidden it.
  expect([RootState.options?.option.state, RootState.circuits.lamp?.hide]).toEqual([undefined, undefined])
})

test('the input of the generator stays as it was told last while the controller has no data', () => {
  const { powerSvc, tell } = withOptions({ byte1: { refName: 'OptGeneratorInput' } })
  // A 255 means that there is no data. The first one leaves the initial false, and the second one
  // keeps the true that the 1 before it had set.
  const inputs = [255, 1, 255, 0].map(byte => {
    tell(byte)
    return powerSvc.generatorInput
  })
  expect(inputs).toEqual([false, true, true, false])
})

test('a coach without a bed lift has its bed up, whatever the lift reports, until it gets one', () => {
  const bedLift = { refName: 'bedLiftStatus', type: 'relay', state: false }
  const { RootState, receive, tell } = withOptions(
    { byte1: { refName: 'OptBedLift' } },
    { circuits: { dcDim: { circuits: { 3: bedLift } } } },
  )
  const lift = RootState.circuits.bedLiftStatus
  // Tries two ways into the circuit, a frame for output 3 and a direct write of `isNew`. While the
  // option is 0 neither leaves a trace: the state reads true and `isNew` reads undefined.
  const after = (level: number) => {
    receive('1FEDA', [3, 0, level])
    Object.assign(lift as object, { isNew: level })
    return [lift?.state, lift && fieldOf(lift, 'isNew')]
  }
  tell(0)
  expect([after(0), after(200)]).toEqual([
    [true, undefined],
    [true, undefined],
  ])
  // From here on the circuit takes values again, level 0 as false and 200 as true. `lift` was
  // fetched before the option was told, so the same object has to serve in both phases.
  tell(1)
  expect([after(0), after(200)]).toEqual([
    [false, 0],
    [true, 200],
  ])
})

test('a circuit is called and shown as the options choose', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const kind = '$rootScope.options.kind.state'
  const circuits = {
    1: { refName: 'broken', disable: 'nonsense(', hideMe: true, hide: true },
    2: { refName: 'ac', name: 'Air', hide: true },
    3: { refName: 'acOpt1', name: 'Front air', hide: false, disable: `${kind} === 1` },
    4: { refName: 'acOpt2', name: 'Rear air', hide: false, disable: `${kind} > 0` },
    5: { refName: 'heater', name: 'Heater', disable: kind, altName: 'Furnace', altNameCondition: `${kind} === 2` },
    6: { refName: 'lamp', disable: `${kind} === 0`, hideMe: true },
  }
  const { RootState, tell } = withOptions({ byte1: { refName: 'kind' } }, { circuits: { dcDim: { circuits } } })
  const { ac, broken, heater, lamp } = RootState.circuits
  // At 1 the rules of both `acOpt1` and `acOpt2` hold, and `ac` takes the name of the first; at 2
  // just the second holds. The closing 0 separates what is kept from what is undone: `ac` stays
  // "Rear air" as no rule gives it another name, while `heater` gets its own name back and `lamp`
  // is hidden again.
  const found = [0, 1, 2, 0].map(value => {
    tell(value)
    return [ac?.name, ac?.hide, heater?.name, lamp?.hide]
  })
  expect(found).toEqual([
    ['Air', true, 'Heater', true],
    ['Front air', false, 'Heater', false],
    ['Rear air', false, 'Furnace', false],
    ['Rear air', false, 'Heater', true],
  ])
  // A rule that cannot be read changes nothing.
  expect(broken?.hide).toBe(true)
})

test('the electric element of a hydronic heater is one of two, or the only one', () => {
  const loads = { 7: { refName: 'electricStatusLow' }, 8: { refName: 'electricStatusHigh' } }
  const { RootState, dgnSvc, tell } = withOptions(
    { byte1: { refName: 'dualModeOpt' } },
    { circuits: { acLoad: { circuits: loads } } },
  )
  // Output 7 is looked up by its number because its `refName` depends on the option: it is
  // `electricStatus` when it is the only element and `electricStatusLow` when there are two.
  const found = () => [
    RootState.circuits.electricStatusHigh?.hide,
    dgnSvc.refNameAt('acLoad', 7),
    dgnSvc.circuitAt('acLoad', 7)?.name,
  ]
  tell(0)
  expect(found()).toEqual([true, 'electricStatus', 'Aqua Hot'])
  tell(1)
  expect(found()).toEqual([false, 'electricStatusLow', 'Aqua Hot Low'])
})
