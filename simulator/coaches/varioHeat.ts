import type { CoachFile } from '../coach/CoachFile'
import { VarioHeat } from '../coach/VarioHeat'

export default {
  about: 'Warms its rear room with a VarioHeat that also runs on shore power.',
  families: [VarioHeat],
  configuration: {
    varioHeatZone: 'varioHeat',
    Hvac: { varioHeat: { type: 'basic', zone: '200', name: 'rear' } },
    circuits: {
      moduleOptionStatus: { circuits: { 2: { refName: 'eKitOpt', name: 'Electric Kit', state: true } } },
      thermostat: { circuits: { 200: { refName: 'varioHeatThermostat', name: 'VarioHeat' } } },
    },
  },
} satisfies CoachFile
