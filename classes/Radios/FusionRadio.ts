import type { CircuitSection, RadioCommands } from '../../common/circuit'

/** The Fusion radio. So far it keeps only what the configuration says. */
export class FusionRadio {
  constructor(
    readonly commands: RadioCommands,
    readonly statuses: CircuitSection | undefined,
    public shownVolumeZones: string[] = ['zone1'],
  ) {}
}
