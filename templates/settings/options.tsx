/*
 * Draws the options of the configuration as one settings page. Options walks the list in
 * backendSvc and hands each entry to Option, which picks the shape by the entry's type: a check
 * box row, a row of segments, or nothing for any other type. No choice is stored here: a touch
 * goes out through dgnSvc, and the lit segment is worked out anew from evalSvc on each render.
 */
import type { CoachOption } from '../../app/config/CoachConfig'
import { circuitTouch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { Icon } from '../parts/icon'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'

/** The choices that the configuration of the coach leaves open. */
export function Options() {
  const { backendSvc } = useServices()
  return (
    <SettingsPage icon={`img/${backendSvc.icons.settings}`} title="Options" back="settings">
      {backendSvc.options.map((option, i) => (
        <Option key={i} {...option} />
      ))}
    </SettingsPage>
  )
}

function Option({ type, name, values = [] }: CoachOption) {
  const { dgnSvc, evalSvc } = useServices()
  if (type === 'checkBox') {
    return (
      <div class="row">
        {markup(name)}
        <Icon path="img/frame/unchecked.svg" />
      </div>
    )
  }
  if (type !== 'selection') return null
  return (
    <>
      <p>{markup(name)}</p>
      <div class="segments">
        {values.map((value, i) => {
          // The evaluation may yield something other than a boolean, so it is made a plain true or
          // false before it picks the class and fills aria-pressed.
          const isChosen = Boolean(evalSvc.eval(value.state))
          return (
            <button
              key={i}
              class={isChosen ? 'bttn activeBttn' : 'bttn'}
              aria-pressed={isChosen}
              {...circuitTouch(value, event => dgnSvc.touchCan(value, event))}
            >
              <span>{markup(value.name)}</span>
            </button>
          )
        })}
      </div>
    </>
  )
}
