/*
 * Lists the upkeep tasks of the generator with the hours left, and lets each be reset.
 */
import { touch } from '../../app/core/gestures'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'

/** What an Onan generator needs, in hours of running. */
export function Maintenance() {
  const { powerCtrl } = useServices()
  const close = () => {
    // Setting `onanPage` is all it takes to leave, since `OnanGenerator` picks its page by it.
    powerCtrl.onanPage = 'power'
  }
  // A reset sends the place in `onanRvMaintenanceList`, so sorting or filtering the rows here
  // would reset another task. Names serve as keys and have to differ.
  return (
    <SettingsPage icon="img/vardane/generator.svg" title="Onan RV Maintenance" close={close}>
      {powerCtrl.onanRvMaintenanceList.map(({ name, hoursLeft }, i) => (
        <div key={name} class="row">
          {name}
          <span class="quiet">{hoursLeft}h</span>
          <button class="bttn" aria-label={`Reset ${name}`} {...touch(() => powerCtrl.resetMaintenanceTime(i))}>
            Reset
          </button>
        </div>
      ))}
    </SettingsPage>
  )
}
