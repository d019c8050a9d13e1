/*
 * Sends readings of temperature sensors and checks what the rooms show and which messages appear.
 * Sensors 0, 1 and 2 belong to front, mid and rear, and onBus turns degrees Fahrenheit into the
 * two bytes of a reading. A reading that is missing or out of range shows as '--' and raises an
 * error, which the next good one takes back.
 */
import { expect, test } from 'vitest'
import { aClimate, onBus } from './aClimate'

/**
 * The two bytes of a sensor that has no value; onBus gives the same when it gets no temperature.
 */
const NONE = [0xff, 0xff]

// -25 °F is rounded up on the bus to 7723 counts, which is about -24.98 °F, and without its
// decimals that shows as -24. The same way 75 °F comes back as 75.03 and shows as 75. Whether so
// low a reading is a failure depends on the manufacturer.
test.each([
  ['75 °F', onBus(75), {}, 75, false],
  ['nothing', NONE, {}, '--', true],
  ['200 °F', onBus(200), {}, '--', true],
  ['-25 °F', onBus(-25), {}, -24, false],
  ['-25 °F in a coach of Dalwyn', onBus(-25), { coach: { manufacturer: 'Dalwyn' } }, '--', true],
])('a sensor that measures %s', (_, reading, document, shown, isFailed) => {
  // tempOverride begins as false, so that the true expected for a failed sensor can come only from
  // the reading.
  const { hvacSvc, messageCenterSvc, receive } = aClimate({ mid: { tempOverride: false } }, document)
  receive('1FF9C', [1, ...reading])
  expect(hvacSvc.climateZones.mid).toMatchObject({ temp: shown, tempOverride: isFailed })
  expect(messageCenterSvc.shown.map(({ notification }) => notification.title)).toEqual(
    isFailed ? ['Mid Temp Sensor '] : [],
  )
  receive('1FF9C', [1, ...onBus(70)])
  expect([hvacSvc.climateZones.mid.temp, messageCenterSvc.errorCount]).toEqual([70, 0])
})

test('while a remote sensor is reported as failed its message stays, and so does the last temperature', () => {
  const { hvacSvc, messageCenterSvc, receive } = aClimate()
  receive('1FF9C', [1, ...onBus(70)])
  // While this flag is set, a bad reading keeps the 70 instead of showing '--', and a good one
  // updates the temperature without clearing the message.
  hvacSvc.climateZones.mid.remoteTempSensorError = true
  hvacSvc.zoneTempSensorErrorCall('mid')
  receive('1FF9C', [1, ...NONE])
  expect([hvacSvc.climateZones.mid.temp, messageCenterSvc.errorCount]).toEqual([70, 1])
  receive('1FF9C', [1, ...onBus(71)])
  expect([hvacSvc.climateZones.mid.temp, messageCenterSvc.errorCount]).toEqual([71, 1])
})

test('rooms that show one temperature show the average of the sensors that work', () => {
  // The condition is an expression kept as text; this one holds at any time.
  const manipulateThermistorReadings = { conditional: '1 === 1', roomsToDisplay: ['front', 'mid', 'rear'] }
  const { hvacSvc, receive } = aClimate({ manipulateThermistorReadings })
  const shown = () => ['front', 'mid', 'rear'].map(room => hvacSvc.climateZones[room].temp)
  const readings = [70, 73, 80]
  for (const [sensor, degrees] of readings.entries()) receive('1FF9C', [sensor, ...onBus(degrees)])
  // (70 + 73 + 80) / 3 is 74.3 and shows as 74.
  expect(shown()).toEqual([74, 74, 74])
  receive('1FF9C', [2, ...NONE])
  receive('1FF9C', [0, ...onBus(70)])
  // Without the rear sensor the average is (70 + 73) / 2 = 71.5, shown as 71; the room whose
  // sensor fails shows no average.
  expect(shown()).toEqual([71, 71, '--'])
})

test('a temperature that a formula makes of several sensors is not known while one of them fails', () => {
  // The numbers in the brackets are those of the sensors, so this is the mean of front and rear.
  const formula = '(hvacSvc.zoneTemp[0] + hvacSvc.zoneTemp[2]) / 2'
  const manipulateThermistorReadings = { conditional: '1 === 1', formula, roomsToDisplay: ['front'] }
  const { hvacSvc, receive } = aClimate({ manipulateThermistorReadings })
  const shownAt = (rear: number[]) => {
    receive('1FF9C', [2, ...rear])
    receive('1FF9C', [0, ...onBus(70)])
    return hvacSvc.climateZones.front.temp
  }
  // With front at 70, a rear of 80 gives 75 and one of 74 gives 72. The failure between them must
  // not leave the old 75 on view.
  expect([onBus(80), NONE, onBus(74)].map(shownAt)).toEqual([75, '--', 72])
})

test('a second sensor stands in for that of a room while its condition holds', () => {
  const { hvacSvc, RootState, receive } = aClimate(
    { mid: { altZoneCondtion: '$rootScope.blockHeater' } },
    { altThermostatObj: { mid: '08' } },
  )
  RootState.blockHeater = false
  receive('1FF9C', [8, ...onBus(60)])
  expect(hvacSvc.climateZones.mid.temp).toBeUndefined()
  RootState.blockHeater = true
  receive('1FF9C', [8, ...onBus(60)])
  expect(hvacSvc.climateZones.mid.temp).toBe(60)
})

test('a floor has a temperature of its own, and a message only where its configuration wants one', () => {
  // The floor has two numbers: 9 is the sensor that measures it and 4 the thermostat that sets it.
  // Its limit also differs from that of a room: 149 °F is accepted and 150 °F counts as failed.
  const floor = { zone: 4, thermostatCircuit: 9, type: 'FLOORHEATADVANCED', sensorErrorMessage: true }
  const { hvacSvc, messageCenterSvc, receive, thermostat } = aClimate({ floorheat: { zones: { front: floor } } })
  // The configuration spells the key floorheat, the service floorHeat.
  const front = hvacSvc.Hvac.floorHeat?.zones.front
  receive('1FF9C', [9, ...onBus(149)])
  // Operation 2 with a heat set point of 85 turns the floor on; no cool set point is given.
  thermostat(4, 2, 0, undefined, 85)
  expect(front).toMatchObject({ ambient: 149, hasThermostat: true, state: true, temp: 85 })
  receive('1FF9C', [9, ...onBus(150)])
  expect(front).toMatchObject({ ambient: '--', hasThermostat: false })
  expect(messageCenterSvc.errorCount).toBe(1)
})
