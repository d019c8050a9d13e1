/*
 * Checks what the AV screen takes from messages and what it stores for the next start. says plays
 * a message into the panel; readable zones and devices must show in av_qv_Svc and reach storage,
 * while broken ones must change neither. The state of use in ctrl, that is remote, activities and
 * currentDevices, has rules of its own, which inUse and nothing help to compare. A restart is
 * played by building another coach from the stored texts.
 */
import { expect, test, vi } from 'vitest'
import type { AvDeviceRecord } from '../../../classes/AV/AvDeviceRecord'
import { aCoach } from '../../coach'
import { anAvPanel } from './anAvPanel'

const salon = { tv: { deviceKey: 'tv', type: 'display' }, name: 'Salon' }
const dvd = { deviceKey: 'dvd', deviceLocation: 'salon' }

/** Whatever the screen has of the zones, as if one of them were in use. */
const inUse = { remote: { salon: {} }, activities: { tv: { state: true, rooms: [] } }, currentDevices: { salon: 'tv' } }
const nothing = { remote: {}, activities: {}, currentDevices: {} }

// Both parts may come as JSON text, and zones also as a plain object.
test.each([
  ['updateAVRemotes', { zones: JSON.stringify({ salon }), deviceList: JSON.stringify({ dvd }), status: 'read' }],
  ['updateAVRemotes', { zones: { salon }, deviceList: JSON.stringify({ dvd }) }],
  ['updateAVSelection', { zones: JSON.stringify({ salon }), deviceList: JSON.stringify({ dvd }) }],
])('what %s tells shows at once and is still there after a restart', (event, told) => {
  const panel = anAvPanel({ zones: { cab: {} } })
  Object.assign(panel.ctrl, inUse)
  panel.says(event, told)
  const { ctrl, platform } = panel
  expect(panel.av_qv_Svc).toMatchObject({ zones: { salon }, deviceList: { dvd } })
  expect(ctrl).toMatchObject(inUse)

  const stored = Object.fromEntries(platform.storage.keys().map(key => [key, String(platform.storage.get(key))]))
  const { RootState, av_qv_Svc, navSvc } = aCoach({ views: { avZone: true }, avZones: ['salon'] }, { stored })
  navSvc.changeScreen('vdAVZone')
  expect(av_qv_Svc).toMatchObject({ zones: { salon }, deviceList: { dvd }, currentZone: 'salon' })
  expect([RootState.showAVzones, RootState.showAVremote]).toEqual([true, false])
})

// One half that is unreadable, absent, null or a list spoils the other, so zones and deviceList
// are taken together or not at all.
test.each([
  ['updateAVRemotes', { deviceList: 'broken', zones: '{}' }],
  ['updateAVRemotes', { deviceList: '{}', zones: '[]' }],
  ['updateAVRemotes', { zones: 'broken' }],
  ['updateAVSelection', { zones: '{}' }],
  ['updateAVSelection', { zones: '{}', deviceList: 'null' }],
  ['updateAVSelection', undefined],
])('nothing is taken of %s with %j', (event, told) => {
  const { av_qv_Svc, ctrl, Settings, says } = anAvPanel({ zones: { salon }, devices: { dvd } })
  Object.assign(ctrl, inUse)
  says(event, told)
  expect(ctrl).toMatchObject(inUse)
  expect([av_qv_Svc, Settings.avData]).toMatchObject([{ zones: { salon }, deviceList: { dvd } }, null])
})

test('names from outside lead to no prototype', () => {
  const { av_qv_Svc, says } = anAvPanel()
  // JSON.parse makes '__proto__' an ordinary key of its result, and assigning that key to a common
  // object would replace its prototype. The objects kept here therefore have no prototype, and the
  // key itself is dropped.
  says('updateAVSelection', { zones: '{"__proto__":{"a":{}},"salon":{}}', deviceList: '{"__proto__":{"b":1}}' })
  expect([av_qv_Svc.deviceList, av_qv_Svc.zones, av_qv_Svc.zones.salon].map(Object.getPrototypeOf)).toEqual([
    null,
    null,
    null,
  ])
  expect(Object.keys(av_qv_Svc.zones)).toEqual(['salon'])
})

