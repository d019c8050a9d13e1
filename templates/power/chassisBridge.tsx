/*
 * Lists what powerSvc.chassisBridge reports, from engine and doors to fuel level and VIN, in a
 * DevicePage. The values and the hide flags come from the bridge itself, while the colour of the
 * box comes from the power configuration.
 */
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { DevicePage } from './devicePage'

/** What the chassis tells. The configuration hides what a coach doesn't have. */
export function ChassisBridge() {
  const { chassisBridge: bridge, power } = useServices().powerSvc
  if (!bridge) return null
  // A set flag gives false in place of a row. A falsy value gives way to "---" but keeps its unit,
  // so an empty _voltage reads "--- V".
  const row = (flag: string, label: string, value: string | number, unit = ''): [string, string] | false =>
    !bridge.options[flag] && [label, `${value || '---'}${unit}`]
  // The arguments of row are read before its flag is looked at, so _doors needs both driver and
  // pass even where their rows are hidden.
  return (
    <DevicePage
      icon="img/vardane/chassis.svg"
      title={bridge._module === 'basic' ? 'Basic Module' : bridge._pageTitle}
      color={power.dcPower?.chassis?.chassisBridge?.color}
    >
      <p class="quiet">{bridge._title}</p>
      <Readings
        of={[
          row('hideEngineRun', 'Engine Run:', bridge._engineRunStatus),
          row('hideEngineControl', 'Engine Control:', bridge._engineControlStatus),
          row('hideReadyToStart', 'Ready To Start:', bridge._engineReadyStatus),
          row('hideParkingBrake', 'Parking Brake:', bridge._parkBrakeStatus),
          row('hideIgnition', 'Ignition:', bridge._ignitionSwitchStatus),
          row('hideGearPosition', 'Gear Position:', bridge._transGearPos),
          row('hideDriverDoor', 'Driver Door:', bridge._doors.driver.position),
          row('hidePassDoor', 'Passenger Door', bridge._doors.pass.position),
          row('hideLockState', 'Lock State', bridge._lockStatus),
          row('hideChassisVoltage', 'Chassis Voltage:', bridge._voltage, ' V'),
          row('hideSpeed', 'Speed:', bridge._vehicleSpeed, ' Mph'),
          row('hideDPF', 'DPF %:', bridge._dpfLevel, ' %'),
          row('hideDEF', 'DEF %:', bridge._defLevel, ' %'),
          row('hideFuelLevel', 'Fuel Level:', bridge._fuelLevel, ' %'),
          row('hideVIN', 'VIN:', bridge._vin),
        ]}
      />
    </DevicePage>
  )
}
