/*
 * Creates the Lithionics systems that the configuration names, keeps them under those names and
 * later shows or hides one by the same name.
 */
import { Lithionics } from '../../../classes/Power/Lithionics'
import type { LithionicsSettings } from '../../../classes/Power/Power'
import { entryOf } from '../../state/fields'
import type { PowerSvc } from './powerSvc'

/** What a configuration may call the systems of Lithionics; their DC instances are 1 to 4. */
const names = ['bms', 'bms2', 'bms3', 'bms4']

export const lithionics = {
  initializeLithionics(this: PowerSvc, devices: Record<string, LithionicsSettings> = {}): void {
    for (const [name, settings] of Object.entries(devices)) {
      // "bms3" is at index 2 and gets instance 3. An unknown name gives -1 + 1 = 0, which is falsy
      // and leads to the warning.
      const instance = names.indexOf(name) + 1
      if (instance) this.lithionics[name] = new Lithionics(instance, settings, this.means)
      else console.warn(`Device not integrated ${name}`)
    }
  },

  updateLithionicsDevices(this: PowerSvc, isShown: boolean, name: string): void {
    const device = entryOf(this.lithionics, name)
    if (device) device.hide = !isShown
  },
}
