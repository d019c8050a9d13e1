import { readU16 } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { BUSY, FAULT } from './heaterFaults'
import { fromCelsius, NONE, toCelsius } from './units'

/** The number of its thermostat. */
const INSTANCE = 201
const [OFF, ON] = [0xf0, 0xf2]

/** What it runs on, by its code. The burner and the element add so many degrees Celsius in an hour. */
const [GAS, ELECTRIC] = [1, 2]
const BURNER = 60
const ELEMENT = 20

/** One heater for the air in the front room and for the water, on gas and electricity. */
export class CombiHeater implements Family {
  readonly address = 0x69
  energy = GAS
  heatsAir = false
  /** Temperatures are in degrees Celsius; the water is off at 0. */
  airSetPoint = 20
  waterSetPoint = 0
  water = 15
  /** Somebody uses its control panel, and it takes nothing else. */
  isBusy = false

  readonly messages: Message[] = [
    {
      dgn: DGN.WATERHEATER_STATUS,
      every: 5,
      onChange: true,
      data: () => [this.#waterStatus()],
      failed: status => status.with(5, FAULT),
    },
    { dgn: DGN.THERMOSTAT_STATUS_1, every: 5, onChange: true, data: () => [this.#airStatus()] },
  ]

  readonly commands: Family['commands'] = {
    [DGN.WATERHEATER_COMMAND]: data => {
      if (this.isBusy) return
      if (data[1] !== NONE) this.energy = data[1]
      if (data[3] !== NONE) this.waterSetPoint = toCelsius(readU16(data, 2))
      this.#tell()
    },
    [DGN.THERMOSTAT_COMMAND_1]: data => {
      if (data[0] !== INSTANCE || this.isBusy) return
      this.heatsAir = data[1] === ON
      if (data[4] !== NONE) this.airSetPoint = toCelsius(readU16(data, 3))
      this.#tell()
    },
  }

  constructor(readonly coach: Coach) {}

  age(hours: number): void {
    const { climate, day } = this.coach
    const room = climate.find('front')
    const power = { [GAS]: BURNER, [ELECTRIC]: ELEMENT }[this.energy] ?? BURNER + ELEMENT
    this.water += (day.temperature - this.water) * Math.min(1, 0.2 * hours)
    if (this.#heatsWater) this.water += power * hours
    else if (this.heatsAir && room.temperature < this.airSetPoint) room.temperature += (power * hours) / 4
  }

  get #heatsWater(): boolean {
    return this.water < this.waterSetPoint
  }

  /** What it burns now, set point of the water, faults, what it is to run on. */
  #waterStatus(): number[] {
    const now = this.heatsAir || this.#heatsWater ? Math.min(this.energy, ELECTRIC) : 0
    return [1, now, ...fromCelsius(this.waterSetPoint), NONE, this.isBusy ? BUSY : 0, NONE, this.energy]
  }

  /** While it is off, its set point is 0 °C. */
  #airStatus(): number[] {
    const [state, setPoint] = this.heatsAir ? [ON, this.airSetPoint] : [OFF, 0]
    return [INSTANCE, state, NONE, ...fromCelsius(setPoint)]
  }

  #tell(): void {
    const air = this.heatsAir ? `${this.airSetPoint.toFixed(1)}°C` : 'off'
    const water = this.waterSetPoint ? `${this.waterSetPoint}°C` : 'off'
    this.coach.tell(`combi heater: air ${air}, water ${water}`)
  }
}
