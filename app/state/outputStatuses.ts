import type { CanData } from '../../common/can'
import type { Circuit, CircuitTable } from '../../common/circuit'
import { without } from '../config/refNames'
import type { Services } from '../services'
import type { BackendSvc } from './backendSvc'
import { applySingleRule, letters } from './loadStatuses'

/** Takes note of an output that drives something to and fro: it extends or retracts it, or neither. */
type Motion = (services: Services, circuit: Circuit, data: CanData, up: boolean, down: boolean) => void

const moveSlide: Motion = ({ exteriorSvc }, ...motion) => exteriorSvc.P8SlideStatus(...motion)

/** Whose motion it is, by the type of the circuit. */
const motions = new Map<Circuit['type'], Motion>([
  ['fan', moveLid],
  ['awning', ({ exteriorSvc }, ...motion) => exteriorSvc.P8AwningStatus(...motion)],
  ['slide', moveSlide],
  ['enhancedSafetySlide', moveSlide],
  ['machine', ({ exteriorSvc }, ...motion) => exteriorSvc.P8MachineStatus(...motion)],
  ['tankManagement', ({ tankSvc }, ...motion) => tankSvc.P8TankDumpStatus(...motion)],
])

/** The states of the module's own outputs. Each is told in two messages. */
export const outputStatuses = {
  /** The key of the first message begins with 63, that of the second with 6F. */
  P8DcLoad(this: BackendSvc, number: number, data: CanData, key: string): void {
    const { dgnSvc } = this.services
    const circuits: CircuitTable = dgnSvc.circuits.P8DcLoad ?? {}
    const circuit: Circuit | undefined = circuits[number]
    if (!circuit) return
    const lettered = letteredInRow(circuits, number)
    for (const fed of [circuit, ...lettered]) {
      applySingleRule(this.services, fed)
      fed.currentCan = data
    }
    const read = key.startsWith('63') ? readLevel : readSwitch
    for (const fed of lettered.length > 0 ? lettered : [circuit]) read(this.services, fed, data)
  },
}

/** Byte 2 tells which way it drives and whether it is locked, byte 3 the level of a dimmed light. */
function readLevel(services: Services, circuit: Circuit, data: CanData): void {
  const { type, isPWM, revPol, shade } = circuit
  const [, , bits, level] = data
  if ('circuitLocked' in circuit) circuit.circuitLocked = (bits & 0x30) === 0x10
  if (type === 'light' && isPWM !== false) services.choices.report(circuit, { state: level > 0 && level < 255 })
  if (type === 'shades') services.shadeSvc.P8shadeModuleStatus(String(shade), data)
  if (revPol) motions.get(type)?.(services, circuit, data, (bits & 3) === 1, (bits & 3) === 0)
}

/** Byte 6 tells whether it is on, byte 7 whether it draws too much. */
function readSwitch({ choices, dgnSvc, hvacSvc }: Services, circuit: Circuit, data: CanData): void {
  const { refName, type, isPWM, revPol } = circuit
  const on = (data[6] & 1) === 1
  circuit.overCurrent = data[7] === 1 || data[7] === 2
  if (type === 'hvacIndicator') {
    hvacSvc.processP8Indicators(data, circuit)
    return
  }
  // Of what drives to and fro only the direction counts, not whether the output is on.
  if (type === 'light' ? isPWM !== false : revPol && motions.has(type)) return
  choices.report(circuit, { state: on })
  if (revPol) return
  const machinery = [...dgnSvc.awnings, ...dgnSvc.slides].find(({ buttons }) => buttons[refName])
  if (machinery) machinery.buttons[refName].state = on
}

/** "5a", "5b" ... up to the first that is missing. */
function letteredInRow(circuits: CircuitTable, number: number): Circuit[] {
  const found: Circuit[] = []
  for (const letter of letters) {
    const circuit: Circuit | undefined = circuits[number + letter]
    if (!circuit) break
    found.push(circuit)
  }
  return found
}

/** A vent fan has a circuit for its open and one for its closed lid. */
function moveLid({ RootState, choices }: Services, { refName }: Circuit, _: CanData, up: boolean, down: boolean): void {
  const fan = without(refName, 'Up', 'Down')
  const { [`${fan}Up`]: open, [`${fan}Down`]: closed } = RootState.circuits
  if (open) choices.report(open, { state: up })
  if (closed) choices.report(closed, { state: down })
}
