import type { Message } from './Family'

/** A message that devices say only when somebody asks. It follows with the next beat, once all have heard the question. */
export class Answers implements Message {
  readonly every = 0.1
  #waiting: number[][] = []

  constructor(readonly dgn: number) {}

  give(...answers: number[][]): void {
    this.#waiting.push(...answers)
  }

  data(): number[][] {
    return this.#waiting.splice(0)
  }
}
