import type { Circuit } from '../../common/circuit'
import { isRecord } from '../../common/records'
import type { Services } from '../services'

/** What stands between the names of an expression. */
const BETWEEN_NAMES = /::|&&|\|\||[=!]==?|[<>]=?|[()!\s]/

/** Lists a circuit with every circuit that its conditions name, so that a change of those evaluates them again. */
export function setupConditionTargets(services: Services, { condition = [], refName }: Circuit): void {
  for (const { conditional } of [condition].flat()) {
    if (!refName || typeof conditional !== 'string') continue
    for (const word of conditional.split(BETWEEN_NAMES)) {
      const named = word && circuitNamedBy(services, word)
      if (!named) continue
      named.refNameTargets ??= []
      if (!named.refNameTargets.includes(refName)) named.refNameTargets.push(refName)
    }
  }
}

/** The circuit of `$rootScope.circuits.frontAC.state`, the last one or two steps being fields of it. */
function circuitNamedBy({ backendSvc }: Services, word: string): Circuit | undefined {
  const steps = word.split('.')
  const paths = [0, 1, 2].map(fields => steps.slice(0, steps.length - fields).join('.'))
  const found = paths.map(path => path && backendSvc.getCircuit(path))
  return found.find(isCircuit)
}

function isCircuit(value: unknown): value is Circuit {
  return isRecord(value) && typeof value.refName === 'string'
}
