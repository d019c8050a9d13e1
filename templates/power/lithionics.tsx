/*
 * Shows the readings of one Lithionics battery system, and explains them on a help page. The name
 * of the system on view is kept in powerSvc.currentLithionicsBMS, which the tabs write and the
 * next drawing reads. That name is the key into the lithionics object, which holds the readings
 * and the hide settings of each system. Each row then passes through a small filter that drops
 * what the settings hide.
 */
import { BoxHead } from '../parts/boxHead'
import { Gauges } from '../parts/gauges'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { LevelBar } from '../parts/levelBar'
import { Readings } from '../parts/readings'
import { Zones } from '../parts/zones'
import { useServices } from '../useServices'
import { DevicePage } from './devicePage'

/** The Lithionics systems on view, one at a time. The configuration may hide readings of each. */
export function LithionicsStatus() {
  const { hvacSvc, powerCtrl, powerSvc } = useServices()
  const { currentLithionicsBMS, lithionics, lithionicsDevices } = powerSvc
  // A stored name counts only while it is in the list of devices; otherwise the first device is
  // shown. With an empty list this is undefined, no system is found and the page stays empty.
  const current = lithionicsDevices.includes(currentLithionicsBMS) ? currentLithionicsBMS : lithionicsDevices[0]
  const system = lithionics[current]
  if (!system) return null
  const { settings, stateOfCharge } = system
  // The first letter of the unit is enough: "Celsius" becomes °C. The readings themselves are not
  // converted here.
  const degrees = `°${hvacSvc.tempUnits.charAt(0)}`
  // The choice is stored in the service and not in the component, so it outlives this page.
  const show = (name: string) => {
    powerSvc.currentLithionicsBMS = name
  }
  // Gives a label and value, or false if the flag is set for this system. With hideCurrent set,
  // the row for the current is false; with the flag missing, it is shown. The settings belong to
  // the system on view, so two tabs can list different rows.
  const row = (flag: string, label: string, value: string | number): [string, string | number] | false =>
    !settings[flag] && [label, value]
  // The tabs appear only with two or more devices, and show the battery name while passing the
  // device name to show. The charge gauge and bar need Lithionics to be the battery system of the
  // coach, but the rows below do not. One value, timeRemain, serves both directions: only the
  // exact text "Discharging" labels it as time remaining, and any other state, or none, as time
  // till full.
  return (
    <DevicePage
      title={`LITHIONICS BATTERY ${system.batteryID}`}
      tabs={
        lithionicsDevices.length > 1 && (
          <Zones
            zones={lithionicsDevices.map(name => [name, lithionics[name].batteryName])}
            current={current}
            choose={show}
          />
        )
      }
    >
      {powerSvc.power.dcPower?.batterySystem === 'lithionics' && (
        <>
          <Gauges of={[['Charge', stateOfCharge, '%']]} />
          <LevelBar {...powerCtrl.levelBySOC(stateOfCharge)} />
        </>
      )}
      <BoxHead title="Battery Status" />
      <Readings
        of={[
          row('hideVolts', 'Status:', system.isDischarge ?? '---'),
          row('hideVolts', 'Volts:', `${system.voltage} V`),
          row('hideCurrent', 'Current:', `${system.current} A`),
          row('hideDCPower', 'DC Power:', `${system.dcPower} W`),
          row(
            'hideTimeRemaining',
            system.isDischarge === 'Discharging' ? 'Time Remaining:' : 'Time Till Full:',
            system.timeRemain,
          ),
          row('hideCapacity', 'Capacity:', `${system.capacityRemain} Ah`),
          row('hideLifetimeAHConsumed', 'Lifetime Ah Consumed:', `${system.lifetimeAhConsumed} Ah`),
          row('hideStateOfHealth', 'State of Health:', `${system.stateOfHealth} %`),
          row('hideStateOfCharge', 'SoC:', `${stateOfCharge} %`),
          row('hideNumOfModules', 'Num Of Modules:', system.numberOfModules),
          row('hideTemp', 'Temp:', `${system.temperature} ${degrees}`),
          row('hideMaxRecordedTemp', 'Max Recorded Temp:', `${system.maxRecordedTemp} ${degrees}`),
          row('hideMinRecordedTemp', 'Min Recorded Temp:', `${system.minRecordedTemp} ${degrees}`),
          row('BMSInternalTemp', 'BMS Internal Temp:', `${system.BMSInternalTemp} ${degrees}`),
          row('hideBMSStatusCode', 'BMS Status Code:', system.BMSStatusCode),
          row('hideLastStatusCode', 'Last Status Code:', system.lastStatusCode),
          row('hideFirmware', 'Firmware:', `${system.majorFirmware}.${system.minorFirmware}`),
          row('hideSerialNumber', 'Serial Number:', system.serialNumber),
        ]}
      />
    </DevicePage>
  )
}

/**
 * The text is fixed and does not look at the settings, so a topic stays even where its reading is
 * hidden. The signs described for current and power are what a reader relies on, so they must
 * agree with the values shown on the status page.
 */
export function LithionicsHelp() {
  return (
    <HelpOverlay title="Lithionics Battery">
      <HelpTopic title="Overview">
        Shows what the management system of a Lithionics battery reports. With more than one system, touch a tab to see
        another.
      </HelpTopic>
      <HelpTopic title="Volts">The voltage of the battery right now.</HelpTopic>
      <HelpTopic title="Current">
        The current into or out of the battery. A positive current means that it is charging, a negative one that it is
        discharging.
      </HelpTopic>
      <HelpTopic title="DC Power">The power that goes into the battery, or out of it if it is negative.</HelpTopic>
      <HelpTopic title="Time Remaining/Till Full">
        How long the battery lasts at the present current, or how long it takes to fill it while it is charging.
      </HelpTopic>
      <HelpTopic title="Capacity">The amp-hours that are left in the battery.</HelpTopic>
      <HelpTopic title="Lifetime Ah Consumed">
        All amp-hours that the battery has given since it was new. It tells how much the battery has been used.
      </HelpTopic>
      <HelpTopic title="BMS Status Code">
        A numeric code of seven or eight digits that tells the state of the battery management system. Its documentation
        explains it.
      </HelpTopic>
      <HelpTopic title="Last Status Code">
        The code that caused the last fault of the battery management system.
      </HelpTopic>
    </HelpOverlay>
  )
}
