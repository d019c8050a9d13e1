import type { Circuit } from '../../common/circuit'
import { ButtonGroup } from '../Machinery/ButtonGroup'

const directions = ['TiltRear', 'TiltFront', 'Toggle', 'Stop', 'Retract', 'Extend', 'Ext', 'Ret']

/** An awning. */
export class Awning extends ButtonGroup {
  constructor(circuit: Circuit) {
    super(directions, circuit)
  }
}
