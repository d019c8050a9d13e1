import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { EntryRow } from '../parts/entryRow'
import { Icon } from '../parts/icon'
import { JumpToPage } from '../parts/jumpToPage'
import { useServices } from '../useServices'
import { Dial } from './dial'
import { FanKeys } from './fanKeys'
import { Thermostats } from './thermostats'

interface OfRoom {
  room: string
}

/** What the home screen shows of the climate: every zone, what one of them is set to, and the presets. */
export function ClimateWidget() {
  const { backendSvc, hvacPaneCtrl, hvacSvc } = useServices()
  const { climateZones, currentHvacZone, singleZone } = hvacSvc
  const groups = singleZone ? [] : hvacPaneCtrl.thermostatGroups()
  const rooms = groups.flat()
  const room = singleZone || rooms.includes(currentHvacZone) ? currentHvacZone : rooms[0]
  const isShown = backendSvc.views.hvac && climateZones[room]
  return (
    <>
      <header>
        <Icon path={`img/${backendSvc.icons.hvac}`} />
        {isShown ? markup(hvacSvc.nameOf(room)) : 'Climate'}
        <Jumps room={room} />
      </header>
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

function Jumps({ room }: OfRoom) {
  const { backendSvc, dgnSvc } = useServices()
  const { hasFans } = dgnSvc
  return (
    <>
      {(backendSvc.views.hvac || !hasFans) && (
        <JumpToPage to="hvac" subPage={room} callLocation={hasFans ? undefined : 'hvacWidget'}>
          Climate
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

const modeIcons = { off: 'power', cool: 'cool', heat: 'heat', auto: 'auto' }

function Favorites() {
  const { favoritesSvc, hvacPaneCtrl } = useServices()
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
