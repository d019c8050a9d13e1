import { Capacitor } from '@capacitor/core'

export function openSite(address: string): void {
  // An iPhone opens no window once a question has been answered first. What isn't the app's goes to the browser anyway.
  if (Capacitor.isNativePlatform()) location.href = address
  else window.open(address, '_blank', 'noopener')
}
