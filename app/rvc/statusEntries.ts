import { GoPowerShunt } from '../../classes/Power/GoPowerShunt'
import { bits } from '../../common/bytes'
import type { CanData, CanRxFrame } from '../../common/can'
import type { Circuit } from '../../common/circuit'
import type { Services } from '../services'

/** What a solar charger shows that has fallen silent. */
const blankReadings = {
  chargerVolts: '--',
  chargerAmps: '--',
  panelVolts: '--',
  panelAmps: '--',
  batteryVolts: '--',
  batteryAmps: '--',
  maxCurrent: '--',
  boardTemp: '--',
  heatSinkTemp: '--',
  chargePercent: '0 %',
  chargeMode: 'No Chrg',
  chargerStatus: 'OFF',
  batteryType: 'unknown',
  sourceAddress: undefined,
}

const NO_DATA = 0xff
/** In ms. */
const SOLAR_SILENCE = 50_000

/** The first bits of the lamps in a fault message: protect, amber warning, red stop, malfunction. */
const lamps = [0, 2, 4, 6]

// The readers of the dispatch table that do more than pass the bytes of a status on

// Loads and dimmers

export function DC_DIMMER_STATUS_3(services: Services, frame: CanRxFrame): void {
  const { backendSvc, dgnSvc, lightSvc, messageCenterSvc } = services
  const { data } = frame
  const [number, , level] = data
  const { dcDim } = dgnSvc.circuits
  if (!dcDim) return
  const circuit = dgnSvc.circuitAt('dcDim', number)
  if (circuit) circuit.circuitLocked = data[3] === 253
  if (level === NO_DATA && data[6] === NO_DATA) return
  backendSvc.dcDIM(number, level)
  if (circuit?.processWarning) messageCenterSvc.processWarning(circuit.processWarning)
  if (!dcDim[number]) return
  // `lightCircuits` mixes the numbers of all sections: with the number of a light, this may still be another circuit.
  if (lightSvc.lightCircuits.includes(number)) lightSvc.DC_DIMMER_STATUS_3(data)
  if (circuit) for (const type of [circuit.type].flat()) processType(services, type, circuit, frame)
}

export function DC_DIMMER_STATUS_1({ backendSvc, dgnSvc, lightSvc }: Services, { data }: CanRxFrame): void {
  const [number, , level] = data
  if (!dgnSvc.circuits.dcDim1?.[number]) return
  backendSvc.dcDIM1(number, level)
  if (lightSvc.lightCircuits.includes(number)) lightSvc.DC_DIMMER_STATUS_1(data)
}

export function DC_LOAD_STATUS(services: Services, frame: CanRxFrame): void {
  const { backendSvc, dgnSvc } = services
  const { data } = frame
  const circuit = dgnSvc.circuitAt('dcLoad', data[0])
  backendSvc.DC_LOAD_STATUS(data)
  if (circuit) processType(services, circuit.type, circuit, frame)
  services.hvacSvc.fuelSourceStatus(data)
}

/** The burner of the hydronic heater. */
export function ostrelinDGN(services: Services, { data }: CanRxFrame): void {
  services.hvacSvc.fuelSourceStatus(data)
  const circuit = services.dgnSvc.circuitAt('dcLoad', data[0])
  if (circuit?.refName === 'aquaHotBurnerStatus') circuit.state = data[2] === 1
}

/** The module's own outputs: byte 1 is the circuit. */
export function P8_DC_LOAD_STATUS(services: Services, frame: CanRxFrame): void {
  const { dgnSvc, lightSvc } = services
  const { data } = frame
  const circuit = dgnSvc.circuits.P8DcLoad?.[data[1]]
  P8_DC_STATUS_2(services, frame)
  if (circuit && circuit.isPWM !== false && lightSvc.lightCircuits.includes(data[1])) {
    lightSvc.P8LightStatus(data)
  }
}

export function P8_DC_STATUS_2({ backendSvc, dgnSvc }: Services, { DGN: key, data }: CanRxFrame): void {
  const number = data[1]
  if (dgnSvc.circuits.P8DcLoad?.[number]) backendSvc.P8DcLoad(number, data, key)
}

// Climate and tanks

/** In some coaches a zone's load is known to be shed only by what its thermostat says. */
export function THERMOSTAT_STATUS_1(services: Services, { data }: CanRxFrame): void {
  const { hvacSvc, powerSvc } = services
  hvacSvc.THERMOSTAT_STATUS_1(data)
  const zone = hvacSvc.zones[data[0]]
  if (hvacSvc.climateZones[zone]?.checkDcDimForEms) powerSvc.checkDcDimEmsShed(zone)
}

export function TANK_STATUS({ socketCanSvc, tankSvc }: Services, { data }: CanRxFrame): void {
  if (!socketCanSvc.ignoreInstance.has(data[0])) tankSvc.TANK_STATUS(data)
}

// Generator and proprietary messages

/** Byte 0 is the device: 0 is the generator. */
export function DEVICE_DATA_STATUS({ powerSvc }: Services, { data }: CanRxFrame): void {
  if (data[0] === 0) powerSvc.onan?.processOnanMessage(data)
}

