/*
 * Feeds solar charger messages to a coach and checks what chargers of several makes show, ask for
 * and add up to. A message finds its charger by a number in its first byte or by the sender's
 * address, which an earlier message must have tied to that charger. Readings stay on the charger
 * objects, and the sums, means, pages and widgets are derived from them. Many tests depend on
 * order, and those about silence or repeated questions need vitest's fake clock.
 */
import { describe, expect, test, vi } from 'vitest'
import { fsiSolarController } from '../../../classes/Power/fsiSolarController'
import { GoPowerController } from '../../../classes/Power/GoPowerController'
import { JaboniSolarController } from '../../../classes/Power/JaboniSolarController'
import { SolarController } from '../../../classes/Power/SolarController'
import { devicePages } from '../../../templates/power/deviceRows'
import { aCoach, type ConfigPart } from '../../coach'
import { current } from './counts'

/**
 * Each value is the end of the identifier given to receive: 'FE80' arrives as 1FE80 and 'EBFF' as
 * 0EBFF.
 */
const status = {
  DEVICE_DATA: 'EBFF',
  SOLAR_CONFIG_STATUS: 'FEB2',
  SOLAR_CONTROLLER_BATTERY_STATUS: 'FE80',
  SOLAR_CONTROLLER_SOLAR_ARRAY_STATUS: 'FDFF',
  SOLAR_CONTROLLER_STATUS: 'FEB3',
  SOLAR_CONTROLLER_STATUS_2: 'FE85',
  SOLAR_CONTROLLER_STATUS_3: 'FE84',
  SOLAR_CONTROLLER_STATUS_4: 'FE83',
  SOLAR_CONTROLLER_STATUS_5: 'FE82',
  SOLAR_DC_SOURCE_STATUS: 'FEC7',
  SOLAR_EQUALIZATION_STATUS: 'FEAF',
  SOLAR_TEMP_STATUS: 'FE81',
}

/** A coach with such chargers; the first of each make is at hand. */
function aCharger(solar: object, { power, ...document }: ConfigPart = {}) {
  const coach = aCoach({ DGN: { status }, power: { dcPower: { solar }, ...power }, ...document })
  const find = <Make extends object>(make: new (...args: never[]) => Make) =>
    coach.powerSvc.solarChargers.find(charger => charger instanceof make) as Make
  // A make that the coach lacks comes out as undefined in spite of its type, so a test may only
  // use the makes it has configured.
  return Object.assign(coach, {
    goPower: find(GoPowerController),
    jaboni: find(JaboniSolarController),
    fsi: find(fsiSolarController),
  })
}

/**
 * Place 0 stays empty, so that the index of a charger is also its number, starting at 1.
 */
const goPowers = (count: number, fields = {}) => ({ chargers: ['', ...Array(count).fill('goPower')], ...fields })

/** Volts and amperes as the bus counts them. */
const [VOLTS_13_25, AMPERES_4_15, AMPERES_0_10, NO_DATA] = [
  [0x09, 0x01],
  [0x53, 0x7d],
  [0x02, 0x7d],
  [0xff, 0xff],
]

