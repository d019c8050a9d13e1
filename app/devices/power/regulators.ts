import { Raza } from '../../../classes/Power/Raza'
import { Wakespeed } from '../../../classes/Power/Wakespeed'
import type { PowerSvc } from './powerSvc'

/** The regulator of the alternator, which charges the house battery while the engine runs. */
export const regulators = {
  initializeBatteryRegulator(this: PowerSvc, type: string): void {
    const { means, power } = this
    const name = type.toLowerCase()
    const regulator = name === 'ws500' ? 'wakespeed500' : name
    if (!['wakespeed500', 'raza', 'none'].includes(regulator)) {
      console.warn(`No regulator defined for: ${type}`)
      return
    }
    // A variable that says the same again, perhaps by the other name, takes no readings away.
    if (this.regulator() && regulator === power.dcPower?.batteryRegulator) return
    if (regulator === 'wakespeed500') this.wakespeed.ws500 = new Wakespeed(means)
    if (regulator === 'raza') this.raza = new Raza(means.units)
    if (power.dcPower) power.dcPower.batteryRegulator = regulator
  },

  regulator(this: PowerSvc): Wakespeed | Raza | undefined {
    const { batteryRegulator } = this.power.dcPower ?? {}
    if (batteryRegulator === 'wakespeed500') return this.wakespeed.ws500
    return batteryRegulator === 'raza' ? this.raza : undefined
  },

  /** Has a Raza switch its generator mode on or off; unless given, over. */
  razaGenToggle(this: PowerSvc, isOn?: boolean): void {
    const { raza, services } = this
    const mode = (isOn ?? !raza?.generatorMode) ? 0x31 : 0x30
    services.SocketSvc.delayedCAN(['0x19EFFF00', 0x2a, 0x06, 0x47, mode, 0xff, 0xff, 0xff, 0xc7])
  },
}
