/*
 * Shows one solar charger at a time, as a full page and as a widget for the home screen, with keys
 * to change between several. The choice is shared state: ChargerKeys hands the chosen charger to
 * HomeCtrl.setSolarObj and marks powerSvc.currentSolarCharger as the current one, which is also
 * the charger that the page reads. The widget gets its values by name from
 * HomeCtrl.updateSolarWidget instead.
 */
import type { ScreenName } from '../../app/core/navSvc'
import { BoxHead } from '../parts/boxHead'
import { Gauges } from '../parts/gauges'
import { JumpToPage } from '../parts/jumpToPage'
import { Readings } from '../parts/readings'
import { Zones } from '../parts/zones'
import { useServices } from '../useServices'
import { DevicePage } from './devicePage'

/** Choose one of several solar chargers. */
export function ChargerKeys() {
  const { HomeCtrl, powerSvc } = useServices()
  // A charger's number has to be its index in solarChargers, because the key carries the number as
  // text and choose turns it back into an index: number 2 becomes '2' and then solarChargers[2].
  // Empty slots get no key. With no current charger, the text compared is 'undefined', which
  // matches no number.
  const { currentSolarCharger, solarChargerButtons, solarChargers } = powerSvc
  if (!solarChargerButtons) return null
  return (
    <Zones
      zones={solarChargers.flatMap(charger => (charger ? [[String(charger.number), charger.displayName]] : []))}
      current={String(currentSolarCharger?.number)}
      choose={number => HomeCtrl.setSolarObj(solarChargers[Number(number)])}
    />
  )
}

/** The way back from a solar charger, if the coach has that page. */
export function useDcPage(): [screen: ScreenName, name: string] | undefined {
  // Either of the two views is enough, but the target is the same: even if only powerPage is set,
  // the way back leads to dcSettings.
  const { dcSettings, powerPage } = useServices().backendSvc.views
  return dcSettings || powerPage ? ['dcSettings', 'DC Power'] : undefined
}

/** A solar charger of any make. */
export function SolarCharger() {
  const back = useDcPage()
  // The page works with whatever class the charger has, as it asks for its values through the same
  // methods. The rate is the one gauge that may be left out: a falsy getChargePercent, such as 0,
  // puts no entry in its place.
  const charger = useServices().powerSvc.currentSolarCharger
  if (!charger) return null
  return (
    <DevicePage icon="img/vardane/solar.svg" title="Solar Charger" back={back} tabs={<ChargerKeys />}>
      <BoxHead title="Panel" />
      <Gauges
        of={[
          ['Volts', charger.getPanelVolts(), 'V'],
          ['Amps', charger.getPanelAmps(), 'A'],
          ['Power', charger.getPanelWatts(), 'W'],
        ]}
      />
      <BoxHead title="Charger">
        <i class={`dot ${charger.getChargerColor()}`} role="img" aria-label={charger.chargerStatus} />
      </BoxHead>
      <Gauges
        of={[
          ['Volts', charger.getChargerVolts(), 'V'],
          ['Amps', charger.getChargerAmps(), 'A'],
          charger.getChargePercent() && ['Rate', charger.getChargePercent()],
        ]}
      />
      <Readings of={[['Mode:', charger.getChargeMode()]]} />
      <BoxHead title={charger.type} />
      <Readings
        of={[
          ['Max Amps', `${charger.maxCurrent} A`],
          ['Battery Type', charger.getBatteryType()],
        ]}
      />
    </DevicePage>
  )
}

/** What the home screen shows of the solar charger on view. */
export function SolarWidget() {
  const { HomeCtrl } = useServices()
  return (
    <>
      <BoxHead icon="img/vardane/solar.svg" title="Solar Charger">
        <JumpToPage to="solarCharger" label="Solar Charger">
          All
        </JumpToPage>
      </BoxHead>
      <ChargerKeys />
      <Readings
        of={[
          ['Charger Volts', `${HomeCtrl.updateSolarWidget('chargerVolts')} V`],
          ['Panel Volts', `${HomeCtrl.updateSolarWidget('panelVolts')} V`],
          ['Charger Current', `${HomeCtrl.updateSolarWidget('chargerAmps')} A`],
          ['Panel Current', `${HomeCtrl.updateSolarWidget('panelAmps')} A`],
          ['Charge Rate', HomeCtrl.updateSolarWidget('chargePercent')],
          ['Mode:', HomeCtrl.updateSolarWidget('chargeMode')],
        ]}
      />
    </>
  )
}
