/** Small helpers for bytes, bits, texts and times. None of them keeps anything. */
export const Utilities = {
  /** Base64 to bytes; fails on any other text. */
  encodedStringToBytes(text: string): Uint8Array {
    return Utilities.stringToBytes(atob(text))
  },

  /** Bytes to Base64. */
  bytesToEncodedString(bytes: Iterable<number>): string {
    return btoa(Utilities.bytesToString(bytes))
  },

  /** A text as one byte per character: the low 8 bits of its code. */
  stringToBytes(text: string): Uint8Array {
    return Uint8Array.from({ length: text.length }, (_, index) => text.charCodeAt(index))
  },

  /** Bytes as one character each, zeros included. */
  bytesToString(bytes: Iterable<number>): string {
    return Array.from(bytes, byte => String.fromCharCode(byte)).join('')
  },

  /** The value of a pair of bytes that came high byte first, in units of 1/`divisor`. */
  calc16BitValue(high: number, low: number, divisor: number): number {
    return ((high << 8) | low) / divisor
  },

  /** The value of a pair of bytes that came low byte first. */
  combineBytes(low: number, high: number): number {
    return (high << 8) | (low & 0xff)
  },

  getRandomIntInclusive(min: number, max: number): number {
    const lowest = Math.ceil(min)
    return Math.floor(Math.random() * (Math.floor(max) - lowest + 1)) + lowest
  },

  /** Joins the text of numbered packets, each a row of its number and its character codes. Missing rows are skipped. */
  getStringFromDecimal2dArray(rows: (number[] | undefined)[]): string {
    return rows.map(row => (row ? Utilities.bytesToString(row.slice(1)) : '')).join('')
  },

  /** Lower-case hex of at least two digits each. */
  intToHex(numbers: number[]): string[] {
    return numbers.map(number => number.toString(16).padStart(2, '0'))
  },

  /** "2:05"; hours are left out. */
  convertToMinutesAndSeconds(ms: number): string {
    const seconds = Math.floor((ms / 1000) % 60)
    const minutes = Math.floor((ms / 60000) % 60)
    return `${minutes}:${Utilities.padString(String(seconds), '00')}`
  },

  /** "5h 07m"; above 999 hours "?h 07m". */
  convertToHoursAndMinutes(minutes: number): string {
    const hours = Math.floor(minutes / 60)
    const rest = Math.floor(minutes % 60)
    return `${hours > 999 ? '?' : hours}h ${Utilities.padString(String(rest), '00')}m`
  },

  /** The number that a text of binary digits stands for. */
  bin2Hex(digits: string): number {
    return Number.parseInt(digits, 2)
  },

  /** The letter of a number: "A" for 1, "Z" for 26. */
  convertByteASCII(number: number, isLowerCase = false): string {
    return String.fromCharCode(number + (isLowerCase ? 96 : 64))
  },

  /** "2027-3-7 09:05:02" */
  getDate(): string {
    const now = new Date()
    const time = [now.getHours(), now.getMinutes(), now.getSeconds()].map(part => String(part).padStart(2, '0'))
    return `${now.getFullYear()}-${now.getMonth() + 1}-${now.getDate()} ${time.join(':')}`
  },

  /** Puts as much of the beginning of `pad` before the text as the text is shorter than it. */
  padString(text: string, pad?: string): string {
    const padding = pad || '0000'
    return padding.slice(0, Math.max(0, padding.length - text.length)) + text
  },

  /** The eight bits of a byte, bit 0 first; all 0 for a negative value or one that is no number. A text may be hex: "0x0F". */
  byteToBit(value: number | string): number[] {
    const byte = Math.trunc(Number(value))
    return [0, 1, 2, 3, 4, 5, 6, 7].map(bit => (byte < 0 ? 0 : (byte >> bit) & 1))
  },

  /** "0x0a" */
  convertToHex(value: number | string): string {
    const whole = typeof value === 'number' ? Math.trunc(value) : Number.parseInt(value, 10)
    return `0x${Utilities.intToHex([whole])}`
  },

  /** The nearest multiple of 0.5; what lies halfway goes up. */
  roundHalf(value: number): number {
    return Math.floor(2 * value + 0.5) / 2
  },

  /** "Living room"; the empty text for whatever is not a text. */
  capitalizeString(value: unknown): string {
    return typeof value === 'string' ? value.charAt(0).toUpperCase() + value.slice(1).toLowerCase() : ''
  },

  /** What lies at a path such as "power.ags.state", if anything does. */
  doesPathExist(object: unknown, path: string): unknown {
    return path.split('.').reduce<unknown>((found, name) => (found as Record<string, unknown> | null)?.[name], object)
  },

  /** A number with one decimal, rounded down. */
  floorTheNumber(value: number): number {
    return Math.floor(value * 10) / 10
  },

  convertToFahrenheit(celsius: number): number {
    return (celsius * 9) / 5 + 32
  },
}
