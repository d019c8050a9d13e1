import type { Choices } from '../../common/Choices'
import type { CanCommand, CommandList } from '../../common/can'
import type { Units } from '../../common/HvacUtilities'
import type { Timer, Timers } from '../../common/timers'
import type { NotificationInit } from '../Notifications/Notification'
import type { NotificationGroupInit } from '../Notifications/NotificationGroup'

/** What the devices of the coach's power take of the panel. */
export interface PowerMeans {
  /** Sends at once. */
  sendCAN(command: CanCommand): void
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
  /** Runs `action` once a device has been silent for so many ms. While there is no link, that doesn't count. */
  awaitSilence(timer: Timer, ms: number, action: () => void): void
  choices: Choices
  /** Whether a charger is on and gets AC power. */
  isChargerACValid(): boolean
}
