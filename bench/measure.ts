/** One line of `npm run bench`. Every *.bench.ts exports a generator of them as its default. */
export interface Measure {
  name: string
  value: number
  unit: string
  /** The limit: one of the two. */
  atMost?: number
  atLeast?: number
}
