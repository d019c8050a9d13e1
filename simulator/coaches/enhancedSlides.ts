/*
 * Describes a coach with one sofa slide, moved by two buttons that differ in their number and in
 * the word for their way.
 */
import type { CoachFile } from '../coach/CoachFile'
import { drives, restsWhileDriving } from '../coach/keys'
import { Machinery } from '../coach/Machinery'

/**
 * Each number is both the key of the circuit and what drives() gets, so the two cannot drift
 * apart.
 */
const [EXTEND, RETRACT] = [110, 111]

const button = (number: number, way: string) => ({
  refName: `sofaSlide${way}`,
  name: `Sofa Slide ${way}`,
  type: 'enhancedSafetySlide',
  lockOut: true,
  buttonTimeout: 3,
  ...drives(number),
})

export default {
  about: 'Has a slide that waits for three seconds under the finger before it moves.',
  families: [Machinery],
  configuration: {
    views: { exterior: true },
    warningMessages: restsWhileDriving('slide'),
    circuits: {
      dcDim: { circuits: { [EXTEND]: button(EXTEND, 'Extend'), [RETRACT]: button(RETRACT, 'Retract') } },
    },
  },
} satisfies CoachFile
