import type { CanData, CanRxFrame } from '../../common/can'
import type { Services } from '../services'
import { TOVRIK_OPTIONS } from './optionEntries'
import {
  DC_DIMMER_STATUS_1,
  DC_DIMMER_STATUS_3,
  DC_LOAD_STATUS,
  DEVICE_DATA_STATUS,
  GENERIC_CONFIGURATION_STATUS,
  ONAN_ACTIVE_FAULT_STATUS,
  ostrelinDGN,
  P8_DC_LOAD_STATUS,
  P8_DC_STATUS_2,
  PROPRIETARY_STATUS,
  SOLAR_CONFIG_STATUS,
  TANK_STATUS,
  THERMOSTAT_STATUS_1,
} from './statusEntries'
import { ADVANCE_AGS_STATUS, digitalInput } from './variableEntries'

/** One message and who reads it. A message without a reader is known, but tells the panel nothing yet. */
export interface Row {
  /** The name under which a configuration gives the message's key. */
  dgn?: string
  /** The key of a message that no configuration names. */
  key?: string
  /** The first digit of the message's DGN, where another message has the same key. */
  page?: '0' | '1'
  /** The row counts only in a coach with a battery system. */
  needsBatterySystem?: true
  /** `batterySystem` is the name of the coach's battery system, "renogy", or "none". */
  read?(services: Services, frame: CanRxFrame, batterySystem: string): void
}

/** Reads a message by an operation of its name. */
type Reader<Message extends string> = Record<Message, (data: CanData, frame: CanRxFrame) => void>

/** A message that devices or services read themselves; those that the coach doesn't have may be undefined. */
function readBy<Message extends string>(
  dgn: Message,
  readers: (services: Services, data: CanData) => Reader<Message> | undefined | (Reader<Message> | undefined)[],
): Row {
  return {
    dgn,
    read(services, frame) {
      const found = readers(services, frame.data)
      for (const reader of Array.isArray(found) ? found : [found]) reader?.[dgn](frame.data, frame)
    },
  }
}

/**
 * Who reads which message.
 *
 * The order matters: of the messages with the same key that one configuration names, the last one gets the frames, also if
 * it has no reader.
 */
