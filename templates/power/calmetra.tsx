/*
 * Shows the readings of powerSvc.calmetra.house on two pages, a full one and a short one for
 * Dalwyn coaches. Both begin with the level bars of Batteries, house battery included, and then
 * list plain values with their units. Both read the same house object on each render and keep
 * nothing themselves.
 */
import { BoxHead } from '../parts/boxHead'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { Batteries } from './batteries'
import { DevicePage } from './devicePage'

const TITLE = 'CALMETRA STATUS'

export function CalmetraStatus() {
  const { hvacSvc, powerSvc } = useServices()
  const { house } = powerSvc.calmetra
  // The rows below read house without further checks, so the page stays blank until there is one.
  if (!house) return null
  // The first row depends on the direction: the time remaining while isDischarge is set, else the
  // time till full. The temperature isn't converted here; it only gets the first letter of
  // tempUnits, so "Fahrenheit" gives °F.
  return (
    <DevicePage title={TITLE}>
      <Batteries />
      <BoxHead title="TIME STATUS" />
      <Readings
        of={[
          house.isDischarge ? ['Time Remaining', house.timeRemain] : ['Time Till Full', house.timeTillFull],
          ['Time Since Full', house.timeSinceFull],
          ['Time in Curr. Cycle', house.timeInCurrCycle],
        ]}
      />
      <BoxHead title="CAPACITY STATUS" />
      <Readings
        of={[
          ['Full Capacity', `${house.fullCap} Ah`],
          ['Relative Capacity', `${house.relativeCap} %`],
          ['Capacity Remaining', `${house.capacityRemain} Ah`],
        ]}
      />
      <BoxHead title="BATTERY STATUS" />
      <Readings
        of={[
          ['State of Charge', `${house.stateOfCharge} %`],
          ['State of Health', `${house.stateOfHealth} %`],
          ['DC Current', `${house.current} A`],
          ['DC Voltage', `${house.voltage} V`],
          ['Highest Voltage', `${house.highestVolt} V`],
          ['Lowest Voltage', `${house.lowestVolt} V`],
          ['Temperature', `${house.temperature} °${hvacSvc.tempUnits.charAt(0)}`],
          ['Discharge Cycles', house.discCycle],
          ['Deepest Discharge', house.deepestDisc],
          ['Average Discharge', house.avgDisc],
        ]}
      />
    </DevicePage>
  )
}

/** On a Dalwyn only what matters most. */
export function DalwynCalmetraStatus() {
  const { house } = useServices().powerSvc.calmetra
  // The same guard as on the full page, for the same reason.
  if (!house) return null
  return (
    <DevicePage title={TITLE}>
      <Batteries />
      <BoxHead title="BATTERY STATUS" />
      <Readings
        of={[
          ['Battery Percent', `${house.stateOfCharge} %`],
          ['Charge/Discharge Current', `${house.current} A`],
          ['Battery Voltage', `${house.voltage} V`],
        ]}
      />
    </DevicePage>
  )
}