describe('a charger of Go Power!', () => {
  // Chargers of 30 A own two battery numbers each, so battery 3 is the first of charger 2.
  // Chargers of 10 A own one each, so battery 3 belongs to charger 3. Numbers above 10 reach
  // nobody, even with a sixth charger configured.
  test.each([
    ['of 30 A has two batteries', goPowers(2), [1, 2, 3, 4, 5], ['1.1', '1.2', '2.1', '2.2', '']],
    ['of 10 A has one', goPowers(3, { controllerType: [0, 10, 10, 10] }), [2, 3, 4], ['2.1', '3.1', '']],
    [
      'has none beyond the ten that there can be',
      { chargers: Array(7).fill('goPower') },
      [0, 10, 11, 12],
      ['', '5.2', '', ''],
    ],
    ['has all if it is the only one', goPowers(1, { dynamicSingleCharger: true }), [7, 8], ['1.1', '1.2']],
  ])('%s', (_, solar, batteries, readers) => {
    const { powerSvc, receive } = aCharger(solar)
    const read = batteries.map((battery, i) => {
      // The volts serve as a marker: 20 counts of 0.05 V are 1 V, so the message at index i gives
      // i + 1 volts, and the search below finds the slot that took it.
      receive('1FE80', [battery, 0, 0, 20 * (i + 1), 0])
      const slots = powerSvc.solarChargers.flatMap(charger => {
        if (!(charger instanceof GoPowerController)) return []
        const volts = [charger.batteryVolts1, charger.batteryVolts2]
        return volts.flatMap((volts, slot) => (volts === i + 1 ? `${charger.number}.${slot + 1}` : []))
      })
      return slots.join()
    })
    expect(read).toEqual(readers)
  })

  test('shows what panels and batteries give and get, and what it was built for', () => {
    const { goPower, receive } = aCharger(goPowers(1))
    // 0x0109 is 265 counts, or 13.25 V, and 0x7d53 is 32083 counts, or 1604.15 - 1600 = 4.15 A.
    // Both are cut to one decimal rather than rounded, and the watts come from the cut values:
    // 13.2 times 4.1 is 54.12, shown as 54.1.
    receive('1FDFF', [1, ...VOLTS_13_25, ...AMPERES_4_15])
    receive('1FE80', [2, 0, 0, ...VOLTS_13_25, ...AMPERES_0_10, 65])
    receive('1FEB3', [1, 0, 0, 0, 0, 0, 6])
    // 0x012c is 300 counts, or 15 V, and 0x7f58 is 32600 counts, or 30 A. The next message ends in
    // 0x0105, which is taken as 261 W without scaling.
    receive('1FE85', [1, 0x2c, 0x01, 0x58, 0x7f])
    receive('1FE84', [1, 0xe8, 0x03, 0x58, 0x7f, 0x05, 0x01])
    expect([goPower.getChargerVolts(), goPower.getChargerAmps(), goPower.getChargerWatts()]).toEqual([
      '13.2',
      '4.1',
      '54.1',
    ])
    expect([goPower.getBatteryVolts(2), goPower.getBatteryAmps(2), goPower.getBatteryWatts(2)]).toEqual([
      '13.2',
      '0.1',
      '1.3',
    ])
    expect([goPower.getChargeMode(), goPower.getBatteryTemp(2)]).toEqual(['Float', '77 °F'])
    expect(goPower).toMatchObject({ maxBatteryVolts: 15, maxBatteryAmps: 30, maxSolarVolts: 50, maxSolarPower: 261 })
  })

  test('shows its past, and its temperature in the unit of the owner', () => {
    const { goPower, hvacSvc, receive } = aCharger(goPowers(1))
    // This ties address 0x8a to charger 1. The history that 0x8b sends for the same number below
    // must then leave the readings alone.
    receive('1FDFF', [1], 0x8a)
    // The last pair is 0xfffe, which counts as missing and gives '--', while 254 with a high byte
    // of 0 is a real value.
    receive('1FE83', [1, 80, 0, 254, 0, 254, 255], 0x8a)
    receive('1FE83', [1, 1, 0, 1, 0, 1, 0], 0x8b)
    // The four bytes after the weekly mean make 0x00010203, or 66051, which is halved and cut to
    // 33025.
    receive('1FE82', [1, 0x58, 0x02, 0x03, 0x02, 0x01, 0])
    receive('1FEAF', [1, 0, 0, 0, 12])
    // 0x019c is 412 days, and 0x2540 is 9536 counts of 1/32 K, thus 298 K or about 25 °C.
    receive('1FE81', [1, 0x9c, 0x01, 0x40, 0x25], 0x8a)
    expect(goPower.history1).toEqual({ today: 80, yesterday: 254, twoDays: '--', weekAvg: 600 })
    expect(goPower).toMatchObject({ powerGeneration1: 33025, lastMaintenanceCycle: 12, totalOperatingDays: 412 })
    hvacSvc.tempUnits = 'Celsius'
    expect(goPower.getBoardTemp()).toBe('25 °C')
    hvacSvc.tempUnits = 'Fahrenheit'
    expect(goPower.getBoardTemp()).toBe('77 °F')
  })

  test('is asked for the types of its batteries until it has named them, once a second at most', () => {
    const { goPower, receive, sent } = aCharger(goPowers(2))
    const ask = () => {
      sent.length = 0
      // Three questions at the same moment lead to a single round, and a round has one request per
      // battery, hence two for a charger with two batteries.
      const types = [1, 1, 1].map(() => goPower.getBatteryType())
      vi.advanceTimersByTime(1000)
      return [types[0], ...sent]
    }
    const request = (battery: string) => `19FEB000 ${battery} FF FF FF FF FF FF FF`
    expect(ask()).toEqual(['Unknown', request('00'), request('00')])
    // The upper half of the last byte holds the type, and 0xf leaves it open. So the questions go
    // on, but now with the battery numbers 01 and 02 instead of 00.
    receive('1FEB2', [1, 2, 1, 0xf1])
    expect(ask()).toEqual(['Unknown', request('01'), request('02')])
    sent.length = 0
    // Asking for the thermometer starts a round of requests as well, as long as a type is open.
    expect([goPower.hasThermometer(2), sent.length]).toEqual([false, 2])
    receive('1FEB2', [1, 2, 1, 0x31])
    receive('1FEB2', [2, 2, 1, 0x31])
    expect([...ask(), goPower.hasThermometer(2)]).toEqual(['Lithium', true])
  })

  test('of 10 A is asked for its only battery', () => {
    const { goPower, sent } = aCharger(goPowers(1, { controllerType: [0, 10] }))
    goPower.getBatteryType()
    expect(sent).toHaveLength(1)
  })

  // At 30 A, battery 2 would be the second one of charger 1. The text '-10-' in the model tells
  // that these are 10 A chargers, so the readings of battery 2 must end up with charger 2.
  test('of 10 A is found by its battery, though nobody has said that it is one', () => {
    const { powerSvc, receive } = aCharger(goPowers(2))
    receive('1FDFF', [1], 0x8a)
    receive('0EBFF', [3, ...Buffer.from('-10-MPP')], 0x8a)
    receive('1FDFF', [2, ...VOLTS_13_25, ...AMPERES_4_15], 0x8b)
    receive('0EBFF', [3, ...Buffer.from('-10-MPP')], 0x8b)
    expect(powerSvc.solarChargers[1]).toMatchObject({ sourceAddress: 0x8a, chargerVolts: '--' })
    expect(powerSvc.solarChargers[2]).toMatchObject({ controllerType: 10, chargerVolts: 13.2 })
  })

  test('is asked who it is until it has told its model and its whole serial number', () => {
    const { goPower, receive, sent } = aCharger(goPowers(1))
    const text = 'GoPower*GP-RVC-10-MPPT*21070300114*'
    // Packets count from 1 and carry seven characters. The text has 35, so the fifth packet brings
    // the end of the serial number, and four are not enough to stop the question.
    const tell = (packet: number) =>
      receive('0EBFF', [packet, ...Buffer.from(text.slice(7 * packet - 7, 7 * packet))], 0x8a)
    receive('1FDFF', [1], 0x8a)
    for (const packet of [1, 2, 3, 4]) tell(packet)
    receive('1FE81', [1], 0x8a)
    expect(sent).toEqual(['18EA8A00 EB FE 00 FF FF FF FF FF'])
    tell(5)
    receive('1FE81', [1], 0x8a)
    expect(sent).toHaveLength(1)
    expect(goPower).toMatchObject({ model: 'GP-RVC-10-MPPT', controllerType: 10, serialNumber: '21070300114' })
  })
})

