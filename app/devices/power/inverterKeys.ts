import { Volta } from '../../../classes/Power/Volta'
import type { PowerCtrl } from './powerCtrl'

/** What a configuration says of a charger that is off, or of which nobody knows. */
const restingStates = ['disabled', 'unknown']

interface InverterKey {
  name: string
  /** What the inverter or charger does, as it was reported last. */
  state: string
  /** Whether it is on: a touch shows at once, and the next one changes over from that. */
  isOn: boolean
  toggle: () => void
}

/** What the pages show of the inverter's two units, and how they switch them. */
export const inverterKeys = {
  hasTwoInverters(this: PowerCtrl): boolean {
    return Number(this.services.powerSvc.power.acPower?.numberOfInverter) > 1
  },

  /** What the inverter of a unit does. That of a Volta battery speaks only to the battery. */
  inverterState(this: PowerCtrl, unit: 1 | 2 = 1): string {
    const own = unit === 1 ? voltaOf(this)?.inverterStatus : undefined
    return own ?? this.services.powerSvc.inverter.status[unit - 1]
  },

  /** The keys of both units, with what these do. */
  inverterKeys(this: PowerCtrl): InverterKey[] {
    const { inverter, power } = this.services.powerSvc
    const volta = voltaOf(this)
    const { hideCharger, hideInverterControl } = power.acPower?.inverter ?? {}
    const { batteryState } = power.dcPower ?? {}
    const units = this.hasTwoInverters() ? ([1, 2] as const) : ([1] as const)
    const keys: InverterKey[] = []
    const addKey = (name: string, state: string, toggle: () => void, isOn = false) =>
      keys.push({ name, state, isOn, toggle })
    const { leg1, leg2 } = inverter
    for (const unit of hideInverterControl ? [] : units) {
      const state = this.inverterState(unit)
      if (unit === 2) addKey('Inverter 2', state, () => inverter.inverterTwoToggle(), leg2.isOn)
      else if (volta) addKey('Inverter', state, () => volta.inverterToggle(), volta.isInverterOn)
      else addKey('Inverter', state, () => inverter.inverterOneToggle(), leg1.isOn)
    }
    for (const unit of hideCharger ? [] : units) {
      const { _chargerStatus, isChargerOn } = inverter[`leg${unit}`]
      addKey(unit === 1 ? 'Charger' : 'Charger 2', _chargerStatus, () => this.charger(unit), isChargerOn)
    }
    if (volta && batteryState) addKey('Battery Status', batteryState, () => this.charger(1), leg1.isChargerOn)
    return keys
  },

  /** Switches a charger on or off, in some coaches not off before the owner has been asked. */
  charger(this: PowerCtrl, unit: 1 | 2): void {
    const { RootState, powerSvc } = this.services
    const { inverter, power } = powerSvc
    if (power.chargerWarning && isCharging(this, unit)) {
      this.chargerToDisable = unit
      RootState.changeScreen('chargerDisableWarning', 'footer')
    } else {
      inverter.charger(unit)
    }
  },

  /** Switches off the charger that the owner was asked about. Meanwhile it may be off, and the command would start it. */
  disableCharger(this: PowerCtrl): void {
    const unit = this.chargerToDisable
    if (isCharging(this, unit)) this.services.powerSvc.inverter.charger(unit)
  },

  /** What a unit gives the house battery or takes from it. Some tell it less well than the battery does. */
  getVoltage(this: PowerCtrl, unit: 1 | 2 = 1): string {
    const { batteries, inverter } = this.services.powerSvc
    return isReadAtBattery(this) ? (batteries.house?.outVoltage2 ?? '----') : inverter[`leg${unit}`]._dcVoltage
  },

  getCurrent(this: PowerCtrl, unit: 1 | 2 = 1): string | number {
    const { inverter } = this.services.powerSvc
    return isReadAtBattery(this) ? this.houseCurrent() : inverter[`leg${unit}`]._dcCurrent
  },
}

/** Whether a charger is on. Unless it is known to be off, a configuration may say what it does. */
function isCharging({ services }: PowerCtrl, unit: 1 | 2): boolean {
  const { inverter, power } = services.powerSvc
  const { isChargerOn } = inverter[`leg${unit}`]
  const configured = power.acPower?.inverter?.[`leg${unit}`]?.chargeStatus
  if (configured === undefined || isChargerOn === false) return isChargerOn === true
  return !restingStates.includes(configured.toLowerCase())
}

/** The coach's battery, if it has an inverter of its own. */
function voltaOf({ services }: PowerCtrl): Volta | undefined {
  const battery = services.powerSvc.batterySystem()
  return battery instanceof Volta ? battery : undefined
}

function isReadAtBattery({ services }: PowerCtrl): boolean {
  const { inverter, power } = services.powerSvc
  return inverter.name === 'Xantrex' || power.acPower?.inverter?.dcPowerFromHouseBattery === true
}
