/*
 * Shows the heated floors as a list of dials, or gives the page over to something else. FloorHeat
 * decides by shared state: schedule mode comes first, then the floor named in
 * floorHeatCtr.currentFloorHeat, then the list. Edit Schedule writes that name and the schedule
 * page clears it, which is the way there and back. Touches are handed to floorHeatCtr, and the
 * components keep no state of their own, so what they show is what the floor and the circuits
 * report.
 */
import { touch } from '../../app/core/gestures'
import { isPicture, markup, plain } from '../../app/core/markup'
import type { FloorHeatZone } from '../../classes/Hvac/HvacZone'
import { HeatSources } from '../heaters/heatSources'
import { Choice } from '../parts/choice'
import { EntryRow } from '../parts/entryRow'
import { Icon } from '../parts/icon'
import { Stepper } from '../parts/stepper'
import { useServices } from '../useServices'
import { ClimateHeader } from './climateHeader'
import { FloorSchedule } from './floorSchedule'
import { ScheduleMode } from './scheduleMode'

interface OfFloor {
  /**
   * The key of the floor rather than its label: it is what currentFloorHeat holds, and with
   * "FHStatus" added it names the floor's status circuit.
   */
  name: string
  floor: FloorHeatZone
}

/** The heated floors, or the schedule of one of them. */
export function FloorHeat() {
  const { floorHeatCtr, hvacSvc } = useServices()
  const { currentFloorHeat, floors } = floorHeatCtr
  // A name that matches no floor leaves this undefined, so a cleared or outdated currentFloorHeat
  // leads back to the list.
  const edited = floors.find(([name]) => name === currentFloorHeat)
  if (hvacSvc.showScheduleMode) return <ScheduleMode />
  if (edited) return <FloorSchedule floor={edited[1]} />
  return (
    <div class="contentArea">
      <section class="contentBox">
        <ClimateHeader icon="img/vardane/floorHeat.svg" title="Floor Heat" current="floorHeat" />
        {floors.map(([name, floor]) => (
          <Floor key={name} name={name} floor={floor} />
        ))}
      </section>
      <HeatSources />
    </div>
  )
}

/**
 * The stepper rests only if both hold: the setpoint is a plain number and the schedule is in
 * charge. A floor with a setpoint in degrees can still be stepped while it follows its schedule.
 */
function Floor({ name, floor }: OfFloor) {
  const { floorHeatCtr } = useServices()
  const { components, display, schedule } = floor
  // A floor without a schedule gives undefined here, which is not true, so neither the mode choice
  // nor the edit row is drawn and schedule.mode below is read only where a schedule exists.
  const hasSchedule = schedule?.available === true
  return (
    <div class="dial temperatureBkg">
      <Stepper
        name={`${plain(display ?? name)} floor`}
        less={() => floorHeatCtr.step(floor, 'down')}
        more={() => floorHeatCtr.step(floor, 'up')}
        rests={components.setpoint === 'num' && schedule?.mode === 'schedule'}
      >
        <Power name={name} floor={floor} />
      </Stepper>
      <FloorStatus name={name} floor={floor} />
      {hasSchedule && (
        <>
          <Choice
            label={display ?? name}
            options={[
              ['manual', 'Manual'],
              ['schedule', 'Schedule'],
            ]}
            current={schedule.mode}
            choose={mode => floorHeatCtr.setMode(floor, mode)}
          />
          <EntryRow
            icon="img/vardane/schedule.svg"
            label="Edit Schedule"
            name={`Edit ${plain(display ?? name)} Schedule`}
            {...touch(() => {
              // FloorHeat looks the floor up by this name when it renders next, and then shows the
              // schedule in place of the list.
              floorHeatCtr.currentFloorHeat = name
            })}
          />
        </>
      )}
    </div>
  )
}

/** What a floor is set to, on the key that switches it. */
function Power({ name, floor }: OfFloor) {
  const { RootState, floorHeatCtr, hvacSvc, powerSvc } = useServices()
  const { buttonName, components, display, icon, schedule, state, temp = '-' } = floor
  // While emsOverride is set, a floor whose status circuit is shed counts as running even if its
  // own state is off. FloorStatus hides its SHED mark under the same override, so the two
  // conditions belong together.
  const runsAnyway = powerSvc.emsOverride && RootState.circuits[`${name}FHStatus`]?.shed === true
  // A temp of "OFF" outweighs the rest: with state true and temp "OFF" the key stays unlit. A temp
  // that is missing has become "-" and does not count as off.
  const isOn = (state || runsAnyway) && temp !== 'OFF'
  // One active period is enough. With a "num" setpoint, a power button and state off, the reading
  // would be OFF, but an active night period makes it show temp instead.
  const isScheduled = Object.values(schedule?.timeOfDay ?? {}).some(({ active }) => active)
  const setting = (
    <>
      <span>{markup(display ?? buttonName ?? 'Floor Heat')}</span>
      <b class="reading">
        {components.setpoint === 'temp' || state || isScheduled || !components.powerButton ? temp : 'OFF'}
        {components.setpoint === 'temp' && <small>°{hvacSvc.tempUnits.charAt(0)}</small>}
      </b>
    </>
  )
  // Without a power button there is nothing to switch, so the same setting is drawn as plain text
  // and not as a key.
  if (!components.powerButton) return <div>{setting}</div>
  return (
    <button
      class={isOn ? 'bttn tile activeBttn' : 'bttn tile'}
      aria-pressed={isOn}
      {...touch(() => floorHeatCtr.btnFloor(floor))}
    >
      {isPicture(icon) && <Icon path={icon} />}
      {setting}
    </button>
  )
}

/**
 * Each mark has its own condition, so several can stand side by side, such as heating next to an
 * active period.
 */
function FloorStatus({ name, floor }: OfFloor) {
  const { RootState, floorHeatCtr, hvacPaneCtrl, powerSvc } = useServices()
  // The status circuit is found by a computed name and may not exist, hence the optional access
  // below; a floor without one is never marked SHED.
  const { [`${name}FHStatus`]: load, electric, diesel } = RootState.circuits
  // hasThermostat has three cases: true shows the temperature once ambient is known, false shows
  // the sensor error, and undefined shows neither.
  const { ambient, aquaHotSourceNeeded, hasThermostat, indicator, schedule, state } = floor
  // Only a floor that is switched on can miss its source, and either electric or diesel is enough
  // to satisfy it.
  const missesSource = state && aquaHotSourceNeeded && !electric?.state && !diesel?.state
  // In manual mode this is empty, so a period that is still marked active is not named.
  const periods = schedule?.mode === 'schedule' ? Object.entries(schedule.timeOfDay) : []
  return (
    <p class="statusArea hvacActivityRight">
      {hasThermostat && ambient !== undefined && <span>Floor {ambient}°</span>}
      {hasThermostat === false && <span class="warning">Temp Sensor Error!</span>}
      {floorHeatCtr.showFloorHeatIcon(name) && (
        <span class="heating">
          <Icon path={isPicture(indicator) ? indicator : 'img/vardane/heat.svg'} /> heating
        </span>
      )}
      {load?.shed === true && !powerSvc.emsOverride && <span class="caution">SHED</span>}
      {periods.map(([period, { active }]) => active && <span key={period}>{period} schedule</span>)}
      {hvacPaneCtrl.acOverride(floor) && <span class="caution">A/C Override</span>}
      {missesSource && <span class="caution">No Aqua-Hot Source Selected</span>}
    </p>
  )
}
