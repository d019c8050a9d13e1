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
      // Its thermostat is none of the rooms: this has the module forward it.
      varioHeat: { name: 'VarioHeat', statusPGN: '0x19FFE200', circuits: { 200: { refName: 'varioHeatThermostat' } } },
    },
  },
} satisfies CoachFile
