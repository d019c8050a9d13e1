import type { Circuit, Condition, CvCircuit } from '../../common/circuit'
import { isRecord } from '../../common/records'
import { without } from '../config/refNames'
import type { Services } from '../services'

/** Whether a condition holds. One that cannot be evaluated is logged under the name of its owner, and is `otherwise`. */
export function holds(services: Services, owner: string, condition: Condition | undefined, otherwise = false): boolean {
  return evaluated(services, owner, () => Boolean(services.evalSvc.eval(condition))) ?? otherwise
}

/** Whether a circuit or variable counts now. Without a `conditional` it always does. */
export function counts(services: Services, { refName, conditional }: Circuit): boolean {
  return (conditional ?? '') === '' || holds(services, refName, conditional)
}

/** The value that a record's yes-or-no condition chooses; undefined if it cannot be evaluated. */
export function chosen(services: Services, owner: string, record: object): unknown {
  return evaluated(services, owner, () => services.evalSvc.processLocationConditional(record))
}

/** What `evaluate` returns; undefined if it fails, which is logged under the name of the owner. */
export function evaluated<T>({ dgnSvc }: Services, owner: string, evaluate: () => T): T | undefined {
  try {
    return evaluate()
  } catch (error) {
    dgnSvc.throwError(`${owner}: ${error}`)
    return undefined
  }
}

/** Notes whether an option is on. When that changes, the rules of what it concerns are evaluated again. */
export function noteState(services: Services, option: CvCircuit, state: boolean, concerned: string[]): void {
  const { refName, refNameTargets = [] } = option
  if (option.state === state) return
  option.state = state
  const named = [without(refName, 'Option'), without(refName, 'Opts'), without(refName, 'Option', 'Opts')]
  refreshConditions(services, [...concerned, ...named, ...[refNameTargets].flat()])
}

function refreshConditions({ backendSvc, evalSvc }: Services, names: string[]): void {
  for (const name of new Set(names)) {
    const target = backendSvc.getCircuit(name)
    if (isRecord(target) && target.condition) evalSvc.circuitStateConditional(target)
  }
}