/** Counts only while at most one of the lamps is on. */
export function ONAN_ACTIVE_FAULT_STATUS({ powerSvc }: Services, frame: CanRxFrame): void {
  const lit = lamps.filter(first => bits(frame.data[0], first, 2) > 0)
  if (lit.length <= 1) powerSvc.onan?.ONAN_ACTIVE_FAULT_STATUS(frame.data, frame)
}

export function PROPRIETARY_STATUS(services: Services, frame: CanRxFrame): void {
  const { inverter } = services.powerSvc
  if (isForOthers(services, frame)) return
  if (inverter.name === 'Magnum') inverter.MAGNUM_PROPRIETARY_DGN(frame.data)
  else if (inverter.name === 'Xantrex') inverter.XANTREX_PROPRIETARY_DGN(frame.data)
}

/** The same message, where a configuration names it after the inverter. */
export function XANTREX_PROPRIETARY_DGN(services: Services, frame: CanRxFrame): void {
  if (!isForOthers(services, frame)) services.powerSvc.inverter.XANTREX_PROPRIETARY_DGN(frame.data)
}

// Solar chargers

/** Packets of long texts: a chassis bridge tells the vehicle's number, a charger of Go Power! its model. */
export function DEVICE_DATA({ powerSvc }: Services, frame: CanRxFrame): void {
  powerSvc.chassisBridge?.VIN(frame.data, frame)
  for (const charger of powerSvc.solarReaders('DEVICE_DATA', frame)) charger.DEVICE_DATA(frame.data, frame)
}

/** The shunts of Go Power! tell their faults in the same message. */
export function SOLAR_DC_SOURCE_STATUS(services: Services, frame: CanRxFrame): void {
  const { powerSvc } = services
  const shunt = shuntAt(services, frame, true)
  const [charger] = powerSvc.solarChargersAt(frame.SA)
  if (shunt) shunt.DC_SOURCE_STATUS_6(frame.data, frame)
  else if (powerSvc.solarDcSource[charger?.number]?.type === 'solarPanel') charger.DC_SOURCE_STATUS_1(frame.data)
}

export function SOLAR_CONFIG_STATUS(services: Services, frame: CanRxFrame): void {
  const { powerSvc } = services
  for (const charger of powerSvc.solarReaders('SOLAR_CONFIG_STATUS', frame)) {
    charger.SOLAR_CONFIG_STATUS(frame.data, frame)
  }
  if (!powerSvc.goPower) solarReset(services, frame.data)
}

/** Slides, a regulator and shunts use the message of the inverters as well, each in its own way. They read what is theirs. */
function isForOthers(services: Services, frame: CanRxFrame): boolean {
  const { raza } = services.powerSvc
  const { data } = frame
  const shunt = shuntAt(services, frame, GoPowerShunt.isAbout(data))
  if ([0x20, 0x29, 0x68].includes(data[0]) && [0xcf, 0xd7].includes(data[1])) {
    services.exteriorSvc.validSystem?.VALID_SLIDES(data)
  } else if (data[0] === 0x2a && raza) {
    raza.GENERATOR_MODE(data)
  } else if (shunt) {
    shunt.GOPOWER_SHUNT_PROPRIETARY_DGN(data, frame)
  } else {
    return false
  }
  return true
}

/** The shunts of the coach, if it is one of them that speaks. Old modules don't tell who does; then `otherwise` counts. */
function shuntAt({ powerSvc }: Services, { SA }: CanRxFrame, otherwise: boolean): GoPowerShunt | undefined {
  const system = powerSvc.batterySystem()
  const isTheirs = SA === undefined ? otherwise : GoPowerShunt.isAt(SA)
  return system instanceof GoPowerShunt && isTheirs ? system : undefined
}

/** Hands the status of a load or dimmer to the service that owns circuits of this type. */
function processType(
  services: Services,
  type: Circuit['type'],
  circuit: Circuit,
  { DGN: key, data }: CanRxFrame,
): void {
  switch (String(type).toLowerCase()) {
    case 'fan':
      services.ventFanSvc.dcDimVentFanLidStatus(circuit, circuit.refName, data[2])
      break
    case 'hvacstatus':
      services.hvacSvc.hvacStatus(data, circuit)
      break
    case 'hvacindicator':
      services.hvacSvc.processIndicators(data, circuit)
      break
    case 'shadeindicator':
      services.shadeSvc.WINDOW_SHADE_CONTROL_STATUS(key, data, circuit)
      break
    case 'awning':
      services.exteriorSvc.awningStatus(key, data, circuit)
      break
    case 'slide':
    case 'enhancedsafetyslide':
      services.exteriorSvc.slideStatus(key, data, circuit)
      break
    case 'ags':
      services.powerSvc.agsAltStatus(circuit)
      break
    case 'dcdimems':
      services.powerSvc.processDcDimEms(circuit)
  }
}

/** Blanks the readings of a charger that falls silent. */
function solarReset({ SocketSvc, powerSvc, socketCanSvc }: Services, [instance]: CanData): void {
  const timer = socketCanSvc.allSolarTimers[instance]
  if (!timer) return
  SocketSvc.awaitSilence(timer, SOLAR_SILENCE, () => {
    const charger = powerSvc.solarChargers[instance]
    if (charger) Object.assign(charger, blankReadings)
  })
}
