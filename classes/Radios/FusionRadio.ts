import { u32 } from '../../common/bytes'
import type { Choices } from '../../common/Choices'
import type { CanData } from '../../common/can'
import type { CircuitSection } from '../../common/circuit'
import type { Timer, Timers } from '../../common/timers'
import { Utilities } from '../../common/Utilities'
import { HELD_BACK, Radio, type RadioCommands } from './Radio'

export interface FusionCommands extends RadioCommands {
  /** The zones whose volume is shown. */
  volumeZones?: string[]
}

export interface VolumeZone {
  name: string
  hide: boolean
  volume: number
  /** What the stereo has said last, also while it is hidden. */
  told: number
  maxVolume: number
  /** How much louder the loudest zone is. */
  differenceFromGlobal: number
}

/** The sources by their numbers; a phone that is no iPod has another one on USB. */
const sources: Record<number, string> = {
  0: 'AM',
  1: 'FM',
  2: 'SXM',
  3: 'Aux 1',
  4: 'Aux 2',
  6: 'USB',
  7: 'USB',
  8: 'BT',
  10: 'Optical',
}
const [USB, USB_PHONE, NO_SOURCE] = [6, 7, 255]

/** What a source says while it plays. */
const playing: Record<string, number> = { USB: 33, BT: 1 }

interface TurnedOver {
  isOn: boolean | undefined
  isMuted: boolean
  playState: boolean | undefined
}

/**
 * A marine stereo.
 *
 * It tells its state in messages of several frames. Such a state is set to the frames of its message, and gives what they
 * said: a text, a number or a flag. It is undefined until the stereo has told it.
 */
export class FusionRadio extends Radio<FusionCommands> {
  readonly mediaInfo: {
    source?: string
    radioFrequency?: number
    trackTimeElapsed?: string
    totalTrackTime?: string
    trackName?: string
    artistName?: string
    albumName?: string
  } = {}
  trackNumber: number | undefined
  playState: boolean | undefined
  /** The tuner looks for a station. */
  scanMode: boolean | undefined
  radioSignalStrength: number | undefined
  /** What is on USB. */
  activeUSB: 'none' | 'ipod' | 'android' = 'none'
  /** The zones in the order of their numbers, and the loudest of them as "global". */
  readonly volumeZones = {
    zone1: aZone('Zone 1'),
    zone2: aZone('Zone 2'),
    zone3: aZone('Zone 3'),
    zone4: aZone('Zone 4'),
    global: aZone('Global'),
  }
  isOn: boolean | undefined
  isMuted = false
  /** What it has said last of that which a key turns over. */
  readonly #said: TurnedOver = { isOn: undefined, isMuted: false, playState: undefined }
  readonly #answer: Timer
  readonly choices: Choices
  /** A finger moves the slider of all zones. */
  #isSliding = false

  constructor(
    { choices, coachTimers }: { choices: Choices; coachTimers: Timers },
    commands: FusionCommands = {},
    statuses?: CircuitSection,
    public shownVolumeZones = ['zone1'],
  ) {
    super(commands, statuses)
    this.choices = choices
    this.#answer = coachTimers.create()
    this.setVolumeZones()
  }

  /** To be called after a change of `shownVolumeZones`. */
  setVolumeZones(): void {
    for (const [key, zone] of Object.entries(this.volumeZones)) zone.hide = !this.shownVolumeZones.includes(key)
    this.#showTold()
  }

  get powerStatus(): boolean | undefined {
    return this.isOn
  }

  set powerStatus(byte: number) {
    this.#report({ isOn: byte === 1 })
  }

  get muteState(): [isMuted: boolean, text: string] {
    return [this.isMuted, this.isMuted ? 'Muted' : 'Mute']
  }

  set muteState(byte: number) {
    this.#report({ isMuted: byte === 1 })
  }

  /**
   * Shows at once what a key has turned over: touched again, it turns that back.
   *
   * A stereo that doesn't tell by the time at which it must be heard has not done it.
   */
  turnOver(name: string): void {
    if (name === 'power') this.choices.choose(this as FusionRadio, { isOn: !this.isOn })
    else if (name === 'mute') this.choices.choose(this as FusionRadio, { isMuted: !this.isMuted })
    else if (name === 'playPause') this.choices.choose(this as FusionRadio, { playState: !this.playState })
    else return
    this.#answer.after(HELD_BACK, () => Object.assign(this, this.#said))
  }

  #report(status: Partial<TurnedOver>): void {
    Object.assign(this.#said, status)
    this.choices.report(this as FusionRadio, status)
  }

  get fusionSource(): string | undefined {
    return this.mediaInfo.source
  }

  set fusionSource(frames: CanData[]) {
    const [, source, , player, , phone] = contentOf(frames)
    this.mediaInfo.source = sources[source] ?? '- - -'
    if (source === USB_PHONE && phone === 77) this.activeUSB = 'android'
    if (source === USB && player === 197) this.activeUSB = 'ipod'
    if (source === USB && player === 196) this.activeUSB = 'none'
  }

