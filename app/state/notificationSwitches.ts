import type { Notification } from '../../classes/Notifications/Notification'
import type { NotificationGroup } from '../../classes/Notifications/NotificationGroup'
import { isRecord, registry } from '../../common/records'
import type { KeyValueStore } from '../../platform/Platform'
import { storedJson } from '../core/stored'
import type { MessageCenterSvc } from './messageCenterSvc'

const STORED_AS = 'notificationSwitches'
const names = ['showInMessageCenter', 'sendPushNotifications', 'pushNotification'] as const

/** The switches that the owner has changed: those of a group by its name, those of a notification by "group/name". */
export type Switched = Record<string, { [name in (typeof names)[number]]?: boolean }>

export function storedSwitches(storage: KeyValueStore): Switched {
  return Object.assign(registry(), storedJson(storage, STORED_AS, isSwitched))
}

function isSwitched(value: unknown): value is Switched {
  const isSwitch = ([name, on]: [string, unknown]) => names.includes(name as never) && typeof on === 'boolean'
  return isRecord(value) && Object.values(value).every(of => isRecord(of) && Object.entries(of).every(isSwitch))
}

/** The owner's switches, which hold until they are changed again, whatever is raised and whichever coach is loaded. */
export const notificationSwitches = {
  toggleGroup(this: MessageCenterSvc, group: NotificationGroup, name: 'showInMessageCenter' | 'sendPushNotifications') {
    group[name] = !group[name]
    keep(this, group.groupName, { [name]: group[name] })
  },

  toggleNotification(
    this: MessageCenterSvc,
    group: NotificationGroup,
    notification: Notification,
    name: 'showInMessageCenter' | 'pushNotification',
  ) {
    notification[name] = !notification[name]
    keep(this, `${group.groupName}/${notification.refName}`, { [name]: notification[name] })
  },
}

function keep(center: MessageCenterSvc, of: string, change: Switched[string]): void {
  center.switched[of] = { ...center.switched[of], ...change }
  center.services.platform.storage.set(STORED_AS, JSON.stringify(center.switched))
  center.updateErrorCount()
}
