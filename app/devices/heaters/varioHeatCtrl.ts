import type { VarioHeat } from '../../../classes/Heaters/VarioHeat'
import { HeaterCtrl } from './HeaterCtrl'

type Energy = 'GAS' | 'ELECTRIC'

/** What a touch on the key of an energy makes of the selected mode. */
const after: Record<string, Record<Energy, string>> = {
  OFF: { GAS: 'GAS', ELECTRIC: 'ELECTRIC' },
  GAS: { GAS: 'OFF', ELECTRIC: 'BOTH' },
  ELECTRIC: { GAS: 'BOTH', ELECTRIC: 'OFF' },
  BOTH: { GAS: 'ELECTRIC', ELECTRIC: 'GAS' },
}

export class VarioHeatCtrl extends HeaterCtrl {
  get heater(): VarioHeat | undefined {
    return this.services.hvacSvc.varioHeat
  }

  /** That of the room which the heater follows, if it follows one. */
  override getCurrentSetPoint(): number {
    const { synced, room = '' } = this.heater ?? {}
    const followed = synced && this.services.hvacSvc.climateZones[room]?.statuses.tempSetPoint
    return Number(followed) || super.getCurrentSetPoint()
  }

  uses(energy: Energy): boolean {
    return [energy, 'BOTH'].includes(this.selectedOperatingMode)
  }

  toggle(energy: Energy): void {
    // A heater that doesn't say what it uses must not be stuck with that.
    const next = after[this.selectedOperatingMode] ?? after.OFF
    this.updateSelectedOperatingMode(next[energy])
  }
}
