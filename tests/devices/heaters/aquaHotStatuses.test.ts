/*
 * Checks how status frames become readings, faults, messages and the look of the keys. A frame
 * goes in through receive, and heater, faults and the circuits show the result. The second status
 * (1FE9F) also feeds the watch for a silent heater, and some of its faults outlast their reading.
 * The third status (1FE9D) reports outputs and temperatures, partly depending on model and
 * firmware. The first byte names the heater, and only frames with a 1 there count.
 */
import { describe, expect, test, vi } from 'vitest'
import { aDocument } from '../../coach'
import { anAquaHot } from './anAquaHot'

const [GREEN, BLACK, RED] = ['rgba(0,255,0,1)', 'rgba(0,0,0,1)', 'rgba(255,0,0,1)']

describe('the second status', () => {
  // Each row has the eight bytes, some of the readings and the complete list of faults. In the
  // second byte the low half belongs to the burner and the high half to the electric elements:
  // 0x21 is burner low, elements high. The zones take two bits each from the third byte on: 0x04
  // puts a 1 in zone 2, which reads HOT WATER, and 0x0c puts a 3 there, which reads OFF.
  test.each<[string, number[], object, string[]]>([
    [
      'the burner runs low, the elements high',
      [1, 0x21, 0, 0, 0, 0, 0, 0],
      { combustion: 'ON', combustionHome: 'ON', electric: 'ON', electricLow: 'OFF', electricHigh: 'ON', status: 'OK' },
      [],
    ],
    [
      'a zone takes what is still warm',
      [1, 0, 0x04, 0, 0, 0, 0, 0],
      { combustion: 'STANDBY', combustionHome: 'OFF', heatingZone1: 'OFF', heatingZone2: 'HOT WATER' },
      [],
    ],
    [
      'a zone without a valid state is off',
      [1, 0, 0x0c, 0, 0, 0, 0, 0],
      { combustion: 'OFF', heatingZone2: 'OFF' },
      [],
    ],
    [
      'burner and fifth zone have a fault',
      [1, 0x3e, 0, 0x02, 0, 0, 0, 0],
      { combustion: 'Error', combustionHome: 'Error', electric: 'OFF', heatingZone5: 'ERROR', status: 'FAULT' },
      ['combustion', 'heatingZone5'],
    ],
    [
      'what the coach asks for',
      [1, 0, 0, 0x14, 0x54, 0x01, 0x01, 0x59],
      {
        moduleTestMode: 'ON',
        enginePreheat: 'HOT WATER',
        inputStatusDiesel: 'OFF',
        inputStatusElectricStatus: 'Hi & Lo',
        inputStatusEnginePreheat: 'ON',
        inputStatusZone1: 'ON',
        inputStatusZone2: 'OFF',
        inputStatusZone5: 'ON',
        sensorStatusLowLevel: 'ADD FLUID',
        coolantLevelStatus: 'ADD FLUID',
        sensorStatusLowTemp: 'HOT WATER',
        sensorStatusControlThermostat: 'HEATING',
        sensorStatusDieselBurner: 'ON',
      },
      ['sensorStatusLowLevel'],
    ],
    [
      'the burner runs although nothing asks for heat',
      [1, 0, 0, 0, 0, 0, 0, 0x40],
      { sensorStatusControlThermostat: 'AT TEMP' },
      ['thermistorError', 'overHeatError'],
    ],
  ])('%s', (_, data, readings, faults) => {
    const coach = anAquaHot()
    coach.receive('1FE9F', data)
    expect(coach.heater()).toMatchObject(readings)
    // Compared as a whole, so a fault that a row doesn't expect fails it too, while the readings
    // above may hold more than is listed.
    expect(coach.faults()).toEqual(faults)
  })

  test('some faults go with their reading, others only with a reset', () => {
    const { faults, heater, receive } = anAquaHot()
    receive('1FE9F', [1, 0xe0, 0, 0, 0, 0, 0x18, 0x40])
    expect(heater()).toMatchObject({ electric: 'ERROR', voltageStatus: 'ERROR: VOLTAGE SHUTOFF', burnerFault: true })
    // The elements' error and the thermistor error go as soon as their readings do. The shutoff,
    // the burner fault and the overheating stay, although this frame no longer reports them, and
    // low voltage joins them.
    receive('1FE9F', [1, 0xc0, 0, 0, 0, 0, 0x04, 0x50])
    expect(faults()).toEqual(['voltageStatus', 'burnerFault', 'overHeatError', 'voltageStatusLowVolt'])
    receive('1FE9F', [1, 0, 0, 0, 0, 0, 0, 0])
    expect(faults()).toEqual(['voltageStatus', 'burnerFault', 'overHeatError'])
    // The status follows the latest frame alone, so it is OK while three faults are still kept.
    expect(heater()).toMatchObject({ status: 'OK', electricAuto: 'ON', electricHigh: 'OFF', burnerFault: false })
    // The module has been reset.
    receive('1FE9F', [2, 0, 0, 0, 0, 0, 0, 0x10])
    // The frame begins with 2, so the faults of heater 1 are untouched. The same bytes with a 1
    // clear them. They differ from the frame that kept the three faults just in the last byte,
    // 0x10 instead of 0.
    expect(faults()).toHaveLength(3)
    receive('1FE9F', [1, 0, 0, 0, 0, 0, 0, 0x10])
    expect(faults()).toEqual([])
  })

  test('the keys show their sources, rooms and floors their heat', () => {
    const source = { name: 'Burner<br> Auto', nonCVAHName: 'Burner', AHActive: false }
    // The room of a heating zone may name a climate zone, as front does, or a circuit, as
    // rearFHStatus does. Both kinds must follow the zone's two bits.
    const { RootState, hvacSvc, receive } = anAquaHot(
      {
        diesel: source,
        // Its condition has the last word, whatever the burner has.
        electric: { condition: { conditional: 'true::shown::hidden', _key: 'state', shown: 'by condition' } },
        enginePreheat: {},
        heatingZone1AH: { room: 'front' },
        heatingZone3AH: { room: 'rearFHStatus' },
        rearFHStatus: {},
      },
      { Hvac: { front: { refName: 'front', zone: 0 } } },
    )
    const { diesel, electric, enginePreheat, heatingZone3AH, rearFHStatus } = RootState.circuits
    // Burner and elements run low, zones 1 and 3 and the engine preheat take heat: 0x11 sets the
    // lowest bit of each half, which for the zones means the first and the third.
    receive('1FE9F', [1, 0x11, 0x11, 0x10, 0, 0, 0, 0])
    expect(diesel).toMatchObject({ state: true, color: GREEN, AHActive: true, name: 'Burner<br> Low' })
    expect(electric).toMatchObject({ state: 'by condition', color: GREEN })
    expect(enginePreheat).toMatchObject({ state: true, color: GREEN })
    expect([hvacSvc.climateZones.front.indicators.AH.status, rearFHStatus.state]).toEqual([true, true])

    receive('1FE9F', [1, 0, 0x20, 0, 0, 0, 0x10, 0])
    // With the burner off, the key goes back to its nonCVAHName. The red comes from 0x10 in the
    // seventh byte, the burner fault.
    expect(diesel).toMatchObject({ state: false, color: RED, AHActive: false, name: 'Burner' })
    // What a zone with a fault does is not known.
    expect([hvacSvc.climateZones.front.indicators.AH.status, rearFHStatus.state]).toEqual([false, true])
    receive('1FE9F', [1, 0, 0, 0, 0, 0, 0x10, 0x01])
    // The burner fault is still reported, but the 0x01 in the last byte, low fluid, takes
    // precedence and makes the key black.
    expect(diesel.color).toBe(BLACK)
    expect([heatingZone3AH.state, rearFHStatus.state]).toEqual([false, false])
  })
})

