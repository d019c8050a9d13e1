/*
 * Shows which loads the energy management has on or off, with a key to override it where the coach
 * has one, and the ways to the generator and AC pages. The rows come from powerCtrl.loadRows as
 * pairs of name and status, and the status also picks the colour.
 */
import { touch } from '../../app/core/gestures'
import { plain } from '../../app/core/markup'
import { BoxHead } from '../parts/boxHead'
import { EntryRow } from '../parts/entryRow'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { PowerPage } from './powerPage'

/** What the energy management sheds while there is too little power for all. */
export function EmsSettings() {
  const { backendSvc, powerCtrl } = useServices()
  // "On" is good, "Off" and the placeholder "---" stay uncoloured, and any other status gets the
  // caution colour. It compares the status as it comes, before plain changes it.
  const colorOf = (status: string) => (status === 'On' ? 'good' : ['Off', '---'].includes(status) ? '' : 'caution')
  return (
    <PowerPage>
      <section class="contentBox lines">
        <BoxHead icon="img/vardane/acPower.svg" title="EMS Load Status" />
        <Readings
          of={powerCtrl.loadRows().map(([name, status]) => [
            plain(name),
            <span key={name} class={colorOf(status)}>
              {plain(status)}
            </span>,
          ])}
        />
        <ManagementKey />
        {backendSvc.views.onanGenerator && <EntryRow label="Gen. Settings" to="onanGenerator" />}
        <EntryRow label="AC Settings" to="acSettings" />
      </section>
    </PowerPage>
  )
}

/** Some coaches let the owner do without the energy management. */
function ManagementKey() {
  const { RootState, powerSvc } = useServices()
  const { emsOverride } = RootState.circuits
  // The type is checked, not just the presence, so a circuit of another type under this name
  // brings no key. A missing circuit ends here too.
  if (emsOverride?.type !== 'dalwynEmsOverride') return null
  const isOn = emsOverride.state === true
  return (
    <button class={isOn ? 'bttn activeBttn' : 'bttn'} aria-pressed={isOn} {...touch(() => powerSvc.emsToggle())}>
      {isOn ? 'EMS Enabled' : 'EMS Disabled'}
    </button>
  )
}
