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
  readonly title: string | undefined
  readonly icon: string
  readonly message: string | null
  readonly marquee: string | null
  readonly remedy: string | null
  /** Since when it is so; undefined while it is not. */
  raisedAt: Date | undefined
  /** The owner wants to see it while it is so. */
  showInMessageCenter = true
  /** The owner wants it on the phone, and again after so many minutes. */
  pushNotification: boolean
  readonly pushReminderTimeMin: number
  readonly pushNotifications: PushRule[]

  constructor(
    readonly refName: string,
    init: NotificationInit,
  ) {
    this.title = init.title
    this.icon = init.iconOverRide || iconOf(init.level)
    this.message = init.message || null
    this.marquee = init.marquee || null
    this.remedy = init.remedy || null
    this.raisedAt = (init.messageCenterDisplay ?? true) ? new Date() : undefined
    this.pushNotification = init.pushNotification ?? true
    this.pushReminderTimeMin = init.pushReminderTimeMin || DAY
    this.pushNotifications = [...(init.pushNotifications ?? [])]
  }

  /** It is in the message center now. */
  get messageCenterDisplay(): boolean {
    return this.raisedAt !== undefined && this.showInMessageCenter
  }
}

/** The words "caution" and "warning" in the path are what the message center ranks by. */
function iconOf(level = 2): string {
  return `img/fonts/${['allClear', 'caution'][level] ?? 'warning'}_ico.svg`
}