describe('a charger of Jaboni', () => {
  const solar = { chargers: ['', 'jaboni', 'jaboni'] }
  // The key 2 is the number of the charger that the panel belongs to, so the same panel message
  // from charger 1 has no effect.
  const panel = { circuits: { solarDcSource: { circuits: { 2: { refName: 'panel', type: 'solarPanel' } } } } }

  test('is known by its number, and then by its address', () => {
    const { powerSvc, receive } = aCharger(solar, panel)
    receive('1FEB3', [1, ...VOLTS_13_25, ...AMPERES_4_15, 200, 3], 0x8c)
    receive('1FEB3', [2, ...VOLTS_13_25, ...AMPERES_4_15, 100, 2], 0x8d)
    // The first byte is 0 and names no charger, so only the address 0x8d, learnt from the message
    // before, leads to charger 2.
    receive('1FE81', [0, 0, 0, 0, 30, 38], 0x8d)
    // 0x02d0 is 720 counts of 0.05 V, thus 36 V. The 4.65 A are cut to 4.6, and 36 times 4.6 gives
    // 165.6 W.
    for (const address of [0x8c, 0x8d]) receive('1FEC7', [1, 120, 0xd0, 0x02, ...current(4650)], address)
    const [, one, other] = powerSvc.solarChargers
    expect(one).toMatchObject({ chargePercent: '100 %', chargeMode: 'Absorb', boardTemp: '--', panelVolts: '--' })
    expect(other).toMatchObject({ chargePercent: '50 %', boardTemp: 30, heatSinkTemp: 38, panelVolts: 36 })
    expect([other?.getPanelAmps(), other?.getPanelWatts()]).toEqual(['4.6', '165.6'])
  })

  test('shows nothing 50 s after it spoke of its settings last', () => {
    const { jaboni, receive } = aCharger(solar)
    receive('1FEB3', [1, ...VOLTS_13_25, ...AMPERES_4_15])
    // Three rounds take 147 s, yet the volts remain, because each message about settings starts
    // the 50 s anew.
    for (let count = 0; count < 3; count++) {
      receive('1FEB2', [1, 2, 0, 0x20])
      vi.advanceTimersByTime(49_000)
    }
    expect([jaboni.getChargerVolts(), jaboni.batteryType]).toEqual(['13.2', 'AGM'])
    vi.advanceTimersByTime(1000)
    expect([jaboni.getChargerVolts(), jaboni.getChargerWatts()]).toEqual(['--', '--'])
  })

  test.each([
    [0x00, 'OFF', 'off', false],
    [0x15, 'ON', 'good', true],
    [0x24, 'ERROR', 'warning', false],
    [0x01, 'STANDBY', 'caution', false],
    [0x07, 'UNKNOWN', 'cooling', false],
  ])('tells by %i that it is %s', (byte, chargerStatus, color, lampOn) => {
    const { jaboni, receive } = aCharger(solar)
    // The status message below carries no charger number, so this one has to link the address to
    // charger 1 first.
    receive('1FEB3', [1], 0x8c)
    receive('1FECA', [byte], 0x8c)
    expect(jaboni).toMatchObject({ chargerStatus, lampOn })
    expect(jaboni.getChargerColor()).toBe(color)
  })
})

