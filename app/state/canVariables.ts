import { Utilities } from '../../common/Utilities'
import type { BackendSvc } from './backendSvc'
import { entryOf, isObject } from './fields'

/** A value of the panel that a configured command may carry. */
interface CanVariable {
  /** Where it is: "hvacSvc.Hvac.front.setPoint". */
  value?: string
  /** Numbers that stand for other values: `{ OFF: 0, true: 1 }`. */
  aliases?: Record<string, number>
  operation?: string
  multiplier?: number
  divisor?: number
}

const operations = new Map<string, (value: number, variable: CanVariable) => number>([
  ['increment', value => value + 1],
  ['decrement', value => value - 1],
  ['multiply', (value, { multiplier = Number.NaN }) => value * multiplier],
  ['divide', (value, { divisor = Number.NaN }) => value / divisor],
])

export const canVariables = {
  /**
   * Puts values in place of the variables that the bytes of a configured command name: "{{fanSpeed}}".
   *
   * One that has no value from 0 to 255 stays as it is, and its command is not sent.
   */
  processCanVariables(this: BackendSvc, bytes: string[]): string[] {
    for (const [i, byte] of bytes.entries()) {
      if (/^\s*[+-]?\d|^[\da-f]{1,2}$/i.test(byte)) continue
      const variable = entryOf((this.canVariables ?? {}) as Record<string, CanVariable>, byte.slice(2, -2))
      if (!variable) {
        console.warn("There's something wonky in one of your CAN messages. Did you misname a variable?")
        continue
      }
      const value = numberFor(this, variable)
      if (Number.isInteger(value) && value >= 0 && value <= 255) bytes[i] = Utilities.convertToHex(value)
      else console.warn(`${byte} is ${value}, which is no byte`)
    }
    return bytes
  },
}

/** NaN where there is none. */
function numberFor(service: BackendSvc, variable: CanVariable): number {
  const { value: path = '', aliases = {}, operation = '' } = variable
  const found = service.getCircuit(path)
  const text = isObject(found) ? '' : String(found)
  const value = entryOf(aliases, text) ?? (text ? Number(text) : Number.NaN)
  const operate = operations.get(operation)
  return operate ? operate(value, variable) : value
}
