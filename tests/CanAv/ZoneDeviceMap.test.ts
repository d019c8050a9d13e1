/*
 * Checks how a place in free text becomes a zone, and how a list of devices becomes a map of zones
 * with numbered device names.
 */
import { expect, test } from 'vitest'
import type { AvDeviceRecord } from '../../classes/AV/AvDeviceRecord'
import { ZoneDeviceMap, zoneNamed } from '../../classes/CanAv/ZoneDeviceMap'
import { dvd, sat, tv } from './aFrontRoom'

test.each([
  ['front', 'Front'],
  ['FRONT left', 'Front'],
  ['zone 1', 'Zone 1'],
  ['zone 10', 'Zone 10'],
  ['top bunk', 'Top Bunk'],
  ['ovhd', 'OVHD'],
  ['salon', undefined],
  [undefined, undefined],
])('the place %s is the zone %s', (place, zone) => {
  expect(zoneNamed(place)).toBe(zone)
})

test('devices of one kind are numbered in their zone, and one too many takes the place of the first', () => {
  const devices: AvDeviceRecord[] = [
    { ...sat, irCodeLocation: 'Brinley Dish 1v1.json' },
    { ...sat, type: 'inmotion' },
    { ...dvd, type: 'appleTV' },
    { ...sat, type: 'bunksat' },
    tv,
    sat,
    { ...sat, irCodeLocation: 'last.json' },
    { ...tv, type: 'switch', deviceLocation: 'patio' },
    { ...tv, deviceLocation: 'salon' },
  ]
  const map = new ZoneDeviceMap(Object.fromEntries(devices.entries()))
  const names = Object.entries(map.zoneDeviceMap).map(([zone, of]) => [zone, Object.keys(of)])
  // Five receivers share four names, so the fifth overwrites Sat 1, which keeps its position at
  // the head of the keys. The switch on the patio brings its zone but no device, and the display
  // in the salon, a place without a zone, brings neither.
  expect(names).toEqual([
    ['Front', ['Sat 1', 'Sat 2', 'Sat 3', 'Broadcast TV', 'Sat 4']],
    ['Bedroom', ['Apple TV 1']],
    ['Patio', []],
  ])
  expect(map.getDevice('Front', 'Sat 1')).toEqual({ ip: '192.168.124.104', irPort: 2, id: 'last' })
  expect(map.getDevice('Shower', 'Sat 1')).toBeUndefined()
})
