import { AquaGo } from '../../../classes/Heaters/AquaGo'
import type { CanData } from '../../../common/can'
import type { Circuit, Condition, ConfigRecord } from '../../../common/circuit'
import { registry } from '../../../common/records'
import { Service } from '../../core/Service'
import { addTankWarnings, warnOfLevel } from './tankWarnings'

/** The tanks that a status can tell of, by its instance. */
const tankNames = ['fresh', 'black', 'grey', 'lpg']

/** The tanks, and the AquaGo water heater. So far it only warns of the tanks, and keeps what the configuration says. */
export class TankSvc extends Service {
  /** The coach has an AquaGo water heater. */
  aquaGo = false
  aquaGoNoAntiFreeze = false
  aquaGoHeater: AquaGo | undefined
  /** The tanks by name. One whose `disable` holds is not shown. */
  tanks: Record<string, { disable?: Condition; title?: string; present?: boolean }> = {}
  /** The buttons beside the tanks on the home screen. */
  tankManagement: Record<string, Circuit> = {}
  /** The dump valves by tank. */
  dumps: { tankDumps: Record<string, ConfigRecord> } = { tankDumps: {} }
  /** The home screen shows tanks. */
  tanksExist = false
  tankSensor: 'pads' | 'seelevel' | 'sondrel' = 'pads'

  override forgetCoach(): void {
    this.aquaGoHeater = undefined
    this.tanks = {}
    this.tankManagement = registry()
    this.dumps = { tankDumps: registry() }
  }

  /** The water heater has spoken lately, for the expressions of configurations. */
  get aquaGoActiveLight(): boolean {
    return this.aquaGoHeater?.isHeard === true
  }

  /** Builds the tanks of a configuration. */
  processTanks(tanks: ConfigRecord = {}): void {
    addTankWarnings(this.services, Object.keys(tanks))
  }

  /** Byte 1 is the level, of which the tank has as many as byte 2 says. */
  TANK_STATUS([instance, level, resolution]: CanData): void {
    const tank = tankNames[instance]
    if (tank && resolution && level <= resolution) warnOfLevel(this.services, tank, (100 * level) / resolution)
  }

  /** Whether a tank may be shown, by its name. */
  checkTankDisable(tank: string): boolean {
    return !this.services.evalSvc.eval(this.tanks[tank]?.disable)
  }

  /** Whether the burner of the hydronic heater has a key. */
  showDiesel(): boolean {
    const { RootState, dgnSvc } = this.services
    const { diesel } = RootState.circuits
    return dgnSvc.checkCircuit('diesel') && (dgnSvc.checkCircuit('tankPump') || Boolean(diesel?.noTankPump))
  }

  populateAquaGo(): void {
    const { SocketSvc, coachTimers, hvacSvc } = this.services
    this.aquaGoHeater = new AquaGo(hvacSvc, SocketSvc.sendCAN.bind(SocketSvc), coachTimers)
  }
}
