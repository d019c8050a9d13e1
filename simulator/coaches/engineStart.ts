/*
 * Describes a coach whose engine starts by itself, as plain data: two families and the settings
 * that go with them. The generator is set to false, while circuits of agsStatus carry the engine's
 * parameters, its alarm and its status.
 */
import type { CoachFile } from '../coach/CoachFile'
import { EngineStart } from '../coach/EngineStart'
import { Indicators, indicatorsOf } from '../coach/Indicators'

/**
 * The reference name serves as the name too: parameter('engineKey') gives refName and name
 * 'engineKey'.
 */
const parameter = (refName: string) => ({ refName, name: refName, type: 'agsParameter' })

export default {
  about: 'Has no generator: its engine starts by itself.',
  families: [EngineStart, Indicators],
  configuration: {
    generator: false,
    power: { acPower: { ags: { hasAes: true }, generator: { showGenHours: false } } },
    DGN: { status: { GENERATOR_STATUS_1: null } },
    circuits: {
      dcDim: { circuits: { 87: null, 90: null } },
      agsStatus: {
        circuits: {
          ...{ 6: parameter('engineMaster'), 79: parameter('engineTest'), 88: parameter('engineKey') },
          184: parameter('engineAlarm'),
          230: { refName: 'AesStatus', name: 'Engine', type: 'engineStatus' },
        },
      },
      dummyPGN: indicatorsOf({ 1: { refName: 'dmIgnitionStatus', name: 'Ignition' } }),
    },
  },
} satisfies CoachFile
