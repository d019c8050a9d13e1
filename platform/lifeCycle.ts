import { App } from '@capacitor/app'
import type { LifeCycle, LifeCycleEvent } from './Platform'

/** Reports "ready" as soon as those who opened the platform have done what they do at once. */
export function openLifeCycle(): LifeCycle {
  const handlers: Record<LifeCycleEvent, (() => void)[]> = { ready: [], pause: [], resume: [] }
  let ready = false

  const raise = (event: LifeCycleEvent) => {
    for (const handler of handlers[event]) handler()
  }

  setTimeout(() => {
    ready = true
    raise('ready')
  })
  App.addListener('appStateChange', ({ isActive }) => raise(isActive ? 'resume' : 'pause'))

  return {
    on(event, handler) {
      if (event === 'ready' && ready) handler()
      else handlers[event].push(handler)
    },
    isActive: async () => (await App.getState()).isActive,
  }
}