export const dispatchTable: Row[] = [
  readBy('RGB_STATUS', ({ lightSvc }) => lightSvc),
  {
    dgn: 'WINDOW_SHADE_CONTROL_STATUS',
    read: ({ shadeSvc }, { DGN: key, data }) => shadeSvc.WINDOW_SHADE_CONTROL_STATUS(key, data),
  },
  readBy('CHARGER_CONFIGURATION_STATUS_2', ({ powerSvc }) => powerSvc.inverters()),
  readBy('CHARGER_ACFAULT_CONFIGURATION_STATUS_1', ({ powerSvc }) => powerSvc.inverter),
  readBy('CHARGER_CONFIGURATION_STATUS', ({ powerSvc }) => powerSvc.inverter),
  readBy('INVERTER_CONFIGURATION_STATUS_1', ({ powerSvc }) => powerSvc.inverter),
  readBy('INVERTER_CONFIGURATION_STATUS_3', ({ powerSvc }) => powerSvc.inverter),
  readBy('CHARGER_STATUS', ({ powerSvc }) => powerSvc.inverters()),
  readBy('CHARGER_STATUS_2', ({ powerSvc }) => powerSvc.cerboInverters()),
  readBy('WATERHEATER_STATUS', ({ hvacSvc }) => hvacSvc),
  readBy('WATERHEATER_STATUS_2', ({ aquaHotSvc }) => aquaHotSvc),
  readBy('WATERHEATER_STATUS_3', ({ aquaHotSvc }) => aquaHotSvc),
  readBy('RERO_STATUS', ({ reroSvc }) => reroSvc),
  {
    dgn: 'FUSION_RADIO_STATUS',
    read({ radioSvc }, { data, SA }) {
      radioSvc.FUSION_STATUS(data)
      radioSvc.fusionHardware(SA)
    },
  },
  readBy('JL_AUDIO_PGN_FILE_CURRENT', ({ radioSvc }) => radioSvc.JLAudio),
  readBy('JL_AUDIO_PGN_FILE_LIBRARY', ({ radioSvc }) => radioSvc.JLAudio),
  readBy('JL_AUDIO_PGN_ZONE_VOLUME', ({ radioSvc }) => radioSvc.JLAudio),
  readBy('ATS_AC_STATUS_1', ({ powerSvc }) => powerSvc),
  readBy('ATS_AC_STATUS_3', ({ powerSvc }) => powerSvc),
  readBy('ATS_STATUS', ({ powerSvc }) => powerSvc),
  readBy('CHARGER_AC_STATUS_1', ({ powerSvc }) => powerSvc.inverters()),
  readBy('CHARGER_AC_STATUS_2', ({ powerSvc }) => powerSvc.cerboInverters()),
  readBy('INVERTER_AC_STATUS_1', ({ powerSvc }) => powerSvc.inverters()),
  readBy('INVERTER_DC_STATUS', ({ powerSvc }) => powerSvc.inverter),
  readBy('INVERTER_STATUS', ({ powerSvc }) => powerSvc.inverters()),
  { dgn: 'DC_POWER_STATUS' },
  { dgn: 'Tovrik_DC_Power' },
  { dgn: 'DC_SOURCE_STATUS_1' },
  { dgn: 'DC_SOURCE_STATUS_2' },
  { dgn: 'DC_SOURCE_STATUS_3' },
  { dgn: 'DC_SOURCE_STATUS_4' },
  { dgn: 'DC_SOURCE_STATUS_6' },
  { dgn: 'TANK_STATUS', read: TANK_STATUS },
  { dgn: 'DC_SOURCE_STATUS_11' },
  { dgn: 'DC_SOURCE_STATUS_12' },
  { dgn: 'DC_SOURCE_STATUS_13' },
  { dgn: 'LITHIONICS_PROPRIETARY_STATUS_1' },
  { dgn: 'LITHIONICS_PROPRIETARY_STATUS_2' },
  { dgn: 'LITHIONICS_PROPRIETARY_STATUS_3' },
  { dgn: 'LITHIONICS_PROPRIETARY_STATUS_6' },
  { dgn: 'DC_SOURCE_CONFIGURATION_STATUS_1' },
  { dgn: 'CALMETRA_PROPRIETARY_B_STATUS' },
  { dgn: 'QUENZABAR_BATTERY_STATUS_1' },
  { dgn: 'QUENZABAR_BATTERY_STATUS_2' },
  { dgn: 'QUENZABAR_BATTERY_STATUS_3' },
  { dgn: 'QUENZABAR_BATTERY_STATUS_4' },
  { dgn: 'QUENZABAR_BATTERY_STATUS_5' },
  { dgn: 'BATTERY_STATUS_1', needsBatterySystem: true },
  { dgn: 'BATTERY_STATUS_2', needsBatterySystem: true },
  { dgn: 'BATTERY_STATUS_3', needsBatterySystem: true },
  { dgn: 'BATTERY_STATUS_4', needsBatterySystem: true },
  { dgn: 'BATTERY_STATUS_6', needsBatterySystem: true },
  { dgn: 'RELION_BATTERY_STATUS' },
  { dgn: 'DIESEL_STATUS' },
  { dgn: 'XLR_STATUS' },
  { dgn: 'SONDREL_SENSOR_STATUS' },
  { dgn: 'SONDREL_SIGNAL_STRENGTH' },
  { ...readBy('GENERATOR_STATUS_1', ({ powerSvc }) => powerSvc), page: '1' },
  { dgn: 'GENERATOR_STATUS_2' },
  { dgn: 'ONAN_GENERATOR_STATUS' },
  { dgn: 'ONAN_GENERATOR_HOURS', page: '0' },
  { dgn: 'ONAN_ACPOWER_STATUS' },
  { dgn: 'ONAN_BATTERY_VOLTAGE_STATUS' },
  { dgn: 'DEVICE_DATA_STATUS', read: DEVICE_DATA_STATUS },
  { dgn: 'ONAN_GENERATOR_RPM_STATUS' },
  { dgn: 'ONAN_GENERATOR_GAS_TYPE_STATUS' },
  { dgn: 'ONAN_OIL_TEMPERATURE_STATUS' },
  { dgn: 'ONAN_INTAKE_EXHAUST_CONDITIONS' },
  { dgn: 'ONAN_INVERTER_TEMPERATURE' },
  { dgn: 'ONAN_PUMP_STATUSES' },
  { dgn: 'ONAN_DCRAIL_VOLTAGE' },
  { dgn: 'ONAN_ACTIVE_FAULT_STATUS', read: ONAN_ACTIVE_FAULT_STATUS },
  { dgn: 'LONG_MESSAGE_DATA' },
  { dgn: 'DM-RV', read: ({ hvacSvc }, frame) => hvacSvc.DMRV(frame) },
  { dgn: 'DC_DIMMER_STATUS_1', read: DC_DIMMER_STATUS_1 },
  { dgn: 'DC_DIMMER_STATUS_3', read: DC_DIMMER_STATUS_3 },
  readBy('THERMOSTAT_AMBIENT_STATUS', ({ hvacSvc }) => hvacSvc),
  { dgn: 'DC_LOAD_STATUS', read: DC_LOAD_STATUS },
  readBy('DC_LOAD_STATUS_2', ({ backendSvc }) => backendSvc),
  { dgn: 'P8_DC_LOAD_STATUS', read: P8_DC_LOAD_STATUS },
  { dgn: 'P8_DC_DIMMER_STATUS_2', read: P8_DC_STATUS_2 },
  { dgn: 'P8_DC_LOAD_STATUS_2', read: P8_DC_STATUS_2 },
  { dgn: 'THERMOSTAT_SCHEDULE_COMMAND_2' },
  readBy('TM510_ZONE_CONFIG_COMMAND', ({ hvacSvc }) => hvacSvc),
  { dgn: 'THERMOSTAT_STATUS_1', read: THERMOSTAT_STATUS_1 },
  { dgn: 'THERMOSTAT_STATUS_2' },
  { dgn: 'AIR_CONDITIONER_STATUS', read: ({ hvacSvc }, frame) => hvacSvc.ROUTE_AIR_CONDITIONER_STATUS(frame) },
  { dgn: 'HEAT_PUMP_STATUS', read: ({ hvacSvc }, frame) => hvacSvc.ROUTE_HEAT_PUMP_STATUS(frame) },
  readBy('ROOF_FAN_STATUS_1', ({ hvacSvc }) => hvacSvc),
  { dgn: 'ADVANCE_AGS_STATUS', read: ADVANCE_AGS_STATUS },
  { dgn: 'TOVRIK_OPTIONS', read: TOVRIK_OPTIONS },
  { dgn: 'AC_LOAD_STATUS', read: ({ powerSvc }, { data }) => powerSvc.AC_LOAD_STATUS(data) },
  { dgn: 'POWER_STATUS_REPORT', read: ({ powerSvc }, { data }) => powerSvc.statusReport(data) },
  {
    dgn: 'CHASSIS_MOBILITY_STATUS',
    page: '1',
    read: ({ backendSvc }, { data }) => backendSvc.chassis_mobility_status(data),
  },
  { dgn: 'GENERIC_CONFIGURATION_STATUS', read: GENERIC_CONFIGURATION_STATUS },
  { dgn: 'ostrelinDGN', read: ostrelinDGN },
  { dgn: 'AQUAHOT_HISTORIC_FAULT_STATUS', read: ({ aquaHotSvc }, { data }) => aquaHotSvc.setHistoricFaultStatus(data) },
  { dgn: 'AQUAHOT_CURRENT_FAULT_STATUS', read: ({ aquaHotSvc }, { data }) => aquaHotSvc.setCurrentFaultStatus(data) },
  { key: 'FBDA', read: ({ backendSvc }, { data }) => backendSvc.dummyPGN(data) },
  readBy('MODULE_OPTION_STATUS', ({ hvacSvc }) => hvacSvc),
  { key: 'FFB8', read: digitalInput },
  { key: 'FFAB', read: ({ powerSvc }, { data }) => powerSvc.ATS_AC_STATUS_3(data) },
  { dgn: 'PROPRIETARY_STATUS', read: PROPRIETARY_STATUS },
  readBy('XANTREX_PROPRIETARY_DGN', ({ powerSvc }) => powerSvc.inverter),
  readBy('MAGNUM_PROPRIETARY_DGN', ({ powerSvc }) => powerSvc.inverter),
  { dgn: 'SLIDE_STATUS' },
  { dgn: 'CHASSIS_BRIDGE_ENGINE_STATUS', page: '0' },
  { dgn: 'CHASSIS_BRIDGE_STATUS', page: '0' },
  { dgn: 'CHASSIS_BRIDGE_FUEL_STATUS' },
  { dgn: 'CHASSIS_BRIDGE_DOOR_STATUS', page: '1' },
  { dgn: 'CHASSIS_BRIDGE_DEVICE_DATA' },
  { dgn: 'SOLAR_CONFIG_STATUS', read: SOLAR_CONFIG_STATUS },
  { dgn: 'SOLAR_CONTROLLER_SOLAR_ARRAY_STATUS' },
  { dgn: 'SOLAR_CONTROLLER_ARRAY_STATUS' },
  { dgn: 'SOLAR_CONTROLLER_STATUS' },
  { dgn: 'SOLAR_CONTROLLER_STATUS_2' },
  { dgn: 'SOLAR_CONTROLLER_STATUS_3' },
  { dgn: 'SOLAR_CONTROLLER_STATUS_4' },
  { dgn: 'SOLAR_CONTROLLER_STATUS_5' },
  { dgn: 'SOLAR_TEMP_STATUS' },
  { dgn: 'SOLAR_EQUALIZATION_STATUS' },
  { dgn: 'SOLAR_CONTROLLER_BATTERY_STATUS' },
  { dgn: 'DEVICE_DATA' },
  { dgn: 'SOLAR_DC_SOURCE_STATUS' },
  { dgn: 'LEVELING_CONTROL_STATUS' },
  { dgn: 'LEVELING_JACK_STATUS' },
  { dgn: 'LEVELING_SENSOR_STATUS' },
  { dgn: 'LIPPERT_LEVELING_SENSOR_STATUS' },
]
