/*
 * Leads to the emergency keys of the slides in two steps: a warning, then the page with the keys.
 * Both move about with setEnhancedSlideSafetyPage, where "control" goes on to the keys and a call
 * without an argument is what Back makes. On the second page each slide of the class
 * EnhancedSafetySlide gets its own countdown. The time left and the held button are kept on the
 * slide; Countdown shows them and takes its touch handling from exteriorCtrl.
 */
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { EnhancedSafetySlide } from '../../classes/Slide/EnhancedSafetySlide'
import { BoxHead } from '../parts/boxHead'
import { Notice } from '../parts/notice'
import { PopUp } from '../parts/popUp'
import { useServices } from '../useServices'
import { Mover } from './mover'
import { inOrder, MoverBox } from './moverBox'

/** Stands before the keys of slides that are moved from here only in an emergency. */
export function EnhancedSlideWarning() {
  const { exteriorCtrl } = useServices()
  return (
    <PopUp title="CAUTION!">
      <p>FOR EMERGENCY USE ONLY!</p>
      <p>Please try to use the switches in the seats before proceeding.</p>
      <p>
        If the seat switches do not work, then go to the front of the coach and ensure that the seats are out of the way
        and there are no obstructions to slide movement before continuing.
      </p>
      <div class="keyRow">
        <button class="bttn" {...touch(() => exteriorCtrl.setEnhancedSlideSafetyPage())}>
          Back
        </button>
        <button class="bttn" {...touch(() => exteriorCtrl.setEnhancedSlideSafetyPage('control'))}>
          Continue
        </button>
      </div>
    </PopUp>
  )
}

/** Their keys: a slide moves once its time has run out under the finger. */
export function EnhancedSlideSafety() {
  const { dgnSvc, exteriorCtrl, exteriorSvc } = useServices()
  // Chooses between the text on the delay and the service's slideMessage. Both paragraphs are
  // always rendered and the one that does not apply gets the class "unseen". Without a slideObj
  // the second test passes, so conditionMet alone decides.
  const isReady = exteriorSvc.conditionMet(exteriorSvc.slideObj) && !exteriorSvc.slideObj?.alwaysShow
  return (
    <>
      <section class="contentBox lead">
        <BoxHead title={<span class="warning">CAUTION!</span>}>
          <button class="bttn jumpToPage" {...touch(() => exteriorCtrl.setEnhancedSlideSafetyPage())}>
            Back
          </button>
        </BoxHead>
        FOR EMERGENCY USE ONLY!
        <Notice>
          <div class="oneOf">
            <p class={isReady ? undefined : 'unseen'}>
              For your safety, there will be a delay from when a slide button is held to when the slide starts to run.
            </p>
            <p class={isReady ? 'unseen' : undefined}>{markup(exteriorSvc.slideMessage)}</p>
          </div>
        </Notice>
      </section>
      {inOrder(dgnSvc.slides).map(
        slide => slide instanceof EnhancedSafetySlide && <Countdown key={slide.refName} slide={slide} />,
      )}
    </>
  )
}

function Countdown({ slide }: { slide: EnhancedSafetySlide }) {
  const { exteriorCtrl } = useServices()
  // The held button is compared by identity further down, so it has to be the very object in
  // buttons; a copy would leave the key unlit.
  const { buttonTime, buttons, displayName, held, refName } = slide
  // 5.2 is a warning and reads 6, exactly 5 is a caution, 0.3 is still a caution and reads 1, and
  // 0 or less is good. Rounding up keeps 0 from showing before the time has run out, and the lower
  // bound keeps negative times from showing at all.
  const color = buttonTime > 5 ? 'warning' : buttonTime > 0 ? 'caution' : 'good'
  return (
    <MoverBox
      name={markup(`${displayName.trim()}:`)}
      beside={<b class={`reading ${color}`}>{Math.max(0, Math.ceil(buttonTime))}</b>}
    >
      {(['Extend', 'Retract'] as const).map(way => {
        // Buttons are stored under refName plus way, such as "slide1Extend" for a slide "slide1".
        // A missing one is treated like one without a lock: an empty span takes its place, so the
        // box has two children either way.
        const button = buttons[refName + way]
        // One without a lock has no place here.
        return button?.lockOut ? (
          <Mover
            key={way}
            kind="slide"
            refName={button.refName}
            of={displayName}
            label={button.displayName ?? way}
            icon={way === 'Extend' ? 'arrowUp' : 'arrowDown'}
            isOn={held === button}
            touches={exteriorCtrl.machineryTouch(exteriorCtrl.countDownKey(slide, button))}
          />
        ) : (
          <span key={way} />
        )
      })}
    </MoverBox>
  )
}
