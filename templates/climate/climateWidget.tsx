/*
 * Draws the climate box of the home screen. ClimateWidget picks one room and hands it to the parts
 * below, which read its zone from hvacSvc.climateZones. A touch on a thermostat writes
 * hvacSvc.currentHvacZone, which is what the next drawing picks from. Favourites and the jumps to
 * full pages appear even when no zone can be shown.
 */
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { BoxHead } from '../parts/boxHead'
import { EntryRow } from '../parts/entryRow'
import { Icon } from '../parts/icon'
import { JumpToPage } from '../parts/jumpToPage'
import { useServices } from '../useServices'
import { Dial, Running } from './dial'
import { FanKeys } from './fanKeys'

interface OfRoom {
  room: string
}

/** What the home screen shows of the climate: every zone, what one of them is set to, and the presets. */
export function ClimateWidget() {
  const { backendSvc, hvacPaneCtrl, hvacSvc } = useServices()
  const { climateZones, currentHvacZone, singleZone } = hvacSvc
  // A coach with a single zone has no list to choose from, so its groups stay empty.
  const groups = singleZone ? [] : hvacPaneCtrl.thermostatGroups()
  const rooms = groups.flat()
  // The current zone may be one that the home screen does not list; then the first listed room
  // stands in, without changing currentHvacZone. With no rooms this is undefined.
  const room = singleZone || rooms.includes(currentHvacZone) ? currentHvacZone : rooms[0]
  // Guards all parts that read the zone without a check of their own, such as Zone and FanKeys.
  const isShown = backendSvc.views.hvac && climateZones[room]
  return (
    <>
      <BoxHead
        icon={`img/${backendSvc.icons.hvac}`}
        title={singleZone && isShown ? markup(hvacSvc.nameOf(room)) : 'Climate'}
      >
        <Jumps room={room} />
      </BoxHead>
      {isShown && (
        <>
          {groups.length > 0 && <Thermostats groups={groups} current={room} />}
          <Zone room={room} />
          {hvacPaneCtrl.hasNonRVCFans() && <FanKeys room={room} isManual />}
        </>
      )}
      <Favorites />
    </>
  )
}

interface OfGroups {
  /** Rooms that share a thermostat are in one group, and show the temperature of the first. */
  groups: string[][]
  current: string
}

/** The zones on the home screen, each with its temperature and what runs in it. A touch chooses the one to set. */
function Thermostats({ groups, current }: OfGroups) {
  const { RootState, hvacSvc } = useServices()
  const choose = (room: string) => {
    // Set before the page changes, so that the widget has the same room when the user returns.
    hvacSvc.currentHvacZone = room
    // A zone with an invalid temperature has no dial here, so the touch leads on to its page.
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
              class={room === current ? 'bttn zoneSelected' : 'bttn hvacZoneBttn'}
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
 * Temperature and its override come from the room that measures, but furnace, shedding and running
 * equipment from the room itself. In a group of two, both keys show the same degrees and may
 * differ in the rest.
 */
function Reading({ room, measuredIn, isShared }: { room: string; measuredIn: string; isShared: boolean }) {
  const { dgnSvc, hvacPaneCtrl, hvacSvc } = useServices()
  const { climateZones, tempUnits } = hvacSvc
  const { hideCurrTemp, temp = '--', tempOverride } = climateZones[measuredIn]
  const furnace = hvacSvc.checkFurnaceText(climateZones[room])
  const freezing = tempUnits === 'Celsius' ? 4.5 : 40
  // Only the bay is watched for frost: 38 is marked in Fahrenheit, 5 in Celsius is not. A missing
  // reading "--" becomes NaN, which is never below the limit.
  const isFreezing = measuredIn === 'bay' && Number(temp) < freezing
  return (
    <span class="statusArea">
      {tempOverride && (
        <span class="caution">
          <Icon path="img/fonts/caution_ico.svg" name="Invalid temperature" />
        </span>
      )}
      {!tempOverride && !hideCurrTemp && <b class={isFreezing ? 'warning' : ''}>{temp}°</b>}
      {hvacPaneCtrl.showShedIndicator(room) ? <span class="caution">SHED</span> : <Running room={room} isShort />}
      {isShared && dgnSvc.checkCircuit('dmNo110vSense') && <span class="caution">NO 110V</span>}
      {furnace && <span>{markup(furnace)}</span>}
    </span>
  )
}

/**
 * Without fans the climate jump is offered even if the climate view is off, and it then names the
 * widget as the place of the call. With fans but no climate view, only the fans remain.
 */
function Jumps({ room }: OfRoom) {
  const { backendSvc, dgnSvc, hvacSvc } = useServices()
  const { hasFans } = dgnSvc
  return (
    <>
      {(backendSvc.views.hvac || !hasFans) && (
        <JumpToPage
          to="hvac"
          label={hvacSvc.singleZone ? undefined : 'All zones'}
          subPage={room}
          callLocation={hasFans ? undefined : 'hvacWidget'}
        >
          {hvacSvc.singleZone ? 'Climate' : 'All'}
        </JumpToPage>
      )}
      {hasFans && (
        <JumpToPage to="fans" subPage="fans">
          Fans
        </JumpToPage>
      )}
    </>
  )
}

function Zone({ room }: OfRoom) {
  const { RootState, hvacSvc } = useServices()
  const { components, tempOverride } = hvacSvc.climateZones[room]
  // Comes before the check of the override, so a zone without a temperature component shows
  // neither dial nor warning.
  if (!components.temperature) return null
  if (!tempOverride) return <Dial room={room} />
  return (
    <EntryRow
      icon="img/fonts/caution_ico.svg"
      label="Invalid temperature"
      {...touch(() => RootState.changeScreen('hvac', 'footer', room))}
    />
  )
}

/**
 * The keys must match the opMode of a favourite, since the path of the icon is built from them.
 */
const modeIcons = { off: 'power', cool: 'cool', heat: 'heat', auto: 'auto' }

function Favorites() {
  const { favoritesSvc, hvacPaneCtrl } = useServices()
  // The entry's key is kept along with it, to tell favourites apart in the list.
  const favorites = Object.entries(favoritesSvc.favorites.hvac).filter(([, { active }]) => active)
  if (favorites.length === 0) return null
  return (
    <div class="buttonArea">
      {favorites.map(([key, favorite]) => (
        <button key={key} class="bttn tile" {...touch(() => hvacPaneCtrl.setToFavorite(favorite))}>
          <Icon path={`img/vardane/${modeIcons[favorite.opMode]}.svg`} />
          <span>{favorite.opMode === 'off' ? 'Off' : `${favorite.mainSetPoint}°`}</span>
          <span>{favorite.displayName}</span>
        </button>
      ))}
    </div>
  )
}
