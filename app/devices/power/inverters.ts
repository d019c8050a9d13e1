import { Inverter } from '../../../classes/Power/Inverter'
import type { CanData } from '../../../common/can'
import { fieldOf } from '../../../common/records'
import { inverters as makes } from './makes'
import type { PowerSvc } from './powerSvc'

/** The inverter with its charger. What a page has it do, the page asks of `inverter` itself. */
export const inverters = {
  /** Two units of one make are one device; of two makes the first one reads the messages of both. */
  initializeInverter(this: PowerSvc, type: string | string[] = ''): void {
    const [make = ''] = [type].flat()
    const Make = fieldOf(makes, make) ?? Inverter
    this.currentInverter = make
    this.inverter = new Make(this.means)
  },

  /** The devices that read the messages of an inverter. */
  inverters(this: PowerSvc): Inverter[] {
    const behindCerbo = this.cerboInverters()
    return behindCerbo.length > 0 ? behindCerbo : [this.inverter]
  },

  /** Any device may send messages of this group: a status of a load, a fault or the model of the inverter. */
  statusReport(this: PowerSvc, data: CanData): void {
    this.AC_LOAD_STATUS(data)
    this.inverter.FAULT_STATUS(data[3])
    this.inverter.MODEL_NUMBER_STATUS(data)
  },

  /** Asks both units for their model. The status pages do so as they open. */
  requestModelNumber(this: PowerSvc): void {
    const { SocketSvc, coachTimers } = this.services
    coachTimers.after(1000, () => {
      for (const unit of [0x10, 0x20]) {
        SocketSvc.delayedCAN(['0x18EF4200', unit, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff])
      }
    })
  },

  /** Has both chargers equalize the cells of their batteries, or end that. */
  sendEqualizeCommand(this: PowerSvc): void {
    const { acPower } = this.power
    if (!acPower) return
    acPower.batteryMaint = !acPower.batteryMaint
    const command = acPower.batteryMaint ? 2 : 0
    for (const charger of [1, 2]) {
      this.services.SocketSvc.delayedCAN(['0x19FFC500', charger, command, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff])
    }
  },

  // Settings, as texts of a wheel

  setAmpHours(this: PowerSvc, value: string): void {
    keep(this, 'ampHours', value)
    choose(this, { ampHours: Number(value) })
    this.inverter.sendBatteryAndAmps()
  },

  setBatteryType(this: PowerSvc, value: string): void {
    keep(this, 'batteryType', value)
    choose(this, { batteryType: value })
    this.inverter.sendBatteryAndAmps()
  },

  setSearchWatts(this: PowerSvc, value: string): void {
    keep(this, 'searchWatts', value)
    choose(this, { searchWatts: Number(value) })
    this.inverter.sendSearchWattAndCutoutVoltage()
  },

  setLowBatteryCutOut(this: PowerSvc, value: string): void {
    keep(this, 'lowBatteryCutOut', value)
    choose(this, { cutoutVolts: Number(value) })
    this.inverter.sendSearchWattAndCutoutVoltage()
  },

  setvacDropOut(this: PowerSvc, value: string): void {
    keep(this, 'vacDropOut', value)
    choose(this, { vacDropOut: Number(value) })
    this.inverter.sendVacDropOut()
  },
}

const choose = ({ inverter, services }: PowerSvc, setting: Partial<Inverter>) =>
  services.choices.choose(inverter, setting)

type Setting = 'ampHours' | 'batteryType' | 'searchWatts' | 'lowBatteryCutOut' | 'vacDropOut'

/** The record shows what was chosen, whatever the inverter reports. */
function keep({ power }: PowerSvc, setting: Setting, value: string): void {
  if (power.acPower) power.acPower[setting] = value
}
