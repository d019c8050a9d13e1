import { bits } from '../../common/bytes'
import type { CanData } from '../../common/can'
import type { Services } from '../services'
import type { BackendSvc } from './backendSvc'

export const chassis = {
  /** Ignition and park brake: 0 is off, 1 is on, 2 and 3 tell nothing. */
  chassis_mobility_status(this: BackendSvc, data: CanData): void {
    const [parkBrake, ignition] = [bits(data[4], 0, 2), bits(data[5], 0, 2)]
    // A controller that the configuration names tells only one of them.
    const controller = this.circuits.chassis?.circuits[data[0]]
    const tells = (refName: string) => !controller || controller.refName === refName
    if (parkBrake < 2 && tells('parkBrake')) setParkBrake(this.services, parkBrake === 1)
    if (ignition < 2 && tells('ignition')) setIgnition(this.services, ignition === 1)
  },
}

export function setIgnition(services: Services, on: boolean): void {
  const { RootState, backendSvc, sideBarCtrl, socketCanSvc } = services
  if (backendSvc.ignitionSwitchStatus && !on && !socketCanSvc.isReadingAgain) sideBarCtrl.cycleIgnition()
  backendSvc.ignitionSwitchStatus = on
  RootState.ignitionSwitchStatus = on
  RootState.dummyIgnitionRan = true
}

/** A configuration may have other statuses than set and released. At those the brake counts as it did before. */
export function setParkBrake(services: Services, status: boolean | number | undefined): void {
  const { RootState, backendSvc } = services
  const isSet = status === true || status === 1
  const isReleased = status === false || status === 0
  RootState.parkBrakeStatus = status
  if (isSet || isReleased) {
    backendSvc.parkBrakeStatus = isSet
    services.levelingSvc.setParkBreak(isSet)
  }
  RootState.dummyParkBrakeRan = true
}
