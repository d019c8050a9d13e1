import { describe, expect, test, vi } from 'vitest'
import type { Circuit } from '../../common/circuit'
import { aCoach } from '../coach'
import { listen, type OperationName } from './listen'

describe('the status of a dimmer', () => {
  const data = [3, 255, 200, 253, 0, 0, 0, 0]
  const aDimmer = (fields: Partial<Circuit>) => {
    const coach = aCoach({ circuits: { dcDim: { circuits: { 3: { refName: 'circuit', type: 'relay' } } } } })
    return { coach, circuit: Object.assign(coach.RootState.circuits.circuit, fields) }
  }

  test.each<[type: string, operation: OperationName, args: (circuit: Circuit) => unknown[]]>([
    ['fan', 'ventFanSvc.dcDimVentFanLidStatus', circuit => [circuit, 'circuit', 200]],
    ['hvacStatus', 'hvacSvc.hvacStatus', circuit => [data, circuit]],
    ['hvacIndicator', 'hvacSvc.processIndicators', circuit => [data, circuit]],
    ['shadeIndicator', 'shadeSvc.WINDOW_SHADE_CONTROL_STATUS', circuit => ['FEDA', data, circuit]],
    ['awning', 'exteriorSvc.awningStatus', circuit => ['FEDA', data, circuit]],
    ['slide', 'exteriorSvc.slideStatus', circuit => ['FEDA', data, circuit]],
    ['enhancedSafetySlide', 'exteriorSvc.slideStatus', circuit => ['FEDA', data, circuit]],
    ['ags', 'powerSvc.agsAltStatus', circuit => [circuit]],
    ['dcDimEMS', 'powerSvc.processDcDimEms', circuit => [circuit]],
  ])('of type %s goes to %s', (type, operation, args) => {
    const { coach, circuit } = aDimmer({ type })
    const heard = listen(coach, 'backendSvc.dcDIM', operation)
    coach.receive('1FEDA', data)
    expect(heard).toEqual([
      ['backendSvc.dcDIM', 3, 200],
      [operation, ...args(circuit)],
    ])
  })

  test('is told to every type that the circuit has, once its lock is known', () => {
    const { coach, circuit } = aDimmer({ type: ['fan', 'awning'], processWarning: ['awningOut'] })
    const operations: OperationName[] = [
      'messageCenterSvc.processWarning',
      'ventFanSvc.dcDimVentFanLidStatus',
      'exteriorSvc.awningStatus',
    ]
    const heard = listen(coach, ...operations)
    coach.receive('1FEDA', data)
    expect(circuit.circuitLocked).toBe(true)
    coach.receive('1FEDA', data.with(3, 252))
    expect(circuit.circuitLocked).toBe(false)
    expect(heard.map(([name]) => name)).toEqual([...operations, ...operations])
  })

  test('without data leaves what it drives as it was', () => {
    const { coach, circuit } = aDimmer({ type: 'awning' })
    const states = [[3, 0, 0], [3], [3, 0, 200], [3]].map(frame => {
      coach.receive('1FEDA', frame)
      return circuit.state
    })
    expect(states).toEqual([false, false, true, true])
  })

  test('reaches a fan even if another section has a light of the same number', () => {
    const { coach } = aDimmer({ type: 'fan' })
    const heard = listen(coach, 'lightSvc.DC_DIMMER_STATUS_3', 'ventFanSvc.dcDimVentFanLidStatus')
    coach.lightSvc.lightCircuits = [3, 4]
    coach.receive('1FEDA', data)
    coach.receive('1FEDA', data.with(0, 4))
    expect(heard.map(([name]) => name)).toEqual(['lightSvc.DC_DIMMER_STATUS_3', 'ventFanSvc.dcDimVentFanLidStatus'])
  })
})

test('the status of a load goes to the burner, and to the state of the coach with or without a circuit', () => {
  const coach = aCoach()
  const heard = listen(coach, 'hvacSvc.fuelSourceStatus', 'backendSvc.DC_LOAD_STATUS')
  const data = [33, 1, 200, 0, 255, 255, 255, 255]
  coach.receive('1FFBD', data)
  expect(heard).toEqual([
    ['backendSvc.DC_LOAD_STATUS', data],
    ['hvacSvc.fuelSourceStatus', data],
  ])
})

