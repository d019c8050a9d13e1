import type { CircuitSection } from '../../common/circuit'

/** In ms: for so long the module may hold back a status that has not changed. */
export const HELD_BACK = 60_000

/** What the configuration says of a radio: its commands by name, and whatever else its make has. */
export interface RadioCommands {
  /** The CAN identifier of the radio's commands. */
  volumeDgn?: string
  [name: string]: unknown
}

/** A radio whose commands are configured. */
export class Radio<Commands extends RadioCommands = RadioCommands> {
  constructor(
    readonly commands: Commands,
    readonly statuses: Partial<CircuitSection> = {},
  ) {}

  getCommand(name: string): unknown {
    return this.commands[name]
  }
}
