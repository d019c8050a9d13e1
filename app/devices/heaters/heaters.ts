import { Alde } from '../../../classes/Heaters/Alde'
import { Truma, type TrumaZone } from '../../../classes/Heaters/Truma'
import { VarioHeat, type VarioHeatZone } from '../../../classes/Heaters/VarioHeat'
import type { CanData } from '../../../common/can'
import type { ConfigRecord } from '../../../common/circuit'
import { isRecord } from '../../../common/records'
import { evaluated } from '../../state/conditions'
import type { HvacSvc } from '../climate/hvacSvc'

/** The heaters that are built in beside the climate zones. The water heater among them is in `tankSvc`. */
export const heaters = {
  /** Builds them from the climate section, where one may be a zone of type "externalDevice". */
  populateHeaters(this: HvacSvc): void {
    const { Hvac, services, varioHeatZone } = this
    const { SocketSvc, coachTimers } = services
    const devices = Object.values(Hvac).filter(isRecord)
    const external = devices.findLast(({ type }) => type === 'externalDevice')
    if (external) this.externalDevice = external.device === 'truma' ? trumaOf(this, external) : new Alde(external)
    if (varioHeatZone) {
      const zone = (Hvac[varioHeatZone] ?? {}) as VarioHeatZone
      this.varioHeat = new VarioHeat(zone, this, SocketSvc, coachTimers)
    }
  },

  /** Two makes have this status, each with bytes of its own, and nothing in it tells whose it is. A coach has one of them. */
  WATERHEATER_STATUS(this: HvacSvc, data: CanData): void {
    if (this.externalDevice instanceof Truma) this.externalDevice.waterHeaterStatus(data)
    this.services.tankSvc.aquaGoHeater?.processCan(data)
  },
}

function trumaOf(hvacSvc: HvacSvc, zone: ConfigRecord): Truma {
  const { services } = hvacSvc
  const { SocketSvc, choices, coachTimers, dgnSvc, evalSvc } = services
  return new Truma(zone as TrumaZone, hvacSvc, {
    bus: SocketSvc,
    canHandler: commands => dgnSvc.canHandler(commands),
    holds: (condition, heater) => Boolean(evaluated(services, heater.display, () => evalSvc.eval(condition, heater))),
    timers: coachTimers,
    choices,
  })
}
