import { fsiSolarController } from '../../../classes/Power/fsiSolarController'
import { GoPowerController, type History, type Slot } from '../../../classes/Power/GoPowerController'
import { JaboniSolarController } from '../../../classes/Power/JaboniSolarController'
import type { SolarSettings } from '../../../classes/Power/Power'
import { numbersIn, sumOf } from '../../../classes/Power/PowerBasics'
import { RatedSolarController } from '../../../classes/Power/RatedSolarController'
import type { SolarController } from '../../../classes/Power/SolarController'
import type { Reading } from '../../../classes/Power/solarReadings'
import type { CanRxFrame } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'
import type { Reader } from '../../rvc/dispatchTable'
import { makeOf, solarControllers } from './makes'
import type { PowerSvc } from './powerSvc'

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
    this.hasSolarChargerAndButtons()
  },

  getNewSolarCharger(
    this: PowerSvc,
    make: string | undefined,
    number: number,
    controllerType?: number,
    dynamicInstance?: boolean,
  ): SolarController | undefined {
    const Make = makeOf(solarControllers, String(make).toLowerCase())
    return Make && new Make(this.means, number, controllerType, dynamicInstance)
  },

  /** Notes what the chargers are that the coach has now. */
  hasSolarChargerAndButtons(this: PowerSvc): void {
    const chargers = this.solarChargers.filter(charger => charger !== undefined)
    const [, first] = this.solarChargers
    this.hasSolarChargers = chargers.length > 0
    this.solarChargerButtons = chargers.length > 1
    this.goPower = chargers.some(charger => charger instanceof GoPowerController)
    this.hasJaboniChargers = chargers.some(charger => charger instanceof JaboniSolarController)
    this.hasFSIChargers = chargers.some(charger => charger instanceof fsiSolarController)
    this.fsiChargers = first instanceof fsiSolarController ? this.solarChargers : []
    if (!chargers.some(charger => charger === this.currentSolarCharger)) this.currentSolarCharger = first
  },

  // Who reads what

  /** The chargers that read a message; the one behind a Victron Cerbo comes before all others. */
  solarReaders<Message extends string>(this: PowerSvc, message: Message, { SA, data }: CanRxFrame): Reader<Message>[] {
    const readersIn = (devices: (object | undefined)[]) =>
      devices.filter((device): device is Reader<Message> => device !== undefined && message in device)
    const behindCerbo = readersIn(this.cerboSolar())
    if (behindCerbo.length > 0) return behindCerbo
    if (byAddress.includes(message)) return readersIn(this.solarChargersAt(SA))
    return readersIn([this.goPower ? this.goPowerInstanceFinder(data[0]) : this.solarChargers[data[0]]])
  },

  /** Those that speak at an address; old modules don't tell it. */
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
    return large?.controllerType === 30 ? large : undefined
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
    return toTenth(meanOf(goPowersOf(this).map(({ chargerVolts }) => chargerVolts)))
  },

  getTotalPower(this: PowerSvc): number {
    return toTenth(this.getAverageChargerVolts() * this.getChargerAmperageSum())
  },

  getBatteryAmperageSum(this: PowerSvc, slot: Slot): number {
    return sumOf(goPowersOf(this).map(charger => charger[`batteryAmps${slot}`]))
  },

  getAverageBatteryVolts(this: PowerSvc, slot: Slot): number {
    return toTenth(meanOf(goPowersOf(this).map(charger => charger[`batteryVolts${slot}`])))
  },

  getBatteryTotalPower(this: PowerSvc, slot: Slot): number {
    return toTenth(this.getAverageBatteryVolts(slot) * this.getBatteryAmperageSum(slot))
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
    return meanOf(goPowersOf(this).map(({ maxSolarVolts }) => maxSolarVolts))
  },

  getMaxTotalPower(this: PowerSvc): number {
    return sumOf(goPowersOf(this).map(({ maxSolarPower }) => maxSolarPower))
  },

  getBatteryMaxAmperageSum(this: PowerSvc): number {
    return sumOf(ratedOf(this).map(({ maxBatteryAmps }) => maxBatteryAmps))
  },

  getMaxAverageBatteryVolts(this: PowerSvc): number {
    return meanOf(goPowersOf(this).map(({ maxBatteryVolts }) => maxBatteryVolts))
  },
}

/** Their numbers begin at 1 and end before the first place that is empty. */
function chargersOf({ solarChargers }: PowerSvc): SolarController[] {
  const [, ...chargers] = solarChargers
  const end = Array.from(chargers, Boolean).indexOf(false)
  return (end < 0 ? chargers : chargers.slice(0, end)) as SolarController[]
}

const goPowersOf = (powerSvc: PowerSvc) => chargersOf(powerSvc).filter(charger => charger instanceof GoPowerController)

const ratedOf = (powerSvc: PowerSvc) => chargersOf(powerSvc).filter(charger => charger instanceof RatedSolarController)

/** Of those that are numbers; 0 without any. */
function meanOf(readings: Reading[]): number {
  const { length } = numbersIn(readings)
  return length && sumOf(readings) / length
}

const toTenth = (value: number) => Math.round(value * 10) / 10
