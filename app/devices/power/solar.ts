import { GoPowerController, type History, type Slot } from '../../../classes/Power/GoPowerController'
import type { SolarSettings } from '../../../classes/Power/Power'
import { meanOf, numbersIn, sumOf } from '../../../classes/Power/PowerBasics'
import { RatedSolarController } from '../../../classes/Power/RatedSolarController'
import type { SolarController } from '../../../classes/Power/SolarController'
import type { CanRxFrame } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'
import { fieldOf } from '../../../common/records'
import type { Reader } from '../../rvc/dispatchTable'
import { type SolarMake, solarControllers } from './makes'
import type { PowerSvc } from './powerSvc'
import { readersAmong } from './readers'

/** Messages that are known to be a charger's by where they come from, since their byte 0 may be something else. */
const byAddress = ['DEVICE_DATA', 'GENERIC_CONFIGURATION_STATUS', 'SOLAR_CONTROLLER_STATUS_4', 'SOLAR_TEMP_STATUS']

/** How many batteries Go Power! chargers can have together. */
const BATTERIES = 10

/** The solar chargers, who of them reads what, and what they give together. */
export const solar = {
  /** Where several lists name a charger of the same number, the last one counts. */
  initializeSolar(this: PowerSvc, settings: SolarSettings, sources: Record<string, Circuit> = {}): void {
    const {
      chargers,
      controllerType = [],
      dynamicSingleCharger,
      fsiChargers,
      goPowerChargers,
      jaboniChargers,
    } = settings
    for (const makes of [jaboniChargers, chargers, goPowerChargers, fsiChargers]) {
      for (const [number, make] of makes?.entries() ?? []) {
        const charger = this.getNewSolarCharger(make, number, controllerType[number], dynamicSingleCharger)
        if (charger) this.solarChargers[number] = charger
      }
    }
    this.solarDcSource = sources
    this.hideGoPower = settings.waitForOption ?? false
    showSolarCharger(this)
  },

  getNewSolarCharger(
    this: PowerSvc,
    make: string | undefined,
    number: number,
    controllerType?: number,
    dynamicInstance?: boolean,
  ): SolarController | undefined {
    const Make = solarMake(make)
    return Make && new Make(this.means, number, controllerType, dynamicInstance)
  },

  // Who reads what

  /** The chargers that read a message; the one behind a Victron Cerbo comes before all others. */
  solarReaders<Message extends string>(this: PowerSvc, message: Message, { SA, data }: CanRxFrame): Reader<Message>[] {
    const behindCerbo = readersAmong(this.cerboSolar(), message)
    if (behindCerbo.length > 0) return behindCerbo
    if (byAddress.includes(message)) return readersAmong(this.solarChargersAt(SA), message)
    const charger = this.goPower ? this.goPowerInstanceFinder(data[0]) : this.solarChargers[data[0]]
    return readersAmong([charger], message)
  },

  /** The chargers that speak at an address; old modules don't tell it. */
  solarChargersAt(this: PowerSvc, address: number | undefined): SolarController[] {
    const chargers = this.solarChargers.filter(charger => charger !== undefined)
    return address === undefined ? [] : chargers.filter(({ sourceAddress }) => sourceAddress === address)
  },

  /** The Go Power! charger of a battery. One of 10 A has the battery of its own number, one of 30 A has two. */
  goPowerInstanceFinder(this: PowerSvc, battery: number): GoPowerController | undefined {
    const chargers = Array.from(this.solarChargers, charger =>
      charger instanceof GoPowerController ? charger : undefined,
    )
    if (chargers[1]?.dynamicInstance) return chargers[1]
    if (battery < 1 || battery > BATTERIES) {
      console.error('NO APPROPRIATE INSTANCE FOUND')
      return undefined
    }
    const [small, large] = [chargers[battery], chargers[Math.ceil(battery / 2)]]
    if (small?.controllerType === 10) return small
    // One that hasn't told its model yet counts as one of 30 A, also among those of 10 A.
    return large?.controllerType === 30 ? large : small
  },

  /** Asks every charger for its configuration. */
  requestSolarChargers(this: PowerSvc): void {
    for (const charger of this.solarChargers) charger?.requestConfiguration()
  },

  // What they give together: of volts the mean, of amperes and watts the sum

  getChargerAmperageSum(this: PowerSvc): number {
    return sumOf(chargersOf(this).map(({ chargerAmps }) => chargerAmps))
  },

  getAverageChargerVolts(this: PowerSvc): number {
    return nearestTenth(meanOf(goPowersOf(this).map(({ chargerVolts }) => chargerVolts)) ?? 0)
  },

  getTotalPower(this: PowerSvc): number {
    return nearestTenth(this.getAverageChargerVolts() * this.getChargerAmperageSum())
  },

  getBatteryAmperageSum(this: PowerSvc, slot: Slot): number {
    return sumOf(goPowersOf(this).map(charger => charger[`batteryAmps${slot}`]))
  },

  getAverageBatteryVolts(this: PowerSvc, slot: Slot): number {
    return nearestTenth(meanOf(goPowersOf(this).map(charger => charger[`batteryVolts${slot}`])) ?? 0)
  },

  getBatteryTotalPower(this: PowerSvc, slot: Slot): number {
    return nearestTenth(this.getAverageBatteryVolts(slot) * this.getBatteryAmperageSum(slot))
  },

  /** In kWh. */
  getMaxTotalPowerGeneration(this: PowerSvc, slot: Slot): number {
    return sumOf(goPowersOf(this).map(charger => charger[`powerGeneration${slot}`]))
  },

  /** In ampere-hours. */
  getCompleteHistory(this: PowerSvc, slot: Slot, kind: keyof History): number {
    return sumOf(goPowersOf(this).map(charger => charger.getHistory(slot, kind)))
  },

  /** In days. */
  getHighestLastMaintenanceCycle(this: PowerSvc): number {
    return Math.max(0, ...numbersIn(goPowersOf(this).map(({ lastMaintenanceCycle }) => lastMaintenanceCycle)))
  },

  // What they were built for

  getMaxAmperageSum(this: PowerSvc): number {
    return sumOf(ratedOf(this).map(({ maxSolarAmps }) => maxSolarAmps))
  },

  getMaxAverageChargerVolts(this: PowerSvc): number {
    return meanOf(goPowersOf(this).map(({ maxSolarVolts }) => maxSolarVolts)) ?? 0
  },

  getMaxTotalPower(this: PowerSvc): number {
    return sumOf(goPowersOf(this).map(({ maxSolarPower }) => maxSolarPower))
  },

  getBatteryMaxAmperageSum(this: PowerSvc): number {
    return sumOf(ratedOf(this).map(({ maxBatteryAmps }) => maxBatteryAmps))
  },

  getMaxAverageBatteryVolts(this: PowerSvc): number {
    return meanOf(goPowersOf(this).map(({ maxBatteryVolts }) => maxBatteryVolts)) ?? 0
  },
}

/** The class of a solar charger by its make. */
export const solarMake = (make: string | undefined) => fieldOf<SolarMake>(solarControllers, String(make).toLowerCase())

/** The charger on view stays there as long as the coach has it; then the first takes its place. */
export function showSolarCharger(powerSvc: PowerSvc): void {
  const { currentSolarCharger, solarChargers } = powerSvc
  const [, first] = solarChargers
  powerSvc.currentSolarCharger = solarChargers.find(charger => charger === currentSolarCharger) ?? first
}

/** The chargers that count: from number 1 to the first place that is empty. */
function chargersOf({ solarChargers }: PowerSvc): SolarController[] {
  const [, ...chargers] = solarChargers
  const end = Array.from(chargers, Boolean).indexOf(false)
  return (end < 0 ? chargers : chargers.slice(0, end)) as SolarController[]
}

const goPowersOf = (powerSvc: PowerSvc) => chargersOf(powerSvc).filter(charger => charger instanceof GoPowerController)

const ratedOf = (powerSvc: PowerSvc) => chargersOf(powerSvc).filter(charger => charger instanceof RatedSolarController)

const nearestTenth = (value: number) => Math.round(value * 10) / 10
