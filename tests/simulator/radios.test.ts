import { expect, test, vi } from 'vitest'
import { FusionStereo } from '../../simulator/coach/FusionStereo'
import { aSimulatedCoach, eventually } from './aSimulatedCoach'

const USB = 6

test('the Fusion’s tracks have their whole names, however often they come back and the link is lost', async () => {
  const { coach, module, panel } = aSimulatedCoach({ coach: 'fusion' })
  const stereo = coach.find(FusionStereo)
  const [shown, played]: unknown[][] = [[], []]
  stereo.source = USB
  for (let track = 0; track < 12; track++) {
    stereo.music.skip(1)
    await vi.advanceTimersByTimeAsync(4000)
    if (track > 6) module.dropLink()
    await eventually(() => expect(panel.SocketSvc.isReady()).toBe(true))
    await vi.advanceTimersByTimeAsync(8000)
    const { trackName, artistName, albumName } = panel.radioSvc.fusion ?? {}
    const { title, artist, album } = stereo.music.track
    shown.push([trackName, artistName, albumName])
    played.push([title, artist, album])
  }
  expect(shown).toEqual(played)
})
