import type { Circuit } from '../../common/circuit'
import { messageOf } from '../../common/errors'
import type { ConfigLoaderSvc } from './configLoaderSvc'

/** Whether the coach has a circuit at all. One whose condition cannot be read is left out. */
export function coachHas(loader: ConfigLoaderSvc, circuit: Circuit, table: string): boolean {
  const { conditional } = circuit
  if (conditional === undefined || conditional === null || conditional === '') return true
  try {
    return Boolean(loader.services.evalSvc.eval(conditional))
  } catch (error) {
    loader.reportCircuit(circuit, table, `Its condition cannot be read: ${messageOf(error)}`, 10)
    return false
  }
}
