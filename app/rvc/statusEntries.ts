import type { CanData, CanRxFrame } from '../../common/can'
import type { Circuit } from '../../common/circuit'
import { Utilities } from '../../common/Utilities'
import type { SocketCanSvc } from './socketCanSvc'

/** What a solar charger shows that has fallen silent. */
const blankReadings = {
  chargerVolts: '--',
  chargerAmps: '--',
  panelVolts: '--',
  panelAmps: '--',
  maxCurrent: '--',
  boardTemp: '--',
  heatSinkTemp: '--',
  panelWatts: '--',
  chargePercent: '0 %',
  chargeMode: 'No Chrg',
  chargerStatus: 'OFF',
  batteryType: 'unknown',
  sourceAddress: undefined,
}

/** The lamps of a fault message: protect, amber warning, red stop, malfunction. */
const lampFields = [0x03, 0x0c, 0x30, 0xc0]

/** The entries of the dispatch table that do more than pass the bytes of a status on. */
export const statusEntries = {
  // Loads and dimmers

  DC_DIMMER_STATUS_3(this: SocketCanSvc, frame: CanRxFrame): void {
    const { backendSvc, dgnSvc, lightSvc } = this.services
    const { data } = frame
    const [number, , level] = data
    const { dcDim } = dgnSvc.circuits
    if (!dcDim) return
    const circuit = dgnSvc.circuitAt('dcDim', number)
    if (circuit) {
      if (circuit.processWarning) this.call('messageCenterSvc.processWarning', circuit.processWarning)
      circuit.circuitLocked = this.getCircuitLockState(data)
    }
    backendSvc.dcDIM(number, level)
    if (!dcDim[number]) return
    // `lightCircuits` mixes the numbers of all sections: with the number of a light, this may still be another circuit.
    if (lightSvc.lightCircuits.includes(number)) lightSvc.DC_DIMMER_STATUS_3(data)
    if (circuit) for (const type of [circuit.type].flat()) this.processType(type, circuit, frame)
  },

  DC_DIMMER_STATUS_1(this: SocketCanSvc, data: CanData): void {
    const { backendSvc, dgnSvc, lightSvc } = this.services
    const [number, , level] = data
    if (!dgnSvc.circuits.dcDim1?.[number]) return
    backendSvc.dcDIM1(number, level)
    if (lightSvc.lightCircuits.includes(number)) lightSvc.DC_DIMMER_STATUS_1(data)
  },

  DC_LOAD_STATUS(this: SocketCanSvc, frame: CanRxFrame): void {
    const { backendSvc, dgnSvc } = this.services
    const { data } = frame
    const circuit = dgnSvc.circuitAt('dcLoad', data[0])
    if (circuit) this.processType(circuit.type, circuit, frame)
    this.call('hvacSvc.fuelSourceStatus', hexTexts(data))
    backendSvc.DC_LOAD_STATUS(data)
  },

  /** The burner of the hydronic heater. */
  ostrelinDGN(this: SocketCanSvc, data: CanData): void {
    this.call('hvacSvc.fuelSourceStatus', hexTexts(data))
    const circuit = this.services.dgnSvc.circuitAt('dcLoad', data[0])
    if (circuit?.refName === 'aquaHotBurnerStatus') circuit.state = data[2] === 1
  },

  /** The module's own outputs: byte 1 is the circuit. */
  P8_DC_LOAD_STATUS(this: SocketCanSvc, frame: CanRxFrame): void {
    const { dgnSvc, lightSvc } = this.services
    const { data } = frame
    const circuit = dgnSvc.circuits.P8DcLoad?.[data[1]]
    this.P8_DC_STATUS_2(frame)
    if (circuit && circuit.isPWM !== false && lightSvc.lightCircuits.includes(data[1])) {
      lightSvc.P8LightStatus(data)
    }
  },

  P8_DC_STATUS_2(this: SocketCanSvc, { DGN: key, data }: CanRxFrame): void {
    const { backendSvc, dgnSvc } = this.services
    const number = data[1]
    if (dgnSvc.circuits.P8DcLoad?.[number]) backendSvc.P8DcLoad(number, data, key)
  },

  /** Hands the status of a load or dimmer to the service that owns circuits of this type. */
  processType(this: SocketCanSvc, type: Circuit['type'], circuit: Circuit, { DGN: key, data }: CanRxFrame): void {
    switch (String(type).toLowerCase()) {
      case 'fan':
        this.call('ventFanSvc.dcDimVentFanLidStatus', circuit, circuit.refName, data[2])
        break
      case 'hvacstatus':
        this.call('hvacSvc.hvacStatus', data, circuit)
        break
      case 'hvacindicator':
        this.call('hvacSvc.processIndicators', data, circuit)
        break
      case 'shadeindicator':
        this.call('shadeSvc.WINDOW_SHADE_CONTROL_STATUS', key, data, circuit)
        break
      case 'awning':
        this.call('exteriorSvc.awningStatus', key, data, circuit)
        break
      case 'slide':
      case 'enhancedsafetyslide':
        this.call('exteriorSvc.slideStatus', key, data, circuit)
        break
      case 'ags':
        this.call('powerSvc.agsAltStatus', circuit)
        break
      case 'dcdimems':
        this.call('powerSvc.processDcDimEms', circuit)
    }
  },

  getCircuitLockState(data: CanData): boolean {
    return data[3] === 253
  },

  // Shades, climate, tanks, radio

  WINDOW_SHADE_CONTROL_STATUS(this: SocketCanSvc, { DGN: key, data }: CanRxFrame): void {
    this.call('shadeSvc.WINDOW_SHADE_CONTROL_STATUS', key, data)
  },

  THERMOSTAT_AMBIENT_STATUS(this: SocketCanSvc, data: CanData): void {
    this.call('hvacSvc.THERMOSTAT_AMBIENT_STATUS', hexTexts(data))
  },

  /** In some coaches a zone's load is known to be shed only by what its thermostat says. */
  THERMOSTAT_STATUS_1(this: SocketCanSvc, data: CanData): void {
    const { hvacSvc } = this.services
    this.call('hvacSvc.THERMOSTAT_STATUS_1', data)
    const zone = hvacSvc.zones[data[0]]
    if (hvacSvc.Hvac[zone]?.checkDcDimForEms) this.call('powerSvc.checkDcDimEmsShed', zone)
  },

  TANK_STATUS(this: SocketCanSvc, data: CanData): void {
    if (!this.ignoreInstance.has(data[0])) this.call('tankSvc.TANK_STATUS', data)
  },

  FUSION_RADIO_STATUS(this: SocketCanSvc, { SA, data }: CanRxFrame): void {
    this.call('radioSvc.FUSION_STATUS', data)
    this.call('radioSvc.fusionHardware', SA)
  },

  // Generator and inverter

  /** Byte 0 is the device: 0 is the generator. */
  DEVICE_DATA_STATUS(this: SocketCanSvc, data: CanData): void {
    if (data[0] === 0 && this.services.powerSvc.onan) this.call('powerSvc.processOnanMessage', data)
  },

  /** Counts only while at most one of the lamps is on. */
  ONAN_ACTIVE_FAULT_STATUS(this: SocketCanSvc, data: CanData): void {
    const oneLamp = lampFields.some(field => (data[0] & ~field) === 0)
    if (oneLamp) this.call('powerSvc.ONAN_ACTIVE_FAULT_STATUS', data)
  },

  INVERTER_CONFIGURATION_STATUS_3(this: SocketCanSvc, frame: CanRxFrame): void {
    console.log('INVERTER_CONFIGURATION_STATUS_3', frame)
    this.call('powerSvc.INVERTER_CONFIGURATION_STATUS_3', frame.data)
  },

  /** Several makes use this message, each in its own way. */
  PROPRIETARY_STATUS(this: SocketCanSvc, frame: CanRxFrame): void {
    const { inverter, power } = this.services.powerSvc
    const { data } = frame
    if ([0x20, 0x29, 0x68].includes(data[0]) && [0xcf, 0xd7].includes(data[1])) {
      this.call('exteriorSvc.validSystem.VALID_SLIDES', data)
      return
    }
    if (data[0] === 0x2a && this.call('powerSvc.raza.GENERATOR_MODE', data)) return
    if (power.dcPower?.batterySystem === 'goPowerShunt') {
      this.call('powerSvc.goPowerShunt.house.GOPOWER_SHUNT_PROPRIETARY_DGN', frame)
    } else if (inverter.name === 'Magnum') {
      this.call('powerSvc.inverter.MAGNUM_PROPRIETARY_DGN', frame)
    } else if (inverter.name === 'Xantrex') {
      this.call('powerSvc.inverter.XANTREX_PROPRIETARY_DGN', frame)
    }
  },

  // Solar chargers

  GENERIC_CONFIGURATION_STATUS(this: SocketCanSvc, { SA, data }: CanRxFrame): void {
    const { goPower, solarChargers } = this.services.powerSvc
    if (!goPower || SA === undefined) return
    for (const charger of solarChargers) {
      if (charger?.getSourceAddress() === SA) charger.setFirmwareRevision(data[3])
    }
  },

  SOLAR_CONFIG_STATUS(this: SocketCanSvc, data: CanData): void {
    this.call('powerSvc.SOLAR_CONFIG_STATUS', data)
    if (!this.services.powerSvc.goPower) this.solarReset(data)
  },

  SOLAR_DC_SOURCE_STATUS(this: SocketCanSvc, { SA, data }: CanRxFrame): void {
    this.call('powerSvc.SOLAR_DC_SOURCE_STATUS', data, SA)
  },

  /** Blanks the readings of a charger unless it speaks again within 50 s. */
  solarReset(this: SocketCanSvc, [instance]: CanData): void {
    this.allSolarTimers[instance]?.after(50_000, () => {
      const charger = this.services.powerSvc.solarChargers[instance]
      if (!charger) return
      Object.assign(charger, blankReadings)
      charger.getChargerColor()
    })
  },
}

/** Byte 0 as it is and the others as two hex digits each. */
function hexTexts([first, ...others]: CanData): (number | string)[] {
  return [first, ...Utilities.intToHex(others)]
}
