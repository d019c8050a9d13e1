import type { Choices } from '../../common/Choices'
import type { Bus, CommandList } from '../../common/can'
import type { Units } from '../../common/HvacUtilities'
import type { Timers } from '../../common/timers'
import type { NotificationInit } from '../Notifications/Notification'
import type { NotificationGroupInit } from '../Notifications/NotificationGroup'

/** What the devices of the coach's power take of the panel. */
export interface PowerMeans extends Bus {
  /** Sends commands of the configuration. */
  canHandler(commands: CommandList): void
  messageCenter: {
    addNotificationGroup(name: string, init: NotificationGroupInit): void
    addNotification(group: string, name: string, init: NotificationInit): void
    raiseError(group: string, name: string): void
    releaseError(group: string, name: string): void
    /** The low voltage of a battery is told. */
    showChassisError: boolean
  }
  /** The owner's unit of temperature. */
  units: Units
  /** Timers that end with the coach. */
  timers: Timers
  choices: Choices
  /** Whether a charger is on and gets AC power. */
  isChargerACValid(): boolean
}
