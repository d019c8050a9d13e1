import { u16 } from '../../common/bytes'
import type { Choices } from '../../common/Choices'
import type { CanCommandText, CanData, Purpose } from '../../common/can'
import { Utilities } from '../../common/Utilities'

/** A source as the configuration offers it. */
export interface JLSource {
  name: string
  /** The path of a picture under img/, and the colour behind it. */
  image?: string
  bgColor?: string
  hide?: boolean
  isSkippable?: boolean
  isScannable?: boolean
  isPauseable?: boolean
}

export interface JLZone {
  name: string
  /** Unknown until the stereo has told it. */
  volumePercent?: number
  /** In decibels, "-37.3". */
  volume?: string
}

/** What the configuration says of an audio system. */
export interface AudioSystem {
  /** "jlaudio" */
  type?: string
  sources?: Record<string, JLSource>
  /** The order of the zones is that of their numbers, of which the first is 1. */
  volumeZones?: Record<string, JLZone>
}

/** The sources by their numbers; of several with one name, the first is asked for. */
const sourceNames: Record<number, string> = {
  1: 'AM',
  2: 'FM',
  5: 'AUX',
  6: 'USB',
  7: 'CD',
  8: 'USB',
  9: 'USB',
  10: 'USB',
  11: 'BT',
}

/** What a source can be told to do, with its number. */
const playStatus: Record<string, number> = {
  play: 0,
  pause: 1,
  stop: 2,
  FF1x: 3,
  FF2x: 4,
  RW1x: 7,
  RW2x: 8,
  skipAhead: 11,
  skipBack: 12,
  seekUp: 15,
  seekDown: 16,
  tuneUp: 19,
  tuneDown: 20,
}

/** What the keys of a tuner do to a source that plays tracks. */
const trackActions: Record<string, string> = {
  seekDown: 'skipBack',
  seekUp: 'skipAhead',
  tuneDown: 'RW1x',
  tuneDownHold: 'RW2x',
  tuneUp: 'FF1x',
  tuneUpHold: 'FF2x',
}

const [PLAYS, PAUSES] = [2, 1]

/** So many zones are muted together, also where the configuration has fewer. */
const LEAST_ZONES = 3

/** Each message sets fields of another one: its number, low byte first, and the number of the field. */
const [PLAYER, ZONE_VOLUME] = ['0x09,0xFE,0x01', '0x16,0xFE,0x01']
const [SOURCE, VOLUME, PLAY_STATUS] = ['0x02', '0x02', '0x05']

/** A stereo of JL Audio. */
export class JLAudio {
  readonly sources: Record<string, JLSource>
  readonly volumeZones: Record<string, JLZone>
  activeSource = ''
  /** In MHz on FM, in kHz on AM. */
  frequency: string | number = 0
  elapseTime = '0:00'
  totalTime = '0:00'
  title = '----'
  artist = '----'
  /** 2 while it plays, else 1. */
  playButtonToggle = PLAYS
  /** The latest frames that tell of the track, by their first bytes: each has the number of its message and its own. */
  readonly library: number[][] = []
  /** It has not been asked yet what it plays. */
  runOnce = true

  constructor(
    { sources = {}, volumeZones = {} }: AudioSystem,
    readonly canHandler: (commands: CanCommandText[], purpose?: Purpose) => void,
    readonly choices: Choices,
  ) {
    this.sources = sources
    this.volumeZones = volumeZones
  }

  /** All zones are at 0 %. */
  get globalMute(): boolean {
    const zones = Object.values(this.volumeZones)
    return zones.length > 0 && zones.every(({ volumePercent }) => volumePercent === 0)
  }

  get isPlaying(): boolean {
    return this.playButtonToggle === PLAYS
  }

  /** It plays a station, not a track. */
  get isTuner(): boolean {
    return this.activeSource === 'AM' || this.activeSource === 'FM'
  }

  JL_AUDIO_PGN_FILE_CURRENT(data: CanData): void {
    const frame = frameNumber(data)
    if (frame === 0) this.#readSource(data[3])
    if (frame === 1) {
      this.choices.report(this as JLAudio, { playButtonToggle: data[2] === playStatus.play ? PLAYS : PAUSES })
      this.elapseTime = Utilities.convertToMinutesAndSeconds(u16(data, 3) * 1000)
      this.totalTime = Utilities.convertToMinutesAndSeconds(u16(data, 5) * 1000)
    }
    if (frame === 2) this.#readFrequency(u16(data, 5) + data[7] * 0x10000)
    if (this.runOnce && ['USB', 'BT'].includes(this.activeSource)) {
      this.requestFileLibrary(this.activeSource)
      this.runOnce = false
    }
  }

  JL_AUDIO_PGN_FILE_LIBRARY(data: CanData): void {
    const [first] = data
    if (frameNumber(data) > 0) this.library[first] = data.slice(1)
    // A frame that the module holds back is as the last one with its first byte.
    const record: number[] = []
    for (let next = (first & 0xe0) + 1; this.library[next]; next++) record.push(...this.library[next])
    this.title = textAt(record, 1) ?? this.title
    this.artist = textAt(record, record[1] + 13) ?? this.artist
  }

  JL_AUDIO_PGN_ZONE_VOLUME([number, percent]: CanData): void {
    const [key, zone] = Object.entries(this.volumeZones)[number - 1] ?? []
    // Above 100 it says that it doesn't know.
    if (!zone || percent > 100) return
    this.choices.report(zone, { volumePercent: percent })
    zone.volume = decibels(percent, key === 'sub')
  }

