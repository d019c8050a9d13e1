/*
 * Describes a coach with two awnings that are driven in different ways. The patio awning has a
 * button for each of its four outputs on the main controller, while the door awning gets its
 * commands by its instance and has a status message of its own. Extending and retracting end when
 * the finger leaves, whereas a tilt only starts then.
 */
import { hex } from '../bytes'
import { CareFreeAwning } from '../coach/CareFreeAwning'
import type { CoachFile } from '../coach/CoachFile'
import { Indicators, indicatorsOf } from '../coach/Indicators'
import { drives, output } from '../coach/keys'
import { Machinery } from '../coach/Machinery'

/**
 * Each number is both the key of a circuit and the output in its commands, so the two stay in
 * step.
 */
const [EXT, RET, TILT_FRONT, TILT_REAR] = [116, 117, 118, 119]
/**
 * Both have to hold: the ignition is off and the park brake is set.
 */
const PARKED = { ignitionSwitchStatus: false, parkBrakeStatus: true }
/** Its place among all awnings. */
const CARE_FREE = 2

/**
 * For EXT, this gives the refName patioAwningExt and the name Patio Awning Extend, along with the
 * commands for pressing, holding and letting go.
 */
const button = (number: number, refName: string, name: string) => ({
  refName: `patioAwning${refName}`,
  name: `Patio Awning ${name}`,
  type: 'awning',
  ...drives(number),
})

/** It tilts for a second at a time, after the finger has left. */
function tilt(number: number, way: string) {
  // The one second is part of the command, so no command to stop has to follow.
  const pulse = [output(number, 'on', 1)]
  // Only the names are taken from the button. Its commands for press and hold are dropped, as they
  // would run the motor while the finger is still down.
  const { refName, name, type } = button(number, `Tilt${way}`, `Tilt ${way}`)
  return { refName, name, type, pressRelease: pulse, holdRelease: pulse }
}

/** What sends an awning out or in, or stops it. */
function drivesCareFree(refName: string, motion: string) {
  const command = (way: string) => [`can,0x19FEF200,${hex(CARE_FREE)},${way},FF,FF,FF,FF,FF,FF`]
  // The motion is sent once, on the press, and is not repeated while the key is held. Letting go
  // sends FC, the stop, after a short press and after a long one.
  return { refName, press: command(motion), pressRelease: command('FC'), holdRelease: command('FC') }
}

export default {
  about: 'Has an awning with four buttons, and one that tells where it is.',
  families: [CareFreeAwning, Indicators, Machinery],
  configuration: {
    views: { exterior: true },
    warningMessages: { awning: { type: 'awning', message: 'ignitionOffParkBrakeOn', condition: PARKED } },
    circuits: {
      dcDim: {
        circuits: {
          [EXT]: { ...button(EXT, 'Ext', 'Extend'), unlock: [output(EXT, 'unlock')] },
          [RET]: button(RET, 'Ret', 'Retract'),
          [TILT_FRONT]: tilt(TILT_FRONT, 'Front'),
          [TILT_REAR]: tilt(TILT_REAR, 'Rear'),
        },
      },
      awningStatus: {
        name: 'Awnings',
        statusPGN: '0x19FEF300',
        selected: true,
        circuits: {
          [CARE_FREE]: {
            refName: 'doorAwning',
            name: 'Door Awning',
            type: 'careFreeAwning',
            ext: drivesCareFree('doorAwningExt', 'FD'),
            ret: drivesCareFree('doorAwningRet', 'FE'),
          },
        },
      },
      dummyPGN: indicatorsOf({
        11: { refName: 'awningTiltClosed', name: 'Awning' },
        12: { refName: 'awningTiltLeft', name: 'Awning Left' },
        13: { refName: 'awningTiltRight', name: 'Awning Right' },
      }),
    },
  },
} satisfies CoachFile
