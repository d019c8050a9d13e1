import type { CoachFile } from '../coach/CoachFile'
import { OnanGenerator } from '../coach/OnanGenerator'

export default {
  about: 'Has an Onan generator.',
  families: [OnanGenerator],
  configuration: {
    views: { onanGenerator: true },
    circuits: {
      // Its state comes where other messages have the number of a circuit.
      onanStatus: {
        name: 'Onan Status',
        statusPGN: '0x18FF0000',
        selected: true,
        circuits: { '-1': { refName: 'onanStatus', name: 'Onan' } },
      },
      onanPumps: {
        name: 'Onan Pumps',
        statusPGN: '0x18FFDF00',
        selected: true,
        circuits: { '-1': { refName: 'onanPumps', name: 'Onan Pumps' } },
      },
    },
    DGN: {
      status: {
        // Its faults come in this message, and the panel reads no others any more.
        'DM-RV': null,
        ONAN_GENERATOR_STATUS: 'FF00',
        ONAN_GENERATOR_HOURS: 'FEE5',
        ONAN_ACPOWER_STATUS: 'FE06',
        ONAN_BATTERY_VOLTAGE_STATUS: 'FEF7',
        ONAN_GENERATOR_GAS_TYPE_STATUS: 'FDC2',
        ONAN_INTAKE_EXHAUST_CONDITIONS: 'FEF6',
        ONAN_INVERTER_TEMPERATURE: 'FB99',
        ONAN_PUMP_STATUSES: 'FFDF',
        ONAN_DCRAIL_VOLTAGE: 'F0C8',
        ONAN_ACTIVE_FAULT_STATUS: 'FECA',
        DEVICE_DATA_STATUS: 'FACB',
        LONG_MESSAGE_DATA: 'EBFF',
      },
    },
  },
} satisfies CoachFile
