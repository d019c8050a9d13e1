/*
 * Holds a list of the FSi chargers and the page of a single one. A touch in the list passes the
 * charger's index to powerCtrl.fsiControllerNav, and the second page reads its charger from
 * powerSvc.currentSolarCharger. Its way back leads to the list, not home.
 */
import { touch } from '../../app/core/gestures'
import { fsiSolarController } from '../../classes/Power/fsiSolarController'
import { EntryRow } from '../parts/entryRow'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { DevicePage } from './devicePage'

/** The solar chargers of FSi, and the way to the page of each. */
export function FsiSolar() {
  // Empty places in fsiChargers are skipped while drawing, not filtered out first, so that each
  // index still fits the array: with only places 0 and 2 filled, the second row passes 2.
  const { powerCtrl, powerSvc } = useServices()
  return (
    <DevicePage icon="img/vardane/solar.svg" title="FSi Solar Status">
      {powerSvc.fsiChargers.map(
        (charger, number) =>
          charger && (
            <EntryRow key={number} label={charger.displayName} {...touch(() => powerCtrl.fsiControllerNav(number))} />
          ),
      )}
    </DevicePage>
  )
}

/** The solar charger of FSi that was chosen. */
export function FsiSolarController() {
  const { power, currentSolarCharger: charger } = useServices().powerSvc
  // The current charger may be unset or of another class, without the methods used below; the
  // check also narrows the type for them.
  if (!(charger instanceof fsiSolarController)) return null
  return (
    <DevicePage icon="img/vardane/solar.svg" title="FSi SOLAR - STATUS" back={['fsiSolarCharger', 'FSi Solar']}>
      <p class="quiet">{charger.displayName}</p>
      <Readings
        of={[
          !power.dcPower?.solar?.hideStatus && ['Status', charger.getChargeMode()],
          ['Solar Volt', `${charger.getChargerVolts()} V`],
          ['Solar Curr', `${charger.getChargerAmps()} A`],
          ['Batt Volt', `${charger.getBatteryVolts()} V`],
          ['Batt Curr', `${charger.batteryAmps} A`],
          ['Total Power', `${charger.getChargerWatts()} W`],
          ['Batt Type', charger.getBatteryType()],
          ['Max Charge', `${charger.maxCurrent} A`],
          ['Temp Sensor', charger.batterySensorPresent],
        ]}
      />
    </DevicePage>
  )
}
