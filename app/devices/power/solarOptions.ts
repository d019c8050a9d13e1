import type { SolarController } from '../../../classes/Power/SolarController'
import type { CvCircuit } from '../../../common/circuit'
import type { PowerSvc } from './powerSvc'
import { showSolarCharger, solarMake } from './solar'

/** A variable that says how many solar chargers there are, and of which makes. */
export interface SolarVariable extends CvCircuit {
  /** "index", or else an option of the coach has chosen the makes. */
  processMethod?: string
  /** How many there are, or "can" if the value tells that. */
  index?: number | 'can'
  /** The makes by the number of the charger, "goPower" for one. The first place is for none. */
  solarInstances?: string[]
  /** The option that tells how many there are, where it chooses the makes. */
  targetRefName?: string
}

/** Builds the chargers that are new. Those that the coach has already keep what they have told. */
export function chooseSolarChargers(powerSvc: PowerSvc, variable: SolarVariable, value: number): void {
  const { services, solarControlArray, solarChargers } = powerSvc
  const { currentState, index, processMethod = '', solarInstances = [], targetRefName } = variable
  if (solarChargers.length === value + 1) return
  if (processMethod === 'index') {
    const last = index === 'can' ? value : Number(index)
    replaceChargers(powerSvc, last, (charger, i) => charger ?? powerSvc.getNewSolarCharger(solarInstances[i], i))
  } else if (processMethod.toLowerCase().includes('solarcontrolnumber') && solarControlArray) {
    const option = services.RootState.circuits[targetRefName ?? 'solarcontrolnumber']
    const last = currentState === false ? -1 : (option?.canState ?? -1)
    replaceChargers(powerSvc, last, (charger, i) => {
      const make = solarControlArray[i]
      const Make = solarMake(make)
      return Make && charger instanceof Make ? charger : powerSvc.getNewSolarCharger(make, i)
    })
  }
}

function replaceChargers(
  powerSvc: PowerSvc,
  last: number,
  choose: (charger: SolarController | undefined, i: number) => SolarController | undefined,
): void {
  powerSvc.solarChargers = Array.from({ length: last + 1 }, (_, i) => choose(powerSvc.solarChargers[i], i))
  showSolarCharger(powerSvc)
  powerSvc.services.backendSvc.populateHomeScreen()
}
