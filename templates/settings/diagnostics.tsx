import { gestures } from '../../app/core/gestures'
import { EntryRow } from '../parts/entryRow'
import { KeyedField } from '../parts/keyedField'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'

/** The tools that tell what is wrong. A long press on the icon shows those for support. */
export function Diagnostics() {
  const { backendSvc, settingsCtrl } = useServices()
  const toggleTools = gestures({ holdEnd: () => settingsCtrl.toggleHideButton() })
  return (
    <SettingsPage icon="img/diagnostics/info.svg" iconTouches={toggleTools} title="Diagnostic Tools" back="settings">
      <EntryRow label="Circuit Status" to="circuitStatus" />
      <EntryRow label="Device List" to="deviceList" />
      {backendSvc.views.diagnosticsPage && <EntryRow label="Aqua-Hot Diagnostics" to="aquahotDiagnostics" />}
      {!settingsCtrl.hideButton && (
        <>
          <EntryRow label="Can Trace" to="canTrace" />
          <EntryRow label="Technician" to="technician" />
          <EepromClear />
        </>
      )}
    </SettingsPage>
  )
}

/** Takes the number of the module whose EEPROM is to be cleared. */
function EepromClear() {
  const { dgnSvc } = useServices()
  const setModule = (instance: string) => {
    dgnSvc.epromClearInt = instance
  }
  return (
    <KeyedField
      label="Module to clear"
      value={dgnSvc.epromClearInt}
      change={setModule}
      verb="clear"
      take={() => dgnSvc.clearEprom(dgnSvc.epromClearInt)}
    />
  )
}
