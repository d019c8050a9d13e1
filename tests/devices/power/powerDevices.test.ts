/*
 * Checks which inverter and transfer switch a coach gets from its configuration, and what becomes
 * of devices and settings when something replaces them. A switch may be exchanged by name, a whole
 * configuration may be loaded over another, and the defaults may be restored. In each case nothing
 * of the former state may leak into the new one.
 */
import { expect, test, vi } from 'vitest'
import { aCoach, aDocument } from '../../coach'

/** So many lines of a transfer switch. */
const lines = (count: number) => ({
  atsStat1: {
    circuits: Object.fromEntries([9, 137, 25, 153].slice(0, count).map(line => [line, { refName: `${line}` }])),
  },
})

// Without a configured switch the number of lines decides: four give Ts40450, three or none give
// Ts40350. A configured name wins over the count, and the first of several inverter types is
// taken. 'toString' exists on every object, so it must not pass for a known type.
test.each([
  [{}, 4, 'Magnum', 'Ts40450'],
  [{}, 3, 'Magnum', 'Ts40350'],
  [{ inverter: { type: 'xantrex3000' }, transferSwitch: 'acPowerMonitor' }, 4, 'Xantrex3000', 'AcPowerMonitor'],
  [{ inverter: { type: ['xantrex', 'magnum'] } }, 0, 'Xantrex', 'Ts40350'],
  [{ inverter: { type: 'toString' } }, 0, 'Inverter', 'Ts40350'],
])('%j with %i lines has the devices %s and %s', (acPower, count, inverter, transferSwitch) => {
  const { powerSvc } = aCoach({ circuits: lines(count), power: { acPower } })
  const makes = [powerSvc.inverter, powerSvc.transferSwitch].map(device => device?.constructor.name)
  expect(makes).toEqual([inverter, transferSwitch])
})

test('the power of a coach has the names and flags that its configuration leaves out', () => {
  const { RootState, messageCenterSvc, powerSvc } = aCoach({
    generator: true,
    power: { acPower: { ags: { hasAes: true, agsButtons: [{ name: 'start' }] }, generator: { showGenHours: false } } },
  })
  expect(powerSvc.power.acPower).toMatchObject({ hasGenText: true, expandedGenStatus: true, ags: { name: 'AES' } })
  // toBe compares identity: the button found by name is the very object in the configuration, so a
  // change to one shows in the other.
  expect(powerSvc.agsButtons.start).toBe(Object.values(powerSvc.power.acPower?.ags?.agsButtons ?? {})[0])
  expect(RootState).toMatchObject({ hasGenerator: true, forceGenerator: false, showGenHours: false })
  messageCenterSvc.raiseError('ags', '1')
  expect(messageCenterSvc.shown.map(({ notification }) => notification.marquee)).toEqual(['Auto-disable in 1 day'])
})

test('a variable may name another transfer switch: the generator of the one before is not missed any more', () => {
  const { messageCenterSvc, powerSvc, receive } = aCoach({ circuits: lines(4) })
  receive('1FFAA', [1, 0])
  // Lets the first switch see a live line. If it were still watching after the exchange, the
  // silent minute below would raise a message.
  receive('1FFAD', [9, 0x60, 0x09, 0, 0x7d, 0, 0x1e])
  vi.advanceTimersByTime(200)
  powerSvc.initializeTransferSwitch('40350')
  receive('1FFAA', [1, 0])
  vi.advanceTimersByTime(60_000)
  expect(messageCenterSvc.shown).toEqual([])
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // An unknown number leaves the current switch in place.
  powerSvc.initializeTransferSwitch('40999')
  expect(powerSvc.currentTransferSwitch).toBe('40350')
})

test('another coach has none of the devices of the one before', () => {
  const { configLoaderSvc, powerSvc } = aCoach({ power: { cerbo: { devices: { bms: {} } } } })
  // A breaker size chosen by the owner must not survive the load of another document.
  powerSvc.setShoreBreakerSize(15)
  configLoaderSvc.populateData({ data: aDocument() })
  vi.advanceTimersByTime(5000)
  expect([powerSvc.cerboDevices, powerSvc.power.acPower?.shoreBreakerSize]).toEqual([[], undefined])
})

test('the settings of the factory come back, and the generator does not start by itself any more', () => {
  const { powerSvc, sent } = aCoach({ power: { acPower: { ags: { agsName: 'Guard', voltBasedStartVoltage: 12.5 } } } })
  Object.assign(powerSvc.power, { ags: true, voltBasedStart: true })
  powerSvc.restoreDefaults()
  const { acPower, ags, voltBasedStart, quietTime } = powerSvc.power
  // The configured start voltage of 12.5 also gives way to 11.7, while the configured name stays.
  expect([ags, voltBasedStart, quietTime]).toEqual([false, false, true])
  expect(acPower).toMatchObject({ shoreBreakerSize: 30, ags: { name: 'Guard', voltBasedStartVoltage: 11.7 } })
  expect(sent).toContain('19FED900 FF 81 31 0F EA 00 D1 EA')
})