  /** It plays a station, not a track. */
  get isTuner(): boolean {
    return this.fusionSource === 'AM' || this.fusionSource === 'FM'
  }

  /** The number of the source in commands. */
  get fusionSourceInstance(): number {
    if (this.fusionSource === 'USB' && this.activeUSB === 'android') return USB_PHONE
    const [number = NO_SOURCE] = Object.entries(sources).find(([, source]) => source === this.fusionSource) ?? []
    return Number(number)
  }

  get totalTrackTime(): string | undefined {
    return this.mediaInfo.totalTrackTime
  }

  set totalTrackTime(frames: CanData[]) {
    if (frames.length < 3) return
    const content = contentOf(frames)
    this.mediaInfo.totalTrackTime = Utilities.convertToMinutesAndSeconds(u32(content, 11))
    this.#report({ playState: content[1] === playing[this.fusionSource ?? ''] })
  }

  get trackTimeElapsed(): string | undefined {
    return this.mediaInfo.trackTimeElapsed
  }

  set trackTimeElapsed(frames: CanData[]) {
    if (frames.length < 2) return
    this.mediaInfo.trackTimeElapsed = Utilities.convertToMinutesAndSeconds(u32(contentOf(frames), 1))
  }

  get trackName(): string | undefined {
    return this.mediaInfo.trackName
  }

  set trackName(frames: CanData[]) {
    if (frames.length < 2) return
    this.mediaInfo.trackName = nameIn(frames)
    this.trackNumber = u32(contentOf(frames), 1)
  }

  get artistName(): string | undefined {
    return this.mediaInfo.artistName
  }

  set artistName(frames: CanData[]) {
    if (frames.length >= 2) this.mediaInfo.artistName = nameIn(frames)
  }

  get albumName(): string | undefined {
    return this.mediaInfo.albumName
  }

  set albumName(frames: CanData[]) {
    if (frames.length >= 2) this.mediaInfo.albumName = nameIn(frames)
  }

  /** In kHz on AM, else in MHz. */
  get radioFrequency(): number | undefined {
    return this.mediaInfo.radioFrequency
  }

  set radioFrequency(frames: CanData[]) {
    const content = contentOf(frames)
    this.scanMode = content[1] === 1
    this.radioSignalStrength = content[6] ?? 0
    if (frames.length < 2) return
    const hertz = u32(content, 2)
    this.mediaInfo.radioFrequency =
      this.fusionSource === 'AM' ? Math.floor(hertz / 100) / 10 : Math.floor(hertz / 1000) / 1000
  }

  /** The volume of the four zones, and of the loudest. */
  get volumeLevel(): number[] {
    return Object.values(this.volumeZones).map(({ volume }) => volume)
  }

  set volumeLevel(frames: CanData[]) {
    const content = contentOf(frames)
    // The first frame has only two of them.
    for (const [i, zone] of this.#zones.entries()) zone.told = content[i] ?? zone.told
    this.#showTold()
  }

  #showTold(): void {
    for (const zone of this.#zones) this.choices.report(zone, { volume: zone.hide ? 0 : zone.told })
    if (!this.#isSliding) this.#compare()
    this.choices.report(this.volumeZones.global, { volume: Math.max(0, ...this.#shown.map(({ told }) => told)) })
  }

  /** Shows the volume to which a finger has moved a zone, or all of them. */
  setVolume(zone: VolumeZone, level: number): void {
    const { choices, volumeZones } = this
    if (zone !== volumeZones.global) {
      choices.choose(zone, { volume: level })
      choices.choose(volumeZones.global, { volume: this.#compare() })
      return
    }
    // Only as the finger comes: at 0 they would all be the same.
    if (!this.#isSliding) this.#compare()
    this.#isSliding = true
    choices.choose(zone, { volume: level })
    for (const one of this.#shown) choices.choose(one, { volume: Math.max(0, level - one.differenceFromGlobal) })
  }

  /** The finger has left the sliders. */
  endSlide(): void {
    this.#isSliding = false
  }

  get #zones(): VolumeZone[] {
    const { global, ...zones } = this.volumeZones
    return Object.values(zones)
  }

  /** What the global volume is about. */
  get #shown(): VolumeZone[] {
    return this.#zones.filter(({ hide }) => !hide)
  }

  /** Notes how much louder the loudest zone is than each, and gives its volume. */
  #compare(): number {
    const loudest = Math.max(0, ...this.#shown.map(({ volume }) => volume))
    for (const zone of this.#shown) zone.differenceFromGlobal = loudest - zone.volume
    return loudest
  }
}

function aZone(name: string): VolumeZone {
  return { name, hide: true, volume: 0, told: 0, maxVolume: 24, differenceFromGlobal: 0 }
}

/** What a message holds after its head of six bytes; each later frame begins with its number. */
function contentOf(frames: CanData[]): number[] {
  return frames.flatMap((frame, i) => frame.slice(i === 0 ? 6 : 1))
}

/** A name after its length. */
function nameIn(frames: CanData[]): string {
  const content = contentOf(frames)
  return Utilities.bytesToString(content.slice(6, 6 + content[5]))
}
