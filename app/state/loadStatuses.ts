import type { CanData } from '../../common/can'
import type { Circuit, CircuitTable } from '../../common/circuit'
import type { Services } from '../services'
import type { BackendSvc } from './backendSvc'

declare module '../../common/circuit' {
  interface Circuit {
    /** It is on while its output is off. */
    invertState?: unknown
  }
}

/** The colour of a lamp on a page: green or black. */
export const lampColor = (on: unknown): string => (on ? 'rgba(0,255,0,1)' : 'rgba(0,0,0,1)')

/** Output 12 may have further circuits "12a", "12b" ... */
export const letters = [...'abcdefghijklmnopqrstuvwxyz']
/** What may follow the number of an output in the key of a circuit. */
const suffixes = ['', ...letters]

/** The indicators whose state shows on the circuit of their heat source. */
const heatSources = new Map([
  ['dieselIndicator', 'diesel'],
  ['electricIndicator', 'electric'],
])

/** The states of dimmers and loads. */
export const loadStatuses = {
  /** A dimmer's DC_DIMMER_STATUS_3. */
  dcDIM(this: BackendSvc, number: number, level: number): void {
    const circuit = switchDimmer(this, 'dcDim', number, level)
    if (circuit?.type === 'AHActiveIndicator') showHeat(this.services, circuit)
  },

  /** A dimmer's DC_DIMMER_STATUS_1. */
  dcDIM1(this: BackendSvc, number: number, level: number): void {
    switchDimmer(this, 'dcDim1', number, level)
  },

  /** The circuits of an output: the one that stands for it, and those with letters. */
  circuitsOn(this: BackendSvc, section: string, number: number): Circuit[] {
    const circuits: Partial<CircuitTable> = this.services.dgnSvc.circuits[section] ?? {}
    const found: Circuit[] = []
    for (const suffix of suffixes) {
      const circuit = circuits[number + suffix]
      if (circuit) found.push(circuit)
    }
    return found
  },

  DC_LOAD_STATUS(this: BackendSvc, [number, , level]: CanData): void {
    const circuit = this.services.dgnSvc.circuitAt('dcLoad', number)
    if (circuit) this.services.choices.report(circuit, { state: level === 200 })
  },

  /** Only the indicators of the climate are read: 1 is on, 3 is off. */
  DC_LOAD_STATUS_2(this: BackendSvc, [number, , status]: CanData): void {
    const { RootState, dgnSvc } = this.services
    const circuit: Circuit | undefined = dgnSvc.circuits.dcLoad2?.[number]
    if (circuit?.type !== 'hvacIndicator' || (status !== 1 && status !== 3)) return
    for (const same of [circuit, RootState.circuits[circuit.refName]]) if (same) same.state = status === 1
  },
}

/** Gives every circuit of an output its state; returns the one that stands for the output. */
function switchDimmer(service: BackendSvc, section: string, number: number, level: number): Circuit | undefined {
  const circuits = service.circuitsOn(section, number)
  const circuit = circuits.at(0)
  if (!circuit) return undefined
  applySingleRule(service.services, circuit)
  for (const fed of circuits) {
    const isOpposite = section === 'dcDim1' && fed === circuit && Boolean(fed.invertState)
    service.services.choices.report(fed, { state: isOpposite ? level === 0 : level > 0 })
  }
  return circuit
}

/** With the frames of a load a single rule is applied, never a list of them. */
export function applySingleRule({ evalSvc }: Services, circuit: Circuit): void {
  const { condition } = circuit
  if (!Array.isArray(condition) && condition?.conditional) evalSvc.circuitStateConditional(circuit)
}

/** Whether the hydronic heater runs on a heat source. Where the burner has an indicator, that one colours "diesel". */
function showHeat({ RootState: { circuits } }: Services, indicator: Circuit): void {
  const { refName, state } = indicator
  const leavesColor = refName === 'diesel' && circuits.dmBurnerIndicator !== undefined
  if (leavesColor || 'AHActive' in indicator) indicator.AHActive = state
  if (leavesColor) return
  const source = heatSources.get(refName)
  const shown = source ? circuits[source] : indicator
  if (!shown) return
  if ('AHActive' in indicator) shown.AHActive = state
  shown.color = lampColor(indicator.AHActive)
}
