/*
 * Checks two inverter units with their chargers: what they show from the bus, and what their keys
 * and settings send. The first byte of a status leads to the unit, whose values are kept in lists
 * or in leg1 and leg2. A toggle goes by the last report, but by the last touch while that report
 * is older or unchanged. Model, firmware and some readings follow rules that depend on the
 * configured type.
 */
import { describe, expect, test, vi } from 'vitest'
import { aCoach } from '../../coach'

const keys = {
  INVERTER_DC_STATUS: 'FEE8',
  INVERTER_CONFIGURATION_STATUS_3: 'FECE',
  PROPRIETARY_STATUS: 'EFDF',
}

function anInverter(type?: string, settings = {}) {
  return aCoach({ DGN: { status: keys }, power: { acPower: { inverter: { type, ...settings } } } })
}

const blank = 'FF FF FF FF FF'

describe('an inverter', () => {
  test('tells of both units what comes in and goes out, and what they do', () => {
    const { powerSvc, receive } = anInverter()
    // Volts and amperes count in steps of 0.05, amperes from 32000 on: 0x0960 is 2400 or 120.0
    // volts, and the 0x7df0 below lies 240 above zero, or 12.0 amperes. The frequency is 0x1e00 /
    // 128 = 60.0.
    receive('1FFCA', [1, 0x60, 0x09, 255, 255, 0x00, 0x1e])
    receive('1FFD7', [66, 0x60, 0x09, 0x6c, 0x7f, 0x00, 0x1e])
    receive('1FFC7', [2, 255, 255, 0xf0, 0x7d, 255, 6])
    receive('1FFD4', [1, 2])
    receive('1FFD4', [3, 0])
    receive('1FFC7', [1, 255, 255, 0, 0x7d, 255, 4])
    // 0x0101 is 12.85 volts, shown as 12.9; 0x7c10 lies 240 steps below 32000 and is shown as 12,
    // with its sign turned.
    receive('1FEE8', [1, 0x01, 0x01, 0x10, 0x7c])
    receive('1FF96', [1, 200])
    receive('1FF96', [2, 254])
    const { leg1, leg2, status, chargerStatus, inVolts, outVolts, chargeRate, chargeRate2 } = powerSvc.inverter
    expect([status, chargerStatus, inVolts, outVolts, chargeRate, chargeRate2]).toEqual([
      ['Passthru', 'Unknown'],
      ['Unknown', 'Float'],
      ['120.0', '0.0'],
      ['0.0', '120.0'],
      100,
      '--',
    ])
    expect(leg1).toMatchObject({ _dcVoltage: '12.9', _dcCurrent: 12, in: { _frequency: '60.0' } })
    expect(leg2).toMatchObject({ in: { _current: '12.0' }, out: { _current: '31.0', _frequency: '60.0' } })
  })

  test('counts as off when it has been silent for two minutes; of two units only the last is missed', () => {
    const { powerSvc, receive } = anInverter()
    receive('1FFD4', [1, 2])
    receive('1FFC7', [1, 255, 255, 0, 0x7d, 255, 2])
    vi.advanceTimersByTime(60_000)
    // This report starts the two minutes over for both units. When they have passed, only the last
    // one to speak is set to Disabled, and unit 1 keeps Passthru.
    receive('1FFD4', [2, 2])
    vi.advanceTimersByTime(60_000)
    expect([powerSvc.inverter.status, powerSvc.inverter.chargerStatus[0]]).toEqual([
      ['Passthru', 'Passthru'],
      'No Charge',
    ])
    vi.advanceTimersByTime(60_000)
    expect(powerSvc.inverter.status).toEqual(['Passthru', 'Disabled'])
    for (const unit of [1, 2]) receive('1FFD4', [unit, unit === 1 ? 1 : 255])
    expect(powerSvc.inverter.status).toEqual(['Enabled', 'Unknown'])
  })

  test.each([
    [104.9, 'acPowerLowWarning'],
    [105, 'acPowerLowCaution'],
    [108, undefined],
    [128, undefined],
    [130, 'acPowerHighCaution'],
    [130.1, 'acPowerHighWarning'],
    [3276.75, undefined],
  ])('at %f V raises %s', (volts, warning) => {
    const { messageCenterSvc, powerSvc, receive } = anInverter()
    messageCenterSvc.addNotificationGroup('inverters', {})
    powerSvc.inverter.initializeNotifications()
    receive('1FFD7', [1, 0, 0])
    // One count is 0.05 V, so 104.9 is sent as 2098, and 3276.75 as 65535, which is no data.
    // Rounding comes first because the bit operations below would cut off a fraction.
    const count = Math.round(volts * 20)
    receive('1FFD7', [1, count & 255, count >> 8])
    expect(messageCenterSvc.shown.map(({ notification }) => notification.refName)).toEqual(warning ? [warning] : [])
  })

  test.each([
    ['magnum', ['FC', 'FD']],
    ['xantrex', ['FD', 'FC']],
  ])('of type %s is switched by %j', (type, enables) => {
    const { powerSvc, sent } = anInverter(type)
    // Nothing has been reported yet, so the first command shows what is assumed: a magnum counts
    // as on and gets FC for off, a xantrex as off and gets FD for on.
    for (const _ of enables) powerSvc.inverter.inverterOneToggle()
    expect(sent).toEqual(enables.map(enable => `19FFD300 01 ${enable} 00 00 00 00 00 00`))
  })

  test('is switched over from what it reports, and from the last touch while that stays the same or is older', () => {
    const { powerSvc, receive, sent } = anInverter()
    // The first 0 is answered with FD, and the 2 that confirms it with FC. The second 2 is
    // unchanged and the last 0 too fresh, so there the touch before decides: off leads to FD, on
    // to FC.
    for (const state of [0, 2, 2, 0]) {
      receive('1FFD4', [1, state])
      powerSvc.inverter.inverterOneToggle()
    }
    expect(sent.map(frame => frame.split(' ')[2])).toEqual(['FD', 'FC', 'FD', 'FC'])
  })

  test('looks off as soon as it is switched off, and on again if it has not heard that', () => {
    const { powerCtrl, receive, sent } = anInverter()
    const looks = [1, 2].flatMap(() => {
      receive('1FFD4', [1, 1])
      vi.advanceTimersByTime(3000)
      const [key] = powerCtrl.inverterKeys()
      key.toggle()
      // A key is a snapshot: the one just touched still says on, and only a newly fetched one
      // shows the change.
      return [key.isOn, powerCtrl.inverterKeys()[0].isOn]
    })
    expect(looks).toEqual([true, false, true, false])
    expect(sent.map(frame => frame.split(' ')[2])).toEqual(['FC', 'FC'])
  })

  test('has its charger switched over from what that reports, and from the last touch while that is older', () => {
    const { powerSvc, receive, sent } = anInverter(undefined, { charger255: true })
    powerSvc.inverter.charger(2)
    // Before any report the command was FF. Then 0 gives 01, the repeated 0 leaves that touch in
    // force and gives 00, and the 6 comes too soon after it to count, so 01 follows.
    for (const state of [0, 0, 6]) {
      receive('1FFC7', [2, 255, 255, 255, 255, 255, state])
      powerSvc.inverter.charger(2)
    }
    expect(sent).toEqual(['FF', '01', '00', '01'].map(enable => `19FFC500 02 ${enable} FF ${blank}`))
  })

  test('gets a setting with those that go with it, as they were reported, and none that it has not told', () => {
    const { powerSvc, receive, sent } = anInverter()
    powerSvc.setSearchWatts('25')
    receive('1FFD2', [1, 5, 1, 255, 255, 0x72, 0])
    powerSvc.setLowBatteryCutOut('9.6')
    powerSvc.setBatteryType('AGM')
    receive('1FFC6', [1, 255, 255, 18, 0x08, 0x03])
    powerSvc.setAmpHours('400')
    powerSvc.setvacDropOut('80')
    // The frames at even places are those for unit 1. With nothing reported the first is filled up
    // with FF, while the cut-out goes along with the reported 5 and 1, although the page still
    // shows 25. 9.6 volts go out as 0x60, or 96 tenths, and 400 hours as 0x90, 0x01, low byte
    // first.
    expect(sent.filter((_, i) => i % 2 === 0)).toEqual([
      '19FFD000 01 19 00 FF FF FF FF FF',
      '19FFD000 01 05 01 FF FF 60 00 FF',
      '19FFC400 01 FF FF FF FF FF 02 FF',
      '19FFC400 01 FF FF FF 90 01 FF FF',
      `19FF8700 01 FF 50 ${blank}`,
    ])
    expect(sent[1]).toBe('19FFD000 02 19 00 FF FF FF FF FF')
    expect(powerSvc.power.acPower).toMatchObject({ searchWatts: '25', lowBatteryCutOut: '9.6', batteryType: 'AGM' })
  })

  test('is asked for its model a second after the page has opened', () => {
    const { powerSvc, sent } = anInverter()
    powerSvc.requestModelNumber()
    vi.advanceTimersByTime(999)
    expect(sent).toEqual([])
    vi.advanceTimersByTime(1)
    expect(sent).toEqual([`18EF4200 10 FF FF ${blank}`, `18EF4200 20 FF FF ${blank}`])
  })
})

