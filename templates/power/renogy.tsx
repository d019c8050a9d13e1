/*
 * Shows the page of a Renogy battery system: the packs through Batteries, then the readings and
 * the fault with its code, all from powerSvc.renogy.house.
 */
import { BoxHead } from '../parts/boxHead'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { Batteries } from './batteries'
import { DevicePage } from './devicePage'

export function RenogyStatus() {
  // hvacSvc only supplies the letter behind the degree sign, the first of tempUnits. The
  // temperature itself is shown as house has it, without conversion.
  const { hvacSvc, powerSvc } = useServices()
  const { house } = powerSvc.renogy
  if (!house) return null
  return (
    <DevicePage title="RENOGY BATTERY SYSTEM">
      <Batteries />
      <BoxHead title="Battery Status" />
      <Readings
        of={[
          ['Voltage', `${house.voltage} V`],
          ['Current', `${house.current} A`],
          ['Temperature', `${house.temperature} °${hvacSvc.tempUnits.charAt(0)}`],
          ['State of Charge', `${house.stateOfCharge} %`],
          ['Charger Status', house.chargeStatus],
          ['Alternator Operating State', house.altOPStatus],
        ]}
      />
      <BoxHead title="Faults" />
      <Readings
        of={[
          ['Fault', house.faults],
          ['Code', house.faultNum],
        ]}
      />
    </DevicePage>
  )
}
