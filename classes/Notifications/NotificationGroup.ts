import { registry } from '../../common/records'
import { Notification, type NotificationInit } from './Notification'

export interface NotificationGroupInit {
  /** Its name, unless it has a title. */
  groupTitle?: string
  showInMessageCenter?: boolean
  sendPushNotifications?: boolean
}

/** What one system of the coach can tell the owner. Each of the two switches holds for all of it. */
export class NotificationGroup {
  readonly groupTitle: string
  showInMessageCenter: boolean
  sendPushNotifications: boolean
  readonly notifications: Record<string, Notification> = registry()

  constructor(
    readonly groupName: string,
    { groupTitle, showInMessageCenter = true, sendPushNotifications = true }: NotificationGroupInit,
  ) {
    this.groupTitle = groupTitle || groupName
    this.showInMessageCenter = showInMessageCenter
    this.sendPushNotifications = sendPushNotifications
  }

  /** The one that it has under this name stays as it is. */
  createAndAddNotification(name: string, init: NotificationInit): Notification {
    this.notifications[name] ??= new Notification(name, init)
    return this.notifications[name]
  }

  deleteNotification(names: string[]): void {
    for (const name of names) delete this.notifications[name]
  }
}
