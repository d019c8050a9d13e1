/*
 * Ties the names of makes to their classes, one table for each kind of device, so that a name from
 * outside picks what gets constructed. The constructor types are the contract between a table and
 * the code that builds from it: a class with other required arguments doesn't compile as an entry.
 * `PowerSvc` also gets a field for each key of `batterySystems`, at first an empty object, and
 * `initializeBatterySystem` later puts the instance there as `house`. A key added to that table
 * must therefore not be the name of something else in `PowerSvc`.
 */
import { AcPowerMonitor } from '../../../classes/Power/AcPowerMonitor'
import type { ChargeReadings } from '../../../classes/Power/BatteryMonitor'
import { Calmetra } from '../../../classes/Power/Calmetra'
import type { ChassisBridge } from '../../../classes/Power/ChassisBridge'
import { Cotek } from '../../../classes/Power/Cotek'
import { fsiSolarController } from '../../../classes/Power/fsiSolarController'
import { GoPowerController } from '../../../classes/Power/GoPowerController'
import { GoPowerInverter } from '../../../classes/Power/GoPowerInverter'
import { GoPowerShunt } from '../../../classes/Power/GoPowerShunt'
import type { Inverter } from '../../../classes/Power/Inverter'
import { JaboniSolarController } from '../../../classes/Power/JaboniSolarController'
import { Magnum } from '../../../classes/Power/Magnum'
import { MidCity } from '../../../classes/Power/MidCity'
import type { ChassisBridgeSettings, DcPower } from '../../../classes/Power/Power'
import type { PowerMeans } from '../../../classes/Power/PowerMeans'
import { ProgressiveDynamics } from '../../../classes/Power/ProgressiveDynamics'
import { Quenzabar } from '../../../classes/Power/Quenzabar'
import { Relion } from '../../../classes/Power/Relion'
import { Renogy } from '../../../classes/Power/Renogy'
import type { SolarController } from '../../../classes/Power/SolarController'
import type { TransferSwitch } from '../../../classes/Power/TransferSwitch'
import { Ts40350 } from '../../../classes/Power/Ts40350'
import { Ts40450 } from '../../../classes/Power/Ts40450'
import { Volta } from '../../../classes/Power/Volta'
import { Xantrex, Xantrex3000 } from '../../../classes/Power/Xantrex'
import { XantrexBattery } from '../../../classes/Power/XantrexBattery'

/*
 * The makes that a configuration, or a variable of the coach, can name. A new one is a class and a line here.
 */

/** Any other name makes a plain `Inverter`. */
export const inverters: Record<string, new (means: PowerMeans) => Inverter> = {
  cotek: Cotek,
  goPower: GoPowerInverter,
  magnum: Magnum,
  progressiveDynamics: ProgressiveDynamics,
  xantrex: Xantrex,
  xantrex3000: Xantrex3000,
}

/**
 * Number keys become strings, so the names to look up are "40350" and "40450"; `populatePower`
 * falls back on one of these two when the configuration names no switch.
 */
export const transferSwitches: Record<string, new () => TransferSwitch> = {
  40350: Ts40350,
  40450: Ts40450,
  acPowerMonitor: AcPowerMonitor,
}

/**
 * The settings are optional here, so a class that insists on them doesn't fit.
 */
export const chassisBridges: Record<string, new (options?: ChassisBridgeSettings) => ChassisBridge> = {
  midCity: MidCity,
}

/** By their names in small letters: a configuration may write them with any capitals. */
export const solarControllers = {
  fsi: fsiSolarController,
  gopower: GoPowerController,
  jaboni: JaboniSolarController,
} satisfies Record<string, SolarMake>
/**
 * A class may take fewer arguments than these, but can't insist on the last two.
 */
export type SolarMake = new (
  means: PowerMeans,
  number: number,
  controllerType?: number,
  dynamicInstance?: boolean,
) => SolarController

/**
 * `initializeBatterySystem` adds the number of packs only after construction, so a constructor
 * can't count on it.
 */
export type BatterySystem = new (means: PowerMeans, dcPower: DcPower) => ChargeReadings

/** A battery system is the `house` of what `powerSvc` has under the same name: "powerSvc.renogy.house.stateOfCharge". */
export const batterySystems = {
  calmetra: Calmetra,
  goPowerShunt: GoPowerShunt,
  quenzabar: Quenzabar,
  relion: Relion,
  renogy: Renogy,
  volta: Volta,
  xantrexBattery: XantrexBattery,
} satisfies Record<string, BatterySystem>
