import { FusionRadio, type VolumeZone } from '../../../classes/Radios/FusionRadio'
import { type AudioSystem, JLAudio } from '../../../classes/Radios/JLAudio'
import { LongMessages } from '../../../classes/Radios/LongMessages'
import { ReroRadio } from '../../../classes/Radios/ReroRadio'
import type { CanData } from '../../../common/can'
import { Utilities } from '../../../common/Utilities'
import type { CoachConfig } from '../../config/CoachConfig'
import { serviceWith } from '../../core/Service'

/** The CAN identifier of a radio's commands, unless the configuration has another. */
const VOLUME_DGN = '0x19EF0C00'

/** The messages of a Fusion in several frames, by their numbers, and the state that each is about. */
const states = {
  2: 'fusionSource',
  4: 'totalTrackTime',
  5: 'trackName',
  6: 'artistName',
  7: 'albumName',
  9: 'trackTimeElapsed',
  11: 'radioFrequency',
  29: 'volumeLevel',
} as const
/** The numbers of a Fusion's messages in one frame. */
const [MUTE, POWER] = [23, 32]
/** What a message of the Fusion has after its number if it tells a state. */
const STATUS = 128

/** Begins every command to a Fusion, after its number of bytes. */
const MAKER = [0xa3, 0x99]
/** How a key changes the track, and how it moves a tuner. */
const trackSteps: Record<string, number> = { skipForward: 4, skipReverse: 6 }
const tunerSteps: Record<string, number> = { skipForward: 1, fastForward: 2, skipReverse: 3, rewind: 4 }

class CoachState {
  radio: ReroRadio | FusionRadio | undefined
  JLAudio: JLAudio | undefined
  /** What the configuration says of the audio system. */
  audio: AudioSystem | undefined
}

/** The radios. */
export class RadioSvc extends serviceWith(CoachState) {
  /** The CAN identifier of the radio's commands. */
  volumeDgn = VOLUME_DGN
  /** The same, as the radio itself has told it: it is there also for the next configuration of this coach. */
  #heardAt: string | undefined
  #messages = this.#aListener()

  override forgetCoach(): void {
    super.forgetCoach()
    this.volumeDgn = this.#heardAt ?? VOLUME_DGN
    this.#messages = this.#aListener()
  }

  /** The radio if it is a Fusion, which tells more of itself than a Rero. */
  get fusion(): FusionRadio | undefined {
    return this.radio instanceof FusionRadio ? this.radio : undefined
  }

  populateAudioSystem({ audio }: CoachConfig): void {
    const { choices, dgnSvc } = this.services
    this.audio = audio
    if (!audio?.type) return
    const isJl = audio.type.toLowerCase() === 'jlaudio'
    if (isJl) this.JLAudio = new JLAudio(audio, dgnSvc.canHandler.bind(dgnSvc), choices)
    else console.warn(`No Audio type are set. ${audio.type}`)
  }

  FUSION_STATUS(data: CanData): void {
    if (this.fusion) this.#messages.take(data)
  }

  #aListener(): LongMessages {
    return new LongMessages(this.services.coachTimers, frames => this.#readFusion(frames))
  }

  #readFusion(frames: CanData[]): void {
    const radio = this.fusion
    const [, , , , message, kind, value] = frames[0]
    if (!radio || kind !== STATUS) return
    if (message === MUTE) radio.muteState = value
    if (message === POWER) radio.powerStatus = value
    const state = states[message as keyof typeof states]
    if (state) radio[state] = frames
  }

  /** Commands go to the stereo that was heard last. */
  fusionHardware(address: number | undefined): void {
    if (address === undefined) return
    this.#heardAt = `0x19EF${Utilities.intToHex([address])}00`
    this.volumeDgn = this.#heardAt
  }

  /** Sends what a key of the page stands for: what the radio understands by itself, then what is configured. */
  sendCommand(name: string): void {
    const { SocketSvc, dgnSvc } = this.services
    if (!this.radio) return
    const built = this.fusion ? playback(this.fusion, name) : []
    const configured = this.radio.getCommand(this.#configuredName(name))
    const [first = '', ...others] = Array.isArray(configured) ? configured.map(String) : []
    this.#send(...built)
    if (first) {
      const [word, , ...bytes] = first.split(',')
      dgnSvc.canHandler([[word, this.volumeDgn, ...bytes].join(), ...others])
    }
    if (SocketSvc.takesCommands && (built.length > 0 || first)) this.fusion?.turnOver(name)
  }

  /** Some commands depend on the state of the radio. */
  #configuredName(name: string): string {
    const { powerStatus, muteState: [isMuted] = [], activeUSB } = this.fusion ?? {}
    if (name === 'power') return powerStatus ? 'powerOff' : 'powerOn'
    if (name === 'mute') return isMuted ? 'unMute' : 'mute'
    return name === 'sourceUSB' && activeUSB === 'android' ? 'sourceUSBAndroid' : name
  }

  sendVolumeCommand(zone: string, level: number): void {
    const number = ['zone1', 'zone2', 'zone3', 'zone4'].indexOf(zone)
    if (number >= 0) this.#send([0x00, 6, ...MAKER, 0x18, 0, number, level])
  }

  /** Sets the loudest zone to a level, and the others as much below it as they were. A zone that is hidden stays as it is. */
  sendGlobalVolume(level: number): void {
    if (!this.fusion) return
    const { global, ...zones } = this.fusion.volumeZones
    const levelOf = ({ differenceFromGlobal }: VolumeZone) => Math.max(0, level - differenceFromGlobal)
    if (Object.values(zones).some(({ hide }) => hide)) {
      for (const [key, zone] of Object.entries(zones)) if (!zone.hide) this.sendVolumeCommand(key, levelOf(zone))
      return
    }
    const [first, second, third, fourth] = Object.values(zones).map(levelOf)
    this.#send([0x40, 8, ...MAKER, 0x19, 0, first, second], [0x41, third, fourth, 255, 255, 255, 255, 255])
  }

  /** An input of a Rero was touched. */
  getNaviStatus(title: string): void {
    if (this.radio instanceof ReroRadio) this.radio.getNaviStatus(title)
  }

  #send(...frames: number[][]): void {
    for (const bytes of frames) this.services.SocketSvc.sendCAN([this.volumeDgn, ...bytes])
  }
}

/** The frames for a key that works without a configured command. */
function playback({ fusionSourceInstance, isTuner, playState }: FusionRadio, name: string): number[][] {
  const track = (first: number, action: number) => [[first, 6, ...MAKER, 3, 0, fusionSourceInstance, action]]
  if (name === 'playPause') return track(0x00, playState ? 2 : 1)
  if (trackSteps[name] && !isTuner) return track(0xe0, trackSteps[name])
  if (!tunerSteps[name]) return []
  return [
    [0x80, 10, ...MAKER, 5, 0, fusionSourceInstance, tunerSteps[name]],
    [0x81, 5, ...MAKER, 0x11, 255, 255, 255],
  ]
}
