import type { CircuitSection, RadioCommands } from '../../common/circuit'

/** The Rero radio. So far it keeps only what the configuration says. */
export class ReroRadio {
  constructor(
    readonly commands: RadioCommands,
    readonly statuses: CircuitSection | undefined,
  ) {}
}
