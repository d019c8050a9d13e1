import type { CommandList } from '../../../common/can'
import type { HvacPaneCtrl } from '../climate/hvacPaneCtrl'
import { showSwitched } from './heatSources'

/** Heat for and from the engine. */
export const engineHeat = {
  /** Whether the key that has the hydronic heater warm the engine is hidden. */
  showEngPreHt(this: HvacPaneCtrl): boolean {
    const { RootState, dgnSvc } = this.services
    const { enginePreheat } = RootState.circuits
    return !enginePreheat || Boolean(dgnSvc.disableOptions.enginePreheat?.state ?? enginePreheat.hide)
  },

  preheat(this: HvacPaneCtrl): void {
    const { RootState, dgnSvc } = this.services
    const { enginePreheat } = RootState.circuits
    if (!enginePreheat?.noSource) {
      dgnSvc.configCan('enginePreheat', 'press')
      return
    }
    // Nothing reports it.
    dgnSvc.configCan('enginePreheat', enginePreheat.state ? 'off' : 'on')
    enginePreheat.state = !enginePreheat.state
  },

  /** Whether the block heater rests now: it must not take the power that the air conditioners need. */
  blockHeatRests(this: HvacPaneCtrl): boolean {
    const { hvacSvc, powerSvc } = this.services
    const hasNoPower = powerSvc.brekDiesel() && !powerSvc.powerStatus()
    return powerSvc.acCheck() || hasNoPower || powerSvc.disableStatus(hvacSvc.blockHeaterInfo)
  },

  /** Switches the block heater over. */
  blockHeat(this: HvacPaneCtrl): void {
    const { RootState, SocketSvc, dgnSvc } = this.services
    const { blockHeat, blockHeaterStatus } = RootState.circuits
    if (this.blockHeatRests()) return
    const goesOn = !blockHeaterStatus?.state && !blockHeaterStatus?.shed
    const message = blockHeaterStatus?.[goesOn ? 'onMessage' : 'offMessage']
    const commanded = blockHeat ?? blockHeaterStatus
    if (blockHeaterStatus) showSwitched(this.services, blockHeaterStatus, goesOn)
    if (message) {
      dgnSvc.canHandler(message as CommandList)
    } else if (commanded) {
      const switched = [0xff, goesOn ? 0xc8 : 0, 0xc0, 0, 0, 0, 0]
      SocketSvc.sendCAN([String(commanded.messagePGN), Number(commanded.circuit), ...switched])
    }
  },
}
