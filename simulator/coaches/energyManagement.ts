/*
 * Describes a coach that manages the power of many loads, some of which have buttons of their own.
 * The custom button of the rear room switches load 11 and sets the thermostat of the radiator in
 * one go. The power options are spread over six bytes of a single message, TOVRIK_OPTIONS.
 */
import { hex } from '../bytes'
import type { CoachFile } from '../coach/CoachFile'
import { TovrikOptions } from '../coach/TovrikOptions'

/** Of the radiator, which nothing else reports. */
const THERMOSTAT = 10
/**
 * This is a single text, while load gives a list, so the custom button spreads the one and sets
 * the other beside it.
 */
const thermostat = (operation: string) => `can,0x19FEF900,${hex(THERMOSTAT)},${operation},FF,FF,FF,FF,FF,FF`

/**
 * The level C8 switches a load on and 00 switches it off. For load 11 the frame begins with
 * can,0x19FFBE00,0B,FF,C8.
 */
const load = (number: number, level: string) => [`can,0x19FFBE00,${hex(number)},FF,${level},C0,00,00,00,00`]

/** A button of the power pages that switches a load. */
const utility = (number: number, refName: string, name: string) => ({
  refName,
  name,
  type: 'acPowerUtils',
  ...{ on: load(number, 'C8'), off: load(number, '00') },
})

/**
 * Loads and thermostats are numbered apart: 10 is the radiator under thermostat but the fireplace
 * under acLoad, where the radiator is 11. The custom button needs both numbers, and sends the load
 * first, then F2 or F0 to the thermostat.
 */
export default {
  about: 'Manages the energy of many loads, which can be switched off.',
  families: [TovrikOptions],
  configuration: {
    views: { emsPage: true },
    Hvac: {
      rear: {
        custZone: THERMOSTAT,
        customButton: { name: 'Radiator', custZone: THERMOSTAT },
        canMessages: {
          custom: { on: [...load(11, 'C8'), thermostat('F2')], off: [...load(11, '00'), thermostat('F0')] },
        },
      },
    },
    power: { dalwynInsfShore: true, acPower: { generator: { noShedWhenRunning: true } } },
    circuits: {
      thermostat: { circuits: { [THERMOSTAT]: { refName: 'radiatorThermostat', name: 'Radiator' } } },
      acLoad: {
        circuits: {
          4: { unpoweredText: 'No Power' },
          6: { refName: 'dryerStatus', name: 'Dryer', type: 'ems' },
          7: { refName: 'rearFHStatus', name: 'Rear Floor', type: 'ems', room: 'rear' },
          8: { refName: 'iceMaker', name: 'Ice Maker (AC LOAD)', type: 'ems', priority: 6, noShed: true },
          9: utility(9, 'galleyOutlets', 'Galley Outlets'),
          10: utility(10, 'fireplace', 'Fireplace'),
          11: { refName: 'rearCustomButton', name: 'Radiator', type: 'ems', room: 'rear' },
        },
      },
      tovrikOptions: {
        name: 'Power Options',
        statusPGN: '0x18FFEF00',
        selected: true,
        circuits: {
          1: {
            byte1: { refName: 'emsOverride', name: 'Energy Management', type: 'dalwynEmsOverride' },
            byte2: { refName: 'startOpt', type: 'agsPower' },
            byte3: { refName: 'batteryStartOpt', type: 'lowBattery' },
            byte4: { refName: 'climateStartOpt', type: 'hvacLoad' },
            byte5: { refName: 'shoreStartOpt', type: 'insfShore' },
            byte6: { refName: 'quietTimeOpt', type: 'quietTime' },
          },
        },
      },
    },
    DGN: { status: { TOVRIK_OPTIONS: 'FFEF' } },
  },
} satisfies CoachFile