test('a load has its new state when its owner hears of it', () => {
  const coach = aCoach({ circuits: { dcLoad: { circuits: { 33: { refName: 'generatorRuns', type: 'ags' } } } } })
  const agsAltStatus = vi.fn(({ state }: Circuit) => state)
  Object.assign(coach.powerSvc, { agsAltStatus })
  for (const level of [200, 0]) coach.receive('1FFBD', [33, 1, level])
  expect(agsAltStatus.mock.results.map(({ value }) => value)).toEqual([true, false])
})

test('the burner of the hydronic heater is told its state, and no other load is', () => {
  const loads = { 33: { refName: 'aquaHotBurnerStatus', type: 'status' }, 34: { refName: 'pump', type: 'status' } }
  const coach = aCoach({ circuits: { dcLoad: { circuits: loads } } })
  for (const number of [33, 34]) coach.receive('1FACA', [number, 0, 1])
  const { aquaHotBurnerStatus, pump } = coach.RootState.circuits
  expect([aquaHotBurnerStatus.state, pump.state]).toEqual([true, undefined])
})

test('only a dimmed output of the module is a light with a level', () => {
  const outputs = { 1: { refName: 'porch', type: 'light' }, 2: { refName: 'step', type: 'light', isPWM: false } }
  const coach = aCoach({
    DGN: { status: { P8_DC_LOAD_STATUS: '6392' } },
    circuits: { P8DcLoad: { circuits: outputs } },
  })
  const heard = listen(coach, 'backendSvc.P8DcLoad', 'lightSvc.P8LightStatus')
  const output = (number: number) => [0, number, 1, 100, 0, 0, 0, 0]
  for (const number of [1, 2, 3]) coach.receive('16392', output(number))
  expect(heard).toEqual([
    ['backendSvc.P8DcLoad', 1, output(1), '6392'],
    ['lightSvc.P8LightStatus', output(1)],
    ['backendSvc.P8DcLoad', 2, output(2), '6392'],
  ])
})

test.each([
  [0, 1],
  [3, 1],
  [16, 1],
  [192, 1],
  [20, 0],
  [5, 0],
])('the generator hears of faults with the lamps %i: %i', (lamps, calls) => {
  const coach = aCoach({ DGN: { status: { ONAN_ACTIVE_FAULT_STATUS: 'FECB' } } })
  const heard = listen(coach, 'powerSvc.onan.ONAN_ACTIVE_FAULT_STATUS')
  coach.receive('0FECB', [lamps])
  expect(heard).toHaveLength(calls)
})

describe('a proprietary status', () => {
  const slide = 'exteriorSvc.validSystem.VALID_SLIDES'
  const regulator = 'powerSvc.raza.GENERATOR_MODE'
  const shunt = 'powerSvc.goPowerShunt.house.GOPOWER_SHUNT_PROPRIETARY_DGN'
  const magnum = 'powerSvc.inverter.MAGNUM_PROPRIETARY_DGN'
  const xantrex = 'powerSvc.inverter.XANTREX_PROPRIETARY_DGN'

  const [SHUNT, OTHER] = [0xaf, 0x80]

  test.each<[bytes: number[], address: number, batteryRegulator: string, inverter: string, readers: OperationName[]]>([
    [[0x29, 0xd7], SHUNT, 'raza', 'xantrex', [slide, slide]],
    [[0x2a, 0], SHUNT, 'raza', 'xantrex', [regulator, regulator]],
    [[0x2a, 0], SHUNT, 'none', 'xantrex', [shunt, shunt]],
    [[0x29, 0], SHUNT, 'raza', 'xantrex', [shunt, shunt]],
    [[0x29, 0], OTHER, 'raza', 'xantrex', [xantrex, xantrex]],
    [[0x29, 0], OTHER, 'raza', 'xantrex3000', [xantrex]],
    [[0x29, 0], OTHER, 'raza', 'magnum', [magnum, xantrex]],
  ])('%j from %i with regulator %s and inverter %s', (bytes, address, batteryRegulator, type, readers) => {
    const devices: OperationName[] = [slide, shunt, magnum, xantrex]
    if (batteryRegulator === 'raza') devices.push(regulator)
    const heard = ['PROPRIETARY_STATUS', 'XANTREX_PROPRIETARY_DGN'].flatMap(name => {
      const coach = aCoach({
        DGN: { status: { [name]: 'EFDF' } },
        power: { acPower: { inverter: { type } }, dcPower: { batteryRegulator, batterySystem: 'goPowerShunt' } },
      })
      const heard = listen(coach, ...devices)
      coach.receive('0EFDF', bytes, address)
      return heard.map(([operation]) => operation)
    })
    expect(heard).toEqual(readers)
  })
})
