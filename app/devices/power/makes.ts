import { AcPowerMonitor } from '../../../classes/Power/AcPowerMonitor'
import { Cotek } from '../../../classes/Power/Cotek'
import { GoPowerInverter } from '../../../classes/Power/GoPowerInverter'
import type { Inverter } from '../../../classes/Power/Inverter'
import { Magnum } from '../../../classes/Power/Magnum'
import type { DcPower } from '../../../classes/Power/Power'
import type { PowerMeans } from '../../../classes/Power/PowerMeans'
import { ProgressiveDynamics } from '../../../classes/Power/ProgressiveDynamics'
import type { TransferSwitch } from '../../../classes/Power/TransferSwitch'
import { Ts40350 } from '../../../classes/Power/Ts40350'
import { Ts40450 } from '../../../classes/Power/Ts40450'
import { Xantrex, Xantrex3000 } from '../../../classes/Power/Xantrex'

/*
 * The makes that a configuration, or a variable of the coach, can name. A new one is a class and a line here.
 */

/** Any other is an `Inverter`. */
export const inverters: Record<string, new (means: PowerMeans) => Inverter> = {
  cotek: Cotek,
  goPower: GoPowerInverter,
  magnum: Magnum,
  progressiveDynamics: ProgressiveDynamics,
  xantrex: Xantrex,
  xantrex3000: Xantrex3000,
}

export const transferSwitches: Record<string, new () => TransferSwitch> = {
  40350: Ts40350,
  40450: Ts40450,
  acPowerMonitor: AcPowerMonitor,
}

export type BatterySystem = new (dcPower: DcPower, means: PowerMeans) => object

/** Each is the `house` of what `powerSvc` has under the same name: "powerSvc.renogy.house.stateOfCharge". */
export const batterySystems = {} satisfies Record<string, BatterySystem>

/** The class under a name that was configured. */
export function makeOf<Make>(makes: Record<string, Make>, name: string): Make | undefined {
  return Object.hasOwn(makes, name) ? makes[name] : undefined
}
