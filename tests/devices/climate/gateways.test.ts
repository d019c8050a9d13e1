/*
 * Plays the gateways and controllers that stand between rooms and the bus, and checks what is
 * known of a room while they report, fail or fall silent. Temperatures arrive as one message and
 * the gateway's own state as another, and a room needs both to be believed. Silence is made by
 * moving the faked clock.
 */
import { expect, test, vi } from 'vitest'
import { aClimate, onBus } from './aClimate'

/** The middle room hangs on a gateway, as number 1. */
function behindGateway() {
  // The key is the number under which the gateway reports the room, and it returns as the fourth
  // byte of each report.
  const coach = aClimate({ dometicIndicatorZones: { 1: 'mid' } })
  const { hvacSvc, messageCenterSvc, receive } = coach
  const { mid } = hvacSvc.climateZones
  return {
    ...{ coach, mid },
    report: (...data: number[]) => receive('1FECA', data, 0x5a),
    measure: () => receive('1FF9C', [1, ...onBus(72)]),
    isTold: () => messageCenterSvc.notificationGroupList.hvac.notifications.midtempSensor.raisedAt !== undefined,
  }
}

test('the owner is told of a remote sensor for as long as its gateway says that it has failed', () => {
  const { isTold, measure, mid, report } = behindGateway()
  measure()
  report(0x15, 90, 1, 1, 0x23)
  expect([mid.remoteTempSensorError, isTold()]).toEqual([false, false])
  // Only the last byte differs from the report before. The room keeps its 72 degrees, since a
  // failed remote sensor does not make the measured value unknown.
  report(0x15, 90, 1, 1, 0x03)
  measure()
  expect([mid.remoteTempSensorError, isTold(), mid.temp]).toEqual([true, true, 72])
  vi.advanceTimersByTime(16_000)
  // Sixteen seconds without another failure report are enough to clear the error and the notice.
  measure()
  expect([mid.remoteTempSensorError, isTold()]).toEqual([false, false])
})

test('without its gateway nothing is known of a room', () => {
  const { coach, isTold, measure, mid, report } = behindGateway()
  report(0x05, 90, 0, 1, 0)
  measure()
  vi.advanceTimersByTime(31_000)
  // A fresh measurement does not help while the gateway itself has been silent for 31 seconds: the
  // room stays at '--'.
  measure()
  expect([mid.temp, isTold()]).toEqual(['--', true])
  report(0x05, 90, 0, 1, 0)
  measure()
  expect([mid.temp, isTold()]).toEqual([72, false])
  vi.advanceTimersByTime(200)
  // A gateway that the next coach lacks is not missed there.
  coach.coachTimers.stop()
  vi.advanceTimersByTime(31_000)
  expect(mid.temp).toBe(72)
})

test('a gateway that tells of one room lives for all of them', () => {
  const { hvacSvc, receive } = aClimate({ dometicIndicatorZones: { 1: 'mid', 2: 'rear' } })
  for (const number of [1, 2]) receive('1FF9C', [number, ...onBus(72)])
  // Room 1 is named only once and then passed over for 87 seconds. No gap between reports exceeds
  // 29 seconds, though, so the gateway as a whole counts as alive.
  for (const number of [1, 2, 2]) {
    receive('1FECA', [0x05, 90, 0, number, 0], 0x5a)
    vi.advanceTimersByTime(29_000)
  }
  expect(hvacSvc.climateZones.mid.temp).toBe(72)
})

test('a TM510 controller says which of its zones are active', () => {
  const { hvacSvc, receive } = aClimate(
    { front: { tm510Zone: '1' }, mid: { tm510Zone: '2' }, rear: { tm510Zone: '3' } },
    { DGN: { status: { TM510_ZONE_CONFIG_COMMAND: 'FE00' } } },
  )
  const { front, mid, rear } = hvacSvc.climateZones
  // Read in pairs of bits from the lowest, 0x11 is 01, 00, 01: zones 1 and 3 are active and zone 2
  // is not.
  receive('1FE00', [0, 0, 0x11])
  expect([front, mid, rear].map(({ tm510State }) => tm510State)).toEqual([true, false, true])
})
