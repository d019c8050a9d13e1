import type { CanData } from '../../../common/can'
import type { Circuit, Condition, ConfigRecord } from '../../../common/circuit'
import { Service } from '../../core/Service'

/** The tanks. So far it keeps only what the receive router needs. */
export class TankSvc extends Service {
  /** The coach has an AquaGo water heater. */
  aquaGo = false
  aquaGoNoAntiFreeze = false
  /** By name; a tank whose `disable` holds is not shown. */
  tanks: Record<string, { disable?: Condition }> = {}
  /** The buttons beside the tanks on the home screen. */
  tankManagement: Record<string, Circuit> = {}
  /** The dump valves by tank. */
  dumps: { tankDumps: Record<string, ConfigRecord> } = { tankDumps: {} }
  /** The home screen shows tanks. */
  tanksExist = false
  tankSensor: 'pads' | 'seelevel' | 'sondrel' = 'pads'

  /** Builds the tanks of a configuration. */
  processTanks(_tanks: ConfigRecord | undefined): void {}
  /** Files the circuit of a dump valve with its tank. */
  processTankDumps(_circuit: Circuit): void {}
  /** Takes what one of the module's own outputs does with a dump valve. */
  P8TankDumpStatus(_circuit: Circuit, _data: CanData, _opens: boolean, _closes: boolean): void {}
  /** Builds the AquaGo water heater. */
  populateAquaGo(): void {}
}
