/*
 * Creates the chassis bridge that the configuration names, and puts its options with the DC power,
 * where its page finds whether to hide.
 */
import type { ChassisBridgeSettings } from '../../../classes/Power/Power'
import { fieldOf } from '../../../common/records'
import { chassisBridges } from './makes'
import type { PowerSvc } from './powerSvc'

export const chassisBridge = {
  /** Without a bridge, its page is hidden. */
  initializeChassisBridge(this: PowerSvc, type = 'none', options: ChassisBridgeSettings = {}): void {
    const { dcPower } = this.power
    const Bridge = fieldOf(chassisBridges, type)
    if (Bridge) this.chassisBridge = new Bridge(options)
    else if (type !== 'none') console.warn(`No Chassis Bridge Implemented for: ${type}`)
    const hideBridge = !Bridge || options.hideBridge === true
    // The worked-out `hideBridge` comes after the options and wins: an unknown type hides the page
    // even if they say false.
    if (dcPower) dcPower.chassis = { ...dcPower.chassis, chassisBridge: { ...options, type, hideBridge } }
  },
}
