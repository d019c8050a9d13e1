/*
 * Simulates a stereo on the bus that commands change and that tells its state piece by piece. A
 * command frame writes fields such as the source or the volumes, but builds no answer itself.
 * `live` compares the contents made from these fields with what was said last under each number,
 * and turns the first that differs into the frames which the one status message hands out. Several
 * changes therefore need several calls of `live`, one for each.
 */
import { fourBytes, fromText } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { fastPacket } from './longMessages'
import { Music } from './Music'

/** Whose messages these are, and which of them tell a state. */
const MAKER = [0xa3, 0x99]
const STATUS = 128

/** The numbers of its messages; a command has that of the state which it changes. */
const [REQUEST, SOURCE, PLAYBACK, TOTAL_TIME, TRACK, ARTIST, ALBUM] = [1, 2, 3, 4, 5, 6, 7]
const [TUNE, ELAPSED, TUNER, MUTE, ZONE_VOLUME, ALL_VOLUMES, VOLUMES, POWER] = [5, 9, 11, 23, 24, 25, 29, 32]

const [AM, FM, USB, BT] = [0, 1, 6, 8]
const names: Record<number, string> = { 0: 'AM', 1: 'FM', 6: 'USB', 8: 'Bluetooth' }
/** In hertz. */
const stations: Record<number, number[]> = {
  0: [810_000, 1_070_000, 1_340_000],
  1: [89_300_000, 94_700_000, 101_100_000],
}

/** A stereo with four volume zones, a tuner, a USB stick and a phone. */
export class FusionStereo implements Family {
  readonly address = 0x0a
  isOn = true
  isMuted = false
  source = FM
  readonly stations: Record<number, number> = { [AM]: 0, [FM]: 0 }
  readonly music = new Music()
  volumes = [10, 8, 6, 0]

  /** What it says now: one message at a time. */
  #frames: number[][] = []
  #count = 0
  /** What each of its messages said last, by their numbers. */
  #said = new Map<number, string>()

  readonly messages: Message[] = [{ dgn: DGN.FUSION_RADIO_STATUS, every: 60, onChange: true, data: () => this.#frames }]

  readonly commands: Family['commands'] = {
    [DGN.FUSION_COMMAND]: ([frame, third, fourth, , command, , first, second]) => {
      // The first frame of the same command had the other two.
      if (frame === 0x41) this.volumes.splice(2, 2, third, fourth)
      // The low five bits number the frames of one command from 0. Only frame 0 holds the command
      // number, so a later one ends here: 0x41 & 0x1f is 1.
      if ((frame & 0x1f) > 0) return
      // With nothing remembered, each content counts as new: on FM the next five calls of `live`
      // say one each.
      if (command === REQUEST) this.#said.clear()
      if (command === SOURCE) this.source = first
      if (command === PLAYBACK) this.#play(second)
      if (command === TUNE) this.#tune(second)
      if (command === MUTE) this.isMuted = first === 1
      if (command === POWER) this.isOn = first === 1
      if (command === ZONE_VOLUME) this.volumes[first] = second
      if (command === ALL_VOLUMES) this.volumes.splice(0, 2, first, second)
      if (command !== REQUEST) this.coach.tell(`fusion ${this.#state()}`)
    },
  }

  constructor(readonly coach: Coach) {}

  /** In MHz or kHz. */
  get frequency(): number {
    return this.#hertz / (this.source === FM ? 1e6 : 1e3)
  }

  get #hertz(): number {
    return stations[this.source]?.[this.stations[this.source]] ?? 0
  }

  live(seconds: number): void {
    if (this.isOn && [USB, BT].includes(this.source)) this.music.live(seconds)
    // Two arrays are never equal by `!==`, so the contents are compared as text.
    const news = this.#contents().find(([message, content]) => this.#said.get(message) !== String(content))
    if (!news) return
    const [message, content] = news
    this.#said.set(message, String(content))
    this.#frames = fastPacket([...MAKER, message, STATUS, ...content], this.#count++ % 8)
  }

  #contents(): [message: number, content: number[]][] {
    const { music, source, volumes } = this
    const { title, artist, album, seconds } = music.track
    const name = (text: string, number = 0) => [0, ...fourBytes(number), text.length, ...fromText(text)]
    // From 80 to 86, one step every three seconds, which makes the tuner's content new each time.
    const strength = 80 + (Math.floor(this.coach.bus.now / 3000) % 7)
    const tuner: [number, number[]][] = [[TUNER, [this.stations[source], 0, ...fourBytes(this.#hertz), strength]]]
    const player: [number, number[]][] = [
      [TOTAL_TIME, [0, this.#playCode, ...Array(9).fill(0), ...fourBytes(seconds * 1000)]],
      [TRACK, name(title, music.number + 1)],
      [ARTIST, name(artist)],
      [ALBUM, name(album)],
      [ELAPSED, [0, ...fourBytes(Math.floor(music.elapsed) * 1000)]],
    ]
    // The order is a rank, since `live` takes the first that is new. The elapsed time changes with
    // each second played and comes last, so it can't hold up the others.
    return [
      [POWER, [this.isOn ? 1 : 2]],
      [MUTE, [this.isMuted ? 1 : 2]],
      [SOURCE, [0, source, 0, 196, 0, 0]],
      [VOLUMES, volumes],
      ...(source in stations ? tuner : player),
    ]
  }

  get #playCode(): number {
    if (!this.music.plays) return 2
    return this.source === USB ? 33 : 1
  }

  #play(action: number): void {
    if (action === 1 || action === 2) this.music.plays = action === 1
    if (action === 4) this.music.skip(1)
    if (action === 6) this.music.skip(-1)
  }

  /** On to the next station, or back. */
  #tune(direction: number): void {
    const { length } = stations[this.source] ?? []
    // Going back adds length - 1 instead of taking 1 away, which keeps the index from falling
    // below 0: from station 0 of 3, (0 + 2) % 3 is 2. USB and Bluetooth have no stations, so
    // nothing happens there.
    if (length) this.stations[this.source] = (this.stations[this.source] + (direction < 3 ? 1 : length - 1)) % length
  }

  #state(): string {
    if (!this.isOn) return 'is off'
    const plays = this.source in stations ? this.frequency : this.music.track.title
    return `plays ${names[this.source]} ${plays} at ${this.isMuted ? 'no volume' : this.volumes}`
  }
}
