/*
 * Describes a coach in which one device heats air and water. Each of its parts chooses a command
 * by the state on display, so water goes from off to eco, to hot and back to off. Zone 201 appears
 * as C9 in the thermostat command and again as a key under circuits, so the three change together.
 */
import type { CoachFile } from '../coach/CoachFile'
import { CombiHeater } from '../coach/CombiHeater'

const air = (operation: string) => [`can,0x19FEF900,C9,${operation},FF,FF,FF,FF,FF,FF`]
/** The set point of the water, low byte first: 40 °C, 60 °C or none. */
const water = (low: string, high: string) => [`can,0x19FFF600,C8,FF,${low},${high},FF,FF,FF,FF`]
/**
 * The energy fills the second byte and the set point stays FF, the reverse of what water sends, so
 * neither command touches the value of the other.
 */
const runOn = (energy: string) => [`can,0x19FFF600,C8,${energy},FF,FF,FF,FF,FF,FF`]

/**
 * The set points count in 1/32 of a degree from -273 on: (40 + 273) * 32 is 10016, or 0x2720, sent
 * as 20 and 27. In the energy mode, gas applies in any state, so it is what remains when neither
 * GAS nor EL1 is on display.
 */
export default {
  about: 'Has one heater for air and water.',
  families: [CombiHeater],
  configuration: {
    hvacButtons: ['front', 'mid', 'rear', 'combi', 'floorheat'],
    Hvac: {
      combi: {
        type: 'externalDevice',
        device: 'truma',
        display: 'Combi',
        zone: '201',
        messages: [
          { conditional: 'faultFlags.combineError', text: 'Heater Error', ableToSendCan: true },
          { conditional: 'manualMode', text: 'Set on its own panel' },
        ],
        airHeater: {
          commands: {
            on: { condition: "airHeater.stateDisplay === 'OFF'", messages: air('F2') },
            off: { condition: "airHeater.stateDisplay === 'ON'", messages: air('F0') },
          },
        },
        waterHeater: {
          commands: {
            eco: { condition: "waterHeater.stateDisplay === 'OFF'", messages: water('20', '27') },
            hot: { condition: "waterHeater.stateDisplay === 'ECO'", messages: water('A0', '29') },
            off: { condition: "waterHeater.stateDisplay === 'HOT'", messages: water('20', '22') },
          },
        },
        energyMode: {
          commands: {
            electric: { condition: "energyMode.stateDisplay === 'GAS'", messages: runOn('02') },
            mixed: { condition: "energyMode.stateDisplay === 'EL1'", messages: runOn('03') },
            gas: { condition: true, messages: runOn('01') },
          },
        },
      },
    },
    circuits: {
      // Its thermostat is none of the rooms: this has the module forward it.
      combi: { name: 'Combi', statusPGN: '0x19FFE200', circuits: { 201: { refName: 'combiThermostat' } } },
    },
    DGN: { status: { WATERHEATER_STATUS: 'FFF7' } },
  },
} satisfies CoachFile
