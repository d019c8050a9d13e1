import type { CerboBms } from '../../classes/Power/CerboBms'
import type { CerboSolar } from '../../classes/Power/CerboSolar'
import type { Lithionics } from '../../classes/Power/Lithionics'
import type { CanData, CanRxFrame } from '../../common/can'
import type { batterySystems, solarControllers } from '../devices/power/makes'
import type { Services } from '../services'
import { TOVRIK_OPTIONS } from './optionEntries'
import {
  DC_DIMMER_STATUS_1,
  DC_DIMMER_STATUS_3,
  DC_LOAD_STATUS,
  DEVICE_DATA,
  DEVICE_DATA_STATUS,
  ONAN_ACTIVE_FAULT_STATUS,
  ostrelinDGN,
  P8_DC_LOAD_STATUS,
  P8_DC_STATUS_2,
  PROPRIETARY_STATUS,
  SOLAR_CONFIG_STATUS,
  SOLAR_DC_SOURCE_STATUS,
  TANK_STATUS,
  THERMOSTAT_STATUS_1,
  XANTREX_PROPRIETARY_DGN,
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
  /**
   * The bytes that say what a message is about; unless given, the first one does. After a configuration, the last of those
   * about the same is read again.
   */
  about?: number[]
  read?(services: Services, frame: CanRxFrame): void
}
type Details = Pick<Row, 'about' | 'page'>

/** Reads a message by an operation of its name. */
export type Reader<Message extends string> = Record<Message, (data: CanData, frame: CanRxFrame) => void>

/** The messages that a device reads: its operations in capital letters. */
type MessageOf<Device> = Device extends object
  ? Extract<keyof Device, `${Uppercase<string>}_${Uppercase<string>}`>
  : never

type BatteryDevice =
  | InstanceType<(typeof batterySystems)[keyof typeof batterySystems]>
  | ReturnType<Services['powerSvc']['regulator']>
  | CerboBms
  | Lithionics
type SolarCharger = InstanceType<(typeof solarControllers)[keyof typeof solarControllers]> | CerboSolar

/**
 * What batteries or solar chargers read beside others. These messages have rows of their own: a second row of the same name
 * would take them from the others.
 */
type SharedMessage =
  | 'CHARGER_CONFIGURATION_STATUS_2'
  | 'CHARGER_STATUS'
  | 'CHARGER_STATUS_2'
  | 'DEVICE_DATA'
  | 'DM_RV'
  | 'GENERATOR_MODE'
  | 'GENERIC_CONFIGURATION_STATUS'
  | 'GOPOWER_SHUNT_PROPRIETARY_DGN'
  | 'INVERTER_STATUS'
  | 'SOLAR_CONFIG_STATUS'

/** All other messages that batteries read. `batteryReaders` finds the devices that have an operation for one. */
const batteryMessages: Record<Exclude<MessageOf<BatteryDevice>, SharedMessage>, Details & { about: number[] }> = {
  DC_SOURCE_STATUS_1: { about: [0] },
  DC_SOURCE_STATUS_2: { about: [0] },
  DC_SOURCE_STATUS_3: { about: [0] },
  DC_SOURCE_STATUS_4: { about: [0] },
  DC_SOURCE_STATUS_6: { about: [0] },
  DC_SOURCE_STATUS_11: { about: [0] },
  DC_SOURCE_STATUS_12: { about: [0] },
  DC_SOURCE_STATUS_13: { about: [0] },
  DC_SOURCE_CONFIGURATION_STATUS_1: { about: [0] },
  LITHIONICS_PROPRIETARY_STATUS_1: { about: [0], page: '0' },
  LITHIONICS_PROPRIETARY_STATUS_2: { about: [0], page: '0' },
  LITHIONICS_PROPRIETARY_STATUS_3: { about: [0], page: '0' },
  LITHIONICS_PROPRIETARY_STATUS_6: { about: [0], page: '0' },
  CALMETRA_PROPRIETARY_B_STATUS: { about: [0, 1] },
  QUENZABAR_BATTERY_STATUS_1: { about: [] },
  QUENZABAR_BATTERY_STATUS_2: { about: [] },
  QUENZABAR_BATTERY_STATUS_3: { about: [] },
  QUENZABAR_BATTERY_STATUS_4: { about: [] },
  QUENZABAR_BATTERY_STATUS_5: { about: [] },
  BATTERY_STATUS_1: { about: [0] },
  BATTERY_STATUS_2: { about: [0] },
  BATTERY_STATUS_3: { about: [0] },
  BATTERY_STATUS_4: { about: [0] },
  BATTERY_STATUS_6: { about: [0] },
  // A fault has the number of its battery in byte 3.
  RELION_BATTERY_STATUS: { about: [0, 1, 3] },
}

