import { vi } from 'vitest'
import { type CircuitTouchOptions, circuitTouch, type Touches } from '../app/core/gestures'
import type { Services } from '../app/services'

/** As much of an element as a touch needs. */
export class TestElement extends EventTarget {
  isConnected = true
  ownerDocument = Object.assign(new EventTarget(), {
    elementFromPoint: (x: number, y: number) => (Math.max(Math.abs(x - 100), Math.abs(y - 100)) <= 50 ? this : null),
  })
  readonly classes = new Set<string>()
  classList = { toggle: (name: string, is: boolean) => (is ? this.classes.add(name) : this.classes.delete(name)) }
  /** On the page, the lowest first. */
  dialogs: TestElement[] = []
  querySelectorAll = () => this.dialogs
  contains = (element: unknown) => element === this
  matches = () => false
  getBoundingClientRect = () => ({ left: 50, right: 150, top: 50, bottom: 150 })
}

/** A page that touches fall on, with the operation that tells its gestures that elements came or went. */
export function touchPage({ gestures }: Pick<Services, 'gestures'>) {
  const page = new TestElement()
  let pageChanged = () => {}
  vi.stubGlobal(
    'MutationObserver',
    class {
      constructor(changed: () => void) {
        pageChanged = changed
      }
      observe() {}
    },
  )
  gestures.attach(page as unknown as HTMLElement)
  return { page, pageChanged: () => pageChanged() }
}

const touchEvent = (type: string) =>
  Object.assign(new Event(type), { changedTouches: [{ identifier: 0, pageX: 0, pageY: 0 }] }) as unknown as TouchEvent

/** Puts a finger on the key of a circuit, on a page that has no other. */
export function press(panel: Services, refName: string, options?: CircuitTouchOptions) {
  return touchKey(
    panel,
    circuitTouch(panel.RootState.circuits[refName], event => panel.dgnSvc.configCan(refName, event), options),
  )
}

/** The same for whatever a key does. A finger that comes down later is a second one, while this one stays. */
export function touchKey(panel: Services, key: Touches) {
  const { page, pageChanged } = touchPage(panel)
  const element = new TestElement()
  const down = touchEvent('touchstart')
  Object.defineProperties(down, { target: { value: element }, currentTarget: { value: element, configurable: true } })
  key.onTouchStart(down)
  page.dispatchEvent(down)
  return {
    lift: () => void element.dispatchEvent(touchEvent('touchend')),
    /** The system takes the touch away. */
    cancel: () => void element.dispatchEvent(touchEvent('touchcancel')),
    /** The key leaves the page. */
    loseKey() {
      element.isConnected = false
      pageChanged()
    },
  }
}
