import { Service } from '../../core/Service'

/** The leveling system. */
export class LevelingSvc extends Service {}
