import type { CanByte, CanCommandRecord } from './can'
import { Utilities } from './Utilities'

/** Who knows the unit that the owner reads now. Devices keep °C and ask it whenever a temperature is read. */
export interface Units {
  readonly tempUnits: 'Fahrenheit' | 'Celsius'
}

/** "Celsius"; every other text means Fahrenheit. */
type TemperatureUnit = string

/** On the bus a temperature is a count of 1/32 °C above -273 °C; this is 0 °C. */
const zeroCelsius = 273 * 32

const isCelsius = (unit: TemperatureUnit) => unit === 'Celsius'

/** Commands that ask a thermostat to step its set point by itself. */
const stepCodes = {
  down: { Celsius: 0xfb, Fahrenheit: 0xf9 },
  up: { Celsius: 0xfc, Fahrenheit: 0xfa },
}

/** Temperatures and set points between the bus, the screens and the user's unit. */
export const HvacUtilities = {
  /** Celsius unrounded, Fahrenheit in whole degrees. A byte may be a hex text: "e8". */
  hexToTemp(high: CanByte, low: CanByte, unit: TemperatureUnit): number {
    const count = byteValue(high) * 256 + byteValue(low)
    if (isCelsius(unit)) return (((count - zeroCelsius) * 10) / 32 - 1) / 10
    return Math.trunc((9 * (count - zeroCelsius)) / 160 + 32)
  },

  /** A temperature of the bus as the screens show it. */
  getTemperature(high: CanByte, low: CanByte, unit: TemperatureUnit): string | number {
    return HvacUtilities.roundTemp(HvacUtilities.hexToTemp(high, low, unit), unit)
  },

  /** Celsius: a text with one decimal, the rest cut off. Fahrenheit: the nearest half. */
  roundTemp(temperature: number, unit: TemperatureUnit): string | number {
    if (!isCelsius(unit)) return Utilities.roundHalf(temperature)
    const [whole, decimals = '0'] = String(temperature).split('.')
    return `${whole}.${decimals[0]}`
  },

  /** A set point as the bus has it: two hex texts, high byte first. */
  getTemp(setPoint: number, unit: TemperatureUnit): string[] {
    const count = isCelsius(unit)
      ? ((setPoint * 10 + 1) * 32) / 10 + zeroCelsius
      : ((setPoint - 32) * 160) / 9 + (zeroCelsius + 1)
    return Utilities.intToHex([count >> 8, count & 0xff])
  },

  /** Takes the whole degrees of a temperature into the named unit, with one decimal. */
  convertTemp(temperature: number | string = 78, unit: TemperatureUnit = 'Fahrenheit'): number {
    const degrees = Number.parseInt(String(temperature), 10)
    const convert = unit === 'Fahrenheit' ? HvacUtilities.convertToFahrenheit : HvacUtilities.convertToCelsius
    return Utilities.floorTheNumber(convert(degrees))
  },

  /** In one division: a sum of fractions may fall short of a tenth, and lose it when it is cut. */
  convertToFahrenheit(celsius: number): number {
    return (9 * celsius + 160) / 5
  },

  convertToCelsius(fahrenheit: number): number {
    return (5 / 9) * (fahrenheit - 32)
  },

  /** The next set point: half a degree Celsius, as a text with one decimal, or one degree Fahrenheit. */
  findNextSetpointNumber(current: number | string, direction: string, unit: TemperatureUnit): string | number {
    const step = isCelsius(unit) ? 0.5 : 1
    const next = Utilities.roundHalf(Number.parseFloat(String(current)) + (direction === 'down' ? -step : step))
    return isCelsius(unit) ? next.toFixed(1) : next
  },

  /** Asks the thermostat of a zone to step the set point of "heat", or else the one for cooling, by itself. */
  formatSetpointMessage(instance: number, direction: string, method: string, unit: TemperatureUnit): CanCommandRecord {
    const step = stepCodes[direction === 'down' ? 'down' : 'up'][isCelsius(unit) ? 'Celsius' : 'Fahrenheit']
    const heats = method === 'heat'
    return {
      canID: '0x19FEF900',
      byte0: instance,
      byte1: 0xff,
      byte2: 0xff,
      byte3: heats ? step : 0xff,
      byte4: 0xff,
      byte5: heats ? 0xff : step,
      byte6: 0xff,
      byte7: 0xff,
    }
  },

  /** `stop` is the zone's upper limit in Fahrenheit, if it has one. */
  atMaxSetPoint(stop: number | undefined, current: number | string, unit: TemperatureUnit): boolean {
    return stop !== undefined && !(inUnit(stop, unit) > Number(current))
  },

  /** `stop` is the zone's lower limit in Fahrenheit, if it has one. */
  atMinSetPoint(stop: number | undefined, current: number | string, unit: TemperatureUnit): boolean {
    return stop !== undefined && !(inUnit(stop, unit) < Number(current))
  },
}

function byteValue(byte: CanByte): number {
  return typeof byte === 'number' ? byte : Number.parseInt(byte, 16)
}

function inUnit(fahrenheit: number, unit: TemperatureUnit): number {
  return isCelsius(unit) ? HvacUtilities.convertToCelsius(fahrenheit) : fahrenheit
}
