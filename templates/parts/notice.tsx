import type { ComponentChildren } from 'preact'

interface Text {
  children: ComponentChildren
  /** Whether it holds now. Where that may change, its place is kept, so that no key below moves under a finger. */
  isShown?: boolean
}

/** What is to be known of the keys below. */
export function Notice({ children, isShown = true }: Text) {
  return (
    <div class="notice" role="status">
      <div class={isShown ? undefined : 'unseen'}>{children}</div>
    </div>
  )
}
