import { ACLoadClass } from '../../classes/Power/ACLoadClass'
import type { Circuit } from '../../common/circuit'
import { isRecord } from '../../common/records'
import { coachHas } from './coachHas'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { severities } from './findings'

/** Lists a load on the page of the energy management, unless it has a place of its own there. */
export function addEmsLoad(loader: ConfigLoaderSvc, load: ACLoadClass): void {
  const { backendSvc, powerSvc } = loader.services
  if (!powerSvc.getEmsStatuses(load)) return
  if (load.dynamicName) backendSvc.dynamicEmsLoadNames = true
  if (load.name.toLowerCase() === 'inactive') {
    loader.reportCircuit(load, String(load.type), 'There are inactive circuits', 2, severities.slight)
  } else {
    powerSvc.emsLoads.push(load)
  }
}

/** Some loads hang on one dimmer output, which then tells of them all. */
export function addDimmedLoads(loader: ConfigLoaderSvc, circuit: Circuit): void {
  const loads = circuit.emsLoads as Record<string, Circuit>
  for (const [key, record] of Object.entries(loads)) {
    const load = isRecord(record) ? new ACLoadClass(record) : undefined
    if (load && coachHas(loader, load, 'dcDim')) {
      loads[key] = load
      addEmsLoad(loader, load)
    } else {
      delete loads[key]
    }
  }
}
