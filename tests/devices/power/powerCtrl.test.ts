/*
 * Checks what the power controller makes of battery, charger, load and generator data: gauge
 * levels and colours, the source a gauge reads from, summed and averaged values, and the rows of
 * the energy management page. Most of the tests build a coach from a small configuration, send it
 * frames and then read the controller. The charger tests also look at the frames that go out,
 * because a tap may either send a command or only open a question.
 */
import { describe, expect, test, vi } from 'vitest'
import { aCoach } from '../../coach'
import { aPanel } from '../../panel'
import { current } from './counts'

// Colours change just above 70 and just above 40 percent. A charge over 100 is capped, a charge of
// 0 still fills 10 percent, and a placeholder fills nothing. Numbers given as text count as
// numbers.
describe('the gauge of a battery', () => {
  test.each([
    [85, 85, 'good'],
    [150, 100, 'good'],
    ['71', 71, 'good'],
    [70, 70, 'caution'],
    [41, 41, 'caution'],
    [40, 40, 'warning'],
    [0, 10, 'warning'],
    ['---', 0, 'warning'],
  ])('with a charge of %s is filled by %i %% and %s', (charge, percent, color) => {
    expect(aPanel().powerCtrl.levelBySOC(charge)).toEqual({ percent, color })
  })

  // The rows agree with one percent for each 0.01 V above 11.5 V, or above 23 V for a 24 V
  // battery, held between 10 and 100: 11.9 V gives 40. The colours have limits of their own, since
  // 50 percent is a warning here and would be caution by charge.
  test.each([
    ['12.2', undefined, 70, 'good'],
    ['11.9', 12, 40, 'warning'],
    ['11.5', 12, 10, 'warning'],
    ['24.5', 24, 100, 'good'],
    ['23.5', 24, 50, 'warning'],
  ])('with %s V of %s is filled by %i %% and %s', (volts, most, percent, color) => {
    const level = aPanel().powerCtrl.levelByVoltage(volts, most)
    expect([Math.round(level?.percent ?? 0), level?.color]).toEqual([percent, color])
  })
})

test('each of several batteries has one gauge, under its name or its type', () => {
  // The case number ties a battery to the instance in the frame. For the second one the display
  // text wins over the type.
  const dcPower = { house: { type: 'house', case: 1 }, start: { type: 'chassis', display: 'Engine', case: 2 } }
  const { powerCtrl, receive } = aCoach({ power: { multiBattery: true, dcPower } })
  // Volts come in steps of 0.05: 0xF4 = 244 gives 12.2 and 0xFE = 254 gives 12.7.
  for (const [instance, volts] of [
    [1, 0xf4],
    [2, 0xfe],
  ])
    receive('1AAFD', [instance, 255, volts, 0])
  expect(powerCtrl.otherGauges().map(({ name, reading }) => `${name} ${reading}`)).toEqual([
    'House 12.2',
    'Engine 12.7',
  ])
  // With several batteries the single house gauge and its volts must stay undefined.
  expect([powerCtrl.houseGauge(), powerCtrl.houseVolts()]).toEqual([undefined, undefined])
})

test('the house battery shows its state of charge while somebody tells that, and else its volts', () => {
  const { powerCtrl, receive } = aCoach({
    DGN: { status: { DC_SOURCE_STATUS_2: 'FFFC' } },
    power: { dcPower: { house: { batteryName: 'Lounge' } }, cerbo: { devices: { bms: {}, bms2: {} } } },
  })
  receive('1AAFD', [1, 255, 0xf4, 0x00])
  const shown = () => [powerCtrl.houseGauge()].map(gauge => [gauge?.name, gauge?.reading, gauge?.unit])[0]
  expect(shown()).toEqual(['Lounge', '12.2', 'V'])
  receive('1FFFC', [1, 120, 0, 0, 170])
  expect(shown()).toEqual(['Lounge', 85, '%'])
  // At 20 s both batteries are fresh and the first one wins with 170 / 2 = 85. At 35 s its reading
  // is older than 30 s, so the second takes over with 80. At 50 s that one has expired too and the
  // volts from the start come back.
  vi.advanceTimersByTime(20_000)
  receive('1FFFC', [2, 120, 0, 0, 160])
  expect(shown()).toEqual(['Lounge', 85, '%'])
  vi.advanceTimersByTime(15_000)
  expect(shown()).toEqual(['Lounge', 80, '%'])
  vi.advanceTimersByTime(15_000)
  expect(shown()).toEqual(['Lounge', '12.2', 'V'])
})

// Each shunt is cut to whole amperes before the sum: 12.6 and 3.6 A give -12 and -3, so -15 and
// not -16. With one shunt configured, the frame of the second is not counted.
test.each([
  [1, -12],
  [2, -15],
])('%i shunts of Go Power! give the house battery %i A', (numOfShunts, amperes) => {
  const { powerCtrl, receive } = aCoach({ power: { dcPower: { batterySystem: 'goPowerShunt', numOfShunts } } })
  expect(powerCtrl.houseCurrent()).toBe('----')
  receive('1FFFD', [1, 120, 252, 0, ...current(12_600)])
  receive('1FFFD', [2, 120, 252, 0, ...current(3_600)])
  expect(powerCtrl.houseCurrent()).toBe(amperes)
})

