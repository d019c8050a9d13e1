import { countAt, twoBytes } from '../../common/bytes'
import type { Bus, CanCommand, CanData } from '../../common/can'
import type { Units } from '../../common/HvacUtilities'
import type { Timers } from '../../common/timers'
import type { Instance } from '../Hvac/HvacZone'
import { CpPlusHeater, type Make } from './CpPlusHeater'

const varioHeat: Make = {
  name: 'VarioHeat',
  off: 'OFF',
  unknown: 'OFF',
  longestSilence: 62_000,
  limits: { Fahrenheit: [41, 86], Celsius: [5, 30] },
  busyMessage:
    'The CP Plus screen is currently in use. To control the VarioHeat from the app, the CP Plus screen must be inactive.',
}

/** The energy that it uses, by its code. */
const modes = ['OFF', 'GAS', 'ELECTRIC', 'UNKNOWN', 'BOTH']

const [OFF, ON] = [0xf0, 0xf2]

/** What a configuration says of it. */
export interface VarioHeatZone {
  /** The number of its thermostat. */
  zone?: Instance
  /** It follows the set point of the room `name`. */
  varioHeatSynced?: boolean
  name?: string
}

/** An air heater that runs on gas, electricity or both. It counts tenths of a degree from -273 °C. */
export class VarioHeat extends CpPlusHeater {
  readonly zone: number
  readonly room: string | undefined

  constructor({ zone, varioHeatSynced = false, name }: VarioHeatZone, units: Units, bus: Bus, timers: Timers) {
    super(varioHeat, units, bus, timers)
    this.zone = Number(zone) || 200
    this.synced = varioHeatSynced
    this.room = name
  }

  override get trumaSetPoint(): number | 'OFF' | 'Unknown' {
    const setPoint = super.trumaSetPoint
    return Number(setPoint) < (this.tempUnits === 'Celsius' ? 5 : 40) ? 'OFF' : setPoint
  }

  protected get usualSetPoint(): number {
    const { make, tempUnits, trumaSetPoint } = this
    if (trumaSetPoint === 'Unknown') return tempUnits === 'Celsius' ? 22 : 70
    return make.limits[tempUnits][0]
  }

  // Under these names the expressions of configurations ask for it.
  get varioHeatActiveLight(): boolean {
    return this.isHeard
  }

  get airHeaterAttempt(): boolean {
    return this.asked !== undefined
  }

  protected read(data: CanData): void {
    const count = countAt(data, 3)
    this.celsius = count === undefined ? undefined : count / 10 - 273
    this.operatingMode = data[1] === OFF ? 'OFF' : (modes[data[6]] ?? '')
  }

  protected command(celsius: number, mode: string): CanCommand {
    const isOff = mode === 'OFF'
    const count = isOff ? 0 : Math.round((celsius + 273) * 10)
    const code = Math.max(0, modes.indexOf(mode))
    // Commands it takes only under this number, whatever that of its thermostat.
    return ['0x19FEF900', 200, isOff ? OFF : ON, 0, ...twoBytes(count), 0x09, code, 0xff]
  }
}
