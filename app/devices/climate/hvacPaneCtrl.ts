import { addOperations, type Joined, Service } from '../../core/Service'
import { engineHeat } from '../heaters/engineHeat'
import { fanKeys } from './fanKeys'
import { homeThermostats } from './homeThermostats'
import { modeKeys } from './modeKeys'
import { utilityKeys } from './utilityKeys'
import { zoneReadings } from './zoneReadings'

const operations = [engineHeat, fanKeys, homeThermostats, modeKeys, utilityKeys, zoneReadings] as const
export interface HvacPaneCtrl extends Joined<typeof operations> {}

/** The climate as its owner has it at hand, on the climate screen and on the home screen. */
export class HvacPaneCtrl extends Service {
  /** The key for it was touched a moment ago. */
  fakeSyncingSpin = false
  readonly #syncing = this.services.timers.create()

  /** Whether a room can give its settings to others. */
  hasSync(room: string): boolean {
    const { climateZones, hvacButtons } = this.services.hvacSvc
    const { hvacRoomsToSync = [], hvacHPRoomsToSync = [], hvacAHRoomsToSync = [] } = climateZones[room] ?? {}
    const others = [...hvacRoomsToSync, ...hvacHPRoomsToSync, ...hvacAHRoomsToSync]
    return others.some(other => hvacButtons?.includes(other))
  }

  syncHvacZones(room: string): void {
    this.fakeSyncingSpin = true
    this.#syncing.after(1500, () => {
      this.fakeSyncingSpin = false
    })
    this.services.hvacSvc.syncHvacZones(room)
  }

  /** Takes the climate back from the schedule of the coach. */
  enterManualMode(): void {
    this.services.dgnSvc.canHandler([
      'can,0x19FED900,0xFF,0x81,0x9C,0x0F,0x00,0x00,0xD1,0xFF',
      'can,0x19FED900,0xFF,0x81,0x9C,0x0F,0xFF,0xFF,0xD3,0xFF',
    ])
  }
}

addOperations(HvacPaneCtrl, operations)
