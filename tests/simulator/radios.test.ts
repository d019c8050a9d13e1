/*
 * Tests the Fusion stereo as a panel shows it, where the module may repeat old messages or the
 * link may break in the middle of a text. The stereo is set directly in the coach, time moves on,
 * and the state of the panel is compared with that of the stereo.
 */
import { expect, test, vi } from 'vitest'
import { FusionStereo } from '../../simulator/coach/FusionStereo'
import { aSimulatedCoach, eventually } from './aSimulatedCoach'

const USB = 6

test('a volume that is changed as a phone connects stays, though the module still repeats older ones', async () => {
  const { coach, anotherPhone } = aSimulatedCoach({ coach: 'fusion', latency: 150 })
  const stereo = coach.find(FusionStereo)
  // Leaves a trail of older volumes for the module to repeat to the phone that joins afterwards.
  for (const volume of [11, 12, 13]) {
    stereo.volumes = [volume, 5, 5, 0]
    await vi.advanceTimersByTimeAsync(2500)
  }
  const { panel } = anotherPhone()
  await eventually(() => expect([panel.SocketSvc.isReady(), panel.radioSvc.fusion]).toEqual([true, expect.anything()]))
  panel.RootState.changeScreen('fusion', 'footer')
  await vi.advanceTimersByTimeAsync(5000)
  const zone = panel.radioSvc.fusion?.volumeZones.zone1
  for (const level of [16, 21]) {
    // The panel shows the new level at once, and the command follows. If a repeated older volume
    // were taken for news in between, the shown level would jump back.
    if (zone) panel.radioSvc.fusion?.setVolume(zone, level)
    panel.radioCtrl.sendVolumeCommand('zone1', level)
    await vi.advanceTimersByTimeAsync(700)
  }
  await vi.advanceTimersByTimeAsync(10_000)
  // Compares both sides, since the stereo could be right while the panel shows an old volume. A
  // missing zone fails here too.
  expect([stereo.volumes[0], zone?.volume]).toEqual([21, 21])
})

test('the Fusion’s tracks have their whole names, however often they come back and the link is lost', async () => {
  const { coach, module, panel } = aSimulatedCoach({ coach: 'fusion' })
  const stereo = coach.find(FusionStereo)
  const [shown, played]: unknown[][] = [[], []]
  stereo.source = USB
  for (let track = 0; track < 12; track++) {
    stereo.music.skip(1)
    await vi.advanceTimersByTimeAsync(4000)
    // The last five of the twelve tracks lose their link four seconds after the change, so their
    // names must be complete after a new connection as well.
    if (track > 6) module.dropLink()
    await eventually(() => expect(panel.SocketSvc.isReady()).toBe(true))
    await vi.advanceTimersByTimeAsync(8000)
    const { trackName, artistName, albumName } = panel.radioSvc.fusion ?? {}
    const { title, artist, album } = stereo.music.track
    shown.push([trackName, artistName, albumName])
    played.push([title, artist, album])
  }
  // Compared at the end, so a failure shows the names of all tracks side by side.
  expect(shown).toEqual(played)
})
