import { vi } from 'vitest'
import { type CircuitTouchOptions, circuitTouch } from '../app/core/gestures'
import type { Services } from '../app/services'

/** As much of an element as a touch needs. */
class TestElement extends EventTarget {
  isConnected = true
  ownerDocument = new EventTarget()
  querySelectorAll = () => []
}

const touchEvent = (type: string) =>
  Object.assign(new Event(type), { changedTouches: [{ identifier: 0, pageX: 0, pageY: 0 }] }) as unknown as TouchEvent

/** Puts a finger on the key of a circuit, on a page that has no other. */
export function press({ gestures, dgnSvc }: Services, refName: string, options?: CircuitTouchOptions) {
  vi.stubGlobal(
    'MutationObserver',
    class {
      observe() {}
    },
  )
  const [page, key] = [new TestElement(), new TestElement()]
  gestures.attach(page as unknown as HTMLElement)
  const down = touchEvent('touchstart')
  Object.defineProperties(down, { target: { value: key }, currentTarget: { value: key, configurable: true } })
  circuitTouch(event => dgnSvc.configCan(refName, event), options).onTouchStart(down)
  page.dispatchEvent(down)
  return { lift: () => void key.dispatchEvent(touchEvent('touchend')) }
}