test('both chargers equalize their batteries, and end it', () => {
  const { powerSvc, sent } = anInverter()
  // The first call starts with 02, the second ends with 00, each for both chargers.
  powerSvc.sendEqualizeCommand()
  powerSvc.sendEqualizeCommand()
  const rest = 'FF FF FF FF FF FF'
  expect(sent).toEqual(
    [1, 2]
      .map(charger => `19FFC500 0${charger} 02 ${rest}`)
      .concat([1, 2].map(charger => `19FFC500 0${charger} 00 ${rest}`)),
  )
})

describe('of its make', () => {
  const text = (packet: number, characters: string) => [packet, ...Buffer.from(characters)]

  test('a Magnum tells model, firmware and that of its bridge', () => {
    vi.spyOn(console, 'error').mockImplementation(() => {})
    const { powerSvc, receive } = anInverter('magnum')
    // 0x10 and 0x20 lead to the two units. 99 gives no model and leaves undefined, while the 30
    // beside it still gives the firmware 3.
    receive('0EFDF', [0x10, 20, 31])
    receive('0EFDF', [0x20, 99, 30])
    receive('0EFDF', [0x05, 6, 10])
    const { icModel, icFirmwareRev } = powerSvc.inverter
    expect([icModel, icFirmwareRev]).toEqual([
      ['ME2012', undefined],
      [3.1, 3],
    ])
    receive('0EBFF', text(4, '    2 7'))
    receive('0EBFF', text(5, 'A      '))
    // No packet 5 follows this one, and its 9 must not show in the firmware.
    receive('0EBFF', text(4, '    9 8'))
    expect(powerSvc.inverter._bridgeFirmware).toBe('2.80')
  })

  // The make decides which packet is read: 3 for goPower, 5 for progressiveDynamics, whose leading
  // v is dropped.
  test.each([
    ['goPower', text(3, '   1.23'), '1.23'],
    ['goPower', text(4, '   1.23'), '----'],
    ['progressiveDynamics', text(5, 'v2.14  '), '2.14'],
    ['cotek', text(5, 'v2.14  '), '----'],
  ])('the firmware of a %s in %j is %s', (type, packet, firmware) => {
    const { powerSvc, receive } = anInverter(type)
    receive('0EBFF', packet)
    expect(powerSvc.inverter.icFirmwareRev[0]).toBe(firmware)
  })

  test('a Go Power! without power reports no volts, and nonsense at times', () => {
    const { powerSvc, receive } = anInverter('goPower')
    const volts = (data: number[]) => {
      receive('1FFCA', data)
      return powerSvc.inverter.inVolts[0]
    }
    // The 2324 counts of the second message would be 116.2 volts but leave 120.0 in place; the 20
    // counts of the third would be 1.0 and read 0.0.
    expect([volts([1, 0x60, 9, 0, 0, 0, 0x1e]), volts([1, 20, 9]), volts([1, 20, 0])]).toEqual([
      '120.0',
      '120.0',
      '0.0',
    ])
  })

  test('a Xantrex tells its settings', () => {
    const { powerSvc, receive } = anInverter('xantrex')
    receive('0EFDF', [0, 0, 0xc4])
    // 0x00fa is 250 × 0.05 = 12.5 volts; the 0x0142 further down would be 16.1 and reads Off.
    receive('1FECE', [1, 255, 255, 255, 0xfa, 0])
    expect(powerSvc.inverter).toMatchObject({
      overloadFaultRecovery: 'Auto',
      audibleAlarm: 'Off',
      transferMode: 'UPS',
      recoveryLevel: 12.5,
    })
    receive('1FECE', [1, 255, 255, 255, 0x42, 1])
    expect(powerSvc.inverter).toMatchObject({ recoveryLevel: 'Off' })
  })
})
