import type { Circuit } from '../../config/CoachConfig'
import { Service } from '../../core/Service'

/** The vent fans. So far it keeps only the fans that a configuration names. */
export class VentFanSvc extends Service {
  fans: Record<string, Circuit> = {}
}
