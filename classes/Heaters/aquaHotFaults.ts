/** One fault that a hydronic heater can have. */
export interface HeaterFault {
  readonly description: string
  hasFault: boolean
  /** When it was first raised since the last reset, and when last; empty before that. */
  initFaultDate: string
  mostRecentFaultDate: string
  /** The list of faults shows when it was. */
  expanded: boolean
}

export const pumps = ['Pump1', 'Pump2', 'Pump3', 'Pump4']
export const fans = ['ZoneFan1', 'ZoneFan2', 'ZoneFan3', 'ZoneFan4', 'ZoneFan5']
const heatSources = ['Diesel', 'ElectricHigh', 'ElectricLow']
const boostPumps = ['BoostPump1', 'BoostPump2']

/** What can be wrong with an output, by the key of that fault. Each kind of output has some of these. */
interface OutputFaults {
  underCurrent?: string
  overCurrent: string
  overTemperature: string
  highTemperature?: string
}

const kinds: Record<keyof OutputFaults, string> = {
  underCurrent: 'UNDR CRT',
  overCurrent: 'OVER CRT',
  overTemperature: 'Over-Temp',
  highTemperature: 'TEMP HIGH',
}

/** The keys of the faults of an output: `faultsOf('Diesel').overCurrent`. */
export function faultsOf(output: string): OutputFaults {
  const overCurrent = `outputStatus${output}OverCrt`
  const underCurrent = `outputStatus${output}UndrCrt`
  const highTemperature = `tempStatus${output}TempHigh`
  if (pumps.includes(output)) return { underCurrent, overCurrent, overTemperature: `tempStatus${output}` }
  if (boostPumps.includes(output)) {
    return { overCurrent, overTemperature: `outputStatus${output}OverTemp`, highTemperature }
  }
  return { underCurrent, overCurrent, overTemperature: `tempStatus${output}OverTemp`, highTemperature }
}

type Described = [key: string, description: string]

function described(output: string): Described[] {
  // "ZoneFan1" is "Fan 1", "BurnerIndicator" is "Burner".
  const device = output.replace(/^Zone|Indicator$/g, '').replace(/\B([A-Z\d])/g, ' $1')
  return Object.entries(faultsOf(output)).map(([kind, key]) => [
    key,
    `${device} Error: ${kinds[kind as keyof OutputFaults]}`,
  ])
}

const burner = described('BurnerIndicator')

/** Every fault by its key, in the order in which they are listed. */
export const faultDescriptions: Record<string, string> = {
  combustion: 'Combustion Error',
  burnerFault: 'Burner Fault',
  electric: 'Electric Error',
  heatingZone1: 'Heating Zone 1 Error',
  heatingZone2: 'Heating Zone 2 Error',
  heatingZone3: 'Heating Zone 3 Error',
  heatingZone4: 'Heating Zone 4 Error',
  heatingZone5: 'Heating Zone 5 Error',
  enginePreheat: 'Engine Preheat Error',
  voltageStatus: 'VOLTAGE ERROR: VOLTAGE SHUTOFF',
  voltageStatusLowVolt: 'VOLTAGE ERROR: LOW VOLTAGE',
  sensorStatusLowLevel: 'Low Level Shutoff',
  ...Object.fromEntries([...pumps, ...fans, ...heatSources].flatMap(described)),
  ...Object.fromEntries([...burner.slice(0, 2), ...boostPumps.flatMap(described), ...burner.slice(2)]),
  thermistorError: 'Thermistor Reading Invalid',
  overHeatError: 'Overheat',
  batteryDisconnect: 'Battery Disconnect Switch Off',
  noFault: 'No Fault',
  noCommunication: 'No Communication with Aqua-Hot Module',
}

const overCurrent = (output: string) => faultsOf(output).overCurrent
const overTemperature = (output: string) => faultsOf(output).overTemperature

/** The faults by the codes with which the heater lists them. */
export const faultCodes = [
  ...pumps.map(overCurrent),
  ...pumps.map(overTemperature),
  ...fans.map(overCurrent),
  ...fans.map(overTemperature),
  ...heatSources.map(overCurrent),
  ...heatSources.map(overTemperature),
  'voltageStatus',
  'sensorStatusLowLevel',
  'combustion',
  'batteryDisconnect',
  ...boostPumps.map(overCurrent),
  ...boostPumps.map(overTemperature),
  overCurrent('BurnerIndicator'),
  overTemperature('BurnerIndicator'),
  'thermistorError',
  'overHeatError',
]

/** A heater without faults. */
export function noFaults(descriptions = faultDescriptions): Record<string, HeaterFault> {
  const fault = { hasFault: false, initFaultDate: '', mostRecentFaultDate: '', expanded: false }
  return Object.fromEntries(Object.entries(descriptions).map(([key, description]) => [key, { ...fault, description }]))
}