test('a heater that falls silent says so after a minute, and recovers', () => {
  const { faults, heater, messageCenterSvc, receive } = anAquaHot()
  vi.advanceTimersByTime(120_000)
  // Before the first frame the reading says No Communication, yet no fault is raised however long
  // it takes: the watch starts with a frame.
  expect([heater().status, faults()]).toEqual(['No Communication', []])
  receive('1FE9F', [1, 0, 0, 0, 0, 0, 0, 0])
  // Together with the next step this pins the limit: nothing at 59,999 ms, the fault at 60,000 ms.
  vi.advanceTimersByTime(59_999)
  expect(heater().status).toBe('OK')
  vi.advanceTimersByTime(1)
  expect(heater()).toMatchObject({ status: 'No Communication', aquahotStatus: 'No Communication' })
  expect(messageCenterSvc.shown[0].notification.message).toBe('No Communication with Aqua-Hot Module')
  receive('1FE9F', [1, 0, 0, 0, 0, 0, 0, 0])
  expect([heater().status, faults(), messageCenterSvc.shown]).toEqual(['OK', [], []])
})

test('a heater that the phone was not there to hear is not taken for a silent one', () => {
  const { bleSocketSvc, faults, receive } = anAquaHot()
  receive('1FE9F', [1, 0, 0, 0, 0, 0, 0, 0])
  bleSocketSvc.isConnected = false
  vi.advanceTimersByTime(120_000)
  bleSocketSvc.isConnected = true
  // Two minutes have passed since the last frame, but without a link they don't count against the
  // heater.
  expect(faults()).toEqual([])
  // With the link up, a further minute without a frame is enough to raise the fault.
  vi.advanceTimersByTime(60_000)
  expect(faults()).toEqual(['noCommunication'])
})

