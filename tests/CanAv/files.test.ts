/*
 * Sends the zone-device map and the activity list to a simulated module, compares the stored bytes
 * and reads both back. Two-byte numbers go low byte first or, on the plain link, high byte first:
 * sector 0x0104 is 04 01 or 01 04.
 */
import { expect, test } from 'vitest'
import { bytes } from '../bytes'
import { eventually } from '../simulator/aSimulatedCoach'
import { aCanAvModule, aDatabase, LIST, MAP } from './aCanAvModule'
import { addCommands, installation } from './aFrontRoom'

/** A file that is empty but for some places. */
function fileWith(length: number, places: Record<number, string>): Uint8Array {
  const file = new Uint8Array(length)
  for (const [start, content] of Object.entries(places)) file.set(bytes(content), Number(start))
  return file
}

const sectors = { tv: 3, sat: 0x0104, bar: 7, dvd: 383 }

test.each([
  { plain: false, one: '01 00', tv: '03 00', sat: '04 01', bar: '07 00', dvd: '7F 01' },
  { plain: true, one: '00 01', tv: '00 03', sat: '01 04', bar: '00 07', dvd: '01 7F' },
])('the map and the list go to the module and back (plain link: $plain)', async ({ plain, one, tv, sat, bar, dvd }) => {
  const { panel, platform, link, connection, keep, fileOf } = await aCanAvModule({ plain })
  addCommands(platform)
  keep(aDatabase(sectors, new Uint8Array(), plain))
  panel.Settings.avData = JSON.stringify({ data: { avData: installation } })
  link.writeAvZoneDeviceMap()
  link.writeAvActivityList()
  await eventually(() => expect(fileOf(LIST)).toBeDefined())

  // A head of 24 bytes is followed by five blocks of 176, each with 22 places of 8 bytes: 24 + 5 *
  // 176 = 904. Bedroom has the second block, so its player in place 5 is at 200 + 40 = 240.
  expect(fileOf(MAP)).toEqual(
    fileWith(904, {
      // Front is the first zone of the coach, Bedroom the second.
      0: `${one} 00 FF 00 FF FF 01${' FF'.repeat(16)}`,
      24: `C0 A8 7C 68 01 ${tv}`,
      32: `C0 A8 7C 68 02 ${sat}`,
      184: `C0 A8 7C 68 03 ${bar}`,
      240: `C0 A8 7C 68 01 ${dvd}`,
    }),
  )
  // After the version there is room for 20 records of 44 bytes. Each begins with its number of
  // steps, the zone and the device; a step has four bytes, the last being a wait in tenths of a
  // second.
  expect(fileOf(LIST)).toEqual(
    fileWith(882, {
      0: one,
      // The display waits 25.5 s, the longest time that there is, and what plays its sound 3 s.
      2: '04 01 00 00  01 00 0F 00  01 14 0F 00  01 14 36 1E  01 00 12 FF',
      46: '05 01 01 00  01 01 0F 00  01 00 0F 00  01 00 14 FF  01 14 0F 00  01 14 12 32',
      90: '02 01 14 00  01 14 0F 00  01 14 35 32',
      134: '01 04 05 00  04 05 0F 00',
    }),
  )

  const { _zoneDeviceMap: map, _activityList: list } = connection
  connection._zoneDeviceMap = undefined
  connection._activityList = undefined
  link.readAvZoneDeviceMap()
  link.readAvActivityList()
  await eventually(() => expect(connection._activityList).toBeDefined())
  expect(connection._zoneDeviceMap).toEqual({ ...map, version: 1 })
  // The 26,000 ms of the display come back as 25,500, since one byte holds at most 255 tenths.
  expect(connection._activityList).toEqual({
    ...JSON.parse(JSON.stringify(list).replaceAll('26000', '25500')),
    version: 1,
  })
})
