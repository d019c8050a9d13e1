import { Utilities } from './Utilities'

/** Helpers as an object, for classes that keep one. */
export class BasicFunctions {
  padString = Utilities.padString
  intToHex = Utilities.intToHex
  roundHalf = Utilities.roundHalf

  /** Writes the low 16 bits of the value, low byte first, and gives the place behind them. */
  writeUInt16LE(bytes: number[] | Uint8Array, value: number, offset: number): number {
    const place = offset >>> 0
    bytes[place] = value & 0xff
    bytes[place + 1] = (value >>> 8) & 0xff
    return place + 2
  }

  /** "2026-3-7 09:05:02", local time. */
  static getDate(): string {
    const now = new Date()
    const time = [now.getHours(), now.getMinutes(), now.getSeconds()]
    return `${now.getFullYear()}-${now.getMonth() + 1}-${now.getDate()} ${time.map(twoDigits).join(':')}`
  }
}

const twoDigits = (number: number) => Utilities.padString(String(number), '00')
