import { type FloorHeatZone, type HvacZone, isSame } from '../../../classes/Hvac/HvacZone'
import type { CanData } from '../../../common/can'
import { HvacUtilities } from '../../../common/HvacUtilities'
import { evaluated, holds } from '../../state/conditions'
import type { HvacSvc } from './hvacSvc'

type Temperature = number | string

/** Between these a reading is sensible. They are the same numbers in both units. */
type Bounds = [low: number, high: number]
const roomBounds: Bounds = [-60, 180]
const floorBounds: Bounds = [-50, 150]
/** The sensors of this maker's coaches fail in a way of their own. */
const boundsByMaker: Record<string, Bounds | undefined> = { Dalwyn: [-20, 150] }

/** The temperatures of rooms and floors, and the sensors that measure them. */
export const ambientTemperature = {
  /** Byte 0 is the sensor, bytes 1 and 2 what it measures. */
  THERMOSTAT_AMBIENT_STATUS(this: HvacSvc, data: CanData): void {
    const sensor = sensorInPlaceOf(this, data[0])
    for (const name of this.sensorRooms[sensor] ?? []) {
      const zone = this.climateZones[name]
      const floorName = name.replace('floorHeat', '')
      const floor = this.Hvac.floorHeat?.zones?.[floorName]
      if (zone) readRoom(this, name, zone, sensor, data)
      else if (floor) readFloor(this, floorName, floor, data)
    }
  },

  /** A room's sensor has failed, or its failure is known from elsewhere: tells the owner of a room that is shown. */
  zoneTempSensorErrorCall(this: HvacSvc, room: string): void {
    const { backendSvc, messageCenterSvc } = this.services
    const zone = this.climateZones[room]
    if (!zone) return
    if (!zone.remoteTempSensorError) zone.temp = '--'
    const hasKey = this.hvacButtons?.includes(room) && zone.type !== 'nonRvc'
    const isShown = (backendSvc.views.hvac || this.homeTempOn) && (hasKey || zone.forceTempSensor)
    if (isShown) messageCenterSvc.raiseError('hvac', `${room}tempSensor`)
    else messageCenterSvc.releaseError('hvac', `${room}tempSensor`)
  },
}

/** A room may have a second sensor, which counts for it while a condition holds. */
function sensorInPlaceOf({ altThermostatObj = {}, climateZones, services }: HvacSvc, sensor: number): number {
  const found = Object.entries(altThermostatObj).find(
    ([room, alternate]) => isSame(alternate, sensor) && holds(services, room, climateZones[room]?.altZoneCondtion),
  )
  return Number(found ? climateZones[found[0]].thermostatCircuit : sensor)
}

/** In the unit in use. */
const temperatureIn = ({ tempUnits }: HvacSvc, [, low, high]: CanData): Temperature =>
  HvacUtilities.getTemperature(high, low, tempUnits)

/** What a sensor measures; undefined if that makes no sense. */
function readingIn(hvacSvc: HvacSvc, data: CanData, [low, high]: Bounds): Temperature | undefined {
  const temperature = temperatureIn(hvacSvc, data)
  return Number(temperature) > low && Number(temperature) < high ? temperature : undefined
}

function readRoom(hvacSvc: HvacSvc, room: string, zone: HvacZone, sensor: number, data: CanData): void {
  const { dometicIndicatorZones, services } = hvacSvc
  const { RootState, messageCenterSvc } = services
  // Without its gateway nobody knows whether the reading is still true.
  if (dometicIndicatorZones?.[sensor] === room && zone.dometicGatewayDisconnected) return
  const reading = readingIn(hvacSvc, data, boundsByMaker[RootState.coach.manufacturer ?? ''] ?? roomBounds)
  if ('tempOverride' in zone) zone.tempOverride = reading === undefined
  zone.ambientCan = reading === undefined ? undefined : data
  hvacSvc.zoneTemp[sensor] = reading ?? '--'
  if (reading === undefined) {
    hvacSvc.zoneTempSensorErrorCall(room)
    return
  }
  zone.temp = reading
  showCommonTemperature(hvacSvc, room, zone)
  if (!zone.remoteTempSensorError) messageCenterSvc.releaseError('hvac', `${room}tempSensor`)
}

/** Some rooms show one temperature: what a formula says, or the average of those whose sensors work. */
function showCommonTemperature(hvacSvc: HvacSvc, room: string, zone: HvacZone): void {
  const { Hvac, climateZones, services } = hvacSvc
  const owner = 'manipulateThermistorReadings'
  const { conditional, formula, roomsToDisplay = [] } = Hvac[owner] ?? {}
  if (!roomsToDisplay.includes(room) || !holds(services, owner, conditional)) return
  if (formula) {
    const result = evaluated(services, owner, () => services.evalSvc.eval(formula)) as Temperature
    // It has none while it needs a sensor that has failed.
    zone.temp = Number.isNaN(Number(result)) ? '--' : result
    return
  }
  const zones = roomsToDisplay.flatMap(name => climateZones[name] ?? [])
  const readings = zones.flatMap(({ ambientCan }) =>
    ambientCan ? Math.floor(Number(temperatureIn(hvacSvc, ambientCan))) : [],
  )
  const sum = readings.reduce((sum, reading) => sum + reading, 0)
  for (const other of zones) if (other.ambientCan) other.temp = Math.floor(sum / readings.length)
}

function readFloor(hvacSvc: HvacSvc, name: string, floor: FloorHeatZone, data: CanData): void {
  const { messageCenterSvc } = hvacSvc.services
  const reading = readingIn(hvacSvc, data, floorBounds)
  floor.hasThermostat = reading !== undefined
  if (floor.components.ambientTemp) floor.ambient = reading ?? '--'
  const notification = `${name}floortempSensor`
  if (reading !== undefined) messageCenterSvc.releaseError('floorheatErr', notification)
  else if (floor.sensorErrorMessage && hvacSvc.hvacButtons?.includes('floorHeat')) {
    messageCenterSvc.raiseError('floorheatErr', notification)
  }
}
