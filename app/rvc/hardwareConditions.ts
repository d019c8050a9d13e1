import type { DgnSvc } from './dgnSvc'

/** Circuits that depend on which devices the coach has. */
export const hardwareConditions = {
  /** Notes the names of the devices on the bus, then adds or removes the circuits whose condition has changed. */
  evaluateHardwareConditions(this: DgnSvc): void {
    for (const device of this.deviceList?.devices ?? []) {
      if (!device) continue
      device.displayName ??= device.name
      if (!this.hardwareList.includes(device.displayName)) this.hardwareList.push(device.displayName)
    }
    const { circuits } = this.services.RootState
    for (const circuit of this.hardwareConditionalList) {
      const { refName, conditional } = circuit
      if (!this.services.evalSvc.eval(conditional)) delete circuits[refName]
      else circuits[refName] ??= circuit
    }
  },
}
