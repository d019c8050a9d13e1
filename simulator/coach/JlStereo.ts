import { fourBytes, fromText, twoBytes } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { fastPacket } from './longMessages'
import { Music } from './Music'

const [AM, FM, AUX, USB, BT] = [1, 2, 5, 6, 11]
const names: Record<number, string> = { [AM]: 'AM', [FM]: 'FM', [AUX]: 'the aux jack', [USB]: 'USB', [BT]: 'Bluetooth' }
/** In units of 10 Hz. */
const stations: Record<number, number[]> = { [AM]: [81_000, 107_000], [FM]: [8_930_000, 10_110_000] }

const [PLAY, PAUSE, NEXT, PREVIOUS, SEEK_UP, SEEK_DOWN, STEP_UP, STEP_DOWN] = [0, 1, 11, 12, 15, 16, 19, 20]

/** What a command changes: the low byte of a message, and a field of that. */
const [PLAYER, VOLUMES] = [0x09, 0x16]
const [SOURCE, STATUS] = [2, 5]

/** A stereo of JL Audio with three volume zones. */
export class JlStereo implements Family {
  readonly address = 0x05
  source = USB
  station = 0
  readonly music = new Music()
  readonly volumes = [20, 20, 30]
  /** The message that a command is about; what it changes of it comes in the next frame. */
  #commanded = 0

  readonly messages: Message[] = [
    { dgn: DGN.JL_AUDIO_PGN_FILE_CURRENT, every: 5, onChange: true, data: () => fastPacket(this.#player()) },
    { dgn: DGN.JL_AUDIO_PGN_FILE_LIBRARY, every: 60, onChange: true, data: () => fastPacket(this.#track()) },
    {
      dgn: DGN.JL_AUDIO_PGN_ZONE_VOLUME,
      every: 5,
      onChange: true,
      data: () => this.volumes.map((percent, i) => [i + 1, percent]),
    },
  ]

  readonly commands: Family['commands'] = {
    [DGN.JL_AUDIO_COMMAND]: ([frame, , zone, lowOrField, value]) => {
      if (frame === 0) this.#commanded = lowOrField
      if (frame !== 1) return
      if (this.#commanded === VOLUMES) this.volumes[zone - 1] = value
      if (this.#commanded === PLAYER && lowOrField === SOURCE) this.source = value
      if (this.#commanded === PLAYER && lowOrField === STATUS) this.#play(value)
      this.coach.tell(`stereo plays ${names[this.source]} at ${this.volumes}`)
    },
  }

  constructor(readonly coach: Coach) {}

  live(seconds: number): void {
    if (!this.#tuner) this.music.live(seconds)
  }

  get #tuner(): number[] | undefined {
    return stations[this.source]
  }

  #play(status: number): void {
    if (status === PLAY || status === PAUSE) this.music.plays = status === PLAY
    if (status === NEXT) this.music.skip(1)
    if (status === PREVIOUS) this.music.skip(-1)
    const step = { [SEEK_UP]: 1, [STEP_UP]: 1, [SEEK_DOWN]: -1, [STEP_DOWN]: -1 }[status]
    if (step && this.#tuner) this.station = (this.station + step + this.#tuner.length) % this.#tuner.length
  }

  /** Source, whether it plays, seconds and length of the track, frequency. */
  #player(): number[] {
    const { elapsed, plays, track } = this.music
    const times = [elapsed, track.seconds].flatMap(seconds => twoBytes(Math.floor(seconds)))
    const frequency = fourBytes(this.#tuner?.[this.station] ?? 0).slice(0, 3)
    return [0, this.source, 0, 0, 0, 0, 0, plays ? PLAY : PAUSE, ...times, 0, 0, 0, 0, 0, ...frequency]
  }

  /** Title and artist, each after its length and the code of its characters, which both count. */
  #track(): number[] {
    const { title, artist } = this.music.track
    const text = (of: string) => [of.length + 2, 1, ...fromText(of)]
    return [...Array(7).fill(0), ...text(title), ...Array(12).fill(0), ...text(artist)]
  }
}
