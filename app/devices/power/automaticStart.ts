import type { CanData } from '../../../common/can'
import type { PowerSvc } from './powerSvc'

/** The setting of the main controller that says whether the automatic start is on. */
const ENABLED = 0x01
/** The starter of the engine asks for all that it goes by. */
const engineSettings = [0x2f, 0x2e, 0x33, 0x2b, 0x2c, 0x31, 0x0c, 0x0d, 0x0e, 0x0f, 0x16, 0x15, 0x58]
/** The controller of the engine. */
const ENGINE = 0x94

/** The automatic start of the generator, or of the engine where the coach has that. */
export const automaticStart = {
  /** Byte 0 is a setting of the main controller, byte 2 its value. */
  ADVANCE_AGS_STATUS(this: PowerSvc, [setting, , value]: CanData): void {
    if (setting === ENABLED) this.power.ags = value === 1
  },

  /** Switches it on or off. */
  agsToggle(this: PowerSvc): void {
    const { RootState, dgnSvc } = this.services
    const { altAGS, hasAes } = this.power.acPower?.ags ?? {}
    const { shoreSense } = RootState.circuits
    const on = !this.power.ags
    this.power.ags = on
    if (altAGS) {
      dgnSvc.configCan(altAGS, on ? 'on' : 'off')
      return
    }
    if (!hasAes) {
      switchSetting(this, 0x00, on)
      switchSetting(this, ENABLED, on)
    } else if (on) {
      this.toggleCommand(0x00, 1)
      switchSetting(this, ENABLED, on)
      this.requestStatus(0x0d, ENGINE)
      for (const setting of engineSettings) this.requestStatus(setting)
    } else {
      this.requestStatus(ENABLED)
      this.toggleCommand(ENABLED, 0)
      this.toggleCommand(0x06, 0)
      switchSetting(this, 0x58, on)
      this.toggleCommand(0x4f, 0)
      this.toggleCommand(0xb8, 0)
    }
    if (!on && shoreSense) switchSetting(this, shoreSense.altCommand ? 0xac : 0xae, on)
  },

  // Whatever starts an engine needs somebody near it.

  /** Does something that only the local link may do, or tells the owner so. */
  remoteWarning(this: PowerSvc, operation?: () => void): void {
    if (this.services.SocketSvc.activeSocket() === 'local') {
      operation?.()
    } else {
      this.remoteConfirm = true
      this.genStartRequested = false
    }
  },

  resetRemoteWarning(this: PowerSvc): void {
    this.remoteConfirm = false
  },
}

/** Has the main controller tell the new value as well. */
function switchSetting(powerSvc: PowerSvc, setting: number, on: boolean): void {
  powerSvc.toggleCommand(setting, Number(on))
  powerSvc.requestStatus(setting)
}
