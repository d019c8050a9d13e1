/*
 * Puts the air conditioners of five rooms to work and checks which indicators of the panel light
 * up. Commands go straight to the bus of the coach, so the panel can know of them only by what the
 * units report.
 */
import { expect, test, vi } from 'vitest'
import { aSimulatedCoach, eventually } from './aSimulatedCoach'

const rooms = ['front', 'mid', 'rear', 'bunk', 'guest']
const [COOL, HEAT] = [0xf1, 0xf2]

test('every make of air conditioner tells the panel what it does', async () => {
  const { panel, coach } = aSimulatedCoach({ coach: 'airConditioners' })
  await eventually(() => expect(panel.SocketSvc.configDataReady).toBe(true))
  const { climateZones } = panel.hvacSvc
  const told = (unit: 'AC' | 'HP') => rooms.filter(room => climateZones[room].indicators[unit].status)
  const demand = async (operation: number, temperature: number) => {
    for (const room of rooms) {
      // Object.assign returns the room itself, so this sets its temperature and reads its
      // thermostats in one go.
      const { thermostats } = Object.assign(coach.climate.find(room), { temperature })
      coach.send('1FEF9', [thermostats[0], operation])
    }
    await vi.advanceTimersByTimeAsync(10_000)
  }
  // With the day standing still the weather does not pull the rooms away from the temperatures set
  // below.
  coach.day.speed = 0
  await demand(COOL, 35)
  expect([told('AC'), told('HP')]).toEqual([rooms, []])
  expect(climateZones.bunk.indicators.fan.speed).toBe('Turbo')
  await demand(HEAT, 5)
  // That of the rear room does not say when it heats.
  expect([told('AC'), told('HP')]).toEqual([[], ['front', 'mid', 'bunk', 'guest']])
})
