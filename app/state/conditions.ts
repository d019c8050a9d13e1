import type { Circuit, Condition } from '../config/CoachConfig'
import type { BackendSvc } from './backendSvc'

/** Conditions of circuits. One that cannot be evaluated is logged, and the circuit goes on without it. */
export const conditions = {
  holds(this: BackendSvc, circuit: Circuit, condition: Condition | undefined): boolean {
    return this.attempt(circuit, () => Boolean(this.services.dgnSvc.eval(condition))) ?? false
  },

  /** Lets the rules of a circuit write their results into its fields. */
  applyRules(this: BackendSvc, circuit: Circuit): void {
    if (circuit.condition) this.services.dgnSvc.circuitStateConditional(circuit)
  },

  attempt<T>(this: BackendSvc, { refName }: Circuit, evaluate: () => T): T | undefined {
    try {
      return evaluate()
    } catch (error) {
      this.services.dgnSvc.throwError(`${refName}: ${error}`)
      return undefined
    }
  },
}
