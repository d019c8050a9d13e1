import type { Notification, NotificationInit } from '../../classes/Notifications/Notification'
import { NotificationGroup, type NotificationGroupInit } from '../../classes/Notifications/NotificationGroup'
import { PushNotificationFile } from '../../classes/Notifications/PushNotificationFile'
import { registry } from '../../common/records'
import { addOperations, type Joined, serviceWith } from '../core/Service'
import { type ConfiguredMessage, configuredMessages } from './configuredMessages'
import { notificationSwitches, type Switched, storedSwitches } from './notificationSwitches'

type StandardNotifications = Record<string, { notifications: Record<string, NotificationInit> }>

/** From the worst on. */
const levels = ['warning', 'caution', 'good'] as const

export interface ShownMessage {
  group: NotificationGroup
  notification: Notification
  level: (typeof levels)[number]
}

const operations = [configuredMessages, notificationSwitches] as const
export interface MessageCenterSvc extends Joined<typeof operations> {}

class CoachState {
  /** What this coach can tell its owner: every group by its name. */
  notificationGroupList: Record<string, NotificationGroup> = registry()
  /** What is in the message center now, the worst first, and of one level the newest. */
  shown: ShownMessage[] = []
  errorCount = 0
  currentHighestWarningIcon: ShownMessage['level'] = 'good'
  /** The group whose switches are on view. */
  currentNotificationGroup: NotificationGroup | undefined
  /** The banner and the footer have the key of the message center. */
  present = true
  /** The messages that the configuration adds, by their keys. */
  additionalMessages: Record<string, ConfiguredMessage> = registry()
  /** The notifications that this coach does without. */
  readonly removedNotifications = new Set<string>()
}

/**
 * Faults and warnings for the owner.
 *
 * A device adds a group and its notifications once, and then raises and releases them by their names.
 */
export class MessageCenterSvc extends serviceWith(CoachState) {
  readonly icons = {
    good: 'img/fonts/allClear_ico.svg',
    caution: 'img/fonts/caution_ico.svg',
    warning: 'img/fonts/warning_ico.svg',
  }
  /** Low voltages of the batteries are told. Nothing switches that on yet. */
  showChassisError = false
  readonly recheck = this.services.coachTimers.create()
  /** What the owner has switched on or off. */
  switched: Switched = storedSwitches(this.services.platform.storage)
  /** Notifications that every coach may need, ready to be copied. */
  #standard: Promise<StandardNotifications> = Promise.resolve({})
  readonly #pushRules = new PushNotificationFile()

  /** 1, or -1 if there is a group of this name, which then stays as it is. */
  addNotificationGroup(
    name: string,
    { notifications = {}, ...init }: NotificationGroupInit & { notifications?: Record<string, NotificationInit> },
  ): 1 | -1 {
    if (this.notificationGroupList[name]) {
      console.warn(`Did not add ${name} it already existed.`)
      return -1
    }
    const group = new NotificationGroup(name, init)
    this.notificationGroupList[name] = Object.assign(group, this.switched[name])
    for (const [of, init] of Object.entries(notifications)) this.addNotification(name, of, init)
    return 1
  }

  /** 1, also if the group has such a notification, which then stays as it is; -1 if there is no such group. */
  addNotification(groupName: string, name: string, init: NotificationInit | undefined): 1 | -1 {
    const group = this.notificationGroupList[groupName]
    if (!group) {
      console.error('Group does not exist', groupName, name)
      return -1
    }
    if (!init || this.removedNotifications.has(name)) return 1
    Object.assign(group.createAndAddNotification(name, init), this.switched[`${groupName}/${name}`])
    this.updateErrorCount()
    return 1
  }

  /** Reads the notifications of app/json/standardNotifications.json. */
  initializeListOfNotifications(): void {
    this.#standard = this.#readStandard(this.#standard)
  }

  async #readStandard(before: Promise<StandardNotifications>): Promise<StandardNotifications> {
    try {
      return (await this.services.platform.dataFile('standardNotifications.json')) as StandardNotifications
    } catch {
      console.warn('Failed to get default Notifications')
      return before
    }
  }

  /** Copies a standard notification into a group, as soon as they have been read. */
  async addNotificationFromDefault(standardGroup: string, standardName: string, group: string, name: string) {
    const standard = await this.#standard
    if (standard[standardGroup]) this.addNotification(group, name, standard[standardGroup].notifications[standardName])
    else console.error('group not found', standardGroup, standardName)
  }

  /** Tells the owner of something. Without such a notification, or while it is raised already, nothing happens. */
  readonly raiseError = (group: string, name: string): void => this.#setRaised(group, name, true)

  /** Takes back what `raiseError` told. */
  readonly releaseError = (group: string, name: string): void => this.#setRaised(group, name, false)

  #setRaised(group: string, name: string, raised: boolean): void {
    const notification = this.notificationGroupList[group]?.notifications[name]
    if (!notification || (notification.raisedAt !== undefined) === raised) return
    notification.setMessageCenter(raised)
    this.updateErrorCount()
  }

  /** Finds out anew what is shown. */
  updateErrorCount(): void {
    this.shown = Object.values(this.notificationGroupList)
      .filter(group => group.showInMessageCenter)
      .flatMap(group => Object.values(group.notifications).map(notification => ({ group, notification })))
      .filter(({ notification }) => notification.messageCenterDisplay)
      .map(message => ({ ...message, level: levelOf(message.notification) }))
      .sort((one, other) => levels.indexOf(one.level) - levels.indexOf(other.level) || timeOf(other) - timeOf(one))
    this.errorCount = this.shown.length
    this.currentHighestWarningIcon = this.shown[0]?.level ?? 'good'
  }

  /** Gathers the rules by which the module could find out by itself what is wrong. So far they are not sent to it. */
  createPushNotificationList(): void {
    this.#pushRules.createNotificationList(this.notificationGroupList)
  }

  /** The picture of the way to the module. */
  getConnectionImg(): string {
    const { SocketSvc } = this.services
    const { transport } = SocketSvc.getServerConnectionStatus()
    if (transport === 'ethernet' || transport === 'wifi') return `img/connection/${transport}.svg`
    return SocketSvc.activeSocket() === 'remote' ? 'img/connection/cloud.svg' : 'img/connection/cloudOff.svg'
  }
}

addOperations(MessageCenterSvc, operations)

/** Read from the icon, so that a picture of its own gives a notification its level too. */
function levelOf({ icon }: Notification): ShownMessage['level'] {
  return levels.find(level => icon.includes(level)) ?? 'good'
}

const timeOf = ({ notification }: ShownMessage) => Number(notification.raisedAt)
