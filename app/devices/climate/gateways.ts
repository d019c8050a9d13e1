import type { HvacZone } from '../../../classes/Hvac/HvacZone'
import { bits } from '../../../common/bytes'
import type { CanData, CanRxFrame } from '../../../common/can'
import type { HvacSvc } from './hvacSvc'

/** The address of a Dometic gateway. */
const GATEWAY = 90
const YELLOW_LAMP = 1

/** In ms: how long a gateway may be silent, and how long it may take to repeat that a sensor has failed. */
const [SILENCE, REPETITION] = [30_000, 15_000]

/** What controllers tell of the rooms that they serve. */
export const gateways = {
  /** Each zone of a TM510 controller has a pair of bits, of which the first says whether it is active. */
  TM510_ZONE_CONFIG_COMMAND(this: HvacSvc, [, , active]: CanData): void {
    for (const [number, refName] of Object.entries(this.tm510Zones)) {
      const zone = Object.values(this.climateZones).find(zone => zone.refName === refName)
      if (zone) zone.tm510State = bits(active, 2 * (Number(number) - 1), 1) === 1
    }
  },

  /** How a gateway does, and whether it hears the remote temperature sensor of a room. */
  DMRV(this: HvacSvc, { data }: CanRxFrame): void {
    const [status, source, parameter, instance, failure] = data
    if (source !== GATEWAY) return
    awaitGateway(this)
    const room = this.dometicIndicatorZones?.[instance] ?? ''
    const zone = this.climateZones[room]
    if (!zone) return
    if (bits(status, 0, 1) && bits(status, 2, 1)) zone.remoteTempSensorError = false
    const isSensor = parameter === 1 && bits(failure, 5, 3) === 0
    if (isSensor && bits(status, 4, 2) === YELLOW_LAMP && bits(failure, 0, 2) === 3) sensorFails(this, room, zone)
  },
}

/** The gateway repeats it for as long as it is so. */
function sensorFails(hvacSvc: HvacSvc, room: string, zone: HvacZone): void {
  zone.remoteTempSensorError = true
  const { SocketSvc, coachTimers } = hvacSvc.services
  zone.remoteTempSensorErrorTimer ??= coachTimers.create()
  SocketSvc.awaitSilence(zone.remoteTempSensorErrorTimer, REPETITION, () => {
    zone.remoteTempSensorError = false
  })
  hvacSvc.zoneTempSensorErrorCall(room)
}

/** Whatever it says of one room, it lives for all of them. Without it nothing is known of any. */
function awaitGateway(hvacSvc: HvacSvc): void {
  const { climateZones, dometicIndicatorZones = {}, gatewaySilence, services } = hvacSvc
  const rooms = Object.values(dometicIndicatorZones)
    .map(String)
    .filter(room => climateZones[room])
  for (const zone of rooms.map(room => climateZones[room])) {
    if (zone.dometicGatewayDisconnected) zone.remoteTempSensorError = false
    zone.dometicGatewayDisconnected = false
  }
  services.SocketSvc.awaitSilence(gatewaySilence, SILENCE, () => {
    for (const room of rooms) {
      Object.assign(climateZones[room], { temp: '--', remoteTempSensorError: true, dometicGatewayDisconnected: true })
      hvacSvc.zoneTempSensorErrorCall(room)
    }
  })
}
