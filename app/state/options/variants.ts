import type { Circuit, CircuitTable } from '../../../common/circuit'
import { machineryKinds } from '../../devices/exterior/operationMessages'
import type { Services } from '../../services'

/** What moves has a circuit for each of its directions: "frontSlide" has "frontSlideExtend" and "frontSlideRetract". */
const moving = new RegExp([...machineryKinds, 'seat'].join('|'), 'i')
const directions = [
  'Up',
  'Down',
  'Extend',
  'Retract',
  'Ext',
  'Ret',
  'Left',
  'Right',
  'Open',
  'Close',
  'Raise',
  'Lower',
  'Recline',
  'Incline',
  'Stop',
  'Forward',
  'Backward',
  'Reverse',
  'Toggle',
]

/**
 * Outputs may drive one thing in one coach and another in the next: circuit 12 is "12a" or "12b". The one that the coach has
 * takes the number, and so gets the frames of the output.
 */
export function chooseVariants(services: Services, systems: string[]): void {
  const { RootState, dgnSvc } = services
  const driven = systems
    .filter(system => moving.test(system))
    .flatMap(system => directions.map(direction => system + direction))
    .filter(refName => RootState.circuits[refName])
  for (const refName of driven.length > 0 ? driven : systems) {
    const circuit = RootState.circuits[refName]
    const { dcDim, dcLoad, P8DcLoad } = dgnSvc.circuits
    if (circuit) for (const table of [dcDim, dcLoad, P8DcLoad]) if (table) takeNumber(services, circuit, table)
  }
}

function takeNumber({ lightSvc }: Services, circuit: Circuit, table: CircuitTable): void {
  const number = Number.parseInt(String(circuit.circuit), 10)
  if (!['a', 'b', 'c', 'd'].some(letter => table[number + letter])) return
  table[number] = circuit
  lightSvc.addRemoveLight(circuit)
}
