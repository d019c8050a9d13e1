/*
 * Describes shades by their wiring: with a controller of their own, joggable, on a pair of outputs
 * for up and down, or with both, as the door has. The two masters add no wiring but name circuits
 * that other shades use too. A 0 stands where a shade has no circuit for day or for night.
 */
import type { CoachFile } from '../coach/CoachFile'
import { output } from '../coach/keys'
import { OutputShades } from '../coach/OutputShades'

// The shade controllers, and the outputs for the shades without one
const [WINDOW_DAY, WINDOW_NIGHT, SKYLIGHT, DOOR, CAB] = [11, 12, 13, 14, 15]
/**
 * In pairs, up before down.
 */
const [GALLEY_UP, GALLEY_DOWN, DOOR_UP, DOOR_DOWN] = [61, 62, 63, 64]

/**
 * The quotes are plain ones, so the braces reach `output` as they stand. That lets the galley and
 * the door share one set of texts, though their outputs differ.
 */
const runFor = (seconds: number) => [output('{shadeCircuits}', 'on', seconds)]
/**
 * Up and down have equal texts, so the direction can come only from the outputs that take the
 * placeholder's place. A hold asks for 2 seconds at a time instead of 30.
 */
const outputTexts = {
  ...{ up: runFor(30), down: runFor(30) },
  ...{ upHold: runFor(2), downHold: runFor(2) },
  stop: [output('{shadeCircuits}', 'off', 0)],
}

/**
 * For 'door' and 'Up' the refName is doorDayUp. `shade` has to be the key of an entry under
 * shades.
 */
const indicator = (shade: string, way: string) => ({
  refName: `${shade}Day${way}`,
  name: `${shade} ${way}`,
  type: 'shadeIndicator',
  shade,
})

/**
 * Each number used by a shade needs its circuit further down: 11 to 15 under
 * windowShadeControlStatus, 61 to 64 under dcDim. Skylight and cab are marked joggable in both
 * places. The salon's master covers galley and skylight, but neither window nor door.
 */
export default {
  about: 'Has shades of every wiring. That of the cab comes down only while the park brake is set.',
  families: [OutputShades],
  configuration: {
    shadeButtons: ['front', 'bedroom', 'salon', 'cab'],
    shades: {
      salon: {
        shadeName: 'Salon Master',
        room: 'Salon Master',
        location: 'masterJog',
        dayCircuit: { z4: { up: [GALLEY_UP], down: [GALLEY_DOWN] }, joggable: [SKYLIGHT] },
        nightCircuit: 0,
      },
      window: { shadeName: 'Window', room: 'salon', dayCircuit: [WINDOW_DAY], nightCircuit: [WINDOW_NIGHT] },
      galley: {
        shadeName: 'Galley',
        room: 'salon',
        location: 'z4',
        dayCircuit: { z4: { up: [GALLEY_UP], down: [GALLEY_DOWN] } },
        nightCircuit: 0,
        canMessages: outputTexts,
      },
      skylight: {
        shadeName: 'Skylight',
        room: 'salon',
        location: 'joggable',
        dayCircuit: { joggable: [SKYLIGHT] },
        nightCircuit: 0,
      },
      door: {
        shadeName: 'Patio Door',
        room: 'salon',
        location: 'mixed',
        dayCircuit: { shade: [DOOR], z4: { up: [DOOR_UP], down: [DOOR_DOWN] } },
        nightCircuit: 0,
        z4CanMessages: outputTexts,
      },
      cab: {
        shadeName: 'Cab Master',
        room: 'Cab Master',
        dayCircuit: 0,
        nightCircuit: [CAB],
      },
      cabWindow: {
        shadeName: 'Side Windows',
        room: 'cab',
        location: 'joggable',
        dayCircuit: 0,
        nightCircuit: { joggable: [CAB] },
        lockOutShadeDown: true,
        lockOutCircuits: [CAB],
      },
    },
    warningMessages: {
      shade: { type: 'shade', message: 'genericMessage', condition: { parkBrakeStatus: true } },
    },
    circuits: {
      windowShadeControlStatus: {
        circuits: {
          [WINDOW_DAY]: { refName: 'windowDay', name: 'Window Day' },
          [WINDOW_NIGHT]: { refName: 'windowNight', name: 'Window Night' },
          [SKYLIGHT]: { refName: 'skylightDay', name: 'Skylight', type: 'joggable' },
          [DOOR]: { refName: 'doorDay', name: 'Patio Door' },
          [CAB]: { refName: 'cabNight', name: 'Cab', type: 'joggable' },
        },
      },
      dcDim: {
        circuits: {
          [GALLEY_UP]: indicator('galley', 'Up'),
          [GALLEY_DOWN]: indicator('galley', 'Down'),
          [DOOR_UP]: indicator('door', 'Up'),
          [DOOR_DOWN]: indicator('door', 'Down'),
        },
      },
    },
  },
} satisfies CoachFile
