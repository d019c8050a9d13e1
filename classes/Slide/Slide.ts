import type { Circuit } from '../../common/circuit'
import { ButtonGroup } from '../Machinery/ButtonGroup'

const directions = ['Extend', 'Retract', 'Stop', 'In', 'Out']

/** Finds the text of a lock-out message for the maker of the coach. */
export interface SlideMessages {
  getSlideObj(manufacturer: string | undefined, section: string, key: string): unknown
  manufacturer: string | undefined
}

/** A slide room. */
export class Slide extends ButtonGroup {
  constructor(
    circuit: Circuit,
    readonly messages: SlideMessages,
  ) {
    super(directions, circuit)
  }
}
