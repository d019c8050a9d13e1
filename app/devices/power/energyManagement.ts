import { isSame } from '../../../classes/Hvac/HvacZone'
import type { ACLoadClass } from '../../../classes/Power/ACLoadClass'
import type { CanData } from '../../../common/can'
import type { PowerSvc } from './powerSvc'

/** What an AC load does. A shed one is off for want of power, and comes back by itself. */
const [OFF, ON, SHED] = [0, 200, 253]

const CUSTOM_MODE = 'CustomButton'

/** The AC loads of the coach, which the energy management sheds when there is too little power for all. */
export const energyManagement = {
  /** Byte 0 is the load, byte 2 what it does. */
  AC_LOAD_STATUS(this: PowerSvc, [number, , status]: CanData): void {
    const { dgnSvc, evalSvc } = this.services
    const load = dgnSvc.circuitAt('acLoad', number) as ACLoadClass | undefined
    if (!load) return
    evalSvc.circuitStateConditional(load)
    const { generator, genText } = this.power.acPower ?? {}
    const isShed = status === SHED && !(generator?.noShedWhenRunning && genText === 'Running')
    const isUnpowered = Boolean(load.unpoweredText) && !this.powerStatus()
    load.shed = isShed && !load.noShed && !isUnpowered
    load.unpoweredOn = isShed && isUnpowered
    if ([OFF, ON, SHED].includes(status)) load.state = status !== OFF && !isShed
    if (load.refName.endsWith(CUSTOM_MODE)) showCustomMode(this, load)
  },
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
