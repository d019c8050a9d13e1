import type { ComponentChildren } from 'preact'

/** Why something was not taken or not done: `<Refusal>{pinError && 'Pins did not match'}</Refusal>`. Nothing without a reason. */
export function Refusal({ children }: { children: ComponentChildren }) {
  if (!children) return null
  // A screen reader tells every new reason, but a countdown only once.
  const reason = typeof children === 'string' ? children.split(/\d/)[0] : undefined
  return (
    <p key={reason} class="warning" role="alert" aria-relevant={reason === undefined ? undefined : 'additions'}>
      {children}
    </p>
  )
}
