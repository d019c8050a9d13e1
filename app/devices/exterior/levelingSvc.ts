import type { ConfigRecord } from '../../../common/circuit'
import { Service } from '../../core/Service'

/** The leveling system. */
export class LevelingSvc extends Service {
  /** Builds the leveling system of a configuration. */
  initializeLeveling(_leveling: ConfigRecord): void {}
}
