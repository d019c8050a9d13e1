/*
 * Sums up the solar power in one box. A solar device from cerboSolar takes precedence; otherwise
 * the watts of all solarChargers are added up, while the state comes from the current charger
 * alone.
 */
import { GoPowerController } from '../../classes/Power/GoPowerController'
import { numbersIn, sumOf } from '../../classes/Power/PowerBasics'
import { BoxHead } from '../parts/boxHead'
import { Gauges } from '../parts/gauges'
import { useServices } from '../useServices'

/** What the sun gives: the charger behind a Victron Cerbo, or all others together. */
export function SolarBox() {
  const { powerSvc } = useServices()
  const { currentSolarCharger: charger, solarChargers } = powerSvc
  const [solar] = powerSvc.cerboSolar()
  // The box needs one of the two sources. Past this line, a missing solar means that there is a
  // charger.
  if (!solar && !charger) return null
  // Chargers without a usable number drop out before the sum. If none is left, the gauge shows
  // '--' instead of a 0 that would look like a real reading.
  const watts = numbersIn(solarChargers.map(charger => charger?.chargerWatts))
  return (
    <section class="contentBox">
      <BoxHead icon="img/vardane/solar.svg" title="Solar" />
      <Gauges
        of={
          solar
            ? [
                ['Now', solar.power, 'W'],
                ['Total', solar.totalYield, 'kWh'],
                ['State', solar.mode],
              ]
            : [
                ['Now', watts.length > 0 ? Math.round(sumOf(watts)) : '--', 'W'],
                charger instanceof GoPowerController && [
                  'Today',
                  powerSvc.getCompleteHistory(1, 'today') + powerSvc.getCompleteHistory(2, 'today'),
                  'Ah',
                ],
                ['State', charger?.getChargeMode()],
              ]
        }
      />
    </section>
  )
}
