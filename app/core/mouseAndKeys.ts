/** Makes the mouse one more finger: what it does while its main button is down reaches the page as touch events. */
export function followMouse(root: HTMLElement): void {
  let target: EventTarget | null = null

  root.addEventListener('pointerdown', event => {
    if (event.pointerType !== 'mouse' || event.button !== 0) return
    target = event.target
    pretend('touchstart', target, event)
  })

  const follow = (event: PointerEvent) => {
    if (event.pointerType !== 'mouse' || !target) return
    const isDown = (event.buttons & 1) === 1
    pretend(event.type === 'pointercancel' ? 'touchcancel' : isDown ? 'touchmove' : 'touchend', target, event)
    if (!isDown) target = null
  }
  for (const type of ['pointermove', 'pointerup', 'pointercancel'] as const) {
    root.ownerDocument.addEventListener(type, follow)
  }
  // An icon that the mouse starts to drag would end the touch.
  root.addEventListener('dragstart', event => event.preventDefault())
}

/**
 * Enter and Space are one more finger on the key that has the focus: they may hold it, and it ends when the focus leaves. Held
 * down in a form, Enter must not send that again and again.
 */
export function followKeys(root: HTMLElement): void {
  let held: Element | undefined
  const isTouch = ({ key, target }: KeyboardEvent) =>
    (key === 'Enter' || key === ' ') && target instanceof HTMLButtonElement && !target.disabled

  root.addEventListener('keydown', event => {
    if (event.repeat && event.key === 'Enter' && !(event.target instanceof HTMLTextAreaElement)) event.preventDefault()
    if (!isTouch(event)) return
    // No click follows, which would count as one more tap.
    event.preventDefault()
    if (event.repeat || held) return
    held = event.target as Element
    pretend('touchstart', held)
  })

  const end = (type: 'touchend' | 'touchcancel') => {
    const target = held
    held = undefined
    if (target) pretend(type, target)
  }
  root.addEventListener('keyup', event => {
    if (isTouch(event)) event.preventDefault()
    if (event.key === 'Enter' || event.key === ' ') end('touchend')
  })
  root.addEventListener('focusout', () => end('touchcancel'))
}

/** A click that no pointer has made is a tap: it comes from a screen reader, or from the Enter key in a form. */
export function followClicks(root: HTMLElement): void {
  root.addEventListener('click', event => {
    if (event.detail > 0) return
    event.preventDefault()
    pretend('touchstart', event.target, event)
    pretend('touchend', event.target, event)
  })
}

/** Tells the page of a finger that is not there. */
function pretend(type: string, target: EventTarget | null, place: Partial<MouseEvent> = {}): void {
  const { pageX = 0, pageY = 0, clientX = 0, clientY = 0 } = place
  const finger = { identifier: -1, target, pageX, pageY, clientX, clientY }
  const touches = type === 'touchstart' || type === 'touchmove' ? [finger] : []
  const event = new Event(type, { bubbles: true, cancelable: true })
  target?.dispatchEvent(Object.assign(event, { touches, targetTouches: touches, changedTouches: [finger] }))
}
