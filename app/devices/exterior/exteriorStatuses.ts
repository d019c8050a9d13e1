import { CareFreeAwning } from '../../../classes/Awning/CareFreeAwning'
import type { ButtonGroup } from '../../../classes/Machinery/ButtonGroup'
import type { CanData } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'
import { Utilities } from '../../../common/Utilities'
import type { ExteriorSvc } from './exteriorSvc'
import { machineOf } from './Machinery'

const DC_DIMMER_STATUS_3 = 'FEDA'

/** What slides, awnings and machines report, and the one command that has no circuit. */
export const exteriorStatuses = {
  /** A button is lit while its output is on. */
  slideStatus(this: ExteriorSvc, key: string, data: CanData, circuit: Circuit): void {
    if (key === DC_DIMMER_STATUS_3) lightButton(this.services.dgnSvc.slides, data, circuit)
  },

  awningStatus(this: ExteriorSvc, key: string, data: CanData, circuit: Circuit): void {
    if (key === DC_DIMMER_STATUS_3) lightButton(this.services.dgnSvc.awnings, data, circuit)
  },

  /** An awning that tells where it is. Byte 0 says which. */
  AWNING_STATUS(this: ExteriorSvc, data: CanData): void {
    const awning = this.services.dgnSvc.awnings[data[0] - 1]
    if (awning instanceof CareFreeAwning) awning.setStatusFromCan(data)
  },

  // The module's own outputs tell both directions in one message

  P8SlideStatus(this: ExteriorSvc, circuit: Circuit, _data: CanData, extends_: boolean, retracts: boolean): void {
    lightBoth(this.services.dgnSvc.slides, circuit, { Extend: extends_, Retract: retracts })
  },

  P8AwningStatus(this: ExteriorSvc, circuit: Circuit, _data: CanData, extends_: boolean, retracts: boolean): void {
    lightBoth(this.services.dgnSvc.awnings, circuit, { Ext: extends_, Ret: retracts })
  },

  P8MachineStatus(this: ExteriorSvc, { refName }: Circuit, _data: CanData, extends_: boolean, retracts: boolean): void {
    const { RootState, dgnSvc } = this.services
    const machine = machineOf(dgnSvc.machines, refName)
    if (!machine) {
      console.error(`No machine has the circuit ${refName}`)
      return
    }
    const [ext, ret] = [machine.ext, machine.ret].map(name => RootState.circuits[name ?? ''])
    if (ext) ext.state = extends_
    if (ret) ret.state = retracts
    if (ext?.revPol) for (const circuit of [ext, ret]) if (circuit) circuit.circuitDiagStatus = extends_ || retracts
  },

  /** Notes where a slider has put the awning, in steps of half a percent. */
  careFreeAwningPosition(this: ExteriorSvc, awning: CareFreeAwning, position: number): void {
    awning.movementPosition = position
  },

  /** Sends an awning to a position; 200 is fully out. */
  sendCareFreeCommand(this: ExteriorSvc, instance: number, position: number): void {
    const [byte0, byte3] = [instance, position].map(Utilities.convertToHex)
    this.services.dgnSvc.canHandler([`can,0x19FEF200,${byte0},0xFF,0xFF,${byte3},0xFF,0xFF,0xFF,0xFF`])
  },
}

function lightButton(groups: ButtonGroup[], [, , level]: CanData, { refName, circuitLocked = false }: Circuit): void {
  const button = groupOf(groups, refName)?.buttons[refName]
  if (button) Object.assign(button, { state: level >= 1, circuitLocked })
}

function lightBoth(groups: ButtonGroup[], { refName }: Circuit, states: Record<string, boolean>): void {
  const group = groupOf(groups, refName)
  for (const [direction, state] of Object.entries(states)) {
    const button = group?.buttons[group.refName + direction]
    if (button) button.state = state
  }
}

function groupOf(groups: ButtonGroup[], refName: string): ButtonGroup | undefined {
  return groups.find(({ buttons }) => buttons[refName])
}
