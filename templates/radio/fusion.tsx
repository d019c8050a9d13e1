/*
 * Operates a Fusion radio: power and mute, playback, the choice of source and the volume of each
 * zone. State is read from radioSvc.fusion, and commands leave by name through radioCtrl. Fusion
 * draws the frame and hands the radio to Playback, Sources and Volumes, which are drawn only once
 * there is one. The text in fusionSource ties them together, as it decides which playback keys
 * appear, what the player shows and which source key is lit.
 */
import { touch } from '../../app/core/gestures'
import type { FusionRadio, VolumeZone } from '../../classes/Radios/FusionRadio'
import { BoxHead } from '../parts/boxHead'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { useServices } from '../useServices'
import { Frequency, MediaKey, Player, VolumeSlider } from './player'

interface OfRadio {
  radio: FusionRadio
}

/** The sources with the commands that choose them. Those of the configuration are shown unless it also hides them. */
const sources = [
  { source: 'AM', label: 'AM', command: 'sourceAM', hide: 'hideAM' },
  { source: 'FM', label: 'FM', command: 'sourceFM', hide: 'hideFM' },
  { source: 'BT', label: 'BT', command: 'sourceBT', hide: 'hideBT' },
  { source: 'USB', label: 'USB', command: 'sourceUSB', hide: 'hideUSB' },
  { source: 'Aux 1', label: 'Aux1', command: 'sourceAUX1' },
  { source: 'Aux 2', label: 'Aux2', command: 'sourceAUX2' },
  { source: 'Optical', label: 'Optical', command: 'sourceOPTICAL' },
  { source: 'SXM', label: 'SXM', command: 'sourceSXM' },
]
/** What the key for USB says of a player there. */
const players = { none: 'USB', android: 'MTP', ipod: 'iPod' }

/**
 * Stands in for the source and for the names of track, artist and album while the radio gives
 * none.
 */
const NOTHING = '- - -'

export function Fusion() {
  const { backendSvc, radioCtrl, radioSvc } = useServices()
  const radio = radioSvc.fusion
  const isOn = radio?.powerStatus
  // The pair holds the flag and the text for the key. Its default keeps the mute key usable in the
  // layout before there is a radio; the power key then reads OFF.
  const [isMuted, muteText] = radio?.muteState ?? [false, 'Mute']
  return (
    <div class="contentArea">
      <section class="contentBox">
        <BoxHead icon={`img/${backendSvc.icons.fusionRadio}`} title="Fusion" />
        <div class="keyRow">
          <MediaKey
            icon="vardane/power"
            name={`Power ${isOn ? 'ON' : 'OFF'}`}
            color={isOn ? 'good' : 'warning'}
            {...touch(() => radioCtrl.sendCommand('power'))}
          >
            {isOn ? 'ON' : 'OFF'}
          </MediaKey>
          <MediaKey
            icon={isMuted ? 'av/mute' : 'av/louder'}
            name={muteText}
            color={isMuted ? 'warning' : 'good'}
            {...touch(() => radioCtrl.sendCommand('mute'))}
          >
            {muteText}
          </MediaKey>
        </div>
        {radio && <Playback radio={radio} />}
        {radio && <Sources radio={radio} />}
      </section>
      {radio && <Volumes radio={radio} />}
    </div>
  )
}

function Playback({ radio }: OfRadio) {
  const { radioCtrl } = useServices()
  // Tuner sources get rewind and fast forward, and the five listed ones get the play key. SXM
  // isn't in that list, so it has no play key. The names are compared as text and must match those
  // in sources, including the space in 'Aux 1'.
  const { fusionSource = NOTHING, isTuner, playState } = radio
  const key = (name: string) => touch(() => radioCtrl.sendCommand(name))
  return (
    <Player {...playing(radio)}>
      <MediaKey icon="av/skipBack" name="Back" {...key('skipReverse')} />
      {isTuner && <MediaKey icon="av/rewind" name="Rewind" {...key('rewind')} />}
      {['BT', 'USB', 'Aux 1', 'Aux 2', 'Optical'].includes(fusionSource) && (
        <MediaKey icon={playState ? 'av/pause' : 'av/play'} name={playState ? 'Pause' : 'Play'} {...key('playPause')} />
      )}
      {isTuner && <MediaKey icon="av/fastForward" name="Fast forward" {...key('fastForward')} />}
      <MediaKey icon="av/skipForward" name="Forward" {...key('skipForward')} />
    </Player>
  )
}

