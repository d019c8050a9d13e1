import type { CanCommand, Purpose } from '../../../common/can'
import type { PowerSvc } from './powerSvc'

/** The settings that the coach's main controller keeps, by their numbers: the automatic start and the like. */
export const controllerSettings = {
  toggleCommand(this: PowerSvc, setting: number, value: number, purpose?: Purpose): void {
    const { RootState, SocketSvc } = this.services
    const controller = this.power.acPower?.ags?.instance ?? RootState.QMDInstance
    SocketSvc.sendCAN(settingCommand(this, controller, setting, value), purpose)
  },

  /** Asks for a setting, of another controller if its instance is given. */
  requestStatus(this: PowerSvc, setting: number, controller?: number): void {
    const { RootState, SocketSvc } = this.services
    const [instance, request] = controller === undefined ? [RootState.QMDInstance, 0xd3] : [controller, 0xe0]
    SocketSvc.delayedCAN(['0x19FED900', 0xff, instance, setting, 0x0f, 0xff, 0xff, request, 0xff])
  },
}

/** The command that gives a setting of a controller its value, in one byte or two. */
export function settingCommand(
  { services }: PowerSvc,
  controller: number,
  setting: number,
  low: number,
  high = 0,
): CanCommand {
  return ['0x19FED900', 0xff, controller, setting, 0x0f, low, high, 0xd1, services.build.variableWriteCode]
}
