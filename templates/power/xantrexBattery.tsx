/*
 * Shows the page of a Xantrex battery and its help. Two sources meet on the page: the counts and
 * faults belong to house as a whole, while voltage, current, charge and remaining time come from
 * the entry at index 1 of its batteryPacks.
 */
import { BoxHead } from '../parts/boxHead'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { Batteries } from './batteries'
import { BatteryLamp } from './batteryLamp'
import { DevicePage } from './devicePage'

/** The packs of a Xantrex battery, and what its first cluster reports. */
export function XantrexBatteryStatus() {
  const { power, xantrexBattery } = useServices().powerSvc
  const { house } = xantrexBattery
  if (!house) return null
  const { batteryConnected, batteryCount, batteryPacks, faults = '', isFault } = house
  // With no entry at index 1, the empty object lets every default apply, so the rows stay in place
  // with dashes. A default replaces undefined only; a value of 0 is shown.
  const {
    Current = '----',
    SOC = '----',
    Volts = '----',
    timeRemain = '----',
    timeText = 'Time Remaining',
  } = batteryPacks[1] ?? {}
  // The lamp reports a fault only while at least one pack is connected, so isFault with 0
  // connected doesn't light it as a fault.
  return (
    <DevicePage title="Batteries">
      <Batteries />
      <BoxHead
        title={
          <>
            {power.dcPower?.clusterTitle ?? 'Xantrex Cluster'}{' '}
            <BatteryLamp hasFault={isFault && batteryConnected > 0} />
          </>
        }
      />
      <Readings
        of={[
          ['Connected', `${batteryConnected} / ${batteryCount}`],
          ['Faults', faults],
          ['Avg. Volts', `${Volts} V`],
          ['Sum Current', `${Current} A`],
          ['Avg. SOC', `${SOC} %`],
          [timeText, timeRemain],
        ]}
      />
    </DevicePage>
  )
}

export function XantrexBatteryHelp() {
  return (
    <HelpOverlay title="Xantrex Battery">
      <HelpTopic title="Battery Faults">
        A fault of a battery appears in the message center, which only tells which pack has it. The touch screen in your
        coach shows the details on its electrical page.
      </HelpTopic>
      <HelpTopic title="Avg Current Info.">
        The average current is not always accurate: a fault in one pack can make the figures of the whole cluster wrong.
      </HelpTopic>
    </HelpOverlay>
  )
}
