import type { Coach } from './Coach'
import type { Configuration } from './configuration'

/** What the charger does: its state on the bus, and the volts that it gives. */
const BULK = { state: 2, volts: 14.1 }
const ABSORPTION = { state: 3, volts: 14.4 }
const EQUALIZATION = { state: 5, volts: 15.5 }
const FLOAT = { state: 6, volts: 13.6 }
const NO_POWER = { state: 1, volts: undefined }
const OFF = { state: 0, volts: undefined }

/** What the inverter does, as it says it. */
const [DISABLED, INVERTS, HANDS_ON] = [0, 1, 2]

/** In amperes. */
export const MOST = 100
/** An ampere of 120 V is so many of the house battery: on its way out, and on its way in. */
const [OUT, IN] = [11, 8]

/** One inverter with its charger. It feeds outlets from the house battery, which it charges while AC power comes in. */
export class InverterCharger {
  inverts = true
  /** Its last command: 0 off, 1 on, 2 to equalize the cells of the battery. */
  charger = 1
  /** In half percents of what the charger can give. */
  chargeRate = 200
  /** The amperes that it may take from the shore. Beyond them it takes from the house battery, if it can. */
  shoreLimit: number | undefined
  /** The number of what is wrong with it. Then it does nothing. */
  fault = 0
  /** Below so many volts of the battery it stops, until AC power comes back. */
  cutOut = 10
  /** What else the owner has told it. */
  searchWatts = 5
  dropOutVolts = 60
  batteryType = 0
  ampereHours = 400
  #isCutOut = false

  constructor(
    readonly coach: Coach,
    readonly instance: number,
  ) {}

  /** How many of them share the work. */
  get #count(): number {
    return this.coach.acPower.inverters.length
  }

  /** What hangs on its outlets, in amperes of 120 V: the refrigerator and more, by day. */
  get outlets(): number {
    return this.state !== DISABLED || this.#isFed ? (2 + 3 * this.coach.day.sun) / this.#count : 0
  }

  get state(): number {
    if (!this.inverts || this.fault || this.#isCutOut) return DISABLED
    return this.#isFed ? HANDS_ON : INVERTS
  }

  /** What its outlets take from the house battery, in the battery's amperes. */
  get inverting(): number {
    return this.state === INVERTS ? this.outlets * OUT : 0
  }

  /** Amperes that its charger gives: what the coach uses and what the house battery takes, less the fuller it is. */
  get charging(): number {
    if (!this.#isFed || !this.charger) return 0
    const { acLoads, batteries } = this.coach
    const most = (MOST * this.chargeRate) / 200
    const wanted = batteries.loads / this.#count + most * Math.max(0.01, Math.min(1, 4 * (1 - batteries.charge)))
    const left = (this.shoreLimit ?? Number.POSITIVE_INFINITY) - this.outlets - acLoads.amperes / this.#count
    return Math.min(most, wanted, left * IN)
  }

  /** What its charger takes, in amperes of 120 V. */
  get input(): number {
    return this.charging / IN
  }

  get stage() {
    const { charge } = this.coach.batteries
    if (!this.charger || this.fault) return OFF
    if (!this.#isFed) return NO_POWER
    if (this.charger === 2) return EQUALIZATION
    return charge > 0.98 ? FLOAT : charge > 0.8 ? ABSORPTION : BULK
  }

  live(): void {
    const { acPower, batteries } = this.coach
    if (acPower.source !== 'none') this.#isCutOut = false
    else if (batteries.volts < this.cutOut) this.#isCutOut = true
  }

  get #isFed(): boolean {
    return !this.fault && this.coach.acPower.source !== 'none'
  }
}

/** Of one inverter, or of the two that a coach has: behind a Victron Cerbo, or where its configuration names two makes. */
export function instancesIn({ power }: Configuration): number[] {
  const { cerbo, acPower }: { cerbo?: { devices: object }; acPower: { inverter: { type: string | string[] } } } = power
  const isSecond = (device: string) => /^(inverter|invertAlt|charger|ic)2$/.test(device)
  const hasTwo = cerbo ? Object.keys(cerbo.devices).some(isSecond) : Array.isArray(acPower.inverter.type)
  return hasTwo ? [1, 2] : [1]
}
