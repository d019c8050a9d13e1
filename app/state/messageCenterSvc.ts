import { Service } from '../core/Service'

/** Faults and warnings for the owner. So far there are none. */
export class MessageCenterSvc extends Service {
  present = true
  errorCount = 0
  currentHighestWarningIcon: 'good' | 'caution' | 'warning' = 'good'
}
