import type { Circuit } from '../../common/circuit'
import { ButtonGroup, type ButtonNames } from '../Machinery/ButtonGroup'

declare module '../../common/circuit' {
  interface Circuit {
    slideName?: string
  }
}

const directions = ['Extend', 'Retract', 'Stop', 'In', 'Out']

const names: ButtonNames = [
  ['Ext', 'Extend'],
  ['Ret', 'Retract'],
  ['Stop', 'Stop'],
  ['In', 'In'],
  ['Out', 'Out'],
]

/** A slide room. */
export class Slide extends ButtonGroup {
  constructor(circuit: Circuit) {
    super(directions, names, circuit, circuit.slideName)
  }
}
