import { Battery } from '../../../classes/Power/Battery'
import type { ChargeReadings } from '../../../classes/Power/BatteryMonitor'
import type { BatteryBank, DcPower } from '../../../classes/Power/Power'
import { numberOf } from '../../../classes/Power/PowerBasics'
import type { CanData } from '../../../common/can'
import { isName, isRecord } from '../../../common/records'
import type { Reader } from '../../rvc/dispatchTable'
import { batterySystems } from './makes'
import type { PowerSvc } from './powerSvc'
import { readersAmong } from './readers'

/** The DC instance of the chassis battery. */
const CHASSIS = 2
/** The usual batteries by their DC instances. */
const usualBatteries: Record<number, string> = { 1: 'house', [CHASSIS]: 'chassis', 3: 'house' }

/** The batteries, and who reads what is said of them. */
export const batteries = {
  /** House and chassis, or one for each record that has a type. */
  initializeBatteries(this: PowerSvc, dcPower: DcPower): void {
    const { messageCenter } = this.means
    const usual = (['house', 'chassis'] as const).map(type => ({ type, hide: dcPower[type]?.hide }))
    messageCenter.addNotificationGroup('batteries', { groupTitle: 'Batteries' })
    for (const bank of this.power.multiBattery ? banksIn(dcPower) : usual) {
      this.batteries[bank.type] = new Battery(bank, messageCenter)
    }
  },

  /** The batteries that read the DC_POWER_STATUS of an instance. */
  batteriesAt(this: PowerSvc, instance: number): (Battery | undefined)[] {
    const { dcPower = {}, multiBattery } = this.power
    if (!multiBattery) return [this.batteries[usualBatteries[instance]]]
    const banks = banksIn(dcPower).filter(bank => bank.case === instance)
    return banks.map(({ type }) => this.batteries[type])
  },

  /** The device of the coach's battery system, if there is one. */
  batterySystem(this: PowerSvc): ChargeReadings | undefined {
    const { batterySystem = 'none' } = this.power.dcPower ?? {}
    return isSystem(batterySystem) ? this[batterySystem].house : undefined
  },

  /**
   * The devices that read a message about a battery.
   *
   * Of several that measure the same battery, the first one is believed: the battery system, the monitors behind a Victron
   * Cerbo, or the regulator of the alternator.
   */
  batteryReaders<Message extends string>(this: PowerSvc, message: Message, [instance]: CanData): Reader<Message>[] {
    const { chassisBridge, lithionics, lithionicsDevices, power } = this
    const measuring = [[systemAt(this, instance)], this.cerboMonitors(), [this.regulator()]]
      .map(devices => readersAmong(devices, message))
      .filter(readers => readers.length > 0)
    // Whether it charges, the regulator reads beside any system but a Calmetra.
    const isShared = message === 'DC_SOURCE_STATUS_11' && power.dcPower?.batterySystem !== 'calmetra'
    const believed = isShared ? measuring.flat() : (measuring[0] ?? [])
    const battery = batteryAt(this, instance)
    const others: (object | undefined)[] = lithionics.bms
      ? lithionicsDevices.map(name => lithionics[name])
      : [battery ? this.batteries[battery] : undefined]
    if (battery === 'chassis') others.push(chassisBridge)
    return [...believed, ...readersAmong(others, message)]
  },

  /** Whether a charger is on and gets AC power. */
  isChargerACValid(this: PowerSvc): boolean {
    const { inverter } = this
    const source = this.activeSource()
    if (!source) {
      console.error('some of charger value is not valid for Dalwyn Calmetra battery charging')
      return false
    }
    // Of two units the second may not be there: it is unknown for ever.
    const isOn = (states: string[]) => {
      const known = states.filter(state => state !== 'Unknown')
      return known.length === 0 || known.some(state => state.toLowerCase() !== 'disabled')
    }
    const volts = [source.leg1, source.leg2].map(leg => numberOf(leg?.out?.volts))
    return isOn(inverter.status) && isOn(inverter.chargerStatus) && volts.some(volts => volts >= 60 && volts <= 140)
  },
}

const isSystem = (name: string): name is keyof typeof batterySystems => Object.hasOwn(batterySystems, name)

/** Of a Calmetra, each monitor has a DC instance. The one at the chassis speaks for the chassis battery. */
function systemAt(powerSvc: PowerSvc, instance: number): object | undefined {
  const { batterySystem, chassis, house } = powerSvc.power.dcPower ?? {}
  if (batterySystem !== 'calmetra' || instance === house?.calmetraInst) return powerSvc.batterySystem()
  return instance === chassis?.calmetraInst ? powerSvc.batteries.chassis : undefined
}

/** The second of two devices at the house battery has the DC instance that is the chassis battery's in other coaches. */
function batteryAt(powerSvc: PowerSvc, instance: number): string | undefined {
  const { batterySystem, house } = powerSvc.power.dcPower ?? {}
  const isTaken =
    (powerSvc.lithionics.bms && powerSvc.lithionicsDevices.includes('bms2')) ||
    powerSvc.cerboMonitors().length > 1 ||
    (batterySystem === 'goPowerShunt' && powerSvc.goPowerShunt.house?.areTwo) ||
    (batterySystem === 'calmetra' && house?.calmetraInst === CHASSIS)
  return instance === CHASSIS && isTaken ? undefined : usualBatteries[instance]
}

/** The records of several batteries. */
const banksIn = (dcPower: DcPower): BatteryBank[] =>
  Object.values(dcPower).filter((record): record is BatteryBank => isRecord(record) && isName(record.type))
