/*
 * Lists the actions on the module itself and the help for them. Rows made with ask only hand the
 * name of a warning to the side bar controller, while the floor plan, the server and the choice
 * between Develop and Production act straight from the touch. Which rows appear depends on the
 * production flag, the configuration loader and the views of the coach.
 */
import { touch } from '../../app/core/gestures'
import { Choice } from '../parts/choice'
import { EntryRow } from '../parts/entryRow'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'

/** What changes the module itself; most of it is asked about first. */
export function AdvancedSettings() {
  const { RootState, backendSvc, configLoaderSvc, settingsCtrl, sideBarCtrl } = useServices()
  const { configBuildMode, moduleName, production } = RootState
  const { hasCustomID, showMFPButton } = configLoaderSvc
  // An unset production flag counts as development too. That adds the older firmware, the change
  // of server and the choice at the end, and it is enough by itself to show the floor plan row.
  const isDevelopment = !production
  // Passes its arguments on unchanged at the touch: ask('FWUpdate', 'latest') ends in
  // setWarnings('FWUpdate', 'latest'). The parameter types are taken from setWarnings, so both
  // stay in step when that changes.
  const ask = (...warning: Parameters<typeof sideBarCtrl.setWarnings>) =>
    touch(() => sideBarCtrl.setWarnings(...warning))
  const openFloorPlans = () => RootState.changeScreen('manualFloorplanSelectionWarning', 'footer')
  // Does more than store a setting: downloadUpdate follows at once, without a warning. The mode is
  // set first, so it has been handed over by the time the download is asked for.
  const setDevMode = (on: boolean) => {
    backendSvc.setDevMode(on)
    settingsCtrl.downloadUpdate()
  }
  return (
    <SettingsPage icon="img/connection/module.svg" title="Advanced Settings" back="settings">
      <EntryRow label={`Set ${moduleName} Pin`} {...ask('Pin')} />
      <EntryRow label="Reset Module" {...ask('Device')} />
      {backendSvc.views.avZone && <EntryRow label="Reset AV" {...ask('AV')} />}
      {(hasCustomID || showMFPButton || isDevelopment || configBuildMode) && (
        <EntryRow label="Select Floor Plan" {...touch(openFloorPlans)} />
      )}
      <EntryRow label="Update Firmware" {...ask('FWUpdate', 'latest')} />
      {isDevelopment && (
        <>
          <EntryRow label="Regress Firmware" {...ask('FWUpdate', 'previous')} />
          <EntryRow
            label={`Change to ${RootState.serverSelection === 'dev' ? 'Production' : 'Development'} Server`}
            {...touch(() => settingsCtrl.serverSelectorChange())}
          />
        </>
      )}
      <EntryRow label={`Unpair from ${moduleName}`} {...ask('Disconnect')} />
      {isDevelopment && (
        <Choice
          options={[
            ['develop', 'Develop'],
            ['production', 'Production'],
          ]}
          current={backendSvc.devMode ? 'develop' : 'production'}
          choose={store => setDevMode(store === 'develop')}
        />
      )}
    </SettingsPage>
  )
}

/**
 * The topics do not depend on the conditions of the page, so Reset AV is explained even where its
 * row is left out. The module name comes from RootState, as in the rows, so the titles match.
 */
export function AdvancedSettingsHelp() {
  const { moduleName } = useServices().RootState
  return (
    <HelpOverlay title="Advanced Settings">
      <HelpTopic title={`Set ${moduleName} Pin`}>
        Gives the module another PIN. Every other phone then needs the new one before it can control the coach again.
      </HelpTopic>
      <HelpTopic title="Reset Module">
        Restarts the module. The connection is lost for a moment and comes back by itself.
      </HelpTopic>
      <HelpTopic title="Reset AV">Forgets your own audio and video setup and takes that of your coach again.</HelpTopic>
      <HelpTopic title="Select Floor Plan">Chooses the make, model and floor plan of your coach by hand.</HelpTopic>
      <HelpTopic title={`Unpair from ${moduleName}`}>
        Disconnects this phone from the module and forgets it. To come back, you need the module's PIN.
      </HelpTopic>
    </HelpOverlay>
  )
}
