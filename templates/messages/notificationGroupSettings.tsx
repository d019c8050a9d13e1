/*
 * Lets the owner switch a whole group of notifications, or single ones in it, on and off for the
 * message center and for push messages. The group comes from the message center service, where the
 * list of groups stores it before changing the screen. The switches keep no state of their own:
 * they draw what the group and notification hold, and a touch goes back to the service to toggle
 * it.
 */
import { upperFirst } from '../../app/core/filters'
import { touch } from '../../app/core/gestures'
import type { Notification } from '../../classes/Notifications/Notification'
import type { NotificationGroup } from '../../classes/Notifications/NotificationGroup'
import { Icon } from '../parts/icon'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'
import { NotificationSettings } from './notificationSettings'

/** Where the owner gets the notifications of one group: all of them, and each by itself. */
export function NotificationGroupSettings() {
  const { RootState, messageCenterSvc } = useServices()
  const { currentNotificationGroup: group } = messageCenterSvc
  // With no group chosen there is nothing to edit, so the list of groups is shown in its place;
  // from there a group can be picked.
  if (!group) return <NotificationSettings />
  return (
    <SettingsPage icon="img/vardane/messages.svg" title={`Notification Settings: ${group.groupTitle}`}>
      <div class="row">
        Message Center
        <Switch
          of="All"
          place="messages"
          isOn={group.showInMessageCenter}
          flip={() => messageCenterSvc.toggleGroup(group, 'showInMessageCenter')}
        />
      </div>
      <div class="row">
        Push Notifications
        <Switch
          of="All"
          place="phone"
          isOn={group.sendPushNotifications}
          flip={() => messageCenterSvc.toggleGroup(group, 'sendPushNotifications')}
        />
      </div>
      {Object.values(group.notifications).map(notification => (
        <Line key={notification.refName} group={group} notification={notification} />
      ))}
      <div class="keyRow">
        <button class="bttn" {...touch(() => RootState.changeScreen('notificationSettings', 'footer'))}>
          Back
        </button>
        <button class="bttn" {...touch(() => RootState.changeScreen('home', 'footer'))}>
          Save Changes
        </button>
      </div>
    </SettingsPage>
  )
}

/** Its switches rest while those of the group are off. */
function Line({ group, notification }: { group: NotificationGroup; notification: Notification }) {
  const { messageCenterSvc } = useServices()
  const { marquee, title, showInMessageCenter, pushNotification } = notification
  // The fallback skips only null and undefined, so an empty marquee would still win over the
  // title.
  const name = upperFirst(marquee ?? title ?? '')
  // Takes the setting first and gives back the handler, so that nothing toggles while the line is
  // being drawn. The handler is passed on only if the group's own switch is on. For example, with
  // the group's showInMessageCenter false and the notification's true, the switch is drawn as off
  // and gets false for flip; the notification's value itself is not touched by this.
  const flip = (setting: 'showInMessageCenter' | 'pushNotification') => () =>
    messageCenterSvc.toggleNotification(group, notification, setting)
  return (
    <div class="row">
      {name}
      <div class="keyRow">
        <Switch
          of={name}
          place="messages"
          isOn={group.showInMessageCenter && showInMessageCenter}
          flip={group.showInMessageCenter && flip('showInMessageCenter')}
        />
        <Switch
          of={name}
          place="phone"
          isOn={group.sendPushNotifications && pushNotification}
          flip={group.sendPushNotifications && flip('pushNotification')}
        />
      </div>
    </div>
  )
}

interface Switched {
  /** What it lets through. */
  of: string
  place: 'messages' | 'phone'
  isOn: boolean
  /**
   * False makes the switch rest: it is then marked as disabled and gets no touch handlers at all.
   */
  flip: (() => void) | false
}

function Switch({ of, place, isOn, flip }: Switched) {
  return (
    <button
      class={isOn ? 'bttn activeBttn' : 'bttn'}
      aria-label={`${of}: ${place}`}
      aria-pressed={isOn}
      aria-disabled={!flip}
      {...(flip && touch(flip))}
    >
      <Icon path={`img/vardane/${place}.svg`} />
    </button>
  )
}
