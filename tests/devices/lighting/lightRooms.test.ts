/*
 * Checks how the light service sorts lights into rooms, names them, applies a floor plan and
 * forgets an old configuration. The list of rooms is built when getLightButtons is called, which
 * also settles the current room; getCurrentLights then gives the lights of that room. Several
 * tests therefore call it first, or again after changing a light or a room.
 */
import { expect, test } from 'vitest'
import { aCoach, aDocument, type ConfigPart } from '../../coach'

/** A coach with lights on its dimmer outputs, each named for its output: "light5". */
const withLights = (lights: Record<number, object>, more: ConfigPart = {}) => {
  // The fields of a light come last, so a test can replace its type as well as add to it.
  const circuits = Object.fromEntries(
    Object.entries(lights).map(([number, light]) => [number, { refName: `light${number}`, type: 'light', ...light }]),
  )
  return aCoach({ circuits: { dcDim: { circuits } }, ...more })
}

const names = (records: { refName: string }[]) => records.map(({ refName }) => refName)

test('the light screen has the rooms that have a light to show', () => {
  const { lightSvc, dgnSvc } = withLights(
    { 1: { room: 'rear' }, 2: { room: 'front' }, 3: { room: 'bath', hide: true }, 4: { room: 'bunk' } },
    { lightButtons: ['front', 'bath', 'rear', { name: 'bunk', conditional: 'false' }] },
  )
  // The order is that of lightButtons, not of the outputs. The bath is missing because its one
  // light is hidden, the bunk because its condition is false.
  expect(names(lightSvc.getLightButtons())).toEqual(['front', 'rear'])
  expect(lightSvc.currentLightZone).toBe('front')
  expect(names(lightSvc.getCurrentLights())).toEqual(['light2'])

  dgnSvc.disableOptions.light2 = { refName: 'light2', disable: 'true', state: true }
  // A disabled light stays in the list and is marked hidden; the array must still have exactly one
  // entry.
  expect(lightSvc.getCurrentLights()).toMatchObject([{ hide: true }])
  lightSvc.lights.light3.hide = false
  // The bath joins at the end, though the configuration has it before the rear: rooms that are
  // already listed keep their places.
  expect(names(lightSvc.getLightButtons())).toEqual(['front', 'rear', 'bath'])

  lightSvc.activeLightButtons[0].hide = true
  // Called for its effect: the current room is now hidden, so the service has to move on to the
  // next.
  lightSvc.getLightButtons()
  expect(lightSvc.currentLightZone).toBe('rear')
})

test.each([{}, { lightButtons: [] }])('a coach without rooms shows all its lights: %j', rooms => {
  const { lightSvc } = withLights({ 1: { room: 'rear' }, 2: {} }, rooms)
  expect(lightSvc.getLightButtons()).toEqual([])
  expect(names(lightSvc.getCurrentLights())).toEqual(['light1', 'light2'])
})

test('a floor plan changes lights, and moves them under the master of another room', () => {
  const { lightSvc } = withLights(
    {
      1: { room: 'front' },
      2: { room: 'front', name: 'Sofa', Lname: 'Bunk', Lhide: false, hide: true, Lpriority: 1, Lroom: 'rear' },
      3: { room: 'front', name: 'Desk', Mname: 'Table', Lroom: 'attic' },
      9: { room: 'rear' },
    },
    { floorPlan: 'L', lightButtons: ['rear'] },
  )
  // The home screen shows and switches lights before anybody has opened theirs.
  expect(lightSvc.lights.light2).toMatchObject({ lightName: 'Bunk', hide: false })
  const moved = () => {
    expect(names(lightSvc.getLightButtons())).toEqual(['rear'])
    expect(lightSvc.lightMasterGroups.room).toEqual({
      front: { 129: ['light1', 'light3'] },
      rear: { 131: ['light9', 'light2'] },
    })
  }
  moved()
  // The second round shows that asking again does not list light2 twice under the rear.
  moved()
  expect(lightSvc.getCurrentLights()).toMatchObject([{ lightName: 'Bunk', hide: false, priority: 1 }, {}])
  expect(lightSvc.lights.light3).toMatchObject({ lightName: 'Desk', room: 'front' })
})

test('a light without a name is called by its refName', () => {
  const { lightSvc } = withLights({ 1: {}, 2: { name: '' }, 3: { name: 'Sofa' } })
  expect(lightSvc.getCurrentLights().map(({ lightName }) => lightName)).toEqual(['light1', 'light2', 'Sofa'])
})

test('a new configuration leaves nothing of the one before', () => {
  const { configLoaderSvc, lightSvc, receive } = withLights(
    { 1: { room: 'front' }, 2: { type: 'lightDimmer', dimmerOptions: { low: {} } }, 3: { room: 'rgb' } },
    {
      lightButtons: ['front'],
      customLightMaster: { on: {} },
      rgb: { zone1: { refName: 'zone', name: 'Zone', colors: {} } },
    },
  )
  lightSvc.getLightButtons()
  // The status is needed, because rgbStatus fills when a light of an RGB room reports.
  receive('1FEDA', [3, 255, 200])
  // Reads the fields at the time of the call, so that the same look works before and after the
  // change.
  const kept = () => {
    const { activeLightButtons, customLightMaster, rgbLights, rgbStatus, lightDimmer, hasDimmer, dimLevels } = lightSvc
    return { activeLightButtons, customLightMaster, rgbLights, rgbStatus, lightDimmer, hasDimmer, dimLevels }
  }
  expect(kept()).toMatchObject({
    activeLightButtons: [{}],
    customLightMaster: {},
    rgbLights: {},
    rgbStatus: { light3: {} },
    dimLevels: ['low'],
  })
  configLoaderSvc.populateData({ data: aDocument() })
  // customLightMaster is not named here, and toEqual passes over undefined fields, so it has to be
  // undefined by now.
  expect(kept()).toEqual({
    activeLightButtons: [],
    rgbLights: null,
    rgbStatus: {},
    lightDimmer: {},
    hasDimmer: false,
    dimLevels: [],
  })
})