/**
 * Makes the properties for Player in three steps, of which the first that fits wins: a tuner shows
 * its frequency, a source without track data just its name, and BT and USB the track.
 */
function playing(radio: FusionRadio) {
  const { fusionSource = NOTHING, radioFrequency = '0.00', trackNumber = 0 } = radio
  if (radio.isTuner) {
    return { title: <Frequency value={radioFrequency} isAm={fusionSource === 'AM'} />, details: [fusionSource] }
  }
  if (!['BT', 'USB'].includes(fusionSource)) return { title: fusionSource }
  // The times have defaults for undefined only, whereas the names below use ||, so that an empty
  // name is replaced by NOTHING too.
  const { trackName, artistName, albumName, trackTimeElapsed = '0:00', totalTrackTime = '0:00' } = radio
  // Only USB shows a track number. Track 3 at 1:05 of 3:40 gives 'USB · Track 3 · 1:05 / 3:40' in
  // the second line of details.
  const source = fusionSource === 'USB' ? `USB · Track ${trackNumber}` : fusionSource
  return {
    title: trackName || NOTHING,
    details: [
      `${artistName || NOTHING} · ${albumName || NOTHING}`,
      `${source} · ${trackTimeElapsed} / ${totalTrackTime}`,
    ],
  }
}

function Sources({ radio }: OfRadio) {
  const { radioCtrl } = useServices()
  const { commands, fusionSource, activeUSB } = radio
  // A source needs its command among those of the radio. Only a flag that is exactly true hides
  // it, so a missing flag leaves it on view.
  const shown = sources.filter(({ command, hide = '' }) => commands[command] && commands[hide] !== true)
  return (
    <div class="buttonArea">
      {shown.map(({ source, label, command }) => (
        <button
          key={source}
          class={source === fusionSource ? 'bttn activeBttn' : 'bttn'}
          aria-pressed={source === fusionSource}
          {...touch(() => radioCtrl.sendCommand(command))}
        >
          {source === 'USB' ? players[activeUSB] : label}
        </button>
      ))}
    </div>
  )
}

function Volumes({ radio }: OfRadio) {
  const { radioCtrl } = useServices()
  const { global, ...zones } = radio.volumeZones
  const shown = Object.entries(zones).filter(([, { hide }]) => !hide)
  return (
    <section class="contentBox">
      <BoxHead icon={`img/av/${radio.muteState[0] ? 'mute' : 'louder'}.svg`} title="Volume" />
      {shown.map(([key, zone]) => (
        <ZoneVolume key={key} radio={radio} zone={zone} send={level => radioCtrl.sendVolumeCommand(key, level)} />
      ))}
      {radio.shownVolumeZones.length > 1 && (
        <ZoneVolume radio={radio} zone={global} send={level => radioCtrl.sendGlobalVolume(level)} />
      )}
    </section>
  )
}

function ZoneVolume({ radio, zone, send }: OfRadio & { zone: VolumeZone; send: (level: number) => void }) {
  const { name, volume, maxVolume } = zone
  const set = (level: number) => radio.setVolume(zone, level)
  const end = () => radio.endSlide()
  return (
    <VolumeSlider name={name} text={String(volume)} max={maxVolume} value={volume} set={set} send={send} end={end} />
  )
}

export function FusionHelp() {
  return (
    <HelpOverlay title="Fusion Radio">
      <HelpTopic title="Power">
        Turns the radio on and off. The key is green while it is on, and red while it is off.
      </HelpTopic>
      <HelpTopic title="Mute">Touch it to mute the volume, and again to hear the radio.</HelpTopic>
      <HelpTopic title="Volume Slider">Each slider sets the volume of its zone.</HelpTopic>
      <HelpTopic title="Input">Choose what to hear, such as FM radio, Bluetooth or the aux jack.</HelpTopic>
    </HelpOverlay>
  )
}
