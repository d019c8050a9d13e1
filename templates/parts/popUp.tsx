import type { ComponentChildren } from 'preact'

interface Box {
  /** What the owner is warned of, in a word. */
  title?: ComponentChildren
  children: ComponentChildren
}

/** A box over everything else, which waits for an answer: its last line is a `keyRow`. */
export function PopUp({ title, children }: Box) {
  return (
    <div class="popUp" role="dialog" aria-modal="true">
      <div class="messageBox">
        {title && <b class="warning">{title}</b>}
        {children}
      </div>
    </div>
  )
}
