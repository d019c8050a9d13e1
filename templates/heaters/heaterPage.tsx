import type { ComponentChildren } from 'preact'
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import type { HeaterCtrl } from '../../app/devices/heaters/HeaterCtrl'
import { Notice } from '../parts/notice'
import { SettingsPage } from '../parts/settingsPage'
import { Stepper } from '../parts/stepper'

interface Page {
  ctrl: HeaterCtrl
  /** Goes back to where the page was opened. */
  close: () => void
  /** Said in place of the set point where there is none to choose; an empty text otherwise. */
  note: string
  /** The keys of its modes. */
  children: ComponentChildren
}

/** The page of a heater with a control panel of its own. While it cannot be set from here, there is only the way back. */
export function HeaterPage({ ctrl, close, note, children }: Page) {
  const { heater } = ctrl
  if (!heater) return null
  const { errorMessage, isBusy, isHeard, make } = heater
  return (
    <SettingsPage icon="img/vardane/tankHeater.svg" title={make.name}>
      <Notice>{errorMessage}</Notice>
      {isHeard && !isBusy ? (
        <>
          <div class="dial">{note ? <Notice>{markup(note)}</Notice> : <SetPoint ctrl={ctrl} />}</div>
          {children}
          <div class="keyRow">
            <button class="bttn" {...touch(close)}>
              CANCEL
            </button>
            <button
              class="bttn"
              {...touch(() => {
                ctrl.save()
                close()
              })}
            >
              SAVE
            </button>
          </div>
        </>
      ) : (
        <button class="bttn" {...touch(close)}>
          BACK
        </button>
      )}
    </SettingsPage>
  )
}

function SetPoint({ ctrl }: { ctrl: HeaterCtrl }) {
  const step = (by: 1 | -1) => ctrl.canStep(by) && (() => ctrl.step(by))
  return (
    <Stepper name="Set Point" less={step(-1)} more={step(1)}>
      <b class="reading big">
        {ctrl.getCurrentSetPoint()}
        <small>°{ctrl.heater?.tempUnits.charAt(0)}</small>
      </b>
    </Stepper>
  )
}
