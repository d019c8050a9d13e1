/*
 * Draws the page of an ARCO Raza and lets the user switch its generator mode. The readings come
 * from powerSvc.raza, while the steps of switching go through powerCtrl, which also holds the
 * state shared by the page and its popup. A press on the mode key calls razaGenWarning, and the
 * popup is drawn for as long as showRazaWarning is true. In the popup a held key runs from
 * startProgress over razaEnableStatus to startRazaEnable, and startRazaDisable takes over when the
 * hold doesn't end as it should.
 */
import { type GestureAction, gestures, touch } from '../../app/core/gestures'
import { BoxHead } from '../parts/boxHead'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { LevelBar } from '../parts/levelBar'
import { PopUp } from '../parts/popUp'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { DevicePage } from './devicePage'

/** In ms: how long the key has to be held that switches the generator mode on. */
const HOLD_TIME = 3000

/** An ARCO Raza, the regulator of the alternator. */
export function RazaRegulatorStatus() {
  const { hvacSvc, powerCtrl, powerSvc } = useServices()
  const { raza } = powerSvc
  // Without a Raza there is nothing to read, so the page stays empty. All readings below rely on
  // this check.
  if (!raza) return null
  const { generatorMode } = raza
  return (
    <DevicePage title="Arco Raza">
      <Readings of={[['Charging State', raza.chargeOpState]]} />
      <div class="row">
        <span class="quiet">Generator Mode</span>
        <button
          class={generatorMode ? 'bttn activeBttn' : 'bttn'}
          aria-label="Generator Mode"
          aria-pressed={generatorMode}
          {...touch(() => powerCtrl.razaGenWarning())}
        >
          {generatorMode ? 'Enabled' : 'Disabled'}
        </button>
      </div>
      <BoxHead title="Battery Status" />
      <Readings
        of={[
          ['Battery Voltage', `${raza.voltage} V`],
          ['Battery Current', `${raza.current} A`],
        ]}
      />
      <BoxHead title="Alternator Status" />
      <Readings
        of={[
          ['Alternator Duty', `${raza.altDuty} %`],
          ['Alternator Temp', `${raza.altTemp} °${hvacSvc.tempUnits.charAt(0)}`],
          ['Charging Voltage', `${raza.altVoltage} V`],
          ['Charging Current', `${raza.altCurrent} A`],
        ]}
      />
      {powerCtrl.showRazaWarning && <GeneratorMode />}
    </DevicePage>
  )
}

/** Asks before the engine becomes a generator. */
function GeneratorMode() {
  // The popup keeps no state of its own. Whether it is open, how far the hold has come and whether
  // its key is lit are all read from powerCtrl on each render.
  const { powerCtrl } = useServices()
  // Any progress other than zero gives the bar a time of 2.8s, just under the 3000 ms of
  // HOLD_TIME; zero gives it 0s. Whoever changes HOLD_TIME has to change that time too, and the "3
  // seconds" in the texts of the popup and the help.
  const { razaProgress } = powerCtrl
  // Back only clears the flag that draws the popup. It sends neither an enable nor a disable.
  const close = () => {
    powerCtrl.showRazaWarning = false
  }
  // A hold that is cut short, as by a pause of the app, ends with another event: nobody has let go of the key.
  const release: GestureAction = ({ type }) =>
    type === 'touchend' ? powerCtrl.startRazaEnable() : powerCtrl.startRazaDisable()
  // The enabling call sits in holdEnd, not in hold: reaching HOLD_TIME calls razaEnableStatus, and
  // only letting go after that leads to startRazaEnable.
  const hold = gestures({
    touchNow: () => powerCtrl.startProgress(),
    touchEnd: () => powerCtrl.startRazaDisable(),
    hold: () => powerCtrl.razaEnableStatus(),
    holdInterval: HOLD_TIME,
    holdEnd: release,
  })
  return (
    <PopUp title="GENERATOR MODE">
      <p>
        In generator mode the engine of your coach becomes a generator that recharges the batteries quickly. As long as
        its speed stays the same, the regulator doesn't hold back to spare the engine.
      </p>
      <p>The mode can only be enabled while the engine is running. Any change of the engine's speed ends it.</p>
      <p>Press and hold the Enable button for 3 seconds to enable Generator Mode.</p>
      <div class="keyRow">
        <button class="bttn" {...touch(close)}>
          Back
        </button>
        <button class={powerCtrl.razaEnableBtn ? 'bttn activeBttn' : 'bttn'} {...hold}>
          <span>Enable</span>
          <LevelBar percent={razaProgress} time={razaProgress ? '2.8s' : '0s'} />
        </button>
      </div>
    </PopUp>
  )
}

export function RazaHelp() {
  return (
    <HelpOverlay title="Arco Raza">
      <HelpTopic title="Overview">
        The Arco Raza regulates the alternator of the engine, so that it charges the batteries of the house while you
        drive. It watches the temperature of the alternator and gives them no more than they can take.
      </HelpTopic>
      <HelpTopic title="Generator Mode">
        Lets the engine charge the batteries as a generator while you are parked. Start the engine, press "Generator
        Mode", then hold "Enable" for at least 3 seconds and let go. Press "Generator Mode" again to end it.
      </HelpTopic>
    </HelpOverlay>
  )
}