  updateSource(name: string): void {
    const number = numberOf(name)
    if (number) this.canHandler(command(PLAYER, 0, SOURCE, number))
  }

  updateZoneVolume(key: string, percent: number): void {
    this.canHandler(this.#zoneVolume(key, percent))
  }

  /** "mute" and "unmute" set all zones, "up" and "down" step those whose volume is known. */
  updateGlobalVolume(action: string): void {
    if (action === 'mute') this.#setAll(0)
    if (action === 'unmute') this.#setAll(20)
    if (action === 'up') this.#step(1)
    if (action === 'down') this.#step(-1)
  }

  /** What a key for the playback means depends on the source: see `trackActions`. */
  updateControls(action: string): void {
    // With this a key ends what it has begun; a tuner ends by itself.
    if (this.isTuner && action === 'play') return
    const status = playStatus[this.isTuner ? action.replace('Hold', '') : this.#trackAction(action)]
    if (status === undefined) return
    this.canHandler(command(PLAYER, 0, PLAY_STATUS, status), action === 'play' ? 'end' : 'begin')
    if (action !== 'togglePlayback') return
    this.choices.choose(this as JLAudio, { playButtonToggle: status === playStatus.play ? PLAYS : PAUSES })
  }

  /** Asks for title and artist of what plays on a source. */
  requestFileLibrary(name: string): void {
    this.canHandler([
      'can,0x19ED0500,0x00,0x16,0x00,0x0A,0xFE,0x01,0xFF,0xFF',
      `can,0x19ED0500,0x01,0xFF,0xFF,0xFF,0xFF,0x04,0x01,${Utilities.convertToHex(numberOf(name))}`,
      'can,0x19ED0500,0x02,0x02,0x00,0x03,0x00,0x00,0x00,0x00',
      'can,0x19ED0500,0x03,0x04,0x00,0xFF,0xFF,0xFF,0xFF,0xFF',
    ])
  }

  #readSource(number: number): void {
    const name = sourceNames[number]
    const source = this.sources[name]
    if (!source) console.error(`${name ?? number} source is not programmed`)
    else if (!source.hide) this.activeSource = name
  }

  /** It is told in units of 10 Hz. */
  #readFrequency(value: number): void {
    if (this.activeSource === 'FM') this.frequency = (value / 100_000).toFixed(1)
    else this.frequency = this.activeSource === 'AM' ? value / 100 : value
  }

  #zoneVolume(key: string, percent = this.volumeZones[key]?.volumePercent): CanCommandText[] {
    const number = Object.keys(this.volumeZones).indexOf(key) + 1
    return number === 0 || percent === undefined ? [] : command(ZONE_VOLUME, number, VOLUME, percent)
  }

  #setAll(percent: number): void {
    const zones = Object.values(this.volumeZones)
    for (const zone of zones) this.choices.choose(zone, { volumePercent: percent })
    const numbers = Array.from({ length: Math.max(LEAST_ZONES, zones.length) }, (_, i) => i + 1)
    this.canHandler(numbers.flatMap(zone => command(ZONE_VOLUME, zone, VOLUME, percent)))
  }

  #step(by: number): void {
    const keys = ['zone1', 'zone2']
    for (const key of keys) {
      const zone = this.volumeZones[key]
      if (zone?.volumePercent === undefined) continue
      this.choices.choose(zone, { volumePercent: Math.min(100, Math.max(0, zone.volumePercent + by)) })
    }
    this.canHandler(keys.flatMap(key => this.#zoneVolume(key)))
  }

  #trackAction(action: string): string {
    if (!['USB', 'BT', 'AUX'].includes(this.activeSource)) return action
    if (action === 'togglePlayback') return this.isPlaying ? 'pause' : 'play'
    return trackActions[action] ?? action
  }
}

const frameNumber = ([first]: CanData) => first & 0x1f

const numberOf = (source: string) => Number(Object.entries(sourceNames).find(([, name]) => name === source)?.[0])

/** Sets a field of a message for a zone; 0 stands for all of them. */
function command(message: string, zone: number, field: string, value: number): CanCommandText[] {
  const [zoneByte, valueByte] = [zone, value].map(Utilities.convertToHex)
  return [
    `can,0x19ED0500,0x00,0x0A,0x01,${message},0x8F,0x02`,
    `can,0x19ED0500,0x01,0x01,${zoneByte},${field},${valueByte},0xFF,0xFF,0xFF`,
  ]
}

/** A text after its length, which counts itself and the byte after it; nothing before all of it has come. */
function textAt(record: number[], place: number): string | undefined {
  const end = place + record[place]
  const isWhole = record[place] >= 2 && end <= record.length
  return isWhole ? Utilities.bytesToString(record.slice(place + 2, end)) : undefined
}

/** The steps of the stereo are finer the louder it is; those of a subwoofer are even. */
function decibels(percent: number, isSubwoofer: boolean): string {
  if (isSubwoofer) return Math.trunc((3 * percent - 200) / 10).toFixed(1)
  if (percent < 27) return (percent - 64).toFixed(1)
  if (percent < 53) return (0.75 * (percent - 28) - 36.5).toFixed(1)
  if (percent < 79) return (0.5 * (percent - 52) - 18.5).toFixed(1)
  return (0.25 * (percent - 82) - 4.5).toFixed(1)
}