test('a charger of FSi counts whole amperes and watts, and each is asked for the type of its own battery', () => {
  const { powerSvc, receive, sent } = aCharger({ fsiChargers: ['', 'fsi', 'fsi'] })
  const fsi = powerSvc.fsiChargers[2] as fsiSolarController
  // Before the charger has said anything its type is 'N/A' and no question goes out. The question
  // for battery 02 comes only after its settings have arrived.
  expect([fsi.getBatteryType(), sent]).toEqual(['N/A', []])
  expect(fsi.getChargePercent()).toBe('')
  receive('1FDFF', [2, ...VOLTS_13_25, ...AMPERES_4_15])
  receive('1FE80', [2, 0, 0, ...VOLTS_13_25, ...AMPERES_4_15, 0xfe])
  receive('1FEB2', [2, 2, 0, 0xf0, 0, 0, 0, 25])
  // The 4.15 A are cut to 4, and the watts are 13.2 times 4, or 52.8, cut to 52.
  expect([fsi.getChargerVolts(), fsi.getChargerAmps(), fsi.getChargerWatts()]).toEqual(['13.2', 4, 52])
  expect(fsi).toMatchObject({ batteryAmps: 4, batteryTemp: '--', batterySensorPresent: 'Disconnected', maxCurrent: 25 })
  expect([fsi.getBatteryType(), sent]).toEqual(['Unknown', ['19FEB000 02 FF FF FF FF FF FF FF']])
})

