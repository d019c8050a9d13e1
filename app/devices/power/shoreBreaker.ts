import type { CanData } from '../../../common/can'
import { settingCommand } from './controllerSettings'
import type { PowerSvc } from './powerSvc'

/** In amperes: what it can be set to, unless the coach has a list of its own. */
const usualSizes = [15, 20, 30]

/** The setting of the main controller that has its size. */
const SIZE = 0x26
/** Under this number the main controller reports the size in byte 7. */
const SIZE_REPORT = 97
const NO_DATA = 0xff

/** How much the coach may take from shore. */
export const shoreBreaker = {
  /** Takes the size that the coach reports, in amperes. */
  reportShoreBreakerSize(this: PowerSvc, size: number): void {
    if (this.power.acPower) this.services.choices.report(this.power.acPower, { shoreBreakerSize: size })
  },

  setShoreBreakerSize(this: PowerSvc, size: number | string): void {
    if (!this.power.acPower) return
    this.services.choices.choose(this.power.acPower, { shoreBreakerSize: Number(size) })
    this.sendShoreBreakerSize()
  },

  /** The sizes that are offered. */
  breakerSizes(this: PowerSvc): number[] {
    return (this.power.acPower?.breakerSizeList ?? usualSizes).map(Number)
  },

  /** On a service of 50 A there is nothing to choose, unless that is among the sizes that are offered. */
  canChangeBreakerSize(this: PowerSvc): boolean {
    const { noEMSBreakerSize, shoreBreakerSize } = this.power.acPower ?? {}
    return !noEMSBreakerSize && (shoreBreakerSize !== 50 || this.breakerSizes().includes(50))
  },

  /** Sets the next of the sizes that are offered. */
  changeShoreBreakerSize(this: PowerSvc): void {
    const { shoreBreakerSize: size = 0 } = this.power.acPower ?? {}
    const sizes = this.breakerSizes()
    if (this.canChangeBreakerSize()) this.setShoreBreakerSize(sizes[sizes.indexOf(size) + 1] ?? sizes[0])
  },

  sendShoreBreakerSize(this: PowerSvc): void {
    const { RootState, SocketSvc, dgnSvc } = this.services
    const { shoreBreakerSize: size = 0, shoreBreakerSizeMessages: commands } = this.power.acPower ?? {}
    if (commands) dgnSvc.canHandler(commands[size])
    else SocketSvc.delayedCAN(settingCommand(this, RootState.QMDInstance, SIZE, size))
  },
}

/** Takes the size from what the main controller reports; byte 0 is the number of a setting. */
export function readBreakerSize(powerSvc: PowerSvc, data: CanData): void {
  const { power, transferSwitch } = powerSvc
  const { shoreBreakerSize, shoreBreakerSizeCircuit = '' } = power.acPower ?? {}
  const { shoreBreakerLock } = transferSwitch ?? {}
  const [setting, , size] = data
  if (setting === Number.parseInt(shoreBreakerSizeCircuit, 16)) takeSize(powerSvc, size, shoreBreakerLock)
  if (setting === SIZE_REPORT) takeSize(powerSvc, data[7], shoreBreakerLock ?? shoreBreakerSize === 50)
}

/** On a service of 50 A the size is given, unless that is among those to choose from. */
function takeSize(powerSvc: PowerSvc, size: number, isGiven = false): void {
  if (!powerSvc.transferSwitch || size === NO_DATA) return
  if (!isGiven || powerSvc.breakerSizes().includes(50)) powerSvc.reportShoreBreakerSize(size)
}
