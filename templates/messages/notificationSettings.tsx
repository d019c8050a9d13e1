/*
 * Lists the groups of notifications with a summary of where each one arrives, and opens the page
 * of the group that is touched. The chosen group is handed over through the message center
 * service, not through the screen change.
 */
import { touch } from '../../app/core/gestures'
import type { NotificationGroup } from '../../classes/Notifications/NotificationGroup'
import { EntryRow } from '../parts/entryRow'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'

/** Every group of notifications, and where the owner gets them. */
export function NotificationSettings() {
  const { RootState, messageCenterSvc } = useServices()
  const open = (group: NotificationGroup) => {
    // Set before the screen changes, because the group page reads it when drawn and falls back to
    // this list if it is missing.
    messageCenterSvc.currentNotificationGroup = group
    RootState.changeScreen('notificationGroupSettings', 'footer')
  }
  return (
    <SettingsPage icon="img/vardane/messages.svg" title="Notification Settings">
      {Object.values(messageCenterSvc.notificationGroupList).map(group => (
        <EntryRow
          key={group.groupName}
          label={group.groupTitle}
          value={placesOf(group)}
          {...touch(() => open(group))}
        />
      ))}
      <div class="keyRow">
        <button class="bttn" {...touch(() => RootState.changeScreen('home', 'footer'))}>
          Back
        </button>
        <button class="bttn" {...touch(() => messageCenterSvc.createPushNotificationList())}>
          Save Changes
        </button>
      </div>
    </SettingsPage>
  )
}

function placesOf({ showInMessageCenter, sendPushNotifications }: NotificationGroup): string {
  // Switched-off places become false and are filtered out. Both on gives "Messages, Phone", only
  // the second gives "Phone", and neither leaves an empty string, which turns into "Off".
  return [showInMessageCenter && 'Messages', sendPushNotifications && 'Phone'].filter(Boolean).join(', ') || 'Off'
}
