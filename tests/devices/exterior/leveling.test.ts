/*
 * Checks how the leveling service reads frames from the bus and what its keys send. withJacks
 * builds a coach for one make, whose receive feeds frames in, and status and points turn the lit
 * buttons, indicators and grid points into short strings to compare. withLippert adds the Lippert
 * system itself and control, which delivers a frame holding just a process code. State builds up
 * in one coach from frame to frame, so the order of the frames inside a test matters.
 */
import { expect, test, vi } from 'vitest'
import { aCoach } from '../../coach'
import { touchKey } from '../../finger'

const DGN = {
  status: {
    LEVELING_CONTROL_STATUS: 'FFED',
    LEVELING_JACK_STATUS: 'FFEC',
    LEVELING_SENSOR_STATUS: 'FFEB',
    LIPPERT_LEVELING_SENSOR_STATUS: 'FFEA',
  },
}
const indicators = ['operating', 'excessiveSlope', 'lowVoltage', 'ignitionOn', 'engageParkBreak', 'travelMode']
const buttons = ['autoLevel', 'allRetract', 'cancel']

/**
 * The fields of more are spread last, so they replace defaults of the same name. Only cancel
 * starts hidden.
 */
function withJacks(type: string, more: object = {}) {
  const coach = aCoach({
    DGN,
    leveling: {
      type,
      additionalStatusBox: indicators.map(refName => ({ refName })),
      utilityButtons: buttons.map(refName => ({ refName, hide: refName === 'cancel' })),
      statusGrid: [0, 1, 2].map(() => [{}, {}, {}]),
      ...more,
    },
  })
  const system = coach.levelingSvc.levelingSystem as NonNullable<typeof coach.levelingSvc.levelingSystem>
  const lit = (entries: { refName?: string; state?: boolean }[]) =>
    entries.filter(({ state }) => state).map(({ refName }) => refName)
  // Buttons come before indicators, each in the order of the system's own list. A system without
  // additionalStatusBox shows its buttons alone.
  const status = () => {
    const shown = 'additionalStatusBox' in system ? lit(system.additionalStatusBox) : []
    return [...lit(system.utilityButtons), ...shown].join(' ')
  }
  // A lit point is an x, so a grid with only its first point lit reads 'x.. ... ...'.
  const points = () => system.statusGrid.map(row => row.map(({ state }) => (state ? 'x' : '.')).join('')).join(' ')
  return Object.assign(coach, { system, status, points })
}

test.each([
  ['Equalizer Systems', [8, 0, 0, 0, 0, 0, 0, 0], 'autoLevel operating'],
  ['Equalizer Systems', [3, 0, 4, 0, 0, 0, 0, 0x10], 'allRetract operating excessiveSlope lowVoltage'],
  ['Equalizer Systems', [72, 0, 5, 0, 0, 0, 0, 0x0b], 'operating excessiveSlope ignitionOn engageParkBreak'],
  ['Equalizer Systems', [17, 0, 0, 0, 0, 0, 0, 0x20], ''],
  ['HWH', [8, 0x80, 4, 0, 0, 0, 0, 0xff], 'autoLevel excessiveSlope travelMode'],
  ['HWH', [72, 0, 1, 0, 0, 0, 0, 0], ''],
])('%s tells with %j: %s', (type, data, expected) => {
  const { receive, status } = withJacks(type)
  receive('1FFED', data)
  expect(status()).toBe(expected)
  // Eight zero bytes must put out whatever the frame before had lit.
  receive('1FFED', Array(8).fill(0))
  expect(status()).toBe('')
})

test.each(['Equalizer Systems', 'HWH', 'Lippert'])('%s may go from one process to the next without a pause', type => {
  const { receive, system } = withJacks(type)
  // The codes reach the same coach one after another, with no 0 between them. In the table above,
  // 17 from rest lights nothing for Equalizer Systems, but after 8 it leaves autoLevel lit.
  const lit = [8, 3, 8, 17].map(process => {
    receive('1FFED', [process])
    return system.utilityButtons.flatMap(({ refName, state }) => (state ? [refName] : []))
  })
  expect(lit).toEqual([['autoLevel'], ['allRetract'], ['autoLevel'], ['autoLevel']])
})

test.each([
  ['cancel', ['19FFEE00 00 00 00 00 00 FF FF FF']],
  ['autoLevel', []],
])('while another phone locks the module, the key %s sends %j', (refName, expected) => {
  const coach = withJacks('Lippert')
  const { bleSocketSvc, exteriorCtrl, levelingSvc, sent } = coach
  Object.assign(bleSocketSvc, { connection: { writeLocked: true } })
  // Both keys carry the same command, so only the refName can decide whether it goes out.
  const press = ['can,0x19FFEE00,00,00,00,00,00,FF,FF,FF']
  touchKey(coach, exteriorCtrl.machineryTouch(levelingSvc.levelingKey({ refName, press }))).lift()
  expect(sent).toEqual(expected)
})

test('the picture shows the jacks that stand and, for one make, the sides that are low', () => {
  const { points, receive } = withJacks('HWH')
  // 0x41 has two bits set and lights two points. The two bits of 0x14 then add two more without
  // putting out the first ones.
  receive('1FFEC', [0, 0x41])
  expect(points()).toBe('x.. ... x..')
  receive('1FFEB', [0x14])
  expect(points()).toBe('xx. ..x x..')
  const other = withJacks('Equalizer Systems')
  other.receive('1FFEB', [0x14])
  expect(other.points()).toBe('... ... ...')
})

