import { bits } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { fans, faultsOf, pumps } from './aquaHotFaults'

type Readings = Record<string, string | boolean>

/** What a message says of faults: that one is there, or that it isn't. It says nothing of those that are left out. */
export type FaultReport = Record<string, boolean | undefined>

export interface StatusReport {
  /** Under the names by which pages and configurations know them. */
  readings: Readings
  faults: FaultReport
}

/** What the burner or the electric elements do. */
export type HeatLevel = 'Off' | 'Low' | 'High' | 'Auto' | 'Error'

/** Any other number counts as off. */
const levels: Partial<Record<number, HeatLevel>> = { 0: 'Off', 1: 'Low', 2: 'High', 12: 'Auto', 14: 'Error' }

/** What the four values of two bits read as. */
type Texts = readonly [string, string, string, string]

const oneIs = (one: string, others: string): Texts => [others, one, others, others]
const onOff = oneIs('ON', 'OFF')
const heat: Texts = ['OFF', 'HOT WATER', 'ERROR', 'OFF']

/** The fields of two bits in the second status, each with its byte and its first bit. */
const fields: [reading: string, byte: number, bit: number, texts: Texts][] = [
  ['heatingZone1', 2, 0, heat],
  ['heatingZone2', 2, 2, heat],
  ['heatingZone3', 2, 4, heat],
  ['heatingZone4', 2, 6, heat],
  ['heatingZone5', 3, 0, heat],
  ['moduleTestMode', 3, 2, onOff],
  ['enginePreheat', 3, 4, heat],
  ['inputStatusDiesel', 4, 0, onOff],
  ['inputStatusElectricLow', 4, 2, onOff],
  ['inputStatusElectricHigh', 4, 4, onOff],
  ['inputStatusEnginePreheat', 4, 6, onOff],
  ['inputStatusZone1', 5, 0, onOff],
  ['inputStatusZone2', 5, 2, onOff],
  ['inputStatusZone3', 5, 4, onOff],
  ['inputStatusZone4', 5, 6, onOff],
  ['inputStatusZone5', 6, 0, onOff],
  ['voltageStatus', 6, 2, ['OK', 'Low Voltage', 'ERROR: VOLTAGE SHUTOFF', 'OK']],
  ['coolantLevelStatus', 7, 0, oneIs('ADD FLUID', 'OK')],
  ['sensorStatusLowLevel', 7, 0, oneIs('ADD FLUID', 'TANK FULL')],
  ['sensorStatusLowTemp', 7, 2, oneIs('INTERIOR HEAT', 'HOT WATER')],
  ['sensorStatusControlThermostat', 7, 4, oneIs('HEATING', 'AT TEMP')],
  ['sensorStatusDieselBurner', 7, 6, onOff],
]

export const heatingZones = ['heatingZone1', 'heatingZone2', 'heatingZone3', 'heatingZone4', 'heatingZone5']

/** The second status: what the heater does, what it is asked for, and what its sensors say. */
export function readStatus2(data: CanData): StatusReport & { burner: HeatLevel; electric: HeatLevel } {
  const readings = Object.fromEntries(
    fields.map(([reading, byte, bit, texts]): [string, string | boolean] => [reading, texts[bits(data[byte], bit, 2)]]),
  )
  const burner = levels[bits(data[1], 0, 4)]
  const electric = levels[bits(data[1], 4, 4)] ?? 'Off'
  const isStandingBy = burner === 'Off' && heatingZones.some(zone => readings[zone] === 'HOT WATER')
  const combustionHome = isHeating(burner) ? 'ON' : burner === 'Error' ? 'Error' : 'OFF'
  Object.assign(readings, {
    combustion: isStandingBy ? 'STANDBY' : combustionHome,
    combustionHome,
    electric: isHeating(electric) ? 'ON' : electric === 'Error' ? 'ERROR' : 'OFF',
    ...(electric !== 'Error' && {
      electricLow: electric === 'Low' ? 'ON' : 'OFF',
      electricHigh: electric === 'High' ? 'ON' : 'OFF',
    }),
    ...(electric === 'Auto' && { electricAuto: 'ON' }),
    inputStatusElectricStatus: elementsAskedFor(readings),
    burnerFault: bits(data[6], 4, 2) === 1,
  })
  return { burner: burner ?? 'Off', electric, readings, faults: faultsIn(readings, data[7] >> 4) }
}

export const isHeating = (level: HeatLevel | undefined) => level === 'Low' || level === 'High' || level === 'Auto'

function elementsAskedFor({ inputStatusElectricLow: low, inputStatusElectricHigh: high }: Readings): string {
  if (high === 'ON') return low === 'ON' ? 'Hi & Lo' : 'High'
  return low === 'ON' ? 'Low' : 'OFF'
}

/** Where only a reset ends a fault, a reading that is well says nothing of it. */
function faultsIn(readings: Readings, burnerAndThermostat: number): FaultReport {
  const { combustion, electric, voltageStatus, burnerFault, sensorStatusLowLevel } = readings
  const isShutOff = voltageStatus === 'ERROR: VOLTAGE SHUTOFF'
  return {
    combustion: combustion === 'Error',
    electric: electric === 'ERROR',
    ...Object.fromEntries([...heatingZones, 'enginePreheat'].map(heated => [heated, readings[heated] === 'ERROR'])),
    voltageStatus: isShutOff || undefined,
    voltageStatusLowVolt: isShutOff ? undefined : voltageStatus === 'Low Voltage',
    burnerFault: burnerFault === true || undefined,
    sensorStatusLowLevel: sensorStatusLowLevel === 'ADD FLUID',
    // The burner runs although the thermostat asks for no heat (4), or because it does (5).
    thermistorError: { 4: true, 5: false }[burnerAndThermostat],
    overHeatError: burnerAndThermostat === 4 || undefined,
  }
}

/** What the controller drives, two to a byte of the third status. Some heaters have boost pumps. */
export const outputs = [...pumps, ...fans, 'Diesel', 'ElectricHigh', 'ElectricLow', 'BurnerIndicator']
export const outputsWithBoostPumps = [
  ...pumps,
  ...fans,
  'Diesel',
  'BoostPump2',
  'ElectricLow',
  'BurnerIndicator',
  'BoostPump1',
]

const outputTexts: Texts = ['OFF', 'ON', 'OVER CRT', 'UNDR CRT']
const firstBoostPumpTexts: Texts = ['OFF', 'ON', 'Error: Over-Current', 'OFF']
const temperatureTexts: Texts = ['OK', 'TEMP HIGH', 'Error: Over-Temp', 'OK']
const pumpTemperatureTexts: Texts = ['OFF', 'ON', 'Error: Over-Temp', 'OFF']

/** The third status: what each output does and how warm it is. */
export function readStatus3(data: CanData, outputs: string[]): StatusReport {
  const readings: Readings = {}
  const faults: FaultReport = {}
  for (const [i, output] of outputs.entries()) {
    const both = bits(data[1 + Math.floor(i / 2)], 4 * (i % 2), 4)
    const state = bits(both, 0, 2)
    const temperature = bits(both, 2, 2)
    readings[`outputStatus${output}`] = (output === 'BoostPump1' ? firstBoostPumpTexts : outputTexts)[state]
    readings[`tempStatus${output}`] = (pumps.includes(output) ? pumpTemperatureTexts : temperatureTexts)[temperature]
    const { overCurrent, overTemperature, highTemperature } = faultsOf(output)
    faults[overCurrent] = state === 2
    faults[overTemperature] = temperature === 2
    if (highTemperature) faults[highTemperature] = temperature === 1
  }
  return { readings, faults }
}
