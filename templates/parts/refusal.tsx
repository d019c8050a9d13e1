import type { ComponentChildren } from 'preact'

/** Why something was not taken or not done: `<Refusal>{pinError && 'Pins did not match'}</Refusal>`. Nothing without a reason. */
export function Refusal({ children }: { children: ComponentChildren }) {
  if (!children) return null
  return (
    <p class="warning" role="alert">
      {children}
    </p>
  )
}