test('one make hears of the park brake from the coach', () => {
  const { receive, status } = withJacks('HWH')
  // No process frame is needed: 0xfd, which is 255 without bit 1, lights the indicator by itself.
  receive('1FFF4', [0, 255, 255, 255, 0xfd, 255])
  expect(status()).toBe('engageParkBreak')
})

test('another configuration leaves nothing of the jacks', () => {
  const { configLoaderSvc, levelingSvc } = withJacks('HWH')
  const { data } = structuredClone(configLoaderSvc.inForce ?? { data: {} })
  // leveling comes after the spread, so undefined overrides the jacks of the copied configuration.
  configLoaderSvc.populateData({ data: { ...data, leveling: undefined } as never })
  expect(levelingSvc.levelingSystem).toBeUndefined()
})

function withLippert(more: object = {}) {
  const coach = withJacks('Lippert', more)
  const { lippert } = coach.levelingSvc
  if (!lippert) throw new Error('no Lippert system')
  return { ...coach, lippert, control: (code: number) => coach.receive('1FFED', [code]), receive: coach.receive }
}

test('what is under way can be aborted, and the hitch is warned of once each time', () => {
  const { control, lippert } = withLippert()
  const cancel = lippert.utilityButtons[2]
  control(8)
  expect([lippert.processStatus, cancel.hide]).toEqual(['Auto Leveling in Progress', false])
  control(0)
  expect([lippert.processStatus, cancel.hide]).toEqual(['', true])
  // The flag is lowered before each frame, so each result tells whether that very frame raised it.
  // The second 10 only repeats the first, while the 0 ends the process and lets the next 10 warn
  // again.
  const warned = [10, 10, 0, 10].map(code => {
    lippert.warnsOfHitch = false
    control(code)
    return lippert.warnsOfHitch
  })
  expect(warned).toEqual([true, false, false, true])
})

test('what is under way can be aborted from the first touch on, whatever else the coach tells', () => {
  const coach = withLippert()
  const { control, exteriorCtrl, levelingSvc, lippert, receive } = coach
  const [autoLevel, , cancel] = lippert.utilityButtons
  control(0)
  vi.advanceTimersByTime(5000)
  const key = levelingSvc.levelingKey(Object.assign(autoLevel, { press: ['can,0x19FFEE00,8'] }), isDown => {
    if (isDown) lippert.showProcess('autoLevel')
  })
  touchKey(coach, exteriorCtrl.machineryTouch(key)).lift()
  // This frame tells of the ignition, not of leveling, and must not hide cancel again. Only the
  // process code 0 further down does that.
  receive('1FFF4', [0, 255, 255, 255, 255, 0xfd])
  vi.advanceTimersByTime(1000)
  expect(cancel.hide).toBe(false)
  control(0)
  expect(cancel.hide).toBe(true)
})

test('a fault stays until it is gone or cleared', () => {
  const { control, lippert, receive } = withLippert()
  // The code goes into the fifth byte and last into the eighth. Code 162 of kind 68 counts with 15
  // there, but not with 14.
  const report = (kind: number, code: number, last = 15) => receive('1FFEA', [kind, 0, 0, 0, code, 0, 0, last])
  report(68, 162, 14)
  report(64, 2)
  expect(lippert.errorDict.size).toBe(0)
  report(68, 162)
  report(64, 109)
  expect([lippert.processStatus, ...lippert.errorDict.values()]).toEqual([
    'Fault has Occured',
    'Operating Voltage Dropout',
    'Zero Not Configured',
  ])
  control(8)
  // Clearing empties the faults but must leave the text of the running process alone.
  lippert.setFaultClear()
  expect([lippert.processStatus, lippert.errorDict.size]).toEqual(['Auto Leveling in Progress', 0])
  report(68, 162)
  // Here the fault goes by a report instead of setFaultClear, and the process text ends up empty
  // too.
  report(5, 255)
  expect([lippert.processStatus, lippert.errorDict.size]).toEqual(['', 0])
})

test('the colours count touches only while the touchpad lets the keys move anything', () => {
  const { control, lippert } = withLippert()
  const right = { displayName: 'frontRight', red: 'red', green: 'green', blue: 'blue' }
  const touched = (...ways: (1 | -1)[]) => {
    for (const way of ways) lippert.countTouch(2, way)
    return lippert.colorOf(right)
  }
  expect(touched(1)).toBe('green')
  // From here on touches count: one up turns green to blue, then two down pass green again and end
  // at red. The touch before this and the one after control(0) change nothing.
  control(72)
  expect([touched(1), touched(-1), touched(-1)]).toEqual(['blue', 'green', 'red'])
  control(0)
  expect(touched(1)).toBe('red')
})

test('each arrangement has its own jacks, and the hydraulic ones on the sides none at the rear', () => {
  // rear comes last, so the last name left tells both which list is in use and whether its rear
  // jack was dropped.
  const positions = (name: string) => ['front', 'left', 'right', 'rear'].map(side => ({ displayName: name + side }))
  const lists = ['HS', 'HC', 'ES', 'EC'].map(name => [`jackButtons${name}`, positions(name)])
  const { lippert } = withLippert(Object.fromEntries(lists))
  const last = () => lippert.jackButtons.at(-1)?.displayName
  const found = [last()]
  // From HS the angle leads to HC, the type to EC and the angle again to ES.
  for (const change of ['setJackAngle', 'setJackType', 'setJackAngle'] as const) {
    lippert[change]()
    found.push(last())
  }
  expect(found).toEqual(['HSright', 'HCrear', 'ECrear', 'ESrear'])
})
