/*
 * Checks which icons the bar of a zone offers, and in which order. selectZone fills
 * ctrl.navigation for the zone, and iconsOf turns that into short texts. In the zone data the
 * inputs of a device name what is plugged in, and a switch leads on to its own inputs, so a source
 * may be reached through several switches. The panels come from anInstallation, with its
 * ready-made rooms, or from anAvPanel with zones written in the test.
 */
import { expect, test, vi } from 'vitest'
import { anAvPanel } from './anAvPanel'
import { anInstallation } from './anInstallation'

const plug = (deviceKey: string, type: string) => ({ deviceKey, type })

/** The icons of a zone, "sat bluray_ico". */
function iconsOf({ ctrl }: ReturnType<typeof anAvPanel>, zone: string): string[] {
  ctrl.selectZone(zone)
  // The expression drops the path up to its last slash and the ending, so a path that ends in
  // "/roku_ico.svg" leaves "roku_ico". The entries keep their order, which is part of what the
  // tests compare.
  return Object.entries(ctrl.navigation[zone]).map(([key, { image }]) => `${key} ${image?.replace(/.*\/|\.svg/g, '')}`)
}

test('a zone offers what reaches its television through switches, in the order of the icons', () => {
  // The dvd is plugged into the matrix, which also feeds the bedroom, so only allowedZones keeps
  // it out there. The box is missing there for another reason: it is plugged straight into the
  // living room television.
  const panel = anInstallation({ dvd: { allowedZones: ['living'] } })
  expect(iconsOf(panel, 'living')).toEqual([
    'TV display_tv_ico',
    'sat satellite_ico',
    'dvd bluray_ico',
    'box roku_ico',
    'radio radio_ico',
  ])
  expect(iconsOf(panel, 'bedroom')).toEqual(['TV display_tv_ico', 'sat satellite_ico', 'radio radio_ico'])
  expect([panel.RootState.showAVremote, panel.RootState.showAVzones]).toEqual([true, false])
})

test('icons tell what is yet to be chosen, and where one of several stands', () => {
  // Three players of one type share the zone, so each icon name ends in the location of its
  // device: cab, salon or loft.
  const input = {
    a: plug('one', 'bluray'),
    b: plug('two', 'bluray'),
    c: plug('three', 'bluray'),
    d: plug('sat', 'sat1'),
  }
  const panel = anAvPanel({
    zones: {
      salon: { tv: { deviceKey: 'tv', type: 'display', input }, bar: { deviceKey: 'bar', receiverAct: true } },
    },
    devices: {
      tv: {},
      bar: { image: 'soundBar' },
      one: { deviceLocation: 'cab' },
      two: { deviceLocation: 'salon', specificIcon: ['salon'] },
      three: { deviceLocation: 'loft', specificIcon: ['salon'] },
      sat: { irCodeLocation: 'none.json' },
    },
  })
  expect(iconsOf(panel, 'salon')).toEqual([
    'TV display_tv_ico',
    'sat help_ico',
    'one bluray_ico_cab',
    'two bluray_ico_salon',
    'three bluray_ico_loft',
    'bar soundbar_ico',
  ])
})

test('switches that feed each other, and devices that nobody knows, take nothing from the others', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Each hub is an input of the other, so the search has to notice where it has been. Neither hub
  // gets an icon, nor does "gone", which is not in the device list.
  const hub = (deviceKey: string, input: object) => ({ deviceKey, type: 'switch', input })
  const panel = anAvPanel({
    zones: {
      salon: {
        one: hub('one', { hdmi1: plug('two', 'switch'), hdmi2: plug('gone', 'roku') }),
        two: hub('two', { hdmi1: plug('one', 'switch'), hdmi2: plug('dvd', 'bluray') }),
      },
    },
    devices: { one: { deviceLocation: 'salon' }, two: { deviceLocation: 'salon' }, dvd: { type: 'bluray' } },
  })
  expect(iconsOf(panel, 'salon')).toEqual(['dvd bluray_ico'])
})

test('many switches that feed each other are soon followed', () => {
  const keys = [...'abcdefgh']
  // Every hub has all eight as inputs, itself included, so the number of possible paths grows far
  // faster than the number of hubs.
  const others = Object.fromEntries(keys.map(key => [key, plug(key, 'switch')]))
  const hubs = keys.map(deviceKey => ({ deviceKey, type: 'switch', input: { ...others, dvd: plug('dvd', 'bluray') } }))
  const panel = anAvPanel({
    zones: { salon: Object.fromEntries(hubs.map(hub => [hub.deviceKey, hub])) },
    devices: { dvd: {}, ...Object.fromEntries(keys.map(key => [key, { deviceLocation: 'salon' }])) },
  })
  const addDevice = vi.spyOn(panel.ctrl, 'addDevice')
  expect(iconsOf(panel, 'salon')).toEqual(['dvd bluray_ico'])
  // The count holds the work to the square of the number of hubs, 64 calls for eight. Following
  // each path separately would take many more.
  expect(addDevice).toHaveBeenCalledTimes(keys.length ** 2)
})
