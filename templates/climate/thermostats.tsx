/*
 * Draws a key for each room that has a climate zone, with a short reading on it. Thermostats
 * flattens the groups into one row and gives Reading two rooms: the key's own, for what runs
 * there, and the first of its group, for the temperature. A touch stores the room in
 * hvacSvc.currentHvacZone, which the climate page reads as well.
 */
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'
import { Running } from './dial'

interface OfGroups {
  /** Rooms that share a thermostat are in one group, and show the temperature of the first. */
  groups: string[][]
  /**
   * The room whose key is marked as selected. It is given by the caller and not read from
   * currentHvacZone, which a touch writes.
   */
  current: string
}

/** The zones on the home screen, each with its temperature and what runs in it. A touch chooses the one to set. */
export function Thermostats({ groups, current }: OfGroups) {
  const { RootState, hvacSvc } = useServices()
  const choose = (room: string) => {
    hvacSvc.currentHvacZone = room
    // With tempOverride set the zone offers no controls, so the touch also opens the climate page,
    // where the message about the invalid temperature stands.
    if (hvacSvc.climateZones[room].tempOverride) RootState.changeScreen('hvac', 'footer', room)
  }
  return (
    <div class="zones">
      {groups.flatMap(rooms =>
        rooms
          .filter(room => hvacSvc.climateZones[room])
          .map(room => (
            <button
              key={room}
              class={room === current ? 'bttn zoneSelected' : 'bttn'}
              aria-current={room === current}
              {...touch(() => choose(room))}
            >
              <span>{markup(hvacSvc.nameOf(room))}</span>
              <Reading room={room} measuredIn={rooms[0]} isShared={rooms.length > 1} />
            </button>
          )),
      )}
    </div>
  )
}

/**
 * The NO 110V mark is looked up only for groups of more than one room; the other marks do not
 * depend on the size of the group.
 */
function Reading({ room, measuredIn, isShared }: { room: string; measuredIn: string; isShared: boolean }) {
  const { dgnSvc, hvacPaneCtrl, hvacSvc } = useServices()
  const { climateZones, tempUnits } = hvacSvc
  // Temperature and its override come from the first room of the group, which therefore needs a
  // climate zone of its own. The furnace text below comes from the room on the key.
  const { hideCurrTemp, temp = '--', tempOverride } = climateZones[measuredIn]
  const { furnaceText, furnaceTextCondition, name } = climateZones[room]
  // Nearly the same point on both scales: 40 °F is about 4.4 °C.
  const freezing = tempUnits === 'Celsius' ? 4.5 : 40
  // Only the bay is watched for frost. In Fahrenheit 39 is marked and 40 is not; a missing
  // temperature is "--", which turns into NaN, and a comparison with NaN is false, so it is not
  // marked either.
  const isFreezing = measuredIn === 'bay' && Number(temp) < freezing
  return (
    <span class="statusArea">
      {tempOverride && (
        <span class="caution">
          <Icon path="img/fonts/caution_ico.svg" />
        </span>
      )}
      {!tempOverride && !hideCurrTemp && <span class={isFreezing ? 'warning' : ''}>{temp}°</span>}
      <Running room={room} isShort />
      {hvacPaneCtrl.showShedIndicator(room) && <span class="caution">SHED</span>}
      {isShared && dgnSvc.checkCircuit('dmNo110vSense') && <span class="caution">NO 110V</span>}
      {furnaceText && <span>{markup(hvacSvc.checkFurnaceText(furnaceTextCondition, name, true))}</span>}
    </span>
  )
}
