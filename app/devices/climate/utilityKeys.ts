import { actionOf, type Circuit, type Condition } from '../../../common/circuit'
import type { CircuitEvent } from '../../core/gestures'
import { showSwitched } from '../heaters/heatSources'
import type { HvacPaneCtrl } from './hvacPaneCtrl'

/** A key that a configuration adds to the climate screen. */
export interface ClimateUtility extends Circuit {
  /** Its place among the others. */
  priority?: number
  /** "top": it stands in the first group. */
  subType?: string
  /** It swings the vent of a Gree unit. */
  isGree?: boolean
  /** It keeps its place, but is not drawn. */
  invisible?: boolean
  /** While it doesn't hold, the key does nothing and says `disabledText`. */
  enabled?: Condition
  disabledText?: string
  image?: string
  /** Takes the place of `image`. */
  hvacUtilityImage?: { image?: string; hide?: boolean }
}

export const utilityKeys = {
  /** A key with commands for on and off sends one of them as the finger leaves; others have commands for each step. */
  hvacUtilitiesPressType(this: HvacPaneCtrl, utility: ClimateUtility, event: CircuitEvent): void {
    const { off, on, state } = utility
    const { dgnSvc } = this.services
    if (!on || !off) dgnSvc.touchCan(utility, event)
    else if (event.endsWith('Release') && !dgnSvc.begun.isCut) {
      dgnSvc.canHandler(actionOf(utility, state ? 'off' : 'on'))
      showSwitched(this.services, utility, !state)
    }
  },

  swingFanToggle(this: HvacPaneCtrl): void {
    const { RootState, choices, dgnSvc } = this.services
    const { swingFan } = RootState.circuits
    if (!swingFan) return
    dgnSvc.configCan(swingFan, swingFan.state ? 'off' : 'on')
    choices.choose(swingFan, { state: !swingFan.state })
  },
}
