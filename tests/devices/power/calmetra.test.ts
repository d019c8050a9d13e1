/*
 * Checks the battery monitor that the power service keeps for a Calmetra system. Frames of its
 * instance fill one monitor object, and the power gauge reads from that object. The tests on
 * charging depend on the order of frames: currents build up an average, and a state of charge
 * frame then settles whether the battery counts as charging.
 */
import { expect, test, vi } from 'vitest'
import { aCoach } from '../../coach'
import { current, NO_CURRENT } from './counts'

const status = {
  CALMETRA_PROPRIETARY_B_STATUS: 'FF09',
  DC_SOURCE_CONFIGURATION_STATUS_1: 'FDF7',
  DC_SOURCE_STATUS_2: 'FFFC',
  DC_SOURCE_STATUS_3: 'FFFB',
  DC_SOURCE_STATUS_12: 'FDF8',
  DC_SOURCE_STATUS_13: 'FDE7',
}

function aMonitor(house = {}) {
  // The house battery is set to instance 4, so frames must carry 4 as their first byte to count.
  const dcPower = { batterySystem: 'calmetra', house: { calmetraInst: 4, ...house } }
  const coach = aCoach({ DGN: { status }, power: { dcPower } })
  return Object.assign(coach, { monitor: coach.powerSvc.calmetra.house })
}

// Amperes are rounded down and not towards zero: -12.3 becomes -13 and 2.5 becomes +2.
test.each([
  [current(-12_300), '-13'],
  [current(2500), '+2'],
  [NO_CURRENT, '----'],
])('the current %j into the battery is %s A', (bytes, amperes) => {
  const { monitor, receive } = aMonitor()
  receive('1FFFD', [4, 120, 0x08, 0x01, ...bytes])
  // Another instance with 0 V and no current must leave the readings alone.
  receive('1FFFD', [1, 120, 0, 0, ...current(0)])
  expect(monitor).toMatchObject({ voltage: '13.2', current: amperes })
})

test('shows what the battery was through', () => {
  const { monitor, receive } = aMonitor()
  // 0x2620 is 9760 counts of 1/32 kelvin, or 305 K, about 89 °F. The charge byte 199 is 99.5
  // percent, cut to 99, and 0x0141 is 321 minutes.
  receive('1FFFC', [4, 120, 0x20, 0x26, 199, 0x41, 0x01])
  // 194 half percents are 97, while 201 would be more than 100 percent and shows dashes.
  receive('1FFFB', [4, 120, 194, 0x90, 0x01, 201])
  // The frame ends after two bytes, and the full capacity then reads 0.
  receive('1FDF7', [4, 120])
  receive('1FDF8', [4, 120, 12, 0, 0x2c, 0x01])
  receive('1FDE7', [4, 120, 0xf0, 0, 0x20, 0x01])
  expect(monitor).toMatchObject({ temperature: 89, stateOfCharge: 99, timeRemain: '5h 21m' })
  expect(monitor).toMatchObject({ stateOfHealth: 97, capacityRemain: 400, relativeCap: '----', fullCap: 0 })
  expect(monitor).toMatchObject({
    discCycle: 12,
    deepestDisc: 300,
    avgDisc: 0,
    lowestVolt: '12.0',
    highestVolt: '14.4',
  })
})

test('tells by its time till full whether the battery is charged', () => {
  const { monitor, receive } = aMonitor()
  // 65535 means no time, so the battery is not charging. 65530 minutes are 1092 hours and 10
  // minutes, and hours that large show as a question mark.
  const told = [0xffff, 65530].map(minutes => {
    receive('0FF09', [4, 218, 0, 0, minutes & 255, minutes >> 8])
    return [monitor?.timeTillFull, monitor?.isDischarge]
  })
  expect(told).toEqual([
    ['0h 00m', true],
    ['?h 10m', false],
  ])
  // The second byte chooses the value: 228 is the time since full, 229 the time in the current
  // cycle, and 230 touches none of the three.
  receive('0FF09', [4, 228, 0, 0, 60, 0])
  receive('0FF09', [4, 229, 0, 0, 61, 0])
  receive('0FF09', [4, 230, 0, 0, 62, 0])
  expect(monitor).toMatchObject({ timeTillFull: '?h 10m', timeSinceFull: '1h 00m', timeInCurrCycle: '1h 01m' })
})

test('on a Dalwyn the battery is charged by its charger, or as long as it usually gets more than it gives', () => {
  const { monitor, powerSvc, receive } = aMonitor({ dalwynMY23Charging: true })
  const hasPower = vi.spyOn(powerSvc, 'isChargerACValid').mockReturnValue(false)
  const charges = (milliamperes?: number) => {
    if (milliamperes !== undefined) receive('1FFFD', [4, 120, 0, 0, ...current(milliamperes)])
    // The flag is settled when this frame arrives, so the current has to come first.
    receive('1FFFC', [4, 120])
    return monitor?.isDalwynCharge
  }
  // On average none yet, 10, 7 and -1 A
  expect([charges(), charges(10_000), charges(-5000), charges(-30_000)]).toEqual([false, true, true, false])
  // A charger with power settles it at once, although the average is still below zero.
  hasPower.mockReturnValue(true)
  expect(charges()).toBe(true)
})

test('a Dalwyn is told to charge a battery that is nearly empty, and sees its volts once the monitor is silent', () => {
  const { RootState, monitor, powerCtrl, receive } = aMonitor()
  RootState.coach.manufacturer = 'Dalwyn'
  const shown = (charge: number, isDalwynCharge = false) => {
    receive('1FFFC', [4, 120, 0, 0, charge])
    // The flag is set after the frame, so that the frame cannot overwrite it before the gauge is
    // read.
    Object.assign(monitor ?? {}, { isDalwynCharge })
    return powerCtrl.houseGauge()?.reading
  }
  expect([shown(20), shown(18), shown(18, true), shown(255)]).toEqual([10, '!CHARGE!', '!CHARGING!', '----'])
  receive('1FFFD', [4, 120, 0xf0, 0])
  // Thirty seconds without a state of charge turn the gauge over to volts: 0xF0 is 240 counts, or
  // 12.0 V.
  vi.advanceTimersByTime(30_000)
  expect(powerCtrl.houseGauge()).toMatchObject({ reading: '12.0', unit: 'V' })
})

test('a battery that gives current seems no more charged when its last report is read again', () => {
  const { monitor, receive, socketCanSvc } = aMonitor({ dalwynMY23Charging: true })
  // Averaged over five readings this is (4 × -10 + 20) / 5, or -4. Counting the 20 a second time
  // would give 2 and make the battery seem to charge.
  for (const amperes of [-10, -10, 20]) receive('1FFFD', [4, 120, 0x08, 0x01, ...current(1000 * amperes)])
  receive('1FFFC', [4, 120, 0x20, 0x26, 199])
  vi.advanceTimersByTime(200)
  socketCanSvc.readAgain(0)
  // Moving the clock by nothing still runs timers that are due now.
  vi.advanceTimersByTime(0)
  expect(monitor).toMatchObject({ current: '+20', isDalwynCharge: false })
})