/**
 * All other messages that solar chargers read. `solarReaders` finds those that have an operation for one. What they read as
 * DC_SOURCE_STATUS_1 comes as SOLAR_DC_SOURCE_STATUS.
 */
const solarMessages: Record<
  Exclude<MessageOf<SolarCharger>, SharedMessage | 'DC_SOURCE_STATUS_1'>,
  Details & { about: number[] }
> = {
  SOLAR_CONTROLLER_SOLAR_ARRAY_STATUS: { about: [0] },
  SOLAR_CONTROLLER_ARRAY_STATUS: { about: [0] },
  SOLAR_CONTROLLER_STATUS: { about: [0] },
  SOLAR_CONTROLLER_STATUS_2: { about: [0] },
  SOLAR_CONTROLLER_STATUS_3: { about: [0] },
  SOLAR_CONTROLLER_STATUS_4: { about: [0] },
  SOLAR_CONTROLLER_STATUS_5: { about: [0] },
  SOLAR_TEMP_STATUS: { about: [0] },
  SOLAR_EQUALIZATION_STATUS: { about: [0] },
  SOLAR_CONTROLLER_BATTERY_STATUS: { about: [0] },
}

/** A message that devices or services read themselves; those that the coach doesn't have may be undefined. */
function readBy<Message extends string>(
  dgn: Message,
  readers: (
    services: Services,
    data: CanData,
    frame: CanRxFrame,
  ) => Reader<Message> | undefined | (Reader<Message> | undefined)[],
  details?: Details,
): Row {
  return {
    dgn,
    ...details,
    read(services, frame) {
      const found = readers(services, frame.data, frame)
      for (const reader of Array.isArray(found) ? found : [found]) reader?.[dgn](frame.data, frame)
    },
  }
}

/** A message that only the first of these lists gets which isn't empty. `batteries` are those that read it, too. */
function readByFirst<Message extends string>(
  dgn: Message,
  lists: (powerSvc: Services['powerSvc'], batteries: Reader<Message>[]) => Reader<Message>[][],
): Row {
  return readBy(dgn, ({ powerSvc }, data) =>
    lists(powerSvc, powerSvc.batteryReaders(dgn, data)).find(({ length }) => length > 0),
  )
}

function readBySolar(dgn: string, details?: Details): Row {
  return readBy(dgn, ({ powerSvc }, _, frame) => powerSvc.solarReaders(dgn, frame), details)
}

const DC_POWER_STATUS = readBy('DC_POWER_STATUS', ({ powerSvc }, [instance]) => powerSvc.batteriesAt(instance))

/**
 * Who reads which message.
 *
 * The order matters: of the messages with the same key that one configuration names, the last one gets the frames, also if
 * it has no reader.
 */
