import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

/** From this code on, a key chooses an input that is reported. */
export const FIRST_INPUT = 0x40

/** A Rero AV system, which is driven by the keys of its remote. */
export class ReroSystem implements Family {
  readonly address = 0x6e
  /** Its number, from 1. */
  input = 1
  /** The codes of the keys that were touched. */
  readonly keys: number[] = []

  readonly messages: Message[] = [
    { dgn: DGN.RERO_STATUS, every: 5, onChange: true, data: () => [[1, 0, 0, 0, this.input]] },
  ]

  readonly commands: Family['commands'] = {
    [DGN.RERO_COMMAND]: ([key]) => {
      this.keys.push(key)
      if (key >= FIRST_INPUT) this.input = key - FIRST_INPUT
      this.coach.tell(`rero takes key ${key}`)
    },
  }

  constructor(readonly coach: Coach) {}
}