test.each([
  ['goPower', ['0.0', '--', '--']],
  ['jaboni', ['0.0', '--', '--']],
  ['fsi', ['0.0', '--', '--']],
])('what the bus marks as missing shows as missing: %s', (make, shown) => {
  const { powerSvc, receive } = aCharger({ chargers: ['', make] })
  const [, charger] = powerSvc.solarChargers
  const dgn = make === 'jaboni' ? '1FEB3' : '1FDFF'
  // Zero volts are a real reading and show as '0.0'. The missing current makes the watts missing
  // too, but adds 0 to the sum.
  receive(dgn, [1, 0, 0, ...NO_DATA])
  expect([charger?.getChargerVolts(), charger?.getChargerAmps(), charger?.getChargerWatts()]).toEqual(shown)
  expect(powerSvc.getChargerAmperageSum()).toBe(0)
})

describe('together', () => {
  test('chargers have the mean volts of those that tell them, and the sum of the rest', () => {
    const { powerSvc, receive } = aCharger(goPowers(3))
    expect([powerSvc.getAverageChargerVolts(), powerSvc.getTotalPower()]).toEqual([0, 0])
    // Batteries 1 and 3 belong to chargers 1 and 2. The third charger stays silent and must not
    // pull the mean down.
    for (const battery of [1, 3]) {
      receive('1FDFF', [battery, ...VOLTS_13_25, ...AMPERES_4_15], battery)
      receive('1FE80', [battery, 0, 0, ...VOLTS_13_25, ...AMPERES_4_15])
      receive('1FE83', [battery, 80, 0, 90, 0, 100, 0], battery)
      receive('1FE82', [battery, 0, 0, 20, 0, 0, 0])
      receive('1FE84', [battery, 0xe8, 0x03, 0x58, 0x7f, 0xf4, 0x01])
      receive('1FEAF', [battery, 0, 0, 0, 10 * battery])
    }
    // Each of the two chargers gives 54.1 W, which makes 108.2 W together, while the mean stays at
    // 13.2 V.
    expect([powerSvc.getAverageChargerVolts(), powerSvc.getTotalPower()]).toEqual([13.2, 108.2])
    expect([powerSvc.getAverageBatteryVolts(1), powerSvc.getBatteryTotalPower(1)]).toEqual([13.2, 108.2])
    expect([powerSvc.getMaxAverageChargerVolts(), powerSvc.getMaxTotalPower()]).toEqual([50, 1000])
    // The maximum for the batteries remains 0, as no 1FE85 message has told it.
    expect([powerSvc.getMaxAmperageSum(), powerSvc.getBatteryMaxAmperageSum()]).toEqual([60, 0])
    expect([powerSvc.getCompleteHistory(1, 'today'), powerSvc.getMaxTotalPowerGeneration(1)]).toEqual([160, 20])
    expect(powerSvc.getHighestLastMaintenanceCycle()).toBe(30)
  })

  test('those behind an empty place do not count, and other makes have no part in a mean', () => {
    // Counting stops at the empty place 3, so the 7 A behind it are left out. The 5 A of the FSi
    // do count: 4.1 + 5 = 9.1.
    const { powerSvc, receive } = aCharger({ chargers: ['', 'goPower', 'fsi', '', 'goPower'] })
    const [, first, second, , last] = powerSvc.solarChargers
    receive('1FDFF', [1, ...VOLTS_13_25, ...AMPERES_4_15])
    Object.assign(second ?? {}, { chargerVolts: 40, chargerAmps: 5 })
    Object.assign(last ?? {}, { chargerVolts: 40, chargerAmps: 7 })
    expect([first?.chargerVolts, powerSvc.getAverageChargerVolts(), powerSvc.getChargerAmperageSum()]).toEqual([
      13.2, 13.2, 9.1,
    ])
  })
})

