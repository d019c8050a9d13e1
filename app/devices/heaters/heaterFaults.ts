import type { CanData } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'
import type { HvacSvc } from '../climate/hvacSvc'

/** The messages that name a circuit by its number, and the section of the configuration with their circuits. */
const sections: Record<string, string> = { AABB: 'AABB', E210: 'E210', FFB7: 'waterheaterStatus2' }

interface ColorIndicator extends Circuit {
  /** The refNames of the circuits that it colours. */
  systems?: string[]
}

/** What circuits tell of the hydronic and of the water heater. */
export const heaterFaults = {
  /** Colours circuits while an indicator is on. */
  ahIndicatorColor(this: HvacSvc, [, value]: CanData, refName: string): void {
    const { circuits } = this.services.RootState
    const { color: lit = 'rgba(0,255,0,1)', systems = [] }: Partial<ColorIndicator> = circuits[refName] ?? {}
    const color = value === 1 ? lit : 'rgba(0,0,0,1)'
    for (const name of systems) {
      const circuit = circuits[name]
      if (circuit) circuit.color = color
    }
  },

  /** Takes a fault that a circuit tells. */
  hvacWarning(this: HvacSvc, [number, value]: CanData, key: string): void {
    const { RootState, dgnSvc } = this.services
    const refName = dgnSvc.refNameAt(sections[key], number) ?? ''
    const circuit = RootState.circuits[refName]
    if (!circuit || !/fault/i.test(refName)) return
    const hasFault = isFault(circuit, key, value)
    circuit.state = hasFault
    if (/^waterheaterfault$/i.test(refName)) RootState.waterHeaterFault = hasFault
  },

  /** The burner does not do what its key says. */
  hvacWarningCheck(this: HvacSvc): boolean {
    const { RootState, dgnSvc } = this.services
    const { diesel: burner, faultDetectionAquaHot: detector } = RootState.circuits
    if (!burner || !detector || burner.showNoFault) return false
    const [isOn, isDetected] = [Boolean(burner.state), Boolean(detector.state)]
    // Coaches with options have a detector of another kind for each fuel.
    if (Object.keys(dgnSvc.disableOptions).length === 0) return isOn !== isDetected
    if (burner.name?.includes('Gas')) return isOn && isDetected
    return Boolean(burner.name?.includes('Diesel')) && isOn && !isDetected
  },
}

function isFault({ faultState }: Circuit, key: string, value: number): boolean {
  if (key === 'AABB') return value === 1
  return key === 'E210' && faultState === undefined ? value !== 1 : value === faultState
}
