/*
 * Draws a box for each slide that inOrder returns, with the seal and room readings above an Extend
 * and a Retract button. Nothing is drawn while there is no such system or it is marked hidden.
 * Each button shows the slide's state for its direction and sends touches through the key that the
 * exterior controller gives for that slide and direction.
 */
import { markup } from '../../app/core/markup'
import type { ValidSlide } from '../../classes/Slide/ValidSystem'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { Face } from './mover'
import { inOrder, MoverBox } from './moverBox'

/** In ms: how often the controller of these rooms is told to go on. */
const HOLD_INTERVAL = 1000

/** The slide rooms with inflatable seals. */
export function ValidSlidesWidget() {
  const { validSystem } = useServices().exteriorSvc
  if (!validSystem || validSystem.hide) return null
  return inOrder(validSystem.slides).map(slide => <Room key={slide.instance} slide={slide} />)
}

function Room({ slide }: { slide: ValidSlide }) {
  const { exteriorCtrl } = useServices()
  const { name, sealState, slideStatus } = slide
  const states = (
    <Readings
      of={[
        ['Seal', sealState],
        ['Room', slideStatus],
      ]}
    />
  )
  return (
    <MoverBox name={markup(name)} above={states}>
      {(['extend', 'retract'] as const).map(direction => {
        const key = exteriorCtrl.validSlideKey(slide, direction)
        // A key without isLocked counts as not locked, because the optional call then gives
        // undefined.
        const isLocked = key.isLocked?.()
        return (
          <Face
            key={direction}
            of={name}
            label={direction === 'extend' ? 'Extend' : 'Retract'}
            icon={isLocked ? 'lock' : direction === 'extend' ? 'arrowUp' : 'arrowDown'}
            isOn={slide[direction].state}
            rests={isLocked}
            {...exteriorCtrl.machineryTouch(key, HOLD_INTERVAL)}
          />
        )
      })}
    </MoverBox>
  )
}
