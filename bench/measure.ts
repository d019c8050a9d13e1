import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'

/** One line of `npm run bench`. Every *.bench.ts exports a generator of them as its default. */
export interface Measure {
  name: string
  value: number
  unit: string
  /** The limit: one of the two. */
  atMost?: number
  atLeast?: number
}

/** What 95 of 100 took at most. */
export function percentile95(times: number[]): number {
  return times.toSorted((one, other) => one - other)[Math.ceil(times.length * 0.95) - 1]
}

export function collectGarbage(): void {
  setFlagsFromString('--expose-gc')
  runInNewContext('gc')()
}

/** What is left after everything that nobody needs is gone, in MB. */
export function memoryInUse(): number {
  collectGarbage()
  return process.memoryUsage().heapUsed / 1_000_000
}
