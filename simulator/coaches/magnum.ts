/*
 * Describes a coach with a Magnum inverter, by configuration alone and without families. The
 * battery types are keys with empty objects, so a new type is added as another key.
 */
import type { CoachFile } from '../coach/CoachFile'

export default {
  about: 'Has a Magnum inverter behind a bridge, and asks before its charger is switched off.',
  configuration: {
    power: {
      chargerWarning: true,
      chargerWarningMessage: 'Without the charger the house battery runs down.',
      acPower: {
        inverter: { type: 'magnum', bridgeState: true, leg1: { chargeStatus: 'Enabled' } },
        batteryTypes: { Flooded: {}, Gel: {}, AGM: {}, Lithium: {} },
      },
    },
    DGN: { status: { INVERTER_DC_STATUS: 'FEE8', MAGNUM_PROPRIETARY_DGN: 'EF00' } },
  },
} satisfies CoachFile
