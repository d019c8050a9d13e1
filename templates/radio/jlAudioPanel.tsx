/*
 * Draws the stereo for the home screen and supplies the playback and volume keys that its full
 * page uses too. The active source decides which playback keys appear and what is shown as
 * playing, and isTuner decides what the rewind and fast forward keys do. Each touch ends as an
 * action name passed to the radio controller; nothing is kept here, so what the keys look like
 * follows from the stereo object alone.
 */
import { gestures, repeat, touch } from '../../app/core/gestures'
import type { JLAudio } from '../../classes/Radios/JLAudio'
import { BoxHead } from '../parts/boxHead'
import { EntryRow } from '../parts/entryRow'
import { useServices } from '../useServices'
import { Frequency, MediaKey, Player } from './player'

interface OfStereo {
  stereo: JLAudio
}

/** The JL Audio stereo on the home screen. */
export function JlAudioPanel() {
  const { radioSvc } = useServices()
  const stereo = radioSvc.JLAudio
  if (!stereo) return null
  return (
    <>
      <BoxHead icon="img/vardane/radio_ico.svg" title="JL Audio" />
      <Playback stereo={stereo} />
      <VolumeKeys stereo={stereo} />
      <EntryRow label="JL Audio" to="jlAudio" />
    </>
  )
}

/** What plays and the keys for it, once the stereo has told its source. */
export function Playback({ stereo }: OfStereo) {
  const { radioCtrl } = useServices()
  // An active source without an entry falls back to an empty object: the three flags are then
  // undefined and no key is drawn.
  const { isSkippable, isScannable, isPauseable } = stereo.sources[stereo.activeSource] ?? {}
  // Builds a handler and sends nothing yet. The actions go out in the order given: a short touch
  // on Forward sends 'seekUp' and then 'play'.
  const send =
    (...actions: string[]) =>
    () => {
      for (const action of actions) radioCtrl.execRadioControlCommand(action)
    }
  /** Goes on to another track or station, and to one more each second while the finger stays. */
  const skip = (action: string) =>
    gestures({ touchEnd: send(action, 'play'), hold: send(action), holdEnd: send('play') })
  /** Winds a track until the finger leaves. */
  const wind = (action: string) =>
    gestures({ touch: send(action), touchEnd: send('play'), hold: send(`${action}Hold`), holdEnd: send('play') })
  // On a tuner a short touch on Fast forward sends 'tuneUp' and 'play' as the finger leaves. On
  // other sources 'tuneUp' goes out as the finger lands, 'tuneUpHold' while it stays and 'play' at
  // the end.
  const scan = stereo.isTuner ? skip : wind
  return (
    <Player {...playing(stereo)}>
      {isSkippable && <MediaKey icon="av/skipBack" name="Back" {...skip('seekDown')} />}
      {isScannable && <MediaKey icon="av/rewind" name="Rewind" {...scan('tuneDown')} />}
      {isPauseable && (
        <MediaKey
          icon={stereo.isPlaying ? 'av/pause' : 'av/play'}
          name={stereo.isPlaying ? 'Pause' : 'Play'}
          {...touch(send('togglePlayback'))}
        />
      )}
      {isScannable && <MediaKey icon="av/fastForward" name="Fast forward" {...scan('tuneUp')} />}
      {isSkippable && <MediaKey icon="av/skipForward" name="Forward" {...skip('seekUp')} />}
    </Player>
  )
}

/**
 * Picks the title and details for Player. A source that is neither a tuner nor in the list gives
 * an empty object, and Player then draws its lines blank.
 */
function playing({ activeSource, isTuner, frequency, title, artist, elapseTime, totalTime }: JLAudio) {
  if (isTuner) {
    return { title: <Frequency value={frequency} isAm={activeSource === 'AM'} />, details: [activeSource] }
  }
  if (!['BT', 'AUX', 'USB'].includes(activeSource)) return {}
  return { title, details: [artist, activeSource === 'USB' ? `${elapseTime} / ${totalTime}` : ''] }
}

/**
 * Changes the global volume, not that of a zone. The mute key sends 'mute' or 'unmute' by
 * globalMute, so the action always fits the key that is shown.
 */
export function VolumeKeys({ stereo }: OfStereo) {
  const { radioCtrl } = useServices()
  const change = (action: string) => () => radioCtrl.updateJLGlobalVolume(action)
  return (
    <div class="keyRow">
      <MediaKey icon="av/quieter" name="Quieter" {...repeat(change('down'))} />
      {stereo.globalMute ? (
        <MediaKey icon="av/mute" name="Unmute" color="warning" {...touch(change('unmute'))} />
      ) : (
        <MediaKey icon="av/mute" name="Mute" {...touch(change('mute'))} />
      )}
      <MediaKey icon="av/louder" name="Louder" {...repeat(change('up'))} />
    </div>
  )
}
