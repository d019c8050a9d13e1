/*
 * Checks how rooms are grouped on the home screen and how a preset turns into one frame for each
 * thermostat concerned.
 */
import { expect, test } from 'vitest'
import { aClimate } from './aClimate'

const oneSensor = { mid: { thermostatCircuit: '00' }, rear: { thermostatCircuit: '00' } }

// A group of one room is no group and is ignored. A valid list is final, so `rear` gets no entry
// of its own in the second row.
test.each([
  [undefined, [['front'], ['mid'], ['rear']]],
  [[['front', 'mid']], [['front', 'mid']]],
  [[['mid']], [['front'], ['mid'], ['rear']]],
])('rooms with one sensor are shown together as the coach says: %o', (sharedWidgetThermostats, groups) => {
  const { hvacPaneCtrl } = aClimate(oneSensor, { sharedWidgetThermostats })
  expect(hvacPaneCtrl.thermostatGroups()).toEqual(groups)
})

const favorite = {
  displayName: 'Night',
  active: true,
  mainSetPoint: 72,
  secondarySetPoint: 68,
  opMode: 'auto' as const,
  rooms: ['front', 'rear', 'attic'],
  fan: 'high' as const,
}

test('a preset sets every thermostat of its rooms', () => {
  const { hvacPaneCtrl, sent } = aClimate({}, { hvacSettings: { setPoints: 'two' } })
  hvacPaneCtrl.setToFavorite(favorite)
  hvacPaneCtrl.setToFavorite({ ...favorite, rooms: ['mid'], opMode: 'off' })
  // Temperatures go low byte first in 1/32 degree above -273 °C: 0x24A1 is about 20 °C, the 68 for
  // heating, and 0x24E8 is the 72 for cooling. The unknown `attic` is skipped.
  expect(sent).toEqual([
    ...['00', '06', '00', '02', '03'].map(instance => `19FEF900 ${instance} D3 C8 A1 24 E8 24 FF`),
    '19FEF900 01 D4 C8 FF FF FF FF FF',
  ])
})

test('a preset changes nothing while one of its rooms has no sensible temperature', () => {
  const { hvacPaneCtrl, platform, receive, sent } = aClimate({ rear: { tempOverride: false } })
  // `rear` reports no valid temperature, and this stops the frames for `front` as well; the user
  // gets one message instead.
  receive('1FF9C', [2, 0xff, 0xff])
  hvacPaneCtrl.setToFavorite(favorite)
  expect(sent).toEqual([])
  expect(platform.shown).toHaveLength(1)
})