test('another coach is not told that the heater of the one before is silent', () => {
  const { configLoaderSvc, faults, messageCenterSvc, receive } = anAquaHot()
  receive('1FE9F', [1, 0x0e, 0, 0, 0, 0, 0, 0])
  // Loading another configuration has to clear the combustion fault and its message, and also end
  // the watch that the frame started. Otherwise the two minutes below would raise the fault in the
  // new coach.
  configLoaderSvc.populateData({ data: aDocument() })
  vi.advanceTimersByTime(120_000)
  expect([faults(), messageCenterSvc.shown]).toEqual([[], []])
})

describe('the third status', () => {
  // Outputs and temperatures take two bits each. 0x9e is 10 01 11 10 in binary, read from the
  // right: pump 1 has output 2 (OVER CRT) and temperature 3 (OFF), pump 2 output 1 (ON) and
  // temperature 2 (Over-Temp). An output of 3, UNDR CRT, is shown but isn't a fault.
  test.each<[string, number[], object, string[]]>([
    [
      'pumps',
      [1, 0x9e],
      {
        outputStatusPump1: 'OVER CRT',
        tempStatusPump1: 'OFF',
        outputStatusPump2: 'ON',
        tempStatusPump2: 'Error: Over-Temp',
      },
      ['outputStatusPump1OverCrt', 'tempStatusPump2'],
    ],
    [
      'a fan that takes too little',
      [1, 0, 0, 0x03],
      { outputStatusZoneFan1: 'UNDR CRT', tempStatusZoneFan1: 'OK' },
      [],
    ],
    ['a warm fan', [1, 0, 0, 0x04], { tempStatusZoneFan1: 'TEMP HIGH' }, ['tempStatusZoneFan1TempHigh']],
    ['a hot fan', [1, 0, 0, 0, 0, 0x08], { tempStatusZoneFan5: 'Error: Over-Temp' }, ['tempStatusZoneFan5OverTemp']],
    [
      'the burner',
      [1, 0, 0, 0, 0, 0x60],
      { outputStatusDiesel: 'OVER CRT', tempStatusDiesel: 'TEMP HIGH' },
      ['outputStatusDieselOverCrt', 'tempStatusDieselTempHigh'],
    ],
    ['another heater', [2, 0x9e], { status: 'No Communication' }, []],
  ])('%s', (_, data, readings, faults) => {
    const coach = anAquaHot()
    // The rows leave out trailing zeros; this fills each up to the eight bytes of a frame.
    coach.receive('1FE9D', [...data, 0, 0, 0, 0, 0, 0].slice(0, 8))
    expect(coach.heater()).toMatchObject(readings)
    expect(coach.faults()).toEqual(faults)
    // Unlike some faults of the second status, those of the third all go with their reading,
    // without a reset.
    coach.receive('1FE9D', [1, 0, 0, 0, 0, 0, 0, 0])
    expect(coach.faults()).toEqual([])
  })

  // The same bits mean different outputs. An A400D reports its second boost pump there from
  // firmware 2 on, and its high electric element before that. An A600D reports the element even
  // with firmware 2, and then has no reading for boost pump 1.
  test.each([
    ['A400D', 2, 'BoostPump2', 'OFF'],
    ['A400D', 1, 'ElectricHigh', undefined],
    ['A600D', 2, 'ElectricHigh', undefined],
  ])('an %s with firmware %i reports its %s', (model, firmware, output, boostPump1) => {
    const { aquaHotSvc, faults, heater, present, receive } = anAquaHot()
    present(model, firmware)
    expect(aquaHotSvc.hides('testBoostPump1')).toBe(firmware < 2)
    receive('1FE9D', [1, 0, 0, 0, 0, 0, 0x02, 0xf0])
    expect(faults()).toEqual([`outputStatus${output}OverCrt`])
    expect(heater()).toMatchObject({ [`outputStatus${output}`]: 'OVER CRT', outputStatusBurnerIndicator: 'OFF' })
    expect(heater().outputStatusBoostPump1).toBe(boostPump1)
  })

  test.each([
    [{}, 0x01, 'rgba(65,200,57,1)'],
    [{}, 0x00, BLACK],
    [{ AHActive: true }, 0x00, RED],
    [{ AHActive: true }, 0x03, BLACK],
  ])('a burner %j whose lamp says %i has the colour %s', (diesel, lamp, color) => {
    // The key starts out red, so a green or black result must have been set by the frame.
    const { RootState, receive } = anAquaHot({ diesel: { ...diesel, color: RED } })
    receive('1FE9D', [1, 0, 0, 0, 0, 0, 0, lamp])
    expect(RootState.circuits.diesel.color).toBe(color)
  })
})

