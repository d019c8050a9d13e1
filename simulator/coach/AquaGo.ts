import { readU16, twoBytes } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

/** The number under which it takes commands. */
const INSTANCE = 200
const modes = ['off', 'eco', 'comfort', 'anti-freeze']
const [ECO, COMFORT] = [1, 2]
// What is wrong, in the last byte of its status
const BUSY = 1 << 3
const FAULT = 1 << 7

/** In degrees Celsius per hour: what the burner adds, and the part of the warmth that gets lost. */
const BURNER = 200
const LOSS = 0.5
/** As warm it is kept so that it does not freeze. */
const FROST_LIMIT = 5

/** A water heater that burns gas. In comfort mode it has hot water ready. */
export class AquaGo implements Family {
  readonly address = 0x65
  mode = ECO
  /** In degrees Celsius, as the temperature of its water. */
  setPoint = 40
  water = 15
  /** Somebody uses its control panel, and it takes nothing else. */
  isBusy = false

  readonly messages: Message[] = [
    {
      dgn: DGN.WATERHEATER_STATUS,
      every: 5,
      onChange: true,
      data: () => [this.#status()],
      failed: status => status.with(7, FAULT),
    },
  ]

  readonly commands: Family['commands'] = {
    [DGN.WATERHEATER_COMMAND]: data => {
      if (data[0] !== INSTANCE || this.isBusy) return
      const setPoint = readU16(data, 2) / 32 - 273
      if (data[1] === this.mode && setPoint === this.setPoint) return
      this.mode = data[1]
      this.setPoint = setPoint
      this.coach.tell(`AquaGo ${modes[this.mode]} ${this.setPoint}°C`)
    },
  }

  constructor(readonly coach: Coach) {}

  age(hours: number): void {
    const { day } = this.coach
    this.water += (day.temperature - this.water) * Math.min(1, LOSS * hours)
    if (this.#burns) this.water = Math.min(this.#wanted, this.water + BURNER * hours)
  }

  get #wanted(): number {
    if (this.mode === COMFORT) return this.setPoint
    return this.mode === 0 ? 0 : FROST_LIMIT
  }

  get #burns(): boolean {
    return this.water < this.#wanted
  }

  /** Mode, set point, temperature of the water, whether that is too low and the burner on, faults. */
  #status(): number[] {
    const temperature = (celsius: number) => twoBytes((Math.round(celsius) + 273) * 32)
    const burner = this.#burns ? 0b0101 : 0
    return [1, this.mode, ...temperature(this.setPoint), ...temperature(this.water), burner, this.isBusy ? BUSY : 0]
  }
}
