/*
 * Draws the full page of the JL Audio stereo and the help for it. The page takes the stereo from
 * the radio service and hands that same object to Playback and VolumeKeys, then adds a button for
 * each source that is not hidden and a slider for each volume zone. Source buttons act through the
 * radio controller at once. A slider first hands its percentage to the stereo's choices and then
 * leaves the sending to the shared slider service.
 */
import { touch } from '../../app/core/gestures'
import { BoxHead } from '../parts/boxHead'
import { pictureOf } from '../parts/circuitKey'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'
import { Playback, VolumeKeys } from './jlAudioPanel'
import { VolumeSlider } from './player'

export function JlAudio() {
  const { radioCtrl, radioSvc } = useServices()
  const stereo = radioSvc.JLAudio
  // Everything below reads sources and zones without a further check, so a missing stereo has to
  // end here.
  if (!stereo) return null
  // The entries keep their keys because the key is what selectJLSource takes; the name is only the
  // text on the button.
  const sources = Object.entries(stereo.sources).filter(([, { hide }]) => !hide)
  return (
    <div class="contentArea">
      <section class="contentBox">
        <BoxHead icon="img/vardane/radio_ico.svg" title="JL Audio" />
        <Playback stereo={stereo} />
        <div class="buttonArea">
          {sources.map(([key, { name, image, bgColor }]) => {
            const isActive = key === stereo.activeSource
            const picture = pictureOf(image)
            // The active button gives up its own bgColor, since an inline color would win over one
            // that the activeBttn class sets.
            return (
              <button
                key={key}
                class={`bttn ${picture ? 'tile' : ''} ${isActive ? 'activeBttn' : ''}`}
                aria-pressed={isActive}
                style={{ backgroundColor: isActive ? undefined : bgColor }}
                {...touch(() => radioCtrl.selectJLSource(key))}
              >
                {picture && <Icon path={picture} />}
                {name}
              </button>
            )
          })}
        </div>
      </section>
      <section class="contentBox">
        <BoxHead icon="img/av/louder.svg" title="Volume" />
        <VolumeKeys stereo={stereo} />
        {Object.entries(stereo.volumeZones).map(([key, zone]) => (
          <VolumeSlider
            key={key}
            name={zone.name}
            text={`${zone.volumePercent ?? '--'}%`}
            max={100}
            step={0.5}
            value={zone.volumePercent ?? 0}
            set={percent => stereo.choices.choose(zone, { volumePercent: percent })}
            send={percent => radioCtrl.changeJLZoneVolume(key, percent)}
          />
        ))}
      </section>
    </div>
  )
}

export function JlAudioHelp() {
  return (
    <HelpOverlay title="JL Audio">
      <HelpTopic title="USB">
        USB can be chosen only while a valid USB device is connected. A first connection is easier to check at the JL
        unit; after that the panel controls it.
      </HelpTopic>
      <HelpTopic title="Mute">
        On AM and FM, muting at the unit itself mutes it internally: then it can only be unmuted there. Unmuting from
        the panel sets every volume zone to 20%.
      </HelpTopic>
      <HelpTopic title="Diagnostics">When the unit does not answer, check it and clear any hold on it.</HelpTopic>
    </HelpOverlay>
  )
}
