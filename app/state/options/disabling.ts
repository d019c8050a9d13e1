import type { Circuit, Condition } from '../../../common/circuit'
import { fieldOf, registry } from '../../../common/records'
import { without } from '../../config/refNames'
import type { Services } from '../../services'
import { holds } from '../conditions'

declare module '../../../common/circuit' {
  interface Circuit {
    hideMe?: unknown
    altName?: unknown
    altNameCondition?: unknown
    originalName?: string
  }
}

/** What a circuit takes over from an alternative. */
const alternativeFields = ['name', 'shedMessage', 'shedMessageOverride', 'showNoAquahot', 'showNoFault', 'hide']

/** Finds out which circuits the coach's options disable, and what that hides and renames. */
export function evaluateDisabled(services: Services): void {
  const options = Object.values(services.dgnSvc.disableOptions)
  for (const option of options) {
    option.state = holds(services, option.refName, option.disable, option.state)
    applyTo(services, option.refName)
  }
  const others = othersByCircuit(options.map(({ refName }) => refName))
  for (const { refName } of options) {
    for (const other of others[without(refName, 'Opt1')] ?? []) chooseAlternative(services, refName, other)
  }
  services.lightSvc.setDynamicLights()
}

function applyTo(services: Services, refName: string): void {
  const circuit = services.RootState.circuits[refName]
  if (!circuit) return
  const { hideMe, disable, altName, altNameCondition } = circuit
  if (hideMe === true) circuit.hide = holds(services, refName, disable, circuit.hide)
  if (typeof altName !== 'string') return
  circuit.originalName ??= circuit.name
  const isRenamed = holds(services, refName, altNameCondition as Condition | undefined)
  circuit.name = isRenamed ? altName : (circuit.originalName as string)
}

/** The second and third alternatives by the circuit that they stand for: "frontAcOpt2" for "frontAc". */
function othersByCircuit(refNames: string[]): Record<string, string[]> {
  const others = registry<string[]>()
  for (const refName of refNames) {
    for (const word of ['Opt2', 'Opt3']) {
      const circuit = without(refName, word)
      others[circuit] ??= []
      others[circuit].push(refName)
    }
  }
  return others
}

/** The alternative that is "disabled" is the one in force; the first counts before another. */
function chooseAlternative({ RootState, dgnSvc }: Services, first: string, other: string): void {
  const { circuits, options = {} } = RootState
  const inForce = [first, other].find(refName => dgnSvc.disableOptions[refName].state)
  const circuit = circuits[without(first, 'Opt1')]
  const alternative = inForce && circuits[inForce]
  if (first === other || !circuit || !alternative) return
  const { aquahotBurner_byte: burner } = options
  if ('name' in alternative && burner && burner.state === burner.specialFaultState && circuits.waterHeaterFault) {
    circuit.fault = circuits.waterHeaterFault.faultState as Condition
  }
  takeOver(circuit, alternative)
}

function takeOver(circuit: Circuit, alternative: Circuit): void {
  for (const field of alternativeFields) {
    if (field in circuit && field in alternative) Object.assign(circuit, { [field]: fieldOf(alternative, field) })
  }
}
