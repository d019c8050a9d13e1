import type { DialogHTMLAttributes } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'

/**
 * Lies over the whole panel, whose keys are dead meanwhile. The focus begins on its first key, which is to be the one that
 * changes nothing; only its keys close it.
 */
export function Dialog(attributes: DialogHTMLAttributes) {
  const dialog = useRef<HTMLDialogElement>(null)
  // After every redraw: one that lies below another waits until that has gone.
  useLayoutEffect(() => open(dialog.current))
  // Gives the focus back.
  useLayoutEffect(() => () => dialog.current?.close(), [])
  // Escape closes it, whatever the page says.
  return <dialog {...attributes} ref={dialog} onClose={({ currentTarget }) => open(currentTarget)} />
}

/** The browser puts on top what opens last, but what lies on top here is what comes last on the page. */
function open(dialog: HTMLDialogElement | null): void {
  const top = [...document.querySelectorAll('dialog')].at(-1)
  if (!dialog || dialog !== top || dialog.open) return
  dialog.showModal()
  // A long text, which can be scrolled, would get it.
  dialog.querySelector<HTMLElement>('button, input')?.focus()
}