test('strange fields of a device cost its zone nothing', () => {
  const player = { ...dvd, type: 'bluray' }
  // The television has no usable input of its own, so the dvd has to be found through the hub in
  // spite of the strange fields here.
  const tv = {
    ...{ ...salon.tv, deviceName: {}, input: null, audioConnection: { optical: { deviceKey: 'dvd', type: [7] } } },
    ...{ deviceModel: 43, allowedZones: {}, circuits: { on: 'lamp', off: [{}, 'lamp'] } },
  }
  const { av_qv_Svc, ctrl } = anAvPanel({
    zones: {
      salon: { tv, hub: { deviceKey: 'hub', type: 'switch', input: { hdmi1: player } }, amp: { deviceKey: 7 } },
    },
    devices: {
      ...{ tv: { type: 'display' }, hub: {} },
      dvd: { ...player, deviceModel: {}, allowedZones: {} } as unknown as AvDeviceRecord,
    },
  })
  ctrl.selectZone('salon')
  expect(Object.keys(ctrl.navigation.salon)).toEqual(['TV', 'dvd'])
  expect(av_qv_Svc.deviceList.dvd).not.toHaveProperty('deviceModel')
  // A number becomes text and a single circuit becomes a list; an object in place of a name is
  // left out.
  expect(av_qv_Svc.zones.salon.tv).toMatchObject({ deviceModel: '43', circuits: { on: ['lamp'], off: ['lamp'] } })
})

test('what zones watch stays known when the screen is left; without that they begin anew, but not while devices are set up', () => {
  const { ctrl, av_qv_Svc, navSvc, says } = anAvPanel({ devices: { dvd } })
  const afterEntering = (state: object) => {
    Object.assign(ctrl, state)
    navSvc.changeScreen('home')
    navSvc.changeScreen('vdAVZone')
    return ctrl
  }
  // The source has no commands, but the television is on.
  const withoutRemote = { ...inUse, remote: {} }
  expect(afterEntering(withoutRemote)).toMatchObject(withoutRemote)
  // The remote is still there, but no activity is on, and that is what makes the zones begin anew.
  const unused = { ...inUse, activities: {} }
  expect(afterEntering(unused)).toMatchObject(nothing)
  // From updateConfigAV on, the same state is kept on entering; a 'not-supported' then clears it
  // nevertheless.
  av_qv_Svc.updateConfigAV()
  expect(afterEntering(unused)).toMatchObject(unused)
  says('updateAVRemotes', { status: 'not-supported' })
  expect(ctrl).toMatchObject(nothing)
})

test('what the owner has set up is stored as the loader reads it, without the remote of the Rero', () => {
  const { Settings, av_qv_Svc, backendSvc, platform, reroSvc } = anAvPanel({ zones: { salon } })
  backendSvc.views.rero = true
  reroSvc.reroCommands = { numPad: {} }
  // With the rero view on, takeAvData adds the commands of reroSvc to the zones as Rero. The zones
  // that are stored below must come without it.
  av_qv_Svc.takeAvData({})
  expect(av_qv_Svc.zones).toMatchObject({ salon, Rero: { numPad: {} } })
  av_qv_Svc.updateConfigAV()
  const avData = { zones: JSON.stringify({ salon }), deviceList: '{}', customAV: true }
  expect(JSON.parse(String(Settings.avData))).toEqual({ data: { avData } })
  expect(platform.storage.get('customAV')).toBe('true')
})

// A missing inmotion is taken as true. Without readable zones the selection is dropped, the others
// are asked for theirs and the set-up closes.
test.each([
  [{ zones: { living: 'none' } }, { zones: { living: 'none' }, inmotion: true }],
  ['{"zones":{"living":"none"},"inmotion":false}', { zones: { living: 'none' }, inmotion: false }],
  ['broken', undefined],
  [{ inmotion: false }, undefined],
  [{}, undefined],
  [null, undefined],
])('the satellite selection %j of another phone', (told, taken) => {
  const { ctrl, av_qv_Svc, emitted, says } = anAvPanel()
  // An earlier selection has to be there, or undefined would not show that a bad message clears
  // it.
  av_qv_Svc.satelliteSelection = { zones: {}, inmotion: true }
  ctrl.showSetup = true
  says('syncSatelliteSelection', told)
  expect(av_qv_Svc.satelliteSelection).toEqual(taken)
  expect([emitted, ctrl.showSetup]).toEqual(taken ? [[], true] : [[['syncSatelliteSelection']], false])
  expect(vi.mocked(console.error)).not.toHaveBeenCalled()
})
