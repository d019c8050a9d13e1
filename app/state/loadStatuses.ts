import type { CanData } from '../../common/can'
import type { Circuit, CircuitTable } from '../../common/circuit'
import type { BackendSvc } from './backendSvc'

const GREEN = 'rgba(0,255,0,1)'
const BLACK = 'rgba(0,0,0,1)'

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
    const circuit = this.switchDimmer('dcDim', number, level)
    if (circuit?.type === 'AHActiveIndicator') this.showHeat(circuit)
  },

  /** A dimmer's DC_DIMMER_STATUS_1. */
  dcDIM1(this: BackendSvc, number: number, level: number): void {
    const circuit = this.switchDimmer('dcDim1', number, level)
    if (circuit?.invertState) circuit.state = !circuit.state
  },

  /** Gives every circuit of an output its state; returns the one that stands for the output. */
  switchDimmer(this: BackendSvc, section: string, number: number, level: number): Circuit | undefined {
    const circuits = this.circuitsOn(section, number)
    const circuit = circuits.at(0)
    if (!circuit) return undefined
    this.applySingleRule(circuit)
    for (const fed of circuits) fed.state = level > 0
    return circuit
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

  /** With the frames of a load a single rule is applied, never a list of them. */
  applySingleRule(this: BackendSvc, circuit: Circuit): void {
    const { condition } = circuit
    if (!Array.isArray(condition) && condition?.conditional) this.services.dgnSvc.circuitStateConditional(circuit)
  },

  /** Whether the hydronic heater runs on a heat source. Where the burner has an indicator, that one colours "diesel". */
  showHeat(this: BackendSvc, indicator: Circuit): void {
    const { circuits } = this.services.RootState
    const { refName, state } = indicator
    const leavesColor = refName === 'diesel' && circuits.dmBurnerIndicator !== undefined
    if (leavesColor || 'AHActive' in indicator) indicator.AHActive = state
    if (leavesColor) return
    const source = heatSources.get(refName)
    const shown: Circuit | undefined = source ? circuits[source] : indicator
    if (!shown) return
    if ('AHActive' in indicator) shown.AHActive = state
    shown.color = indicator.AHActive ? GREEN : BLACK
  },

  DC_LOAD_STATUS(this: BackendSvc, [number, , level]: CanData): void {
    const circuit = this.services.dgnSvc.circuitAt('dcLoad', number)
    if (circuit) circuit.state = level === 200
  },

  /** Only the indicators of the climate are read: 1 is on, 3 is off. */
  DC_LOAD_STATUS_2(this: BackendSvc, [number, , status]: CanData): void {
    const { RootState, dgnSvc } = this.services
    const circuit: Circuit | undefined = dgnSvc.circuits.dcLoad2?.[number]
    if (circuit?.type !== 'hvacIndicator' || (status !== 1 && status !== 3)) return
    for (const same of [circuit, RootState.circuits[circuit.refName]]) if (same) same.state = status === 1
  },
}
