/*
 * Edits the heating periods of a single floor. FloorSchedule draws a Period for each entry in the
 * floor's timeOfDay; a Period switches itself by sending one of its own CAN messages, while
 * temperature and times are stepped through floorHeatCtr. The values on show are read from the
 * period, not kept here. The page stays open as long as floorHeatCtr.currentFloorHeat names the
 * floor, and Done ends that by clearing it.
 */
import { capitalize } from '../../app/core/filters'
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import type { FloorHeatPeriod, FloorHeatZone } from '../../classes/Hvac/HvacZone'
import { SettingsPage } from '../parts/settingsPage'
import { Stepper } from '../parts/stepper'
import { useServices } from '../useServices'

/** In steps of a time, which are five minutes. */
const HALF_HOUR = 6

interface OfFloor {
  floor: FloorHeatZone
}

/** When a floor is heated, and how much, by day and by night. */
export function FloorSchedule({ floor }: OfFloor) {
  const { floorHeatCtr } = useServices()
  const close = () => {
    floorHeatCtr.currentFloorHeat = undefined
  }
  return (
    <SettingsPage icon="img/vardane/schedule.svg" title={markup(floor.display)}>
      {Object.entries(floor.schedule?.timeOfDay ?? {}).map(([name, period]) => (
        <Period key={name} floor={floor} name={name} period={period} />
      ))}
      <button class="bttn" {...touch(close)}>
        Done
      </button>
    </SettingsPage>
  )
}

function Period({ floor, name, period }: OfFloor & { name: string; period: FloorHeatPeriod }) {
  const { dgnSvc, floorHeatCtr } = useServices()
  // Without canMessages the lookup in send yields undefined instead of throwing. An enabled that
  // is missing reads as Disabled, and the touch then sends "enable".
  const { canMessages = {}, enabled, endTime, startTime, temp } = period
  // Like step below, this returns a handler and sends nothing yet; the message is looked up when
  // the key is touched.
  const send = (commands: string) => () => dgnSvc.canHandler(canMessages[commands])
  const step = (direction: 'up' | 'down') => () => floorHeatCtr.stepPeriod(floor, period, direction)
  // Both time rows share these handlers, and the field name makes the command: "startTime" gives
  // "startTimeDown" and "startTimeUp". A stride of 6 steps of five minutes comes to 30 minutes.
  const time = (field: 'startTime' | 'endTime') => ({
    less: () => floorHeatCtr.stepTime(period, `${field}Down`),
    more: () => floorHeatCtr.stepTime(period, `${field}Up`),
    stride: HALF_HOUR,
    // Only what was told is shown: steps beyond it would go on after the finger has left.
    goesOn: () => floorHeatCtr.steppedTime !== period,
  })
  // The temperature row passes neither stride nor goesOn, so those two are left to the Stepper. A
  // value that is undefined is shown as "--".
  const settings = [
    { label: 'Temp.', value: temp, less: step('down'), more: step('up') },
    { label: 'Begin', value: startTime, ...time('startTime') },
    { label: 'End', value: endTime, ...time('endTime') },
  ]
  // Begins the accessible name of the switch and of each stepper too, because labels such as Begin
  // and End recur in every period.
  const title = `${capitalize(name)} Schedule`
  return (
    <>
      <div class="row">
        <b>{title}</b>
        <button
          class={enabled ? 'bttn activeBttn' : 'bttn'}
          aria-label={`${title} ${enabled ? 'Enabled' : 'Disabled'}`}
          aria-pressed={enabled === true}
          {...touch(send(enabled ? 'disable' : 'enable'))}
        >
          {enabled ? 'Enabled' : 'Disabled'}
        </button>
      </div>
      {settings.map(({ label, value = '--', ...steps }) => (
        <Stepper key={label} name={`${title} ${label}`} {...steps}>
          <span>
            <span class="quiet">{label}</span> {value}
          </span>
        </Stepper>
      ))}
    </>
  )
}