export const dispatchTable: Row[] = [
  // Read whether or not a configuration names them, in `circuitStates.ts` and `deviceMessages.ts`
  { key: 'AABB' },
  { key: 'E210' },
  { key: 'FFB7' },
  { key: 'FECA', about: [] },
  readBy('RGB_STATUS', ({ lightSvc }) => lightSvc),
  {
    dgn: 'WINDOW_SHADE_CONTROL_STATUS',
    about: [0, 1],
    read: ({ shadeSvc }, { DGN: key, data }) => shadeSvc.WINDOW_SHADE_CONTROL_STATUS(key, data),
  },
  readByFirst('CHARGER_CONFIGURATION_STATUS_2', (powerSvc, batteries) => [
    powerSvc.cerboInverters(),
    batteries,
    [powerSvc.inverter],
  ]),
  readBy('CHARGER_ACFAULT_CONFIGURATION_STATUS_1', ({ powerSvc }) => powerSvc.inverter),
  readBy('CHARGER_CONFIGURATION_STATUS', ({ powerSvc }) => powerSvc.inverter),
  readBy('INVERTER_CONFIGURATION_STATUS_1', ({ powerSvc }) => powerSvc.inverter),
  readBy('INVERTER_CONFIGURATION_STATUS_3', ({ powerSvc }) => powerSvc.inverter),
  readByFirst('CHARGER_STATUS', (powerSvc, batteries) => [
    powerSvc.cerboInverters(),
    [...batteries, powerSvc.inverter],
  ]),
  readByFirst('CHARGER_STATUS_2', (powerSvc, batteries) => [powerSvc.cerboInverters(), batteries]),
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
  readByFirst('INVERTER_STATUS', (powerSvc, batteries) => [batteries, powerSvc.inverters()]),
  DC_POWER_STATUS,
  { ...DC_POWER_STATUS, dgn: 'Tovrik_DC_Power' },
  ...Object.entries(batteryMessages).map(([dgn, details]) =>
    readBy(dgn, ({ powerSvc }, data) => powerSvc.batteryReaders(dgn, data), details),
  ),
  { dgn: 'TANK_STATUS', read: TANK_STATUS },
  readBy('DIESEL_STATUS', ({ tankSvc }) => tankSvc, { about: [] }),
  readBy('XLR_STATUS', ({ tankSvc }) => tankSvc),
  readBy('SONDREL_SENSOR_STATUS', ({ tankSvc }) => tankSvc),
  readBy('SONDREL_SIGNAL_STRENGTH', ({ tankSvc }) => tankSvc),
  readBy('GENERATOR_STATUS_1', ({ powerSvc }) => powerSvc, { about: [], page: '1' }),
  readBy('GENERATOR_STATUS_2', ({ powerSvc }) => powerSvc, { about: [] }),
  readBy('ONAN_GENERATOR_STATUS', ({ powerSvc }) => powerSvc.onan, { about: [] }),
  readBy('ONAN_GENERATOR_HOURS', ({ powerSvc }) => powerSvc.onan, { about: [], page: '0' }),
  readBy('ONAN_ACPOWER_STATUS', ({ powerSvc }) => powerSvc.onan, { about: [] }),
  readBy('ONAN_BATTERY_VOLTAGE_STATUS', ({ powerSvc }) => powerSvc.onan, { about: [] }),
  { dgn: 'DEVICE_DATA_STATUS', about: [0, 1], read: DEVICE_DATA_STATUS },
  readBy('ONAN_GENERATOR_RPM_STATUS', ({ powerSvc }) => powerSvc.onan, { about: [] }),
  readBy('ONAN_GENERATOR_GAS_TYPE_STATUS', ({ powerSvc }) => powerSvc.onan, { about: [] }),
  { dgn: 'ONAN_OIL_TEMPERATURE_STATUS', about: [] },
  readBy('ONAN_INTAKE_EXHAUST_CONDITIONS', ({ powerSvc }) => powerSvc.onan, { about: [] }),
  readBy('ONAN_INVERTER_TEMPERATURE', ({ powerSvc }) => powerSvc.onan, { about: [] }),
  readBy('ONAN_PUMP_STATUSES', ({ powerSvc }) => powerSvc.onan, { about: [] }),
  readBy('ONAN_DCRAIL_VOLTAGE', ({ powerSvc }) => powerSvc.onan, { about: [] }),
  { dgn: 'ONAN_ACTIVE_FAULT_STATUS', about: [], read: ONAN_ACTIVE_FAULT_STATUS },
  { dgn: 'DM-RV', about: [1, 3], read: ({ hvacSvc }, frame) => hvacSvc.DMRV(frame) },
  { dgn: 'DC_DIMMER_STATUS_1', read: DC_DIMMER_STATUS_1 },
  { dgn: 'DC_DIMMER_STATUS_3', read: DC_DIMMER_STATUS_3 },
  readBy('THERMOSTAT_AMBIENT_STATUS', ({ hvacSvc }) => hvacSvc),
  { dgn: 'DC_LOAD_STATUS', read: DC_LOAD_STATUS },
  readBy('DC_LOAD_STATUS_2', ({ backendSvc }) => backendSvc),
  { dgn: 'P8_DC_LOAD_STATUS', about: [0, 1], read: P8_DC_LOAD_STATUS },
  { dgn: 'P8_DC_DIMMER_STATUS_2', about: [0, 1], read: P8_DC_STATUS_2 },
  { dgn: 'P8_DC_LOAD_STATUS_2', about: [0, 1], read: P8_DC_STATUS_2 },
  { dgn: 'THERMOSTAT_SCHEDULE_COMMAND_2' },
  readBy('TM510_ZONE_CONFIG_COMMAND', ({ hvacSvc }) => hvacSvc),
  { dgn: 'THERMOSTAT_STATUS_1', read: THERMOSTAT_STATUS_1 },
  { dgn: 'THERMOSTAT_STATUS_2' },
  { dgn: 'AIR_CONDITIONER_STATUS', read: ({ hvacSvc }, frame) => hvacSvc.ROUTE_AIR_CONDITIONER_STATUS(frame) },
  { dgn: 'HEAT_PUMP_STATUS', read: ({ hvacSvc }, frame) => hvacSvc.ROUTE_HEAT_PUMP_STATUS(frame) },
  readBy('ROOF_FAN_STATUS_1', ({ hvacSvc }) => hvacSvc),
  { dgn: 'ADVANCE_AGS_STATUS', about: [0, 1], read: ADVANCE_AGS_STATUS },
  { dgn: 'TOVRIK_OPTIONS', read: TOVRIK_OPTIONS },
  { dgn: 'AC_LOAD_STATUS', read: ({ powerSvc }, { data }) => powerSvc.AC_LOAD_STATUS(data) },
  { dgn: 'POWER_STATUS_REPORT', about: [0, 1], read: ({ powerSvc }, { data }) => powerSvc.statusReport(data) },
  {
    dgn: 'CHASSIS_MOBILITY_STATUS',
    page: '1',
    read: ({ backendSvc }, { data }) => backendSvc.chassis_mobility_status(data),
  },
  readBySolar('GENERIC_CONFIGURATION_STATUS'),
  { dgn: 'ostrelinDGN', read: ostrelinDGN },
  { dgn: 'AQUAHOT_HISTORIC_FAULT_STATUS', read: ({ aquaHotSvc }, { data }) => aquaHotSvc.setHistoricFaultStatus(data) },
  { dgn: 'AQUAHOT_CURRENT_FAULT_STATUS', read: ({ aquaHotSvc }, { data }) => aquaHotSvc.setCurrentFaultStatus(data) },
  { key: 'FBDA', read: ({ backendSvc }, { data }) => backendSvc.dummyPGN(data) },
  readBy('MODULE_OPTION_STATUS', ({ hvacSvc }) => hvacSvc, { about: [0, 1] }),
  { key: 'FFB8', read: digitalInput },
  { key: 'FFAB', read: ({ powerSvc }, { data }) => powerSvc.ATS_AC_STATUS_3(data) },
  { dgn: 'PROPRIETARY_STATUS', about: [0, 1, 2], read: PROPRIETARY_STATUS },
  { dgn: 'XANTREX_PROPRIETARY_DGN', about: [0, 1, 2], read: XANTREX_PROPRIETARY_DGN },
  readBy('MAGNUM_PROPRIETARY_DGN', ({ powerSvc }) => powerSvc.inverter, { about: [0, 1] }),
  readBy('SLIDE_STATUS', ({ exteriorSvc }) => exteriorSvc.validSystem),
  { key: 'FEF3', page: '1', read: ({ exteriorSvc }, { data }) => exteriorSvc.AWNING_STATUS(data) },
  {
    dgn: 'CHASSIS_BRIDGE_ENGINE_STATUS',
    about: [],
    page: '0',
    read: ({ powerSvc }, { data }) => powerSvc.chassisBridge?.ENGINE_STATUS(data),
  },
  {
    dgn: 'CHASSIS_BRIDGE_STATUS',
    about: [],
    page: '0',
    read: ({ powerSvc }, { data }) => powerSvc.chassisBridge?.VEHICLE_STATUS(data),
  },
  {
    dgn: 'CHASSIS_BRIDGE_FUEL_STATUS',
    about: [],
    read: ({ powerSvc }, { data }) => powerSvc.chassisBridge?.FUEL_STATUS(data),
  },
  {
    dgn: 'CHASSIS_BRIDGE_DOOR_STATUS',
    page: '1',
    read: ({ powerSvc }, { data }) => powerSvc.chassisBridge?.LOCK_STATUS(data),
  },
  { dgn: 'CHASSIS_BRIDGE_DEVICE_DATA', read: DEVICE_DATA },
  { dgn: 'SOLAR_CONFIG_STATUS', read: SOLAR_CONFIG_STATUS },
  ...Object.entries(solarMessages).map(([dgn, details]) => readBySolar(dgn, details)),
  { dgn: 'DEVICE_DATA', read: DEVICE_DATA },
  { dgn: 'SOLAR_DC_SOURCE_STATUS', read: SOLAR_DC_SOURCE_STATUS },
  readBy('LEVELING_CONTROL_STATUS', ({ levelingSvc }) => levelingSvc.reader, { about: [] }),
  readBy('LEVELING_JACK_STATUS', ({ levelingSvc }) => levelingSvc.levelingSystem),
  readBy('LEVELING_SENSOR_STATUS', ({ levelingSvc }) => levelingSvc.hwh, { about: [] }),
  readBy('LIPPERT_LEVELING_SENSOR_STATUS', ({ levelingSvc }) => levelingSvc.reader && levelingSvc.lippert, {
    about: [0, 4, 7],
  }),
]
