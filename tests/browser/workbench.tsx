/*
 * Starts the real panel with a home screen of its own, whose buttons trigger things that are hard
 * to reach otherwise. Touches either change the variables of this module or call a service, and
 * the next drawing shows the result, with the log as one line of output. The page table is changed
 * before the panel starts, so the workbench is in place from the beginning.
 */
import { circuitTouch, gestures, touch } from '../../app/core/gestures'
import { start } from '../../main'
import { pages } from '../../templates/pages'
import { useServices } from '../../templates/useServices'

/** What the controls have done, in one line. */
const log: string[] = []
/**
 * Kept outside the component, so that the value survives each new drawing.
 */
let slideIsThere = true
let pageIsFaulty = false

/** A home screen with controls for what no page of the panel offers by itself. */
function Workbench() {
  const { RootState, backendSvc, bleSocketSvc, colorSvc, scrollerSvc, sideBarCtrl } = useServices()

  // The module, as far as there is one.
  bleSocketSvc.sendCAN = async ({ id, data }) => console.log('sent', id, ...data)
  // Once the Fault button has set the flag, every drawing of this page throws until the page is
  // loaded anew.
  if (pageIsFaulty) throw new Error('This page cannot be drawn')
  // An event without a type is logged as "undefined" rather than skipped.
  const step = (event: { customType?: string }) => void log.push(String(event.customType))
  // Runs while the finger is still on the Slide button, after 300 ms, so the button vanishes in
  // the middle of its own gesture.
  const removeSlide = () => {
    slideIsThere = false
  }
  const breakPage = () => {
    pageIsFaulty = true
  }
  // Home is declared further down, which works because this runs on a touch, after the whole
  // module was evaluated.
  const showHome = (customizing: boolean) => {
    pages.home = Home
    backendSvc.customizeHome = customizing
  }
  const openPicker = () => {
    // The wheel has to be described before it is opened, as openWheel is given just its name,
    // "time".
    scrollerSvc.wheels.time = {
      wheels: [[{ data: [8, 9, 10, 11, 12] }, { data: ['00', '30'] }, { data: ['am', 'pm'] }]],
      onClose: ({ valueText }) => void log.push(valueText),
    }
    scrollerSvc.openWheel('startTime', 'time')
  }
  // Three entries try to break out of their rule or to load an address, by value, by an escaped
  // spelling and by selector. The fourth is an ordinary colour that brings its own "!important"
  // and semicolon.
  const applyHostileStyle = () =>
    colorSvc.processCSS({
      value: { name: 'body', color: 'red} body {display: none', background: 'url(/stolen)' },
      hidden: { name: 'body', background: 'u\\72l(/stolen)', display: 'none' },
      selector: { name: 'body {display: none} body', color: 'red' },
      good: { name: 'output', color: '#010203 !important;' },
    })

  return (
    <div class="contentArea">
      <section class="contentBox">
        <output>{log.join(' ')}</output>
        <div class="buttonArea">
          <button class="bttn" {...touch(() => RootState.changeScreen('colorSelection', 'footer'))}>
            Themes
          </button>
          <button class="bttn" {...touch(applyHostileStyle)}>
            Hostile Style
          </button>
          <button class="bttn" {...touch(breakPage)}>
            Fault
          </button>
          <button class="bttn" {...touch(() => showHome(false))}>
            Home Screen
          </button>
          <button class="bttn" {...touch(() => showHome(true))}>
            Customize
          </button>
          <button class="bttn" {...touch(openPicker)}>
            Picker
          </button>
          <button class="bttn" {...gestures({ touch: step, touchEnd: step })}>
            Light
          </button>
          <button class="bttn" {...circuitTouch({}, event => void log.push(event), { stops: true })}>
            Stop
          </button>
          <button class="bttn" {...gestures({ touch: () => sideBarCtrl.setWarnings('Device'), touchEnd: step })}>
            Question
          </button>
          {slideIsThere && (
            <button class="bttn" {...gestures({ touch: step, hold: removeSlide, holdInterval: 300, holdEnd: step })}>
              Slide
            </button>
          )}
        </div>
      </section>
    </div>
  )
}

/**
 * Taken before the next line replaces it; read later, it would be the workbench itself.
 */
const { home: Home } = pages
pages.home = Workbench
start(document.body)