test('a charger behind a Victron Cerbo reads before all others what it can read', () => {
  const { goPower, powerSvc, receive } = aCharger(goPowers(1), { power: { cerbo: { devices: { solar: {} } } } })
  // The Cerbo takes this mode message, so the Go Power! charger keeps 'Disabled', but the volts
  // that follow still reach it.
  receive('1FEB3', [1, 0, 0, 0, 0, 0, 2])
  receive('1FDFF', [1, ...VOLTS_13_25, ...AMPERES_4_15])
  expect([powerSvc.cerbo.solar?.mode, goPower.getChargeMode(), goPower.chargerVolts]).toEqual([
    'Bulk',
    'Disabled',
    13.2,
  ])
})

test('a make without a page of its own shares a page and a widget, also beside one that has its own', () => {
  const coach = aCharger(goPowers(1))
  const { backendSvc, powerSvc } = coach
  const screens = () => devicePages(coach).map(({ screen }) => screen)
  expect(screens()).toEqual(['goSolarCharger'])
  // Only the type and two getters are added here, the rest is inherited, so this make has nothing
  // that would give it a page of its own.
  class NewMake extends SolarController {
    type = 'New'
    getChargeMode = () => ''
    getBatteryType = () => ''
  }
  powerSvc.solarChargers[2] = new NewMake(powerSvc.means, 2)
  backendSvc.drawnWidgets.add('solarChargerDiv')
  backendSvc.populateHomeScreen()
  expect(screens()).toEqual(['solarCharger', 'goSolarCharger'])
  expect(backendSvc.contentAreaObj.solarChargerDiv.present).toBe(true)
})

test('a variable chooses the chargers: those that stay keep their readings, and one is always on view', () => {
  const variable = { refName: 'solar', type: 'power', systems: ['solar'], processMethod: 'index', index: 'can' }
  const { backendSvc, powerSvc, receive } = aCharger(
    {},
    {
      circuits: {
        agsStatus: { circuits: { 100: { ...variable, solarInstances: ['', 'goPower', 'goPower', 'jaboni'] } } },
      },
    },
  )
  backendSvc.drawnWidgets.add('goPowerDiv')
  const choose = (count: number) => receive('15FCE', [100, 0, count])
  choose(1)
  const [, first] = powerSvc.solarChargers
  expect(powerSvc).toMatchObject({ goPower: true, solarChargerButtons: false, currentSolarCharger: first })
  expect(backendSvc.contentAreaObj.goPowerDiv.present).toBe(true)
  choose(3)
  expect(powerSvc).toMatchObject({ hasJaboniChargers: true, solarChargerButtons: true })
  // The identity check matters: a charger rebuilt with the same settings would have lost its
  // readings.
  expect(powerSvc.solarChargers[1]).toBe(first)
  // The charger on view is one that the next choice removes, so the view has to fall back to the
  // first one left.
  powerSvc.currentSolarCharger = powerSvc.solarChargers[3]
  choose(1)
  expect(powerSvc.currentSolarCharger).toBe(first)
  choose(0)
  expect(powerSvc).toMatchObject({ hasSolarChargers: false, goPower: false, currentSolarCharger: undefined })
})
