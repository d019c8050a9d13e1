import { expect, test, vi } from 'vitest'
import { aClimate, onBus } from './aClimate'

/** The middle room hangs on a gateway, as number 1. */
function behindGateway() {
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
  report(0x15, 90, 1, 1, 0x03)
  measure()
  expect([mid.remoteTempSensorError, isTold(), mid.temp]).toEqual([true, true, 72])
  vi.advanceTimersByTime(16_000)
  measure()
  expect([mid.remoteTempSensorError, isTold()]).toEqual([false, false])
})

test('without its gateway nothing is known of a room', () => {
  const { coach, isTold, measure, mid, report } = behindGateway()
  report(0x05, 90, 0, 1, 0)
  measure()
  vi.advanceTimersByTime(31_000)
  measure()
  expect([mid.temp, isTold()]).toEqual(['--', true])
  report(0x05, 90, 0, 1, 0)
  measure()
  expect([mid.temp, isTold()]).toEqual([72, false])
  // A gateway that the next coach lacks is not missed there.
  coach.coachTimers.stop()
  vi.advanceTimersByTime(31_000)
  expect(mid.temp).toBe(72)
})

test('from afar a gateway is heard only once a minute, and not missed before', () => {
  const { coach, measure, mid, report } = behindGateway()
  vi.spyOn(coach.SocketSvc, 'activeSocket').mockReturnValue('remote')
  report(0x05, 90, 0, 1, 0)
  measure()
  vi.advanceTimersByTime(61_000)
  expect(mid.temp).toBe(72)
  vi.advanceTimersByTime(31_000)
  expect(mid.temp).toBe('--')
})

test('a TM510 controller says which of its zones are active', () => {
  const { hvacSvc, receive } = aClimate(
    { front: { tm510Zone: '1' }, mid: { tm510Zone: '2' }, rear: { tm510Zone: '3' } },
    { DGN: { status: { TM510_ZONE_CONFIG_COMMAND: 'FE00' } } },
  )
  const { front, mid, rear } = hvacSvc.climateZones
  receive('1FE00', [0, 0, 0x11])
  expect([front, mid, rear].map(({ tm510State }) => tm510State)).toEqual([true, false, true])
})