// Placeholders are left out of the average and do not count as zero, so '----' and 80 give 80.
// 50.5 is rounded up to 51.
test.each([
  [[50, 51], 51],
  [['----', 80], 80],
  [['----'], '---'],
])('batteries with %j percent have %s on average', (charges, average) => {
  const devices = Object.fromEntries(charges.map((_, i) => [i === 0 ? 'bms' : `bms${i + 1}`, {}]))
  const { powerCtrl, powerSvc } = aCoach({ power: { lithionics: { devices } } })
  for (const [i, device] of Object.values(powerSvc.lithionics).entries()) {
    // An own property on the device takes the place of its reading, so no frames are needed.
    Object.defineProperty(device, 'stateOfCharge', { value: charges[i] })
  }
  expect(powerCtrl.getAverageSoC()).toBe(average)
})

// Only a reported status of 6 leads to the question, and a configured 'Disabled' prevents it. When
// it asks, the screen changes, the charger is remembered and nothing is sent yet; otherwise one
// frame goes out at once.
test.each<[status: number, configured: string | undefined, asks: boolean]>([
  [6, undefined, true],
  [0, undefined, false],
  [4, undefined, false],
  [6, 'Disabled', false],
  [0, 'Charging', false],
])('a charger with the status %i that is configured as %s is asked about: %s', (status, chargeStatus, asks) => {
  const { navSvc, powerCtrl, receive, sent } = aCoach({
    power: { chargerWarning: true, acPower: { inverter: { leg2: { chargeStatus } } } },
  })
  receive('1FFC7', [2, 255, 255, 255, 255, 255, status])
  powerCtrl.charger(2)
  expect([navSvc.currentScreen === 'chargerDisableWarning', powerCtrl.chargerToDisable === 2, sent.length]).toEqual(
    asks ? [true, true, 0] : [false, false, 1],
  )
})

test('a charger that went off while the owner was asked about it is not switched on by his answer', () => {
  const { powerCtrl, receive, sent } = aCoach({ power: { chargerWarning: true } })
  // The status is 6 when the question opens and may change before the answer. The answer sends its
  // frame only if the status is still 6 by then. Taking everything out of the list with splice
  // keeps the frames of the two rounds apart.
  const answers = [0, 6].map(status => {
    receive('1FFC7', [1, 255, 255, 255, 255, 255, 6])
    powerCtrl.charger(1)
    receive('1FFC7', [1, 255, 255, 255, 255, 255, status])
    powerCtrl.disableCharger()
    return sent.splice(0)
  })
  expect(answers).toEqual([[], ['19FFC500 01 00 F7 FF FF FF FF FF']])
})

describe('the page of the energy management', () => {
  const load = (refName: string, fields = {}) => ({ refName, type: 'ems', ...fields })
  // The numbers of the circuits are the instances that the status frames use below. The refNames
  // starting with mid belong to the zone of the same name, and the load called Inactive must get
  // no row.
  const aManagedCoach = () =>
    aCoach({
      Hvac: { mid: { zone: 2, coolable: true, heatPump: true } },
      hvacButtons: ['mid'],
      circuits: {
        acLoad: {
          circuits: {
            1: load('midACStatus'),
            2: load('midHPStatus'),
            3: load('dryerStatus', { name: 'Dryer' }),
            4: load('washer', { name: 'Washer (AC LOAD)', priority: 2 }),
            5: load('ice', { name: 'Ice', priority: 1, unpoweredText: 'No Power' }),
            6: load('waterHtrElectricStatus'),
            7: load('spare', { name: 'Inactive' }),
          },
        },
      },
    })

  test('tells what the loads do, and which are off for want of power', () => {
    const coach = aManagedCoach()
    const { RootState, powerCtrl, powerSvc, receive } = coach
    const told = () => Object.fromEntries(powerCtrl.loadRows())
    Object.assign(powerSvc.power.acPower ?? {}, { active: 'inverter' })
    // 200 is on, 0 is off and 253 is shed. The air conditioner and its heat pump share one row,
    // which says On because one of them runs. Ice has its own text for a shed load, and its
    // priority of 1 puts it before the washer.
    for (const [number, status] of [200, 253, 0, 253, 253, 200].entries()) receive('1FFBF', [number + 1, 255, status])
    expect(Object.entries(told())).toEqual([
      ['Water Htr', 'On'],
      ['Dryer', 'Off'],
      ['Mid A/C | H.P.', 'On'],
      ['Ice', 'No Power'],
      ['Washer', 'Shed'],
    ])
    // The override turns shed loads into On without a new frame.
    powerSvc.emsOverride = true
    expect([told().Ice, told().Washer]).toEqual(['On', 'On'])
    expect(powerCtrl.shoreAmperes()).toBe('--')
    RootState.emsDisable = true
    expect(powerCtrl.shoreAmperes()).toBe('---')
    // With the energy management disabled, the water heater row alone keeps its state.
    expect(Object.values(told())).toEqual(['On', '---', '---', '---', '---'])
  })
})

test('the generator says what it needs next', () => {
  const { powerCtrl } = aCoach()
  const told = () => [powerCtrl.onanMaintenanceColor(), powerCtrl.onanMaintenanceText()]
  const needs = [told()]
  for (const done of [2, 0]) {
    // Clearing item 2 removes the spark plug and uncovers the oil change, which is item 0. The
    // overdue service is told before the one that is merely near.
    powerCtrl.resetMaintenanceTime(done)
    needs.push(told())
  }
  expect(needs).toEqual([
    ['warning', 'Service Required - Spark Plug'],
    ['caution', '20h - Oil Change'],
    ['good', 'No Maintenance Required'],
  ])
})
