/*
 * Lists the CAN messages that dgnSvc has collected and offers to start, stop, reset and filter
 * them. The component keeps no state: typed text, running trace and capture all live in dgnSvc.
 * Capturing can be toggled only while the trace runs.
 */
import { touch } from '../../app/core/gestures'
import { KeyedField } from '../parts/keyedField'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'

/** The frames that reach the panel, to find out which ones a button in the coach causes. */
export function CanTrace() {
  const { dgnSvc } = useServices()
  // Separate from canTrace: it lights the capture key and puts the last message applied to the
  // filter above the list. That key tests canTrace within its handler too, since aria-disabled
  // alone does not stop a touch.
  const capturing = dgnSvc.canFiltersRunning
  // Stores only the draft. It is put to use by dgnSvc.setFilter(), which gets no argument and so
  // relies on the text being stored before.
  const setFilter = (filter: string) => {
    dgnSvc.holdFilter = filter
  }
  return (
    <SettingsPage icon="img/diagnostics/info.svg" title="Can Trace" back="diagnostics">
      <div class="buttonArea">
        <button class="bttn" {...touch(() => dgnSvc.toggleCanTrace())}>
          {dgnSvc.canTrace ? 'Stop' : 'Start'}
        </button>
        <button class="bttn" {...touch(() => dgnSvc.resetCanTrace())}>
          Reset
        </button>
        <button
          class={capturing ? 'bttn activeBttn' : 'bttn'}
          aria-disabled={!dgnSvc.canTrace}
          {...touch(() => dgnSvc.canTrace && dgnSvc.toggleCanFilter())}
        >
          Apply Capture to Filter
        </button>
      </div>
      <KeyedField
        label="DGN filter"
        value={dgnSvc.holdFilter}
        change={setFilter}
        verb="Filter"
        take={() => dgnSvc.setFilter()}
      />
      <pre class="canMessages">
        {capturing && `Applying to filter: ${dgnSvc.canFiltersLastMessage}\n`}
        {dgnSvc.canMessages.join('\n')}
      </pre>
    </SettingsPage>
  )
}
