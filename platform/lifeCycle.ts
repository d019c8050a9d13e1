import { App } from '@capacitor/app'
import { Listeners } from '../common/Listeners'
import type { LifeCycle } from './Platform'

/** Reports "ready" in the next turn of the event loop, when the services have been created and listen. */
export function openLifeCycle(): LifeCycle {
  const listeners = new Listeners()
  let ready = false

  setTimeout(() => {
    ready = true
    listeners.raise('ready')
  })
  App.addListener('appStateChange', ({ isActive }) => listeners.raise(isActive ? 'resume' : 'pause'))
  // Android's back key puts the app away as its home key does, which ends whatever still moves.
  App.addListener('backButton', () => App.minimizeApp())

  return {
    on(event, handler) {
      if (event === 'ready' && ready) handler()
      else listeners.on(event, handler)
    },
    isActive: async () => (await App.getState()).isActive,
  }
}
