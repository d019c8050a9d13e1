import { countAt, twoBytes } from '../../common/bytes'
import type { Bus, CanCommand, CanData } from '../../common/can'
import type { Units } from '../../common/HvacUtilities'
import type { Timers } from '../../common/timers'
import { CpPlusHeater, type Make } from './CpPlusHeater'

const [COLDEST, HOTTEST] = [35, 49]

const aquaGo: Make = {
  name: 'AquaGo',
  off: 'Off',
  unknown: 'Unknown',
  longestSilence: 35_000,
  limits: { Fahrenheit: [95, 120], Celsius: [COLDEST, HOTTEST] },
  busyMessage:
    'The CP Plus screen is currently in use. To control the AquaGo from the Halvorn screen, the CP Plus screen must be inactive.',
}

/** What it can be told to do, by its code. */
const modes = ['Off', 'Eco', 'Comfort', 'Anti-Freeze']
/** The codes of what else it reports. */
const otherModes: Record<number, string> = { 4: 'Anti-Freeze', 8: 'Clean' }

/** A water heater. Its set points are whole degrees Celsius, so that on some of them two in Fahrenheit fall. */
export class AquaGo extends CpPlusHeater {
  /** It counts from -273 °C in 32ths of a degree, or in tenths if it is a newer one. */
  #partsOfDegree = 32

  constructor(units: Units, bus: Bus, timers: Timers) {
    super(aquaGo, units, bus, timers)
  }

  protected get usualSetPoint(): number {
    return this.make.limits[this.tempUnits][1]
  }

  // Under these names the expressions of configurations ask for it.
  get waterHeaterMode(): string {
    return this.operatingMode
  }

  get waterHeaterError(): string {
    return this.errorText
  }

  get cpControllerBusy(): boolean {
    return this.isBusy
  }

  get waterHeaterAttempt(): boolean {
    return this.asked !== undefined
  }

  get attemptToSetWaterHeaterMode(): string | undefined {
    return this.asked?.mode
  }

  get attemptToSetDegrees(): string | undefined {
    return this.asked?.degrees
  }

  protected read(data: CanData): void {
    const count = countAt(data, 2)
    // For 32ths a high byte of 0x0c would be far below freezing.
    if (count !== undefined) this.#partsOfDegree = data[3] === 0x0c ? 10 : 32
    this.celsius = count === undefined ? undefined : Math.floor(count / this.#partsOfDegree) - 273
    this.operatingMode = modes[data[1]] ?? otherModes[data[1]] ?? 'Unknown'
    if (this.operatingMode === 'Clean' && this.isBusy) this.errorText = 'Decalcification Mode'
  }

  protected override celsiusOf(setPoint: number): number {
    const celsius = Math.round(super.celsiusOf(setPoint))
    if (celsius >= COLDEST && celsius <= HOTTEST) return celsius
    console.error('temperature is not supported')
    return HOTTEST
  }

  protected command(celsius: number, mode: string): CanCommand {
    const count = (celsius + 273) * this.#partsOfDegree
    const code = Math.max(0, modes.indexOf(mode))
    return ['0x19FFF600', 200, code, ...twoBytes(count), 0xff, 0xff, 0xff, 0xff]
  }
}
