import type { CommandList } from '../../common/can'
import { Radio, type RadioCommands } from './Radio'

/** A key of a Rero remote. */
export interface ReroControl {
  title: string
  command?: CommandList
  hide?: boolean
  /** An input is active. */
  state?: boolean
}

export type ReroControls = Record<string, ReroControl | undefined>

/** The keys of a Rero remote, in groups. */
export interface ReroCommands extends RadioCommands {
  powerControls?: ReroControls
  volumeControls?: ReroControls
  numPad?: ReroControls
  dPadCommands?: ReroControls
  dPadControls?: ReroControls
  inputControls?: ReroControls
  mediaControls?: ReroControls
}

/** A Rero AV system. */
export class ReroRadio extends Radio<ReroCommands> {
  /** What the configuration says of the input that the system reports under a number. */
  getStatus(number: string): unknown {
    return this.statuses.circuits?.[number]?.state
  }

  getNaviStatus(title: string): void {
    markNavigation(this.commands.inputControls, title)
  }

  setStatus(key: string, isActive: boolean): void {
    const input = this.commands.inputControls?.[key]
    if (input) input.state = isActive
  }
}

/** Marks whether navigation is the input that was chosen: the system reports the others, but not this one. */
export function markNavigation(inputs: ReroControls = {}, title: string): void {
  const isChosen = title.toLowerCase() === 'navi'
  for (const input of Object.values(inputs)) if (input && isChosen) input.state = false
  if (inputs.navi) inputs.navi.state = isChosen
}
