/*
 * Describes a coach where one option decides whether some circuits and a page can be used. It also
 * has three indicators, one of which brings up a warning about the entry step.
 */
import type { CoachFile } from '../coach/CoachFile'
import { Indicators, indicatorsOf } from '../coach/Indicators'
import { Options, optionsOf } from '../coach/Options'

/**
 * The conditions are expressions kept as text. With comfortPackage at 0, circuits 10 and 11 are
 * disabled; a state that is still undefined does not disable them, as === 0 is strict. The name
 * stepOut links the indicator, its processWarning, the message and the condition, so rename them
 * together.
 */
export default {
  about: 'Has reading lights and window shades only with its comfort package, option 1 of controller 5.',
  families: [Options, Indicators],
  configuration: {
    circuits: {
      E210: optionsOf({
        5: {
          refName: 'builderOptions',
          type: 'options',
          byte1: {
            refName: 'comfortPackage',
            cv: { refName: 'comfortPackagePages', type: 'optsPage', pages: ['shades'] },
          },
        },
      }),
      dcDim: {
        circuits: {
          10: { disable: '$rootScope.options.comfortPackage.state === 0' },
          11: { disable: '$rootScope.options.comfortPackage.state === 0' },
        },
      },
      dummyPGN: indicatorsOf({
        1: { refName: 'dmIgnitionStatus', name: 'Ignition' },
        2: { refName: 'dmParkingBrake', name: 'Park Brake' },
        3: { refName: 'stepOut', name: 'Entry Step', processWarning: ['stepOut'] },
      }),
    },
    messageCenter: {
      additionalMessages: {
        stepOut: {
          warning: {
            title: 'Entry Step',
            marquee: 'The entry step is out.',
            message: 'Retract the entry step before you drive.',
            show: '$rootScope.circuits.stepOut.state && $rootScope.ignitionSwitchStatus',
          },
        },
      },
    },
  },
} satisfies CoachFile
