import { DGN } from './DGN'
import { fromVolts, NONE } from './units'

/** What a make of inverters does in its own way. */
interface Make {
  /** The text in which it names itself. Panels know the firmware by its place there. */
  product?: string
  /** It is off until somebody switches it on. */
  startsOff?: boolean
  /** What its charger measures on a line without power. */
  idleVolts?: number
  /** The message that tells its faults. */
  report?: number
  /** What else it says, by message. */
  own?: [dgn: number, dataOf: (instance: number) => number[]][]
}

/** Restarts after an overload, makes no sound, switches fast. From 12.5 V of the battery on it starts again. */
const xantrex: Make['own'] = [
  [DGN.PROPRIETARY_STATUS, instance => [instance << 4, NONE, 0b1100_0100]],
  [DGN.INVERTER_CONFIGURATION_STATUS_3, instance => [instance, NONE, NONE, NONE, ...fromVolts(12.5)]],
]

/** By the type in the configuration. Any other make does only what all do. */
export const inverterMakes: Record<string, Make | undefined> = {
  goPower: { product: 'Inverter charger 1.23', idleVolts: 1 },
  magnum: {
    product: 'Inverter charger, bridge 1.05',
    report: DGN.PROPRIETARY_STATUS,
    // The number of its model, and its firmware in tenths
    own: [[DGN.POWER_STATUS_REPORT, instance => [instance << 4, 20, 31]]],
  },
  progressiveDynamics: { product: 'Inverter charger, converter v2.14' },
  xantrex: { startsOff: true, own: xantrex },
  xantrex3000: { own: xantrex },
}
