/*
 * Shows the readings of a Quenzabar battery in three groups: its general state, its charging and
 * its discharging. All of them come from one house object that is read afresh at each drawing, and
 * nothing is calculated or stored here.
 */
import { BoxHead } from '../parts/boxHead'
import { Lamp } from '../parts/lamp'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { Batteries } from './batteries'
import { DevicePage } from './devicePage'

export function QuenzabarStatus() {
  const { hvacSvc, powerSvc } = useServices()
  const { house } = powerSvc.quenzabar
  // Until the battery has its house object there is nothing to read, and the page stays empty.
  if (!house) return null
  // Here isCharge and isDischarge say whether each direction is enabled, and light a lamp. On the
  // shunt and Lithionics pages a field named isDischarge holds a text instead, so the two cannot
  // be swapped. The protection and alarm states are printed as they come.
  return (
    <DevicePage title="QUENZABAR Battery">
      <Batteries />
      <BoxHead title="Battery Status" />
      <Readings
        of={[
          ['Voltage', `${house.voltage} V`],
          ['Current', `${house.current} A`],
          ['Temperature', `${house.temperature} °${hvacSvc.tempUnits.charAt(0)}`],
          ['State of Charge', `${house.stateOfCharge} %`],
          ['State of Health', `${house.stateOfHealth} %`],
          ['Protection Status', house.protectionStat],
          ['Alarm Status', house.alarmStat],
        ]}
      />
      <BoxHead title="Charge Status" />
      <Readings
        of={[
          ['Charge Enabled', <Lamp isOn={house.isCharge} />],
          ['Charge Voltage', `${house.chargeVolts} V`],
          ['Charge Current Limit', `${house.chargeCurrLimit} A`],
        ]}
      />
      <BoxHead title="Discharge Status" />
      <Readings
        of={[
          ['Discharge Enabled', <Lamp isOn={house.isDischarge} />],
          ['Discharge Voltage', `${house.dischargeVolts} V`],
          ['Discharge Current Limit', `${house.dischargeCurrLimit} A`],
        ]}
      />
    </DevicePage>
  )
}
