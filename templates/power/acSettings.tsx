import type { Services } from '../../app/services'
import { EntryRow } from '../parts/entryRow'
import { useServices } from '../useServices'
import { AcSource } from './acSource'
import { Ags, hasAutomaticStart } from './ags'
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

/** Whether the owner chooses what the automatic start goes by. A page that has the lines, too, is told by another flag. */
export function hasTriggers({ backendSvc, powerSvc }: Services): boolean {
  const { acPower, hasAgsTriggers, hasHvacTriggers, showInverter } = powerSvc.power
  const isHidden = (backendSvc.views.acSettings || showInverter ? hasAgsTriggers : hasHvacTriggers) === false
  return !isHidden && !acPower?.ags?.hasAes
}

function GeneratorBox() {
  const services = useServices()
  const startsByItself = hasAutomaticStart(services)
  return (
    <section class="contentBox">
      <Generator />
      {startsByItself && <Ags />}
      {startsByItself && hasTriggers(services) && <AgsTriggers />}
      {services.backendSvc.views.onanGenerator && <EntryRow label="Gen. Settings" to="onanGenerator" />}
    </section>
  )
}
