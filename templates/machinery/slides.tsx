/*
 * Draws the slides page, which switches between the list of all slides and the enhanced safety
 * control page. Touching a free key of an enhanced slide does not move it but asks `exteriorCtrl`
 * for the warning page; the field `enhancedSlideSafetyPage` then decides what is on view. Other
 * slides are driven straight from their keys. Above the list stand the interlock lines with notes
 * on firmware and requirements, and below it the locks and bed lifts.
 */
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { MODULE_HOLD_FIRMWARE } from '../../app/devices/exterior/exteriorCtrl'
import { EnhancedSafetySlide } from '../../classes/Slide/EnhancedSafetySlide'
import type { Slide } from '../../classes/Slide/Slide'
import { useServices } from '../useServices'
import { EnhancedSlideSafety, EnhancedSlideWarning } from './enhancedSlideSafety'
import { InterlockNotice } from './interlockNotice'
import { MachineryHead } from './machineryHead'
import { Mover } from './mover'
import { Fault, inOrder, MoverBox } from './moverBox'
import { SlideLocks } from './slideLocks'
import { ValidSlidesWidget } from './validSlidesWidget'

/** The slide rooms, their locks, and the beds that are in their way. */
export function Slides() {
  const { exteriorSvc } = useServices()
  // `control` replaces the list, `warning` is drawn in addition to it, and with other values the
  // list stands alone. The valid slides widget is drawn in all of these cases.
  const { enhancedSlideSafetyPage } = exteriorSvc
  return (
    <>
      {enhancedSlideSafetyPage === 'control' ? <EnhancedSlideSafety /> : <AllSlides />}
      {enhancedSlideSafetyPage === 'warning' && <EnhancedSlideWarning />}
      <ValidSlidesWidget />
    </>
  )
}

function AllSlides() {
  const { dgnSvc, exteriorCtrl, exteriorSvc } = useServices()
  // Slides for which the version check returns true are left out altogether, after hidden ones are
  // dropped and the rest sorted by priority.
  const slides = inOrder(dgnSvc.slides).filter(slide => !exteriorCtrl.moduleIntervalStmVersionCheck(slide))
  return (
    <>
      <MachineryHead>
        <InterlockNotice kind="slide">
          <Firmware />
          <Requirements />
        </InterlockNotice>
      </MachineryHead>
      {slides.map(slide => (
        <OneSlide key={slide.refName} slide={slide} />
      ))}
      {exteriorSvc.hasConfigWarningMessages && <SlideLocks kind="slide" />}
      <BedLifts />
    </>
  )
}

/**
 * The two notes are independent and can show together. The first depends on `updateStmFirmware`
 * alone; the second also needs a configuration with warning messages of its own.
 */
function Firmware() {
  const { exteriorCtrl, exteriorSvc } = useServices()
  return (
    <>
      {exteriorCtrl.updateStmFirmware && (
        <p>
          To control the slide(s) your systems requires an Vardane module with a STM firmware version of{' '}
          {MODULE_HOLD_FIRMWARE} or higher.
        </p>
      )}
      {exteriorSvc.hasConfigWarningMessages && !exteriorCtrl.validFWForBLESlides() && (
        <p>WARNING: Module firmware must be updated for proper operation of slides.</p>
      )}
    </>
  )
}

/** What a coach without lines of its own always asks for. */
function Requirements() {
  const { RootState, exteriorSvc } = useServices()
  const { constantIgnitionWarning, constantParkingWarning } = RootState
  // A flag that is not set leaves a falsy entry, which `filter(Boolean)` removes before joining.
  // Both flags give "Ignition and Park Brake"; the parking flag alone gives "Park Brake".
  const needed = [constantIgnitionWarning && 'Ignition', constantParkingWarning && 'Park Brake'].filter(Boolean)
  if (exteriorSvc.hasConfigWarningMessages || needed.length === 0) return null
  return <p>* Extend requires {needed.join(' and ')}</p>
}

/**
 * The slide's `refName` joined with the direction names both the button that gives the label and
 * the circuit that is driven: a slide `a` uses `aExtend` and `aRetract`. Without a display name
 * the direction itself is the label.
 */
function OneSlide({ slide }: { slide: Slide }) {
  const { exteriorCtrl, exteriorSvc } = useServices()
  const { buttons, displayName, refName } = slide
  const isEnhanced = slide instanceof EnhancedSafetySlide
  // `Mover` uses these touches in place of its own driving ones when the key is free. They must
  // stay undefined for ordinary slides, or their keys would no longer drive the circuit.
  const touches = isEnhanced ? touch(() => exteriorCtrl.setEnhancedSlideSafetyPage('warning')) : undefined
  return (
    <MoverBox
      name={markup(displayName)}
      beside={<Fault circuit={exteriorSvc.exteriorSlideFaults[refName]} text="exteriorPageSlideFault" />}
    >
      {(['Extend', 'Retract'] as const).map(way => (
        <Mover
          key={way}
          kind="slide"
          refName={refName + way}
          of={displayName}
          label={buttons[refName + way]?.displayName ?? way}
          icon={isEnhanced ? 'key' : way === 'Extend' ? 'arrowUp' : 'arrowDown'}
          touches={touches}
        />
      ))}
    </MoverBox>
  )
}

/** Beds that come down into an open slide, in editions that keep them apart from other lifts. */
function BedLifts() {
  const { dgnSvc } = useServices()
  // Only an explicit false hides the beds; if the option or its state is missing, they are shown.
  if (dgnSvc.disableOptions.bedLift?.state === false) return null
  // These keys are of kind `slide`, so they get the slides' handling in `Mover`, including the
  // explanation when touched while locked, which the kind `lift` does not have.
  return Object.entries(dgnSvc.bedLift).map(([refName, { name, up = '', down = '' }]) => (
    <MoverBox key={refName} name={markup(name)}>
      <Mover kind="slide" refName={up} of={name} label="Up" icon="arrowUp" />
      <Mover kind="slide" refName={down} of={name} label="Down" icon="arrowDown" />
    </MoverBox>
  ))
}
