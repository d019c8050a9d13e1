import {
  type HeatLevel,
  heatingZones,
  isHeating,
  outputs,
  outputsWithBoostPumps,
  readStatus2,
  readStatus3,
  type StatusReport,
} from '../../../classes/Heaters/aquaHotStatuses'
import { bits } from '../../../common/bytes'
import type { Choices } from '../../../common/Choices'
import type { CanData } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'
import type { Services } from '../../services'
import { lampColor } from '../../state/loadStatuses'
import { nameLevel } from '../../state/options/heaters'
import type { AquaHotSvc, HeaterStatus } from './aquaHotSvc'

/** In ms: how long the heater may be silent. */
const SILENCE = 60_000

/** What the dot on the key of the burner also tells: it has a fault, or its indicator lamp is lit. */
export const FAULT = 'rgba(255,0,0,1)'
const LIT = 'rgba(65,200,57,1)'

/** What the hydronic heater says by itself, and where the coach shows it. */
export const aquaHotStatuses = {
  WATERHEATER_STATUS_2(this: AquaHotSvc, data: CanData): void {
    const { services } = this
    const heater = this.waterHeaterStatus[`waterHeater${data[0]}`]
    if (heater) {
      const report = readStatus2(data)
      takeStatus2(this, heater, report)
      showOnKeys(services, report)
      showInRooms(services, report)
      if (String(data) === '1,0,0,0,0,0,0,16') this.forgetFaults()
    }
    refreshConditions(services)
  },

  WATERHEATER_STATUS_3(this: AquaHotSvc, data: CanData): void {
    const { services } = this
    const heater = this.waterHeaterStatus[`waterHeater${data[0]}`]
    if (heater) {
      const { readings, faults } = readStatus3(data, hasBoostPumps(this) ? outputsWithBoostPumps : outputs)
      Object.assign(heater, readings)
      this.reportFaults(faults)
      const { diesel } = services.RootState.circuits
      const lamp = bits(data[7], 0, 2)
      if (diesel && lamp === 1) diesel.color = LIT
      // While it is off, an indicator of the coach may tell more of the burner.
      else if (diesel && (lamp > 0 || diesel.AHActive === undefined)) diesel.color = lampColor(false)
    }
    refreshConditions(services)
  },

  /** An A400D or A450D. Only these have a sensor for low temperature, and boost pumps from firmware 2 on. */
  isOf400Series(this: AquaHotSvc): boolean {
    return ['A450D', 'A400D'].includes(this.aquaHotReporter?.model ?? '')
  },

  /** Names and hides the keys of the heater as its series needs it, which its serial number tells: "A450D..." */
  fitKeys(this: AquaHotSvc): void {
    const [, series, next] = this.aquaHotReporter?.serialNumber ?? ''
    if (series !== '4' && series !== '6') return
    const { electricStatusHigh: high, electricStatusLow: low, enginePreheat } = this.services.RootState.circuits
    if (high && low) {
      high.hide = series === '4'
      low.name = series === '4' ? 'Aqua-Hot' : 'Aqua-Hot Low'
    }
    if (enginePreheat) enginePreheat.hide = series === '4' && next === '0'
  },
}

/** The heater speaks: what it says counts until it has been silent for too long. */
export function takeStatus2(service: AquaHotSvc, heater: HeaterStatus, { readings, faults }: StatusReport): void {
  Object.assign(heater, { status: 'OK', aquahotStatus: 'OK' }, readings)
  service.reportFaults({ noCommunication: false, ...faults })
  service.services.SocketSvc.awaitSilence(service.silence, SILENCE, () => {
    service.reportFaults({ noCommunication: true })
    Object.assign(heater, { status: 'No Communication', aquahotStatus: 'No Communication' })
  })
}

const hasBoostPumps = (heater: AquaHotSvc) =>
  heater.isOf400Series() && (heater.aquaHotReporter?.majorFirmwareRev ?? 0) >= 2

/** The conditions of the keys have the last word. */
export function refreshConditions({ RootState, evalSvc }: Services): void {
  const { diesel, electric, enginePreheat } = RootState.circuits
  evalSvc.circuitStateConditional([diesel, electric, enginePreheat])
}

function showOnKeys(
  { RootState, choices }: Services,
  { burner, electric, readings }: StatusReport & { burner: HeatLevel; electric: HeatLevel },
): void {
  const { circuits } = RootState
  if (circuits.diesel) {
    showLevel(choices, circuits.diesel, burner)
    if (readings.burnerFault) circuits.diesel.color = FAULT
    if (readings.sensorStatusLowLevel === 'ADD FLUID') circuits.diesel.color = lampColor(false)
  }
  if (circuits.electric) showLevel(choices, circuits.electric, electric)
  const isWarming = readings.enginePreheat === 'HOT WATER'
  if (circuits.enginePreheat) Object.assign(circuits.enginePreheat, { state: isWarming, color: lampColor(isWarming) })
}

function showLevel(choices: Choices, source: Circuit, level: HeatLevel): void {
  const isOn = isHeating(level)
  choices.report(source, { state: isOn })
  source.color = lampColor(isOn)
  if (source.AHActive !== undefined) source.AHActive = isOn
  if (source.nonCVAHName) nameLevel(source, isOn ? level : '')
}

/** Each heating zone warms a room or a heated floor. One with a fault leaves them as they were. */
export function showInRooms({ RootState, hvacSvc }: Services, { readings }: StatusReport): void {
  for (const heatingZone of heatingZones) {
    const circuit = RootState.circuits[`${heatingZone}AH`]
    if (!circuit || readings[heatingZone] === 'ERROR') continue
    const isOn = readings[heatingZone] === 'HOT WATER'
    const { room = '' } = circuit
    const floor = room.includes('FHStatus') && RootState.circuits[room]
    const zone = hvacSvc.climateZones[room]
    if (floor) floor.state = isOn
    else if (zone) zone.indicators.AH.status = isOn
    circuit.state = isOn
  }
}
