/*
 * Checks how a Notification merges changes into itself and keeps its push rules, and how a
 * NotificationGroup stores notifications by name. Updates carry only the fields to change, and a
 * group passes them on to the notification of that name.
 */
import { expect, test } from 'vitest'
import { Notification } from '../../classes/Notifications/Notification'
import { NotificationGroup } from '../../classes/Notifications/NotificationGroup'
import type { PushRule } from '../../classes/Notifications/PushNotificationFile'

const [caution, warning] = ['img/fonts/caution_ico.svg', 'img/fonts/warning_ico.svg']

test('a change takes the place of what it names, switches and the level 0 included', () => {
  const notification = new Notification('lowHouse', { title: 'House is low', level: 1, remedy: 'Charge it.' })
  expect(notification).toMatchObject({ icon: caution, messageCenterDisplay: true, pushReminderTimeMin: 1440 })
  // False has to be applied like any other value; a merge that tested for truth would leave both
  // switches on.
  notification.update({ level: 2, remedy: '', pushNotification: false, messageCenterDisplay: false })
  expect(notification).toMatchObject({
    title: 'House is low',
    remedy: 'Charge it.',
    icon: warning,
    pushNotification: false,
    messageCenterDisplay: false,
  })
  notification.update({ iconOverRide: 'img/battery.svg' })
  // The icon normally follows the level, but an override outlasts a later change to level 2. Level
  // 0 shows the all-clear icon in spite of it.
  notification.update({ level: 2 })
  expect(notification.icon).toBe('img/battery.svg')
  notification.update({ level: 0 })
  expect(notification.icon).toBe('img/fonts/allClear_ico.svg')
})

test('push rules come and go, and a place that has none changes nothing', () => {
  const rules = [1, 2, 3].map(ID => ({ ID }) as PushRule)
  const notification = new Notification('lowHouse', { pushNotifications: rules.slice(0, 2) })
  notification.addPushNotification(rules[2])
  notification.removePushNotificationByIndex(0)
  // After the first removal two rules are left, at 0 and 1. Neither -1 nor 2 is a place among
  // them; a bare splice would take -1 for the last rule and remove it.
  notification.removePushNotificationByIndex(-1)
  notification.removePushNotificationByIndex(2)
  expect(notification.pushNotifications).toEqual([rules[1], rules[2]])
  notification.clearPushNotifications()
  expect([notification.pushNotificationAvailable, rules.length]).toEqual([false, 3])
})

test('a group changes only what it has, unless it is told to add it', () => {
  const group = new NotificationGroup('batteries', {})
  group.updateNotification('lowHouse', { title: 'House is low' })
  expect([group.notificationExists('lowHouse'), group.getNotification('lowHouse')]).toEqual([false, null])
  // The third argument allows the group to create what it lacks. Without it, the call above
  // changed nothing and raised no error.
  group.updateNotification('lowHouse', { title: 'House is low' }, true)
  group.updateNotification('lowHouse', { title: 'House is empty' })
  // Adding under a name that is taken does not replace the notification, so its title stays as
  // last updated.
  group.addNotification('lowHouse', new Notification('lowHouse', { title: 'Other' }))
  expect(group.getNotification('lowHouse')?.title).toBe('House is empty')
})
