import type { Circuit, Condition } from '../config/CoachConfig'
import type { BackendSvc } from './backendSvc'

/** The same error comes with every frame: one line in the log for so many of them. */
const SILENT = 100

/** Conditions of circuits. One that cannot be evaluated is logged, and the circuit goes on without it. */
export const conditions = {
  holds(this: BackendSvc, circuit: Circuit, condition: Condition | undefined): boolean {
    return this.attempt(circuit, () => Boolean(this.services.dgnSvc.eval(condition))) ?? false
  },

  /** Lets the rules of a circuit write their results into its fields. */
  applyRules(this: BackendSvc, circuit: Circuit): void {
    if (circuit.condition) this.attempt(circuit, () => this.services.dgnSvc.circuitStateConditional(circuit))
  },

  attempt<T>(this: BackendSvc, { refName }: Circuit, evaluate: () => T): T | undefined {
    try {
      return evaluate()
    } catch (error) {
      this.services.dgnSvc.throwError(`${refName}: ${error}`, SILENT)
      return undefined
    }
  },
}
