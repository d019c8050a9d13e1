/** A dot that is lit while something is on. */
export function Lamp({ isOn }: { isOn: boolean }) {
  return <i class={isOn ? 'dot good' : 'dot off'} role="img" aria-label={isOn ? 'On' : 'Off'} />
}
