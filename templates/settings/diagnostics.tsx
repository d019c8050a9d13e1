import { gestures, nothing, touch } from '../../app/core/gestures'
import { EntryRow } from '../parts/entryRow'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

/** The tools that tell what is wrong. A long press on the icon shows those for support. */
export function Diagnostics() {
  const { RootState, backendSvc, settingsCtrl } = useServices()
  const open = (screen: string) => touch(() => RootState.changeScreen(screen, 'footer'))
  const toggleTools = gestures({ touch: nothing, hold: nothing, holdEnd: () => settingsCtrl.toggleHideButton() })
  return (
    <div class="contentArea">
      <section class="contentBox">
        <header>
          <span {...toggleTools}>
            <Icon path="img/diagnostics/info.svg" />
          </span>
          Diagnostic Tools
        </header>
        <EntryRow label="Circuit Status" {...open('circuitStatus')} />
        <EntryRow label="Device List" {...open('deviceList')} />
        {backendSvc.views.diagnosticsPage && <EntryRow label="Aqua-Hot Diagnostics" {...open('aquahotDiagnostics')} />}
        {!settingsCtrl.hideButton && (
          <>
            <EntryRow label="Can Trace" {...open('canTrace')} />
            <EntryRow label="Technician" {...open('technician')} />
            <EepromClear />
          </>
        )}
        <button class="bttn" {...open('settings')}>
          Back
        </button>
      </section>
    </div>
  )
}

/** Takes the number of the module whose EEPROM is to be cleared. */
function EepromClear() {
  const { dgnSvc } = useServices()
  return (
    <form class="entry">
      <input
        aria-label="Module to clear"
        value={dgnSvc.epromClearInt}
        onInput={event => {
          dgnSvc.epromClearInt = event.currentTarget.value
        }}
      />
      <button class="bttn" {...touch(() => dgnSvc.clearEprom(dgnSvc.epromClearInt))}>
        clear
      </button>
    </form>
  )
}
