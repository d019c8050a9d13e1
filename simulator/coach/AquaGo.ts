import { readU16 } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { BUSY, FAULT } from './heaterFaults'
import { fromCelsius, toCelsius } from './units'

/** The number under which it takes commands. */
const INSTANCE = 200
const modes = ['off', 'eco', 'comfort', 'anti-freeze']
const [ECO, COMFORT] = [1, 2]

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
      const setPoint = toCelsius(readU16(data, 2))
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
    const [setPoint, water] = [this.setPoint, this.water].map(degrees => fromCelsius(Math.round(degrees)))
    return [1, this.mode, ...setPoint, ...water, this.#burns ? 0b0101 : 0, this.isBusy ? BUSY : 0]
  }
}
