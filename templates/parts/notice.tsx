import type { ComponentChildren } from 'preact'

/** What is to be known of the keys below. Its place is kept while there is nothing, so that no key moves under a finger. */
export function Notice({ children }: { children: ComponentChildren }) {
  return (
    <div class="notice" role="status">
      <div>{children}</div>
    </div>
  )
}
