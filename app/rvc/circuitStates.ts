import type { CanData } from '../../common/can'
import type { SocketCanSvc } from './socketCanSvc'

/** What the messages AABB, E210 and FFB7 tell of the circuit that byte 0 names. */
export const circuitStates = {
  /** AABB: the reading of a tank, or an indicator of the hydronic heater. */
  readSensor(this: SocketCanSvc, data: CanData): void {
    const sensor = this.services.dgnSvc.circuits.AABB?.[data[0]]
    if (!sensor) return
    if (/tank/i.test(sensor.refName)) this.readTank(sensor.refName, data)
    if (sensor.type === 'ahIndicator') this.call('hvacSvc.ahIndicatorColor', data, sensor.refName)
  },

  /** A tank may have a condition under which its own standard status counts, and not this reading. */
  readTank(this: SocketCanSvc, refName: string, data: CanData): void {
    const { RootState, dgnSvc } = this.services
    const condition = RootState.circuits[refName]?.ignoreCondition
    if (condition !== undefined) {
      if (dgnSvc.eval(condition)) {
        this.ignoreInstance.delete(data[0])
        return
      }
      this.ignoreInstance.add(data[0])
    }
    this.call('tankSvc.TANK_STATUS', data)
  },

  readCircuitState(this: SocketCanSvc, key: string, data: CanData): void {
    const { RootState, dgnSvc, powerSvc } = this.services
    this.call('hvacSvc.hvacWarning', data, key)
    if (key === 'E210' && RootState.options) this.readOption(data)

    const refName = dgnSvc.refNameAt(key, data[0])
    if (refName === 'emsDisable') {
      RootState.emsDisable = data[7] !== 1
      return
    }
    if (refName === 'agsStatus') powerSvc.power.ags = data[2] === 1
    if (refName === 'shoreBreakerSize') this.call('powerSvc.ADVANCE_AGS_STATUS', data)
    const circuit = dgnSvc.circuitAt(key, data[0])
    if (circuit) circuit.state = data[1] > 0
  },

  readOption(this: SocketCanSvc, data: CanData): void {
    const { RootState, dgnSvc } = this.services
    this.call('backendSvc.option', data)
    switch (String(dgnSvc.circuitAt('E210', data[0])?.type).toLowerCase()) {
      case 'e210power':
        this.call('powerSvc.E210_POWER_STATUS', data)
        break
      case 'triggers':
        this.call('powerSvc.E210_AGS_TRIGGER_STATUS', data)
        break
      case 'quiettime':
        RootState.quietTimeEnabled = data[4] === 0
    }
  },
}
