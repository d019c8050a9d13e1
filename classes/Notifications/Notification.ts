import type { PushRule } from './PushNotificationFile'

/** What a notification is made of. Texts that are missing or empty are not shown. */
export interface NotificationInit {
  title?: string
  /** 0 says that all is well, 1 is a caution, anything else a warning. */
  level?: number
  /** A picture in place of that of the level. */
  iconOverRide?: string | null
  /** What is the matter; may hold line breaks, bold and italic parts. */
  message?: string | null
  /** The same in a few words. */
  marquee?: string | null
  /** What the owner can do about it. */
  remedy?: string | null
  /** It is raised from the start, unless this is false. */
  messageCenterDisplay?: boolean
  /** The owner gets it on the phone, unless this is false. */
  pushNotification?: boolean
  pushReminderTimeMin?: number
  /** How the module finds out by itself. */
  pushNotifications?: PushRule[]
}

const DAY = 24 * 60

/** One thing that the panel can tell the owner: a fault, something to see to, or that all is well. */
export class Notification {
  title: string | undefined
  level: number | undefined
  icon = iconOf()
  message: string | null = null
  marquee: string | null = null
  remedy: string | null = null
  /** Since when it is so; undefined while it is not. */
  raisedAt: Date | undefined
  /** The owner wants to see it while it is so. */
  showInMessageCenter = true
  /** The owner wants it on the phone, and again after so many minutes. */
  pushNotification = true
  pushReminderTimeMin = DAY
  readonly pushNotifications: PushRule[]

  constructor(
    readonly refName: string,
    { pushNotifications = [], messageCenterDisplay = true, ...init }: NotificationInit,
  ) {
    this.pushNotifications = [...pushNotifications]
    this.update({ ...init, messageCenterDisplay })
  }

  /** Takes what is given. A text that is empty leaves the one that it has. */
  update(change: Omit<NotificationInit, 'pushNotifications'>): void {
    const { level = this.level } = change
    if (change.iconOverRide) this.icon = change.iconOverRide
    else if (level !== this.level) this.icon = iconOf(level)
    this.level = level
    this.title = change.title || this.title
    this.message = change.message || this.message
    this.marquee = change.marquee || this.marquee
    this.remedy = change.remedy || this.remedy
    this.pushNotification = change.pushNotification ?? this.pushNotification
    this.pushReminderTimeMin = change.pushReminderTimeMin || this.pushReminderTimeMin
    if (change.messageCenterDisplay !== undefined) this.setMessageCenter(change.messageCenterDisplay)
  }

  /** Raises or releases it. */
  setMessageCenter(raised: boolean): void {
    this.raisedAt = raised ? (this.raisedAt ?? new Date()) : undefined
  }

  /** It is in the message center now. */
  get messageCenterDisplay(): boolean {
    return this.raisedAt !== undefined && this.showInMessageCenter
  }

  // The rules by which the module finds out by itself

  get pushNotificationAvailable(): boolean {
    return this.pushNotifications.length > 0
  }

  addPushNotification(rule: PushRule): void {
    this.pushNotifications.push(rule)
  }

  removePushNotificationByIndex(index: number): void {
    if (index in this.pushNotifications) this.pushNotifications.splice(index, 1)
    else console.warn(`${this.refName} has no push rule ${index}`)
  }

  clearPushNotifications(): void {
    this.pushNotifications.length = 0
  }
}

/** The words "caution" and "warning" in the path are what the message center ranks by. */
function iconOf(level = 2): string {
  return `img/fonts/${['allClear', 'caution'][level] ?? 'warning'}_ico.svg`
}
