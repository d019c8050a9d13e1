import { bits } from '../../common/bytes'
import type { Bus, CanCommand, CanData } from '../../common/can'
import { HvacUtilities, type Units } from '../../common/HvacUtilities'
import type { Timer, Timers } from '../../common/timers'

export type TemperatureUnits = Units['tempUnits']

/** What one of these heaters is like. */
export interface Make {
  name: string
  /** The modes in which it heats nothing, and of which nothing is known. */
  off: string
  unknown: string
  /** In ms: after that it counts as gone. */
  longestSilence: number
  /** The lowest and the highest set point. */
  limits: Record<TemperatureUnits, [lowest: number, highest: number]>
  busyMessage: string
}

type HeaterError = 'None' | 'Controller Busy' | 'Decalcification Mode' | 'Response' | 'Heat Error'

/** The bits of byte 7 that tell what is wrong. The first that is set counts. */
const errorBits: [bit: number, error: HeaterError][] = [
  [3, 'Controller Busy'],
  [6, 'Response'],
  [7, 'Heat Error'],
]

/** In ms: how soon a heater is asked once more, and how long it may take to report what it was asked for. */
const ONCE_MORE = 3000
const PATIENCE = 10_000

/** A heater that also hangs on the control panel of its maker, the CP Plus. While that is in use, it can be set only there. */
export abstract class CpPlusHeater {
  operatingMode: string
  errorText: HeaterError = 'None'
  /** Its set point follows that of a room, whatever it is asked for. */
  synced = false
  /** What it was asked for and has not reported yet; `degrees` as the owner has chosen them, "113°F". */
  asked: { mode: string; celsius: number; degrees: string } | undefined
  /** The set point that it reports. */
  protected celsius: number | undefined
  readonly #silence: Timer
  readonly #onceMore: Timer
  readonly #patience: Timer

  constructor(
    readonly make: Make,
    readonly units: Units,
    readonly bus: Bus,
    timers: Timers,
  ) {
    this.operatingMode = make.unknown
    this.#silence = timers.create()
    this.#onceMore = timers.create()
    this.#patience = timers.create()
  }

  /** Takes the mode and the set point from a status. */
  protected abstract read(data: CanData): void
  protected abstract command(celsius: number, mode: string): CanCommand
  /** The set point to begin with while it has none that the owner could choose. */
  protected abstract get usualSetPoint(): number

  get tempUnits(): TemperatureUnits {
    return this.units.tempUnits
  }

  /** It has spoken lately. */
  get isHeard(): boolean {
    return this.#silence.running
  }

  get isBusy(): boolean {
    return ['Controller Busy', 'Decalcification Mode'].includes(this.errorText)
  }

  /** What the owner has to know; an empty text while all is well. */
  get errorMessage(): string {
    const { busyMessage, name } = this.make
    if (!this.isHeard) return `No communication from the ${name} detected.`
    return {
      None: '',
      'Controller Busy': busyMessage,
      'Decalcification Mode': `The ${name} unit is in Decalcification Mode. Until the process is complete the ${name} cannot be used.`,
      Response: `The ${name} unit is currently not responding.`,
      'Heat Error': `The ${name} unit has an error.`,
    }[this.errorText]
  }

  get trumaSetPoint(): number | 'OFF' | 'Unknown' {
    return this.celsius === undefined ? 'Unknown' : this.inUnits(this.celsius)
  }

  /** The set point from which the owner begins to change it: what it was asked for last, or else reports. */
  get firstSetPoint(): number {
    const [lowest, highest] = this.make.limits[this.tempUnits]
    const setPoint = this.asked ? this.inUnits(this.asked.celsius) : Number(this.trumaSetPoint)
    return setPoint >= lowest && setPoint <= highest ? setPoint : this.usualSetPoint
  }

  /** The set point as a text, "113°F"; empty while it heats nothing. */
  getTrumaSetPoint(): string {
    const { make, operatingMode, trumaSetPoint } = this
    return operatingMode === make.off || typeof trumaSetPoint === 'string' ? '' : this.#text(trumaSetPoint)
  }

  processCan(data: CanData): void {
    this.bus.awaitSilence(this.#silence, this.make.longestSilence, () => this.#reset())
    this.errorText = errorBits.find(([bit]) => bits(data[7], bit, 1))?.[1] ?? 'None'
    this.read(data)
    if (this.asked && this.#reports(this.asked)) this.#settle()
  }

  /** Asks for a set point and a mode until the heater reports them. */
  save(setPoint: number, mode: string): void {
    const degrees = mode === this.make.off ? '' : this.#text(setPoint)
    const asked = { mode, celsius: this.celsiusOf(setPoint), degrees }
    // While it has yet to follow, what it reports is about to change.
    if (!this.asked && this.#reports(asked)) return
    const command = this.command(asked.celsius, mode)
    const sendThrice = () => {
      for (let times = 0; times < 3; times++) this.bus.sendCAN(command)
    }
    this.asked = asked
    sendThrice()
    this.#onceMore.after(ONCE_MORE, sendThrice)
    this.#patience.after(PATIENCE, () => this.#settle())
  }

  protected inUnits(celsius: number): number {
    return Math.round(this.tempUnits === 'Celsius' ? celsius : HvacUtilities.convertToFahrenheit(celsius))
  }

  protected celsiusOf(setPoint: number): number {
    return this.tempUnits === 'Celsius' ? setPoint : HvacUtilities.convertToCelsius(setPoint)
  }

  #text(setPoint: number): string {
    return `${setPoint}°${this.tempUnits.charAt(0)}`
  }

  #reports({ mode, celsius }: { mode: string; celsius: number }): boolean {
    if (mode !== this.operatingMode) return false
    return mode === this.make.off || this.synced || this.inUnits(celsius) === this.trumaSetPoint
  }

  #settle(): void {
    this.asked = undefined
    this.#onceMore.stop()
    this.#patience.stop()
  }

  #reset(): void {
    this.operatingMode = this.make.unknown
    this.errorText = 'None'
    this.celsius = undefined
  }
}
