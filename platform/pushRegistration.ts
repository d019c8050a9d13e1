/*
 * Asks for permission and gives the device's push token, or undefined when permission is refused.
 */
import { PushNotifications } from '@capacitor/push-notifications'

export async function registerForPush(): Promise<string | undefined> {
  const { receive } = await PushNotifications.requestPermissions()
  if (receive !== 'granted') return undefined
  return new Promise((resolve, reject) => {
    // Both listeners come before `register`, so that no answer is missed.
    PushNotifications.addListener('registration', ({ value }) => resolve(value))
    PushNotifications.addListener('registrationError', ({ error }) => reject(error))
    PushNotifications.register().catch(reject)
  })
}
