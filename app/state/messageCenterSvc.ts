import type { CoachConfig } from '../config/CoachConfig'
import { Service } from '../core/Service'

/** Faults and warnings for the owner. So far there are none. */
export class MessageCenterSvc extends Service {
  present = true
  errorCount = 0
  currentHighestWarningIcon: 'good' | 'caution' | 'warning' = 'good'
  readonly icons = {
    good: 'img/fonts/allClear_ico.svg',
    caution: 'img/fonts/caution_ico.svg',
    warning: 'img/fonts/warning_ico.svg',
  }

  /** The picture of the way to the module. */
  getConnectionImg(): string {
    const { SocketSvc } = this.services
    const { transport } = SocketSvc.getServerConnectionStatus()
    if (transport === 'ethernet' || transport === 'wifi') return `img/connection/${transport}.svg`
    return SocketSvc.activeSocket() === 'remote' ? 'img/connection/cloud.svg' : 'img/connection/cloudOff.svg'
  }

  /** Starts anew with the notifications that every coach has. */
  initializeListOfNotifications(): void {}
  /** Adds the messages of a configuration. */
  processConfigMessages(_messages: NonNullable<CoachConfig['messageCenter']>): void {}
  /** Removes notifications by name. */
  processMessageCenterDeletions(_names: string[]): void {}
}
