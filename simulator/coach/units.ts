import { fourBytes, twoBytes } from '../bytes'

/** In place of a reading, or of a part of a command that changes nothing. */
export const NONE = 0xff

/** Volts and amperes count in twentieths, amperes from -1600 on. */
export const fromVolts = (volts: number): number[] => twoBytes(volts * 20)
export const fromAmperes = (amperes: number): number[] => twoBytes((amperes + 1600) * 20)
/** In thousandths, from -2,000,000 on. */
export const fromExactAmperes = (amperes: number): number[] => fourBytes((amperes + 2_000_000) * 1000)

/** Degrees Celsius count in 1/32 from -273 on. Rounded up, so that whole degrees Fahrenheit stay what they are. */
export const fromCelsius = (degrees: number): number[] => twoBytes(Math.ceil((degrees + 273) * 32))
export const toCelsius = (count: number): number => count / 32 - 273
/** Where they have a single byte, whole ones from -40 on. */
export const fromWholeCelsius = (degrees: number): number => Math.round(degrees) + 40
