import { bits, twoBytes } from '../../common/bytes'
import type { Choices } from '../../common/Choices'
import type { CanCommand } from '../../common/can'
import type { Circuit, ConfigRecord } from '../../common/circuit'
import { recordsIn } from '../../common/records'
import { type Parts, partsOf } from './rgbColors'

/** Red, green and blue, each up to 255. */
export type Rgb = [red: number, green: number, blue: number]

/** A part of a zone that is switched by itself. */
export interface ModuleRgbStrip extends Circuit {
  /** The circuit that tells whether it is on. */
  powerRefName: string
  dimmable?: boolean
}

const INDICATOR = '0x19FED900'

/** What a page sets and the module reports. */
type Reported = Partial<Pick<P8RGB, 'mode' | 'transition' | 'frequency' | 'color'>>

/** What a command changes. */
const codes = { trans: 3, freq: 4 }

/** Speed and brightness leave as one byte, which has no fractions; 0 would say nothing. */
export const isSendable = (value: number) => Number.isInteger(value) && value >= 1 && value <= 255

/**
 * An RGB zone on the module's own controller. It has a colour, or a show that goes through colours by itself.
 *
 * Three variables of the module stand for it: commands, settings and colour. Their numbers come with their first reports,
 * and before that nothing can be sent.
 */
export abstract class P8RGB {
  hide: boolean
  displayName: unknown
  refName: unknown
  strips: Record<string, ModuleRgbStrip>

  readonly modeArr = ['Cycle', 'Show']
  readonly transArr = ['Fade', 'Ramp', 'Snap', 'Strobe']
  /** The speeds of a show as the page names them, and in half seconds as the module counts them. */
  abstract readonly freqArr: (string | number)[]
  protected abstract readonly halfSeconds: number[]
  /** How many bits each colour has, and the first one of a command's code. */
  protected abstract readonly depths: Rgb
  protected abstract readonly codeBit: number
  /** Where the sliders make a colour. */
  protected abstract slidersFor(parts: Parts): Partial<P8RGB['sliders']>

  mode = 0
  transition = 0
  /** -1 for a speed that has no name. */
  abstract frequency: number
  red = 255
  green = 255
  blue = 255
  /** Reported, and sent back as it is. */
  sync = false
  /** While false, colours that the module reports are ignored. */
  receiveColorStatus = true

  /** Where the sliders of its page stand, and the colour that they make. */
  readonly sliders = { rgb: 0, saturation: 0, brightness: 0 }
  sliderRed = 255
  sliderGreen = 255
  sliderBlue = 255

  commandCV: number | undefined
  settingsCV: number | undefined
  statusCV: number | undefined

  constructor(
    { hide, name, refName, strips }: ConfigRecord,
    readonly sendCan: (command: CanCommand) => void,
    readonly choices: Choices,
  ) {
    this.hide = Boolean(hide)
    this.displayName = name
    this.refName = refName
    this.strips = recordsIn(strips as typeof this.strips | undefined)
  }

  /** Takes the value of the variable for commands, and the number of that variable. */
  processCommand(value: number, variable: number): void {
    this.commandCV = variable
    this.#report({ mode: bits(value, 0, 1) })
    this.sync = bits(value, 1, 1) === 1
  }

  /** The same for the variable with its settings. */
  processSettings(value: number, variable: number): void {
    this.settingsCV = variable
    this.#report({ transition: bits(value, 8, 2) })
    this.#report({ frequency: this.halfSeconds.indexOf(bits(value, 0, 8)) })
  }

  /** The same for the variable with its colour. */
  processColorStatus(value: number, variable: number): void {
    this.statusCV = variable
    this.#report({ color: value })
  }

  /** Red, green and blue as the module counts them, in one value. */
  get color(): number {
    const [red, green, blue] = this.depths
    return field(this.red, red) | (field(this.green, green) << red) | (field(this.blue, blue) << (red + green))
  }

  /** Takes the sliders along. They stay where they have made this colour, which the module rounds. */
  set color(value: number) {
    if (value === this.color) return
    const [red, green, blue] = this.depths
    this.red = (bits(value, 0, red) / highest(red)) * 255
    this.green = (bits(value, red, green) / highest(green)) * 255
    this.blue = (bits(value, red + green, blue) / highest(blue)) * 255
    this.setSliderColor(this.red, this.green, this.blue)
    const parts = partsOf([this.red, this.green, this.blue])
    if (parts) Object.assign(this.sliders, this.slidersFor(parts))
  }

  changeMode(mode: number): void {
    this.#choose({ mode })
    this.sendUpdatedCommand()
  }

  /** Steps the transition or the speed of the show, and starts it. */
  updateRGBIndex(up: boolean, name: 'transition' | 'frequency'): void {
    const last = (name === 'transition' ? this.transArr : this.freqArr).length - 1
    const index = this[name]
    const next = up ? (index < last ? index + 1 : 0) : index > 0 ? index - 1 : last
    this.#choose({ mode: 1, [name]: next })
    if (name === 'transition') this.sendUpdatedCommand('trans', next)
    else this.sendUpdatedCommand('freq', this.halfSeconds[next])
  }

  /** Sends a transition by its number, or a speed in half seconds. A speed starts the show. */
  sendUpdatedCommand(command: keyof typeof codes = 'trans', argument = this.transition): void {
    if (command === 'freq') {
      if (!isSendable(argument)) return
      this.#choose({ mode: 1 })
    }
    const code = codes[command] << this.codeBit
    this.#write(this.commandCV, this.mode | (Number(this.sync) << 1) | code | (argument << 8))
    this.requestSettings()
  }

  requestSettings(): void {
    this.#request(this.settingsCV)
  }

  /** Gives the zone a colour. */
  sendUpdatedStatus(red = this.red, green = this.green, blue = this.blue): void {
    Object.assign(this, { red, green, blue })
    const { color } = this
    this.#choose({ color })
    this.#write(this.statusCV, color)
    this.#request(this.statusCV)
  }

  /** A finger moves a slider, which no report takes from it. */
  moveSlider(name: keyof P8RGB['sliders'], position: number): void {
    this.sliders[name] = position
    this.choices.slide(this as P8RGB, { color: this.color })
  }

  setSliderColor(red: number, green: number, blue: number): void {
    this.sliderRed = red
    this.sliderGreen = green
    this.sliderBlue = blue
  }

  #choose(fields: Reported): void {
    this.choices.choose(this as P8RGB, fields)
  }

  #report(fields: Reported): void {
    this.choices.report(this as P8RGB, fields)
  }

  #write(variable: number | undefined, value: number): void {
    this.#send(variable, ...twoBytes(value), 0xd1, 0xea)
  }

  #request(variable: number | undefined): void {
    this.#send(variable, 0xff, 0xff, 0xd3, 0xff)
  }

  #send(variable: number | undefined, ...bytes: number[]): void {
    if (variable !== undefined) this.sendCan([INDICATOR, 0xff, 0x96, variable, 0x0f, ...bytes])
  }
}

const highest = (depth: number) => 2 ** depth - 1

/** The fraction is dropped, but for what a colour that was reported lacks by rounding. */
const field = (value: number, depth: number) => Math.floor((value * highest(depth)) / 255 + 1e-9)
