/*
 * Shows the page of a RELiON battery: its packs through Batteries, then the lamp and figures for
 * the whole from powerSvc.relion.house. Without house it renders nothing.
 */
import { BoxHead } from '../parts/boxHead'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { Batteries } from './batteries'
import { BatteryLamp } from './batteryLamp'
import { DevicePage } from './devicePage'

export function RelionStatus() {
  const { house } = useServices().powerSvc.relion
  if (!house) return null
  // The lamp is told that the battery is heard as soon as one pack is connected: 1 / 4 is enough,
  // 0 / 4 is not, whatever isFault says.
  const { batteryConnected, batteryCount, isFault } = house
  return (
    <DevicePage title="RELiON BATTERY">
      <Batteries />
      <BoxHead
        title={
          <>
            Battery Status <BatteryLamp hasFault={isFault} isHeard={batteryConnected > 0} />
          </>
        }
      />
      <Readings
        of={[
          ['Faults', house.faults],
          ['Connected', `${batteryConnected} / ${batteryCount}`],
          ['Avg. SOC', `${house.stateOfCharge} %`],
          ['Avg. Volts', `${house.avgVoltage} V`],
          ['Sum Current', `${house.sumCurrent} A`],
        ]}
      />
    </DevicePage>
  )
}
