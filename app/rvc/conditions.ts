import type { ConfigRecord } from '../../common/circuit'
import type { DgnSvc } from './dgnSvc'

/** The evaluator's operations, as the screens and the other services ask for them. */
export const conditions = {
  eval(this: DgnSvc, expression: unknown): unknown {
    return this.services.evalSvc.eval(expression)
  },

  processCanConditional(this: DgnSvc, record: unknown, state?: unknown): void {
    this.services.evalSvc.processCanConditional(record, state)
  },

  processConditional(this: DgnSvc, record: unknown, state?: unknown): void {
    this.services.evalSvc.processConditional(record, state)
  },

  circuitStateConditional(this: DgnSvc, record: unknown): unknown {
    return this.services.evalSvc.circuitStateConditional(record)
  },

  processLocationConditional(this: DgnSvc, record: unknown): unknown {
    return this.services.evalSvc.processLocationConditional(record)
  },

  applyConditional(this: DgnSvc, record: unknown): unknown {
    return this.services.evalSvc.applyConditional(record)
  },

  processHvacConditional(this: DgnSvc, record: ConfigRecord) {
    return this.services.evalSvc.processHvacConditional(record)
  },

  processColorConditional(this: DgnSvc, record: ConfigRecord): string | undefined {
    return record.colorCondition ? this.services.evalSvc.processColorConditional(record) : undefined
  },
}
