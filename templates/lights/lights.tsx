/*
 * Draws the lights page: a head with the favourites star, the choice of room, the master, the
 * utility keys and a tile for each current light. The parts share state through lightSvc instead
 * of props. The room picker writes currentLightZone, which decides what the master acts on, and
 * the star toggles favoritesMode, which changes both the look of a tile and what its touch is
 * given.
 */
import { hide } from '../../app/core/filters'
import { circuitTouch, touch } from '../../app/core/gestures'
import { BoxHead } from '../parts/boxHead'
import { Icon } from '../parts/icon'
import { JumpToPage } from '../parts/jumpToPage'
import { Zones } from '../parts/zones'
import { useServices } from '../useServices'
import { LightMaster } from './lightMaster'
import { DIMMING_INTERVAL, LightTile } from './lightTile'
import { LightUtilities } from './lightUtilities'

/** The lights of the coach, room by room. */
export function Lights() {
  const { lightControl, lightSvc } = useServices()
  // These entries fill the picker, but getRooms decides whether there is a picker at all.
  const rooms = hide(lightSvc.getLightButtons())
  return (
    <div class="contentArea">
      <section class="contentBox interior">
        <Header />
        {lightControl.getRooms() && (
          <Zones
            zones={rooms.map(({ name, displayName }) => [name, displayName])}
            current={lightSvc.currentLightZone}
            choose={room => {
              // The choice is kept in the service and not in component state, because Master reads
              // it from there.
              lightSvc.currentLightZone = room
            }}
          />
        )}
        <Master />
        <LightUtilities />
        <Tiles />
      </section>
    </div>
  )
}

function Header() {
  const { lightControl, lightSvc } = useServices()
  const { favoritesMode } = lightSvc
  // BoxHead takes an element as its icon as well as a path, which lets the star be a button in the
  // place of the picture.
  const star = (
    <button
      class="iconKey"
      aria-label="Favorites"
      aria-pressed={favoritesMode}
      {...touch(() => lightSvc.toggleFavoritesMode())}
    >
      <Icon path={`img/frame/${favoritesMode ? 'favoriteChosen' : 'favorite'}.svg`} />
    </button>
  )
  return (
    <BoxHead icon={star} title="Lights">
      {lightControl.rgbScreen && <JumpToPage to={lightControl.rgbScreen}>RGB</JumpToPage>}
    </BoxHead>
  )
}

/** The master of the room on view, or of all lights inside a coach that has no rooms. */
function Master() {
  const { lightControl, lightSvc } = useServices()
  // Without rooms the lookup is skipped. With rooms, a currentLightZone for which no button is
  // found also ends at the interior master below, so the page has a master in either case.
  const room = lightControl.getRooms() && lightControl.getLightButton(lightSvc.currentLightZone)
  if (!room) {
    return (
      <LightMaster
        title="Light Master"
        on={() => lightSvc.toggleMaster('interior', 'on')}
        off={() => lightSvc.toggleMaster('interior', 'off')}
        fullOn={() => lightSvc.fullOnMaster('interior')}
      />
    )
  }
  // The commands go by room.name, the same key that the picker stores; displayName is only for
  // reading.
  return (
    <LightMaster
      title={`${room.displayName} Master`}
      on={() => lightSvc.toggleRoom(room.name, 'on')}
      off={() => lightSvc.toggleRoom(room.name, 'off')}
      fullOn={() => lightSvc.fullOnRoom(room.name, 'on')}
    />
  )
}

function Tiles() {
  // In favourites mode the gesture gets an empty object in place of the light, so none of the
  // light's own commands reach it, though lightsTouchEvent is still handed the light. Outside that
  // mode favorite is undefined, which differs from the answer for a light that is not chosen.
  const { favoritesSvc, lightControl, lightSvc } = useServices()
  return (
    <div class="buttonArea">
      {lightControl.getCurrentLights().map(light => (
        <LightTile
          key={light.refName}
          name={light.lightName}
          isOn={light.state === true}
          dimmable={light.dimmable}
          value={light.value}
          favorite={lightSvc.favoritesMode ? favoritesSvc.isFavorited('lights', light.refName) : undefined}
          {...circuitTouch(lightSvc.favoritesMode ? {} : light, event => lightControl.lightsTouchEvent(light, event), {
            holdInterval: DIMMING_INTERVAL,
          })}
        />
      ))}
    </div>
  )
}
