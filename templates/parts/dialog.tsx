import type { DialogHTMLAttributes } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'

/**
 * Lies over the whole panel, whose keys are dead meanwhile; only its own close it. The focus begins on the first of them,
 * which is to be the one that changes nothing, or with `autofocus` on the dialog itself.
 */
export function Dialog(attributes: DialogHTMLAttributes) {
  const dialog = useRef<HTMLDialogElement>(null)
  // After every redraw: one that lies below another waits until that has gone, and in an old browser Escape closes it.
  useLayoutEffect(() => open(dialog.current))
  // Gives the focus back.
  useLayoutEffect(() => () => dialog.current?.close(), [])
  return <dialog {...attributes} ref={dialog} closedby="none" />
}

/** The browser puts on top what opens last, but what lies on top here is what comes last on the page. */
function open(dialog: HTMLDialogElement | null): void {
  const top = [...document.querySelectorAll('dialog')].at(-1)
  if (!dialog || dialog !== top || dialog.open) return
  dialog.showModal()
  // The browser would begin with a text that can be scrolled.
  const first = dialog.autofocus ? dialog : dialog.querySelector('button')
  first?.focus()
}
