/*
 * Describes a coach with a hydronic heater: the messages that test it and ask for its faults, and
 * the circuits that show its zones. Parts that this heater does not offer are marked with hide
 * instead of being left out.
 */
import type { CoachFile } from '../coach/CoachFile'
import { HydronicHeater } from '../coach/HydronicHeater'
import { output } from '../coach/keys'

/** Has the heater do something; where that is about an output, by its number. */
const command = (operation: string, output = 'FF') => [`can,0x19FE9C00,01,${operation},${output},FF,FF,FF,FF,FF`]
/**
 * One message serves for on and off, as it toggles: test('0A') gives
 * can,0x19FE9C00,01,02,0A,FF,FF,FF,FF,FF. The parameter hides the imported output() in here.
 */
const test = (output: string) => ({ toggle: command('02', output) })

/**
 * Used as the key of the circuit and as the output that its key toggles, so both stay the same.
 */
const PREHEAT = 34

/**
 * Commands that are not about an output leave that byte at FF, as inTest, the fault requests and
 * the reset do. The tests skip the numbers 02, 03 and 06 to 08, where the hidden pumps and fans
 * would fall. The fault of circuit 33 is a path written as text, so renaming what it points to
 * raises no type error here.
 */
export default {
  about: 'Has a hydronic heater for the rooms in front and rear, for the engine and for the water.',
  families: [HydronicHeater],
  configuration: {
    views: { diagnosticsPage: true },
    DGN: {
      status: {
        WATERHEATER_STATUS_2: 'FE9F',
        WATERHEATER_STATUS_3: 'FE9D',
        AQUAHOT_HISTORIC_FAULT_STATUS: 'FE9B',
        AQUAHOT_CURRENT_FAULT_STATUS: 'FE9A',
      },
    },
    aquaHot: {
      commands: {
        inTest: { on: command('01'), off: command('00') },
        faultMessageRequest: { requestCurrent: command('03'), requestHistoric: command('04') },
        resetFault: { reset: command('05') },
        testPump1: test('00'),
        testPump2: test('01'),
        testPump3: { hide: true },
        testPump4: { hide: true },
        testFan1: test('04'),
        testFan2: test('05'),
        testFan3: { hide: true },
        testFan4: { hide: true },
        testFan5: { hide: true },
        testBurner: test('09'),
        testBoostPump2: test('0A'),
        testElectricLow: test('0B'),
        testElectricHigh: { hide: true },
        testBurnerStatus: test('0C'),
        testBoostPump1: test('0D'),
        heatingZone3: { hide: true },
        heatingZone4: { hide: true },
        heatingZone5: { hide: true },
      },
    },
    circuits: {
      dcDim: {
        circuits: {
          33: {
            AHActive: false,
            fault: 'aquaHotSvc.waterHeaterStatus.waterHeater1.burnerFault',
            messageWhileFault: true,
          },
          [PREHEAT]: {
            refName: 'enginePreheat',
            name: 'Engine Preheat',
            displayName: 'Preheat',
            type: 'load',
            press: [output(PREHEAT, 'toggle')],
          },
        },
      },
      acLoad: { circuits: { 5: { AHActive: false } } },
      waterheaterStatus2: {
        name: 'Hydronic Heater',
        statusPGN: '0x19FE9F00',
        selected: true,
        circuits: {
          1: { refName: 'heatingZone1AH', name: 'Front Heat', type: 'status', room: 'front' },
          2: { refName: 'heatingZone2AH', name: 'Rear Heat', type: 'status', room: 'rear' },
        },
      },
    },
  },
} satisfies CoachFile
