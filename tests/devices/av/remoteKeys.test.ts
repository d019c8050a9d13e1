/*
 * Presses keys of the remote through ctrl.buttonPress and compares the texts that heard returns
 * with what the devices should get. The helper watching first puts a source on in the living room
 * and lets its start-up commands run out, so that a later call of heard lists what the keys
 * themselves have sent. A press without a second argument begins a key, and the same call with
 * 'stopIR' ends it. The time given to heard matters, since repeats come as it passes.
 */
import { expect, test, vi } from 'vitest'
import type { AvCommand } from '../../../classes/AV/IrCodeFile'
import { anInstallation } from './anInstallation'

/**
 * The expected texts show how {{frequency}} is filled in: it becomes 1 the first time a key is
 * sent and 3, the value given here, when a held key repeats. '1,{{frequency}}' is thus heard as
 * '1,1' and later as '1,3'.
 */
const held = (command: string | string[]): AvCommand => ({ command, repeat: 200, frequency: 3 })

/** A room that watches something, whose devices have these keys. */
async function watching(source: string, keys: Record<string, Record<string, AvCommand>>) {
  const panel = anInstallation({}, keys)
  panel.touch('living', source)
  // The result is dropped on purpose: this takes the commands that turned the devices on out of
  // the way, which would otherwise stand before those of the keys.
  await panel.heard(7000)
  return panel
}

test('a key is sent once, and held again and again until the finger leaves', async () => {
  const { ctrl, heard } = await watching('sat', { sat: { dPadUp: held(['1,{{frequency}}', '2,{{frequency}}']) } })
  ctrl.buttonPress('dPadUp')
  // Ends the hold without a 'stopIR', so the 2000 ms that follow bring neither a repeat nor a
  // stop.
  ctrl.endRepeat()
  expect(await heard(2000)).toEqual(['1,1', '2,1'])
  ctrl.buttonPress('dPadUp')
  // Nothing repeats within 940 ms, and the first repeat has come by 1140 ms.
  expect(await heard(940)).toEqual(['1,1', '2,1'])
  expect(await heard(200)).toEqual(['1,3', '2,3'])
  ctrl.buttonPress('dPadUp', 'stopIR')
  // One stop is sent for each text of the command: two texts, two stops.
  expect(await heard(2000)).toEqual(['stopir,1:1\r\n', 'stopir,1:1\r\n'])
  ctrl.buttonPress('dPadUp')
  await heard(1000)
  // With the remote gone while the key is held, the release finds no key to stop and the repeats
  // end too.
  ctrl.remote = {}
  ctrl.buttonPress('dPadUp', 'stopIR')
  expect(await heard(2000)).toEqual([])
})

// The device that must answer has the command 'here'. In the first row both devices have a key and
// 'sat' would be the wrong answer; an empty mute stands for a key without a command, which passes
// the press on to the next device.
test.each<[who: string, source: string, keys: Record<string, Record<string, AvCommand>>]>([
  ['the receiver', 'sat', { sat: { mute: { command: 'sat' } }, receiver: { mute: { command: 'here' } } }],
  ['the source, for a receiver without such a key', 'sat', { sat: { mute: { command: 'here' } } }],
  ['the television, for a source without one', 'sat', { sat: { mute: {} }, tv: { mute: { command: 'here' } } }],
  ['the receiver of the television', 'TV', { tv: { mute: {} }, receiver: { mute: { command: 'here' } } }],
])('the sound is muted by %s', async (_, source, keys) => {
  const { ctrl, heard } = await watching(source, keys)
  ctrl.buttonPress('mute')
  expect(await heard()).toEqual(['here'])
})

test('a room without a television mutes its source', async () => {
  const { ctrl, heard, touch } = anInstallation({}, { sat: { mute: { command: 'here' } } })
  touch('cab', 'sat')
  await heard(200)
  expect(ctrl.hideVolume).toBe(false)
  ctrl.buttonPress('mute')
  expect(await heard()).toEqual(['here'])
})

test('keys that do not repeat are sent again after a hold; cameras and missing keys never', async () => {
  const { ctrl, heard } = await watching('sat', { sat: { red: { command: 'x', title: 'Cameras' } } })
  for (const name of ['row4-1', 'red', 'blue']) {
    ctrl.buttonPress(name)
    // No time passes between press and release, yet 'row4-1' is heard twice. 'red' has a command,
    // but its title 'Cameras' keeps it from being sent, and 'blue' does not exist.
    ctrl.buttonPress(name, 'stopIR')
  }
  expect(await heard()).toEqual(['sat row4-1', 'sat row4-1'])
})

test('a source that was turned off by its own key, if only at the second touch, is turned on again by its icon', async () => {
  const { ctrl, heard, touch } = await watching('sat', {})
  ctrl.buttonPress('powerOff')
  ctrl.buttonPress('powerOff')
  await heard()
  touch('living', 'sat')
  // A source that still counted as on would get no powerOn here, so this shows that its own key
  // has changed its state.
  expect(await heard()).toContain('sat powerOn')
})

test('a held key sends no faster than the link, and nothing once the finger has left', async () => {
  const { bleSocketSvc, ctrl, heard } = await watching('sat', { sat: { dPadUp: held('{{frequency}}') } })
  // Makes the link take a second for its turn. In 3500 ms there is room for the first text and two
  // repeats, however short the interval of the key is.
  vi.spyOn(bleSocketSvc, 'inTurn').mockImplementation(() => new Promise(resolve => setTimeout(resolve, 1000)))
  ctrl.buttonPress('dPadUp')
  expect(await heard(3500)).toEqual(['1', '3', '3'])
  ctrl.buttonPress('dPadUp', 'stopIR')
  expect(await heard(5000)).toEqual(['stopir,1:1\r\n'])
})

test('the remote of a device that is on already needs no command', async () => {
  const { RootState, ctrl, heard, scrollerSvc } = anInstallation()
  ctrl.selectZone('living')
  const choose = async (button: string) => {
    // The wheel offers the devices of the zone, and closeWheel answers it. 'Cancel' leaves the
    // remote empty; 'Set' takes the television, first in the column, without sending anything.
    ctrl.openRemoteWheel()
    expect(RootState.scroller?.columns[0].data).toEqual(['tv', 'matrix', 'receiver'])
    scrollerSvc.closeWheel(button)
    return heard(1000)
  }
  expect(await choose('Cancel')).toEqual([])
  expect(ctrl.remote).toEqual({})
  expect(await choose('Set')).toEqual([])
  ctrl.buttonPress('row4-1')
  expect(await heard()).toEqual(['tv row4-1'])
  // The television now counts as on although no command has turned it on, so 'Power' turns it off.
  ctrl.masterPower()
  expect(await heard()).toEqual(['tv powerOff'])
})
