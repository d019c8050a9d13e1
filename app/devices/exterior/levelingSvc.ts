import type { ConfigRecord } from '../../../common/circuit'
import { Service } from '../../core/Service'

/** The leveling system. */
export class LevelingSvc extends Service {
  /** Builds the leveling system of a configuration. */
  initializeLeveling(_leveling: ConfigRecord): void {}
  /** Takes whether the park brake is set. */
  setParkBreak(_set: boolean): void {}
}
