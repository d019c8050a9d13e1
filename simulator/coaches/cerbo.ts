/*
 * Describes a coach with a Victron Cerbo, and what is shown of the devices behind it. Each row of
 * a widget holds a label, the field it reads and a unit. The second inverter also has an entry of
 * its own under charger and under inverter.
 */
import { Cerbo } from '../coach/Cerbo'
import type { CoachFile } from '../coach/CoachFile'

/**
 * Both inverters share these rows, so a change here shows in ic and ic2 alike.
 */
const inverter = [
  ['Inverter', '_inverterStatus', ''],
  ['Charger', '_chargerStatus', ''],
  ['Shore Limit', 'currentLimit', 'A'],
]
/**
 * These rows are likewise shared, by bms and bms2; the solar panels have their single row in
 * place.
 */
const battery = [
  ['Charge', 'stateOfCharge', '%'],
  ['Volts', 'voltage', 'V'],
]

export default {
  about: 'Has a Victron Cerbo, with two inverters, two batteries and solar panels behind it.',
  families: [Cerbo],
  configuration: {
    power: {
      acPower: { numberOfInverter: 2 },
      cerbo: {
        devices: {
          ic: { name: 'Inverter', widgetInfo: inverter },
          ic2: { name: 'Inverter 2', widgetInfo: inverter },
          bms: { name: 'House Battery', widgetInfo: battery },
          bms2: { name: 'Second Battery', widgetInfo: battery },
          solar: { name: 'Solar', widgetInfo: [['Power', 'power', 'W']] },
        },
      },
    },
    circuits: {
      charger: { circuits: { 2: { refName: 'chargerStatus2', name: 'Charger 2' } } },
      inverter: { circuits: { 2: { refName: 'inverterStatus2', name: 'Inverter 2' } } },
    },
    DGN: {
      status: {
        CHARGER_AC_STATUS_2: 'FFC9',
        CHARGER_STATUS_2: 'FEA3',
        DC_SOURCE_STATUS_2: 'FFFC',
        DC_SOURCE_STATUS_4: 'FEC9',
        SOLAR_CONTROLLER_STATUS: 'FEB3',
        SOLAR_CONTROLLER_STATUS_5: 'FE82',
        SOLAR_CONTROLLER_BATTERY_STATUS: 'FE80',
        SOLAR_CONTROLLER_ARRAY_STATUS: 'FDFF',
      },
    },
  },
} satisfies CoachFile
