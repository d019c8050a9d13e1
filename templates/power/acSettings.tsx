import { touch } from '../../app/core/gestures'
import { EntryRow } from '../parts/entryRow'
import { useServices } from '../useServices'
import { AcSource } from './acSource'
import { Ags } from './ags'
import { AgsTriggers } from './agsTriggers'
import { HouseBattery } from './batteries'
import { Generator } from './generator'
import { PowerPage } from './powerPage'
import { SolarBox } from './solarBox'

/** The AC side; where one page stands for all power, also the other side at a glance. */
export function AcSettings() {
  const { backendSvc, powerSvc } = useServices()
  const { acSettings, powerPage } = backendSvc.views
  const { acPower, showInverter } = powerSvc.power
  return (
    <PowerPage>
      {powerPage && <HouseBattery />}
      {(acSettings || powerPage || showInverter) && <AcSource />}
      {!acPower?.generator?.hideGen && <GeneratorBox />}
      {powerPage && <SolarBox />}
    </PowerPage>
  )
}

function GeneratorBox() {
  const { RootState, backendSvc, powerSvc } = useServices()
  const { acPower, hasAgs, hasAgsTriggers, hasHvacTriggers } = powerSvc.power
  const { agsExists, hasAes } = acPower?.ags ?? {}
  const startsByItself = hasAgs !== false && agsExists
  return (
    <section class="contentBox">
      <Generator />
      {startsByItself && <Ags />}
      {startsByItself && !hasAes && hasAgsTriggers !== false && hasHvacTriggers !== false && <AgsTriggers />}
      {backendSvc.views.onanGenerator && (
        <EntryRow label="Gen. Settings" {...touch(() => RootState.changeScreen('onanGenerator', 'footer'))} />
      )}
    </section>
  )
}
