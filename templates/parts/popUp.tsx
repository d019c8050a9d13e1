import type { ComponentChildren } from 'preact'
import { useId } from 'preact/hooks'
import { Dialog } from './dialog'

interface Box {
  /** What the owner is warned of, in a word. */
  title?: ComponentChildren
  /** What it is called, where it has no title. */
  name?: string
  children: ComponentChildren
}

/**
 * A box over everything else, which waits for an answer. Its last line is a `keyRow`, and that begins with the answer that
 * changes nothing.
 */
export function PopUp({ title, name, children }: Box) {
  const id = useId()
  return (
    <Dialog class="popUp" aria-label={name} aria-labelledby={title ? id : undefined}>
      <div class="messageBox">
        {title && (
          <h2 id={id} class="warning warningMessage">
            {title}
          </h2>
        )}
        {children}
      </div>
    </Dialog>
  )
}
