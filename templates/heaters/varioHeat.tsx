/*
 * Draws the page of a heater whose energy sources are switched one by one, each by its own key.
 * The keys and the note read the controller that a tap on a key toggles, and closing the page
 * leads to the first HVAC zone.
 */
import { touch } from '../../app/core/gestures'
import type { VarioHeatCtrl } from '../../app/devices/heaters/varioHeatCtrl'
import { useServices } from '../useServices'
import { HeaterPage } from './heaterPage'

export function VarioHeat() {
  const { RootState, navCtrl, varioHeatCtrl } = useServices()
  // Without an eKitOpt circuit, or while its state is falsy, GAS is the only key.
  const energies = RootState.circuits.eKitOpt?.state ? (['GAS', 'ELECTRIC'] as const) : (['GAS'] as const)
  return (
    <HeaterPage
      ctrl={varioHeatCtrl}
      close={() => RootState.changeScreen('hvac', 'footer', navCtrl.getFirstHvacZone())}
      note={noteOf(varioHeatCtrl)}
    >
      <div class="keyRow">
        {energies.map(energy => (
          <button
            key={energy}
            class={varioHeatCtrl.uses(energy) ? 'bttn activeBttn' : 'bttn'}
            aria-pressed={varioHeatCtrl.uses(energy)}
            {...touch(() => varioHeatCtrl.toggle(energy))}
          >
            {energy}
          </button>
        ))}
      </div>
    </HeaterPage>
  )
}

function noteOf({ heater, selectedOperatingMode }: VarioHeatCtrl): string {
  // OFF is tested first and wins over a synced heater. In any other mode a missing heater gives an
  // empty note.
  if (selectedOperatingMode === 'OFF') return 'Select a VarioHeat Energy<br>Source to display the Temp.'
  return heater?.synced ? 'Temp Synced with<br>another Zone.' : ''
}
