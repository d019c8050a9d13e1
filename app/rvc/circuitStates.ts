import type { CanData } from '../../common/can'
import type { Services } from '../services'

const NO_DATA = 0xff

/** AABB: the reading of a tank, or an indicator of the hydronic heater. Byte 0 is the circuit. */
export function readSensor(services: Services, data: CanData): void {
  const sensor = services.dgnSvc.circuits.AABB?.[data[0]]
  if (!sensor) return
  if (/tank/i.test(sensor.refName)) readTank(services, sensor.refName, data)
  if (sensor.type === 'ahIndicator') services.hvacSvc.ahIndicatorColor(data, sensor.refName)
}

/** AABB, E210 and FFB7 tell the state of the circuit that byte 0 names. */
export function readCircuitState(services: Services, key: string, data: CanData): void {
  const { RootState, dgnSvc, powerSvc } = services
  services.hvacSvc.hvacWarning(data, key)
  if (key === 'E210') readOption(services, data)

  const refName = dgnSvc.refNameAt(key, data[0])
  if (refName === 'emsDisable') {
    RootState.emsDisable = data[7] !== 1
    return
  }
  if (refName === 'agsStatus' && data[2] !== NO_DATA) services.choices.report(powerSvc.power, { ags: data[2] === 1 })
  if (refName === 'shoreBreakerSize') powerSvc.ADVANCE_AGS_STATUS(data)
  const circuit = dgnSvc.circuitAt(key, data[0])
  if (circuit && data[1] !== NO_DATA) services.choices.report(circuit, { state: data[1] > 0 })
}

/** A tank may have a condition under which its own standard status counts, and not this reading. */
function readTank({ RootState, evalSvc, socketCanSvc, tankSvc }: Services, refName: string, data: CanData): void {
  const { ignoreInstance } = socketCanSvc
  const condition = RootState.circuits[refName]?.ignoreCondition
  if (condition !== undefined) {
    if (evalSvc.eval(condition)) {
      ignoreInstance.delete(data[0])
      return
    }
    ignoreInstance.add(data[0])
  }
  tankSvc.TANK_STATUS(data)
}

function readOption(services: Services, data: CanData): void {
  const { backendSvc, dgnSvc } = services
  backendSvc.option(data)
  switch (String(dgnSvc.circuitAt('E210', data[0])?.type).toLowerCase()) {
    case 'e210power':
      services.powerSvc.E210_POWER_STATUS(data)
      break
    case 'triggers':
      services.powerSvc.E210_AGS_TRIGGER_STATUS(data)
      break
    case 'quiettime':
      services.powerSvc.tellQuietTime(data[4])
  }
}
