/*
 * Shows the readings of a Wakespeed WS500 from powerSvc.wakespeed.ws500 on a page that has no
 * controls. Without that object it renders nothing.
 */
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { DevicePage } from './devicePage'

/** A Wakespeed WS500, the regulator of the alternator. */
export function WakespeedStatus() {
  // The first letter of tempUnits becomes the unit of the temperature, whose value isn't converted
  // here.
  const { hvacSvc, powerSvc } = useServices()
  const { ws500 } = powerSvc.wakespeed
  if (!ws500) return null
  return (
    <DevicePage title="WS500 Battery Details">
      <Readings
        of={[
          ['Voltage', `${ws500.voltage} V`],
          ['Current', `${ws500.current} A`],
          ['Temperature', `${ws500.temperature} °${hvacSvc.tempUnits.charAt(0)}`],
          ['Charger Status', ws500.chargeStatus],
          ['Alternator Operating State', ws500.altOPStatus],
        ]}
      />
    </DevicePage>
  )
}
