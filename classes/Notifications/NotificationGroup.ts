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

  /** Adds one that was made elsewhere, unless the name is taken. */
  addNotification(name: string, notification: Notification): void {
    if (this.notificationExists(name)) console.error('Notification already exists', name)
    else this.notifications[name] = notification
  }

  /** Changes what is given. One that it does not have is only made if that is asked for. */
  updateNotification(name: string, change: NotificationInit, addIfAbsent = false): void {
    if (this.notificationExists(name)) this.notifications[name].update(change)
    else if (addIfAbsent) this.createAndAddNotification(name, change)
    else console.error('Unable to update', name)
  }

  getNotification(name: string): Notification | null {
    if (this.notificationExists(name)) return this.notifications[name]
    console.error('Unable to find notification', name)
    return null
  }

  notificationExists(name: string): boolean {
    return name in this.notifications
  }

  deleteNotification(names: string[]): void {
    for (const name of names) delete this.notifications[name]
  }
}
