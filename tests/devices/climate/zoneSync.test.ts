/*
 * Checks how one zone's settings are copied to other rooms, and how plain loads stand in for a
 * thermostat's statuses. A sync reads what the source zone shows, including a touch that no status
 * has confirmed yet, and sends a command frame to each target thermostat. Values that are not
 * known go out as FF, which leaves them unchanged at the receiver.
 */
import { expect, test } from 'vitest'
import { aClimate } from './aClimate'

const [COOL, HEAT, MANUAL_FAN] = [1, 2, 0x10]

test('a sync sets mode, fan and set point in every listed room, and a thermostat with two purposes once', () => {
  // front is in both lists but has one thermostat for both purposes, so it gets one frame; rear
  // has two and gets two. attic yields none.
  const { hvacSvc, thermostat, sent } = aClimate({
    mid: { hvacRoomsToSync: ['front', 'rear', 'attic'], hvacAHRoomsToSync: ['front', 'rear'] },
  })
  thermostat(1, COOL + MANUAL_FAN, 200, 72)
  hvacSvc.syncHvacZones('mid')
  expect(sent).toEqual([
    '19FEF900 00 D1 C8 FF FF E8 24 FF',
    '19FEF900 02 D1 C8 FF FF E8 24 FF',
    // The hydronic heat of the rear room: off, but its fan runs.
    '19FEF900 03 D4 C8 FF FF E8 24 FF',
  ])
})

test('a sync follows a touch at once, and leaves alone a set point that is not known', () => {
  const { hvacPaneCtrl, hvacSvc, thermostat, sent } = aClimate({ mid: { hvacRoomsToSync: ['rear'] } })
  // Nothing has been reported for mid yet, so this sync sends no frame; the first one expected
  // below comes from the sync after HEAT.
  hvacSvc.syncHvacZones('mid')
  thermostat(1, HEAT)
  hvacSvc.syncHvacZones('mid')
  hvacPaneCtrl.pressMode('mid', 'cool')
  // This status still says HEAT, but the touch on cool holds. The step makes 71 into 72, so the
  // last sync sends C1 with E8 24, the bytes of 72.
  thermostat(1, HEAT, 0, 71)
  hvacSvc.setPointUp('mid')
  hvacSvc.syncHvacZones('mid')
  expect(sent).toEqual([
    '19FEF900 02 C2 FF FF FF FF FF FF',
    '19FEF900 01 F1 FF FF FF FF FF FF',
    '19FEF900 01 FF FF FF FF FA FF FF',
    '19FEF900 02 C1 FF FF FF E8 24 FF',
  ])
})

test('loads tell the state of a zone without a thermostat', () => {
  const load = (refName: string) => ({ refName, type: 'hvacStatus', room: 'mid' })
  const circuits = { 1: load('fanHigh'), 2: load('fanLow'), 3: load('coolStatus'), 4: load('customButton') }
  const { hvacPaneCtrl, hvacSvc, receive } = aClimate(
    { mid: { type: 'basic', customButton: { name: 'Ion' } } },
    { circuits: { dcLoad: { circuits } } },
  )
  const shown = (...levels: number[]) => {
    // Levels go to the circuits by position, from circuit 1 on: fanHigh, fanLow, coolStatus,
    // customButton.
    for (const [i, level] of levels.entries()) receive('1FFBD', [i + 1, 255, level])
    const { customButton, statuses } = hvacSvc.climateZones.mid
    return [statuses.fanSp, statuses.coolStatus, customButton?.state]
  }
  expect(shown(200, 0, 200, 200)).toEqual(['High', true, true])
  expect(shown(0, 200, 0, 0)).toEqual(['Low', false, false])
  expect(shown(0, 0, 0, 0)).toEqual(['off', false, false])
  // Mode and fan are now held by the touch, so the loads below cannot change them; the custom
  // button was not touched and follows its load.
  hvacPaneCtrl.pressMode('mid', 'cool')
  hvacPaneCtrl.setFan('mid', 'high')
  // They may have said so before the touch.
  expect(shown(0, 200, 0, 0)).toEqual(['High', true, false])
})

test("loads light the keys of another maker's device", () => {
  const buttons = { boost: { state: false, canState: 0 } }
  const boostStatus = { refName: 'boostStatus', type: 'hvacStatus', room: 'truma' }
  const { hvacSvc, receive } = aClimate(
    { truma: { type: 'externalDevice', buttons } },
    { circuits: { dcLoad: { circuits: { 1: boostStatus } } } },
  )
  // The level is kept twice, as true in state and as the raw 200 in canState.
  receive('1FFBD', [1, 255, 200])
  expect(hvacSvc.Hvac.truma).toMatchObject({ buttons: { boost: { state: true, canState: 200 } } })
})
