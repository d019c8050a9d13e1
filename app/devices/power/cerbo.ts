/*
 * Builds the devices behind a Victron Cerbo from the configuration and hands out those on view.
 * Initializing fills the shared record `this.cerbo`, updating flips the hide flag of one device in
 * it, and the three lists leave out what is hidden. An empty list matters to a caller: the list of
 * inverters falls back to the coach's own inverter then.
 */
import { CerboBms } from '../../../classes/Power/CerboBms'
import { CerboInverter } from '../../../classes/Power/CerboInverter'
import { CerboSolar } from '../../../classes/Power/CerboSolar'
import type { CerboSettings } from '../../../classes/Power/Power'
import type { PowerMeans } from '../../../classes/Power/PowerMeans'
import { fieldOf } from '../../../common/records'
import type { PowerSvc } from './powerSvc'

export interface Cerbo {
  solar?: CerboSolar
  bms?: CerboBms
  bms2?: CerboBms
  inverter?: CerboInverter
  inverter2?: CerboInverter
}

/**
 * Gives a record with just one place filled, so that merging it leaves the other devices as they
 * are.
 */
type Build = (refName: string, settings: CerboSettings, means: PowerMeans) => Cerbo

const inverter: Build = (...given) => ({ inverter: new CerboInverter(...given) })
const inverter2: Build = (...given) => ({ inverter2: new CerboInverter(...given) })

/** By what a configuration calls them. */
const makes: Record<string, Build> = {
  solar: (_, settings) => ({ solar: new CerboSolar(settings) }),
  bms: (_, settings, means) => ({ bms: new CerboBms(1, settings, means) }),
  bms2: (_, settings, means) => ({ bms2: new CerboBms(2, settings, means) }),
  inverter,
  invertAlt: inverter,
  charger: inverter,
  ic: inverter,
  inverter2,
  invertAlt2: inverter2,
  charger2: inverter2,
  ic2: inverter2,
}

/** What hangs on a Victron Cerbo. While a device is on view, it reads the messages that the coach's others read otherwise. */
export const cerbo = {
  initializeCerbo(this: PowerSvc, devices: Record<string, CerboSettings> = {}): void {
    for (const [refName, settings] of Object.entries(devices)) {
      const build = fieldOf(makes, refName)
      // The place may differ from the configured name: "charger2" lands in `inverter2`. Two names
      // for one place, such as "charger" and "ic", leave the device of the later entry.
      if (build) Object.assign(this.cerbo, build(refName, settings, this.means))
      else console.warn(`Device not integrated ${refName}`)
    }
  },

  updateCerboDevices(this: PowerSvc, isShown: boolean, name: string): void {
    // Goes by the place, not by the configured name: "inverter" finds a device that was configured
    // as "ic". A place that isn't filled changes nothing.
    const device = Object.entries(this.cerbo).find(([place]) => place === name)?.[1]
    if (device) device.hide = !isShown
  },

  cerboInverters(this: PowerSvc): CerboInverter[] {
    return onView(this.cerbo.inverter, this.cerbo.inverter2)
  },

  cerboMonitors(this: PowerSvc): CerboBms[] {
    return onView(this.cerbo.bms, this.cerbo.bms2)
  },

  cerboSolar(this: PowerSvc): CerboSolar[] {
    return onView(this.cerbo.solar)
  },
}

/** The second one counts only beside the first. */
function onView<Device extends { hide: boolean }>(first?: Device, second?: Device): Device[] {
  if (!first || first.hide) return []
  return second && !second.hide ? [first, second] : [first]
}
