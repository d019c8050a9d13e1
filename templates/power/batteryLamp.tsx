interface Battery {
  hasFault: boolean
  /** Something is known of it. */
  isHeard?: boolean
}

/** Whether a battery is well. */
export function BatteryLamp({ hasFault, isHeard = true }: Battery) {
  if (hasFault) return <i class="dot warning flashit" role="img" aria-label="Fault" />
  return <i class={isHeard ? 'dot good' : 'dot off'} />
}
