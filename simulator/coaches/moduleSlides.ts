import type { CoachFile } from '../coach/CoachFile'
import { drives } from '../coach/keys'
import { Machinery } from '../coach/Machinery'

const [EXTEND, RETRACT] = [110, 111]

/** The module itself repeats what moves it, for as long as a phone in the coach says that its key is held. */
function button(number: number, way: string) {
  const { hold, holdRelease } = drives(number)
  return {
    refName: `sofaSlide${way}`,
    name: `Sofa Slide ${way}`,
    type: 'slide',
    ...drives(number),
    bleInterval: 250,
    intervalPressRelease: holdRelease,
    intervalHold: hold,
    intervalHoldRelease: holdRelease,
  }
}

export default {
  about: 'Has a slide that a phone need not keep moving by itself.',
  families: [Machinery],
  configuration: {
    views: { exterior: true },
    circuits: {
      dcDim: { circuits: { [EXTEND]: button(EXTEND, 'Extend'), [RETRACT]: button(RETRACT, 'Retract') } },
    },
  },
} satisfies CoachFile
