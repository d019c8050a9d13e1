import type { Battery } from '../../../classes/Power/Battery'
import type { ChargeReadings } from '../../../classes/Power/BatteryMonitor'
import type { Calmetra } from '../../../classes/Power/Calmetra'
import { meanOf, numberOf, totalOf } from '../../../classes/Power/PowerBasics'
import { fieldOf } from '../../../common/records'
import { upperFirst } from '../../core/filters'
import type { PowerCtrl } from './powerCtrl'
import type { PowerSvc } from './powerSvc'

/** How full a battery is, as `LevelBar` shows it. */
export interface Level {
  percent: number
  color: 'good' | 'caution' | 'warning'
}

interface BatteryGauge {
  name: string
  reading: string | number
  unit: '%' | 'V' | ''
  level: Level | undefined
}

/** What flows into the house battery, where the battery itself doesn't read that from its system. */
const currents: Record<string, (powerSvc: PowerSvc) => (number | string | undefined)[]> = {
  // Counts it the other way round than others
  calmetra: ({ calmetra }) => [calmetra.house?.current],
  goPowerShunt: ({ goPowerShunt: { house } }) => [house?._current, house?.areTwo ? house._current2 : undefined],
  lithionics: ({ lithionics, lithionicsDevices }) => lithionicsDevices.map(name => lithionics[name].current),
  quenzabar: ({ quenzabar }) => [quenzabar.house?.current],
  relion: ({ relion }) => [relion.house?.sumCurrent],
}

/** In percent: what is left in an empty bar, for its colour to be seen. */
const LEAST = 10

export const batteryGauges = {
  /** By the state of charge where that is known, else by the volts. */
  houseGauge(this: PowerCtrl): BatteryGauge | undefined {
    const { RootState, powerSvc } = this.services
    const { batteries, calmetra, power } = powerSvc
    const { batterySystem, house } = power.dcPower ?? {}
    const name = house?.batteryName ?? 'House'
    const isDalwyn = batterySystem === 'calmetra' && RootState.coach.manufacturer === 'Dalwyn'
    if (isDalwyn && calmetra.house) return { name, ...dalwynGauge(this, calmetra.house) }
    const charge = this.stateOfCharge()
    if (charge === undefined) return power.multiBattery ? undefined : voltageGauge(this, batteries.house, name)
    const colors = batterySystem === 'volta' ? [10, 20] : []
    return { name, reading: charge, unit: '%', level: this.levelBySOC(charge, ...colors) }
  },

  /** The volts of the house battery, where no gauge shows them. */
  houseVolts(this: PowerCtrl): string | undefined {
    const { batteries, power } = this.services.powerSvc
    const { house } = batteries
    const hasGauge = power.multiBattery || this.houseGauge()?.unit === 'V'
    return house?.hide || hasGauge ? undefined : house?.outVoltage
  },

  /** The chassis battery, or all of those that the configuration names. */
  otherGauges(this: PowerCtrl): BatteryGauge[] {
    const { batteries, power } = this.services.powerSvc
    const others = power.multiBattery ? Object.values(batteries) : [batteries.chassis]
    return others.map(battery => voltageGauge(this, battery)).filter(gauge => gauge !== undefined)
  },

  /** Of the house battery, in percent; undefined while nobody tells it. */
  stateOfCharge(this: PowerCtrl): string | number | undefined {
    const { powerSvc } = this.services
    const heard = monitorsOf(powerSvc).find(({ voltageReadings }) => !voltageReadings)
    return heard && (usesLithionics(powerSvc) ? this.getAverageSoC() : heard.stateOfCharge)
  },

  /** Into the house battery, in amperes. */
  houseCurrent(this: PowerCtrl): string | number {
    const { powerSvc } = this.services
    const { batteries, power } = powerSvc
    const told = fieldOf(currents, power.dcPower?.batterySystem ?? '')?.(powerSvc)
    return totalOf(told ?? [batteries.house?.outCurrent2])
  },

  getAverageSoC(this: PowerCtrl): number | '---' {
    const { lithionics, lithionicsDevices } = this.services.powerSvc
    const charge = meanOf(lithionicsDevices.map(name => lithionics[name].stateOfCharge))
    return charge === undefined ? '---' : Math.round(charge)
  },

  levelBySOC(this: PowerCtrl, charge: string | number, red = 40, yellow = 70): Level {
    const percent = Math.trunc(numberOf(charge))
    if (Number.isNaN(percent)) return { percent: 0, color: 'warning' }
    const color = percent <= red ? 'warning' : percent <= yellow ? 'caution' : 'good'
    return { percent: inBar(percent), color }
  },

  /** Of a battery of 12 or 24 volts. */
  levelByVoltage(this: PowerCtrl, reading: string | number, maxVolts = 12): Level | undefined {
    const volts = numberOf(reading)
    if (Number.isNaN(volts)) return undefined
    const percent = maxVolts === 12 ? (volts - 11.5) * 100 : (volts - 22.5) * 50
    return { percent: inBar(percent), color: volts >= maxVolts ? 'good' : 'warning' }
  },
}

const inBar = (percent: number) => Math.max(Math.min(percent, 100), LEAST)

const usesLithionics = ({ power }: PowerSvc) => power.dcPower?.batterySystem === 'lithionics'

/** The devices that know the state of charge of the house battery. */
function monitorsOf(powerSvc: PowerSvc): ChargeReadings[] {
  const { lithionics, lithionicsDevices } = powerSvc
  if (usesLithionics(powerSvc)) return lithionicsDevices.map(name => lithionics[name])
  const system = powerSvc.batterySystem()
  return system ? [system] : powerSvc.cerboMonitors()
}

function voltageGauge(ctrl: PowerCtrl, battery: Battery | undefined, name?: string): BatteryGauge | undefined {
  if (!battery || battery.hide) return undefined
  const { batteryName = upperFirst(battery.type), maxVolts, outVoltage } = battery
  const level = ctrl.levelByVoltage(outVoltage, maxVolts)
  return { name: name ?? batteryName, reading: outVoltage, unit: 'V', level }
}

/** The steps in which a Dalwyn shows its battery: from so much on, so many percent. */
const chargeSteps = [
  [65, 100],
  [50, 50],
]
const chargingSteps = [
  [90, 100],
  [75, 75],
  [50, 50],
  [26, 49],
  [11, 25],
]
const voltSteps = [
  [11.9, 100],
  [11.6, 50],
]

function dalwynGauge(ctrl: PowerCtrl, { isDalwynCharge, stateOfCharge, voltage, voltageReadings }: Calmetra) {
  const step = (steps: number[][], reading: string | number) =>
    ctrl.levelBySOC(steps.find(([from]) => numberOf(reading) >= from)?.[1] ?? 0)
  if (voltageReadings) return { reading: voltage, unit: 'V', level: step(voltSteps, voltage) } as const
  const level = step(isDalwynCharge ? chargingSteps : chargeSteps, stateOfCharge)
  const isNearlyEmpty = numberOf(stateOfCharge) < 10
  if (!isNearlyEmpty) return { reading: stateOfCharge, unit: '%', level } as const
  return { reading: isDalwynCharge ? '!CHARGING!' : '!CHARGE!', unit: '', level } as const
}
