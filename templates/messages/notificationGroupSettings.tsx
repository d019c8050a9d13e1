import { release, touch } from '../../app/core/gestures'
import type { Notification } from '../../classes/Notifications/Notification'
import type { NotificationGroup } from '../../classes/Notifications/NotificationGroup'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'
import { NotificationSettings } from './notificationSettings'

/** Where the owner gets the notifications of one group: all of them, and each by itself. */
export function NotificationGroupSettings() {
  const { RootState, messageCenterSvc } = useServices()
  const { currentNotificationGroup: group } = messageCenterSvc
  if (!group) return <NotificationSettings />
  return (
    <div class="contentArea">
      <section class="contentBox">
        <header>
          <Icon path="img/diagnostics/info.svg" />
          Notification Settings: {group.groupTitle}
        </header>
        <div class="row">
          Message Center
          <Switch
            place="messages"
            isOn={group.showInMessageCenter}
            flip={() => messageCenterSvc.toggleGroup(group, 'showInMessageCenter')}
          />
        </div>
        <div class="row">
          Push Notifications
          <Switch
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
      </section>
    </div>
  )
}

/** Its switches rest while those of the group are off. */
function Line({ group, notification }: { group: NotificationGroup; notification: Notification }) {
  const { messageCenterSvc } = useServices()
  const { marquee, title, showInMessageCenter, pushNotification } = notification
  const flip = (name: 'showInMessageCenter' | 'pushNotification') => () =>
    messageCenterSvc.toggleNotification(group, notification, name)
  return (
    <div class="row">
      {marquee ?? title}
      <div class="keyRow">
        <Switch
          place="messages"
          isOn={group.showInMessageCenter && showInMessageCenter}
          flip={group.showInMessageCenter && flip('showInMessageCenter')}
        />
        <Switch
          place="phone"
          isOn={group.sendPushNotifications && pushNotification}
          flip={group.sendPushNotifications && flip('pushNotification')}
        />
      </div>
    </div>
  )
}

interface Switched {
  place: 'messages' | 'phone'
  isOn: boolean
  flip: (() => void) | false
}

function Switch({ place, isOn, flip }: Switched) {
  return (
    <button
      class={isOn ? 'bttn activeBttn' : 'bttn'}
      aria-label={place}
      aria-pressed={isOn}
      aria-disabled={!flip}
      {...(flip && release(flip))}
    >
      <Icon path={`img/vardane/${place}.svg`} />
    </button>
  )
}
