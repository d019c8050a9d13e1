import type { BusNode } from '../bus'

/** The time of day and the weather. */
export class Day implements BusNode {
  /** How many times as fast as the clock it passes: at 60 a day takes 24 minutes. */
  speed = 60
  /** From 0 to 24. */
  hour = 9

  live(seconds: number): void {
    this.hour = (this.hour + this.hoursIn(seconds)) % 24
  }

  hoursIn(seconds: number): number {
    return (seconds * this.speed) / 3600
  }

  /** From 0 in the night to 1 at noon. */
  get sun(): number {
    return Math.max(0, Math.sin(((this.hour - 6) / 12) * Math.PI))
  }

  /** Outside, in degrees Celsius: 14 before dawn, 32 in the afternoon. */
  get temperature(): number {
    return 23 - 9 * Math.cos(((this.hour - 3) / 12) * Math.PI)
  }
}
