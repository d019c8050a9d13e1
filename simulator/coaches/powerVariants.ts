/*
 * Puts three variables, 232 to 234, under agsStatus, all of type 'power'. Where 232 has two lists,
 * 'standard' stands beside true and 'magnum' beside false, so a change in the order of one has to
 * be made in the other.
 */
import type { CoachFile } from '../coach/CoachFile'

export default {
  about: 'Says in variables what inverter, transfer switch and pages it has: try "variable 232 1".',
  configuration: {
    circuits: {
      agsStatus: {
        circuits: {
          232: {
            refName: 'inverterOptions',
            type: 'power',
            systems: ['inverter'],
            devices: ['standard', 'magnum'],
            showDcSettings: [true, false],
          },
          233: { refName: 'switchOptions', type: 'power', systems: ['transferSwitch'], devices: ['40450', '40350'] },
          234: {
            refName: 'generatorColor',
            type: 'power',
            systems: ['gen'],
            target: 'color',
            colorArray: ['grey', 'navy'],
          },
        },
      },
    },
  },
} satisfies CoachFile
