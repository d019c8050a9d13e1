/*
 * Shows the readings of one Go Power! shunt, with tabs to the other if there is more than one.
 * Both screens share Status and differ only in a suffix, which is appended to the field names of
 * the one house object that holds the values of both shunts. Without that object nothing is drawn.
 */
import type { ScreenName } from '../../app/core/navSvc'
import type { Shunt } from '../../classes/Power/GoPowerShunt'
import { numberOf } from '../../classes/Power/PowerBasics'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { Readings } from '../parts/readings'
import { Zones } from '../parts/zones'
import { useServices } from '../useServices'
import { DevicePage } from './devicePage'

export const GoPowerShuntStatus = () => <Status shunt="" />
export const GoPowerShuntStatus2 = () => <Status shunt="2" />

/** What one of the shunts of Go Power! measures. */
function Status({ shunt }: { shunt: Shunt }) {
  const { RootState, hvacSvc, navSvc, powerSvc } = useServices()
  // Without DC data the count is 0, which leaves out both the tabs and the number in the title.
  const { goPowerShuntColor, numOfShunts = 0 } = powerSvc.power.dcPower ?? {}
  const { house } = powerSvc.goPowerShunt
  if (!house) return null
  // The first shunt has the empty suffix and reads _current, the second reads _current2. A new
  // reading needs a field for each suffix.
  const current = house[`_current${shunt}`]
  const hasFault = house[`_instanceFault${shunt}`]
  // A current that gives no number is taken as a sign that the shunt reports nothing, and turns
  // the dot off. A fault is tested first and wins over this.
  const isSilent = Number.isNaN(numberOf(current))
  const tabs: [ScreenName, string][] = [
    ['goPowerShuntStatus', 'Shunt 1'],
    ['goPowerShuntStatus2', 'Shunt 2'],
  ]
  // The title needs "1" spelled out, because the suffix of the first shunt is empty. A current
  // above zero means filling and picks the label of the remaining time; zero or no number falls to
  // "Time Till Empty:". The unit is the first letter of tempUnits, so "Celsius" gives °C.
  return (
    <DevicePage
      title={`Go Power! Shunt ${numOfShunts > 1 ? shunt || '1' : ''}`}
      tabs={
        numOfShunts > 1 && (
          <Zones
            zones={tabs}
            current={navSvc.currentScreen}
            choose={screen => RootState.changeScreen(screen, 'footer')}
          />
        )
      }
      color={goPowerShuntColor}
    >
      <Readings
        of={[
          [
            'Status:',
            <>
              {house[`isDischarge${shunt}`]}{' '}
              <i class={hasFault ? 'dot warning underWay' : isSilent ? 'dot off' : 'dot good'} />
            </>,
          ],
          ['Voltage:', `${house[`_voltage${shunt}`]} V`],
          ['Current:', `${current} A`],
          ['SoC:', `${house[`_stateOfCharge${shunt}`]} %`],
          ['Temperature:', `${house[`_temperature${shunt}`]} °${hvacSvc.tempUnits.charAt(0)}`],
          [numberOf(current) > 0 ? 'Time Till Full:' : 'Time Till Empty:', house[`_timeRemaining${shunt}`]],
          ['Capacity:', `${house[`_capacity${shunt}`]} AH`],
          ['System Voltage:', house[`_systemVoltage${shunt}`]],
          ['Battery Type:', house[`_batteryType${shunt}`]],
        ]}
      />
    </DevicePage>
  )
}

export function GoPowerShuntHelp() {
  return (
    <HelpOverlay title="Go Power! Shunt">
      <HelpTopic title="Overview">
        The Go Power! Shunt will show battery health information for a specified battery.
      </HelpTopic>
    </HelpOverlay>
  )
}
