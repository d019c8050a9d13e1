import { isSame } from '../../../classes/Hvac/HvacZone'
import type { ACLoadClass } from '../../../classes/Power/ACLoadClass'
import type { CanData } from '../../../common/can'
import { actionOf, type Circuit } from '../../../common/circuit'
import { type CircuitEvent, type StepCommands, stepCommands } from '../../core/gestures'
import type { PowerSvc } from './powerSvc'

declare module '../../../common/circuit' {
  interface Circuit {
    /** What its key adds to its name while it is shed. */
    shedText?: string
  }
}

/** What an AC load does. A shed one is off for want of power, and comes back by itself. */
const [OFF, ON, SHED] = [0, 200, 253]

/** The setting of the main controller that has it manage the energy. */
const MANAGES_ENERGY = 0x20

const CUSTOM_MODE = 'CustomButton'

/** Loads that have a place of their own on the page of the energy management. */
const emsStatuses = new Set([
  'electricStatus',
  'waterHtrElectricStatus',
  'dryerStatus',
  'dishStatus',
  'frontFHStatus',
  'rearFHStatus',
  'rearACStatus',
  'rearHPStatus',
  'midACStatus',
  'midHPStatus',
  'frontACStatus',
  'frontHPStatus',
  'blockHeaterStatus',
  'frontAquaHot',
  'rearAquaHot',
])

/** What a configuration calls the steps of a touch on a key of the power pages. */
const touches = { press: 'touchStart', hold: 'holdStart', pressRelease: 'pressRelease', holdRelease: 'holdRelease' }

/** The AC loads of the coach, which the energy management sheds when there is too little power for all. */
export const energyManagement = {
  /** Whether a load goes into the list of the energy management. */
  getEmsStatuses(this: PowerSvc, { refName }: { refName: string }): boolean {
    return !emsStatuses.has(refName)
  },

  /** Byte 0 is the load, byte 2 what it does. */
  AC_LOAD_STATUS(this: PowerSvc, [number, , status]: CanData): void {
    const { dgnSvc, evalSvc } = this.services
    const load = dgnSvc.circuitAt('acLoad', number) as ACLoadClass | undefined
    if (!load) return
    evalSvc.circuitStateConditional(load)
    const { generator, genText } = this.power.acPower ?? {}
    const isShed = status === SHED && !(generator?.noShedWhenRunning && genText === 'Running')
    const isUnpowered = Boolean(load.unpoweredText) && !this.powerStatus()
    this.services.choices.report(load, { shed: isShed && !load.noShed && !isUnpowered })
    load.unpoweredOn = isShed && isUnpowered
    if ([OFF, ON, SHED].includes(status)) this.services.choices.report(load, { state: status !== OFF && !isShed })
    if (load.refName.endsWith(CUSTOM_MODE)) showCustomMode(this, load)
  },

  /** Some loads hang on one dimmer output, which tells of them all. */
  processDcDimEms(this: PowerSvc, { emsLoads, state }: Circuit): void {
    const refNames = Object.values((emsLoads ?? {}) as Record<string, Circuit>).map(({ refName }) => refName)
    for (const load of this.emsLoads.filter(({ refName }) => refNames.includes(refName))) {
      this.services.choices.report(load, state ? { state, shed: false } : { state })
    }
  },

  /** Nobody tells that such a load is shed: it is if the room wants it and it is off all the same. */
  checkDcDimEmsShed(this: PowerSvc, zone: string): void {
    const { coolStatus, heatPumpStatus, auto } = this.services.hvacSvc.climateZones[zone].statuses
    const isWanted = coolStatus || heatPumpStatus || auto
    for (const load of this.emsLoads) {
      const { noShed, refName, room, state, targetRoom } = load
      if (noShed || (refName === `${zone}HVACStatus` && !isWanted)) load.shed = false
      else if (refName === `${zone}HVACStatus` && (room ?? targetRoom) === zone) load.shed = !state
    }
  },

  /** Has the coach manage its energy, or leave that. */
  emsToggle(this: PowerSvc): void {
    const { emsOverride } = this.services.RootState.circuits
    if (!emsOverride) return
    this.services.choices.choose(emsOverride, { state: emsOverride.state !== true })
    this.toggleCommand(MANAGES_ENERGY, Number(emsOverride.state))
  },

  /** What the key of a utility has for the steps of a touch. */
  utilityCommands(this: PowerSvc, utility: Circuit): StepCommands {
    return utility.on && utility.off ? {} : stepCommands(step => actionOf(utility, touches[step]))
  },

  /**
   * A touch on one of the keys that the configuration adds to the power pages. One with "on" and "off" changes over as the
   * finger leaves.
   */
  powerUtilityTouchEvent(this: PowerSvc, utility: Circuit, event: CircuitEvent): void {
    const { SocketSvc, choices, dgnSvc } = this.services
    const { off, on, refName } = utility
    const changesOver = on && off && event.endsWith('Release')
    if (changesOver && dgnSvc.begun.isCut) return
    const isOn = utility.shed === true || isUtilityOn(utility)
    const action = changesOver ? (isOn ? 'off' : 'on') : touches[event]
    if (dgnSvc.hasCan(refName, action)) dgnSvc.configCan(refName, action)
    if (!changesOver || !SocketSvc.takesCommands) return
    choices.choose(utility, { state: isOn === Boolean(utility.invertState), shed: false })
  },
}

export function isUtilityOn({ invertState, state }: Circuit): boolean {
  return (state === true) !== Boolean(invertState)
}

/** "frontCustomButton" runs the mode that the configuration adds to the front room, and to all that share it. */
function showCustomMode({ services }: PowerSvc, { refName, state }: ACLoadClass): void {
  const { climateZones } = services.hvacSvc
  const own = climateZones[refName.slice(0, -CUSTOM_MODE.length)]?.customButton
  if (!own) return
  for (const { customButton, indicators } of Object.values(climateZones)) {
    if (customButton === own || isSame(customButton?.custZone, own.custZone)) indicators.Cust.status = state === true
  }
}