// Each row tells which keys are hidden, the name that the low key gets and whether there are two
// elements. With a single element the high key is hidden and the low one is plainly called
// Aqua-Hot.
test.each([
  ['A400D', { electricStatusHigh: true, enginePreheat: true }, 'Aqua-Hot', false],
  ['A450D', { electricStatusHigh: true, enginePreheat: false }, 'Aqua-Hot', false],
  ['A675D', { electricStatusHigh: false, enginePreheat: false }, 'Aqua-Hot Low', true],
  ['A250D', {}, undefined, true],
])('the keys fit an %s: %j', (model, hidden, name, hasTwoElements) => {
  const coach = anAquaHot({ electricStatusLow: {}, electricStatusHigh: {}, enginePreheat: {} })
  coach.present(model, 2)
  expect(coach.powerSvc.electricHighLow()).toBe(hasTwoElements)
  const { electricStatusLow, electricStatusHigh, enginePreheat } = coach.RootState.circuits
  // Undefined stands for a key whose hide was not set, as on the A250D; false means that it was
  // set to be shown.
  expect({ electricStatusHigh: electricStatusHigh.hide, enginePreheat: enginePreheat.hide }).toEqual({
    electricStatusHigh: undefined,
    enginePreheat: undefined,
    ...hidden,
  })
  expect(electricStatusLow.name).toBe(name)
})
