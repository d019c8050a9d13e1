import type { CoachFile } from '../coach/CoachFile'

/** Says in variables what it has: its inverter, transfer switch and pages. `variable 232 1` on the console changes that. */
export default {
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
