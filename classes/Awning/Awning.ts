/*
 * Sets up a ButtonGroup for an awning from two fixed tables, directions and names, and hands it
 * the circuit and its awningName.
 */
import type { Circuit } from '../../common/circuit'
import { ButtonGroup, type ButtonNames } from '../Machinery/ButtonGroup'

declare module '../../common/circuit' {
  interface Circuit {
    awningName?: string
    /** A key to stop it shows only while the awning moves. */
    hideWhenStopped?: boolean
  }
}

/**
 * CareFreeAwning looks up its buttons by the endings Ext and Ret, so those two spellings must
 * stay.
 */
const directions = ['TiltRear', 'TiltFront', 'Toggle', 'Stop', 'Retract', 'Extend', 'Ext', 'Ret']

const names: ButtonNames = [
  ['In', 'In'],
  ['Out', 'Out'],
  ['TiltRear', 'Rear Tilt'],
  ['TiltFront', 'Front Tilt'],
  ['Toggle', 'Toggle'],
  ['Stop', 'Stop'],
  ['Ret', 'Retract'],
  ['Ext', 'Extend'],
]

/** An awning. */
export class Awning extends ButtonGroup {
  constructor(circuit: Circuit) {
    super(directions, names, circuit, circuit.awningName)
  }
}
