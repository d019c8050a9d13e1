/*
 * Builds the home screen's block of lights: the interior master, the utility keys, the favourite
 * tiles and the dim levels, one under the other. What is lit is read from lightSvc and from the
 * circuits in RootState, while touches go back out through lightSvc or dgnSvc. Utilities,
 * favourites and dim levels render nothing when they have nothing to show, so the block shrinks to
 * what is configured.
 */
import { initialCaps } from '../../app/core/filters'
import { circuitTouch } from '../../app/core/gestures'
import { BoxHead } from '../parts/boxHead'
import { JumpToPage } from '../parts/jumpToPage'
import { useServices } from '../useServices'
import { LightMaster } from './lightMaster'
import { DIMMING_INTERVAL, LightTile } from './lightTile'
import { LightUtilities } from './lightUtilities'

/** What the home screen shows of the lights: their master and the favourites. */
export function LightWidget() {
  const { lightSvc } = useServices()
  return (
    <>
      <BoxHead icon="img/vardane/light.svg" title="Lights">
        <JumpToPage to="lights" label="All lights">
          All
        </JumpToPage>
      </BoxHead>
      <LightMaster
        title="Light Master"
        on={() => lightSvc.toggleMaster('interior', 'on')}
        off={() => lightSvc.toggleMaster('interior', 'off')}
        fullOn={() => lightSvc.fullOnMaster('interior')}
      />
      <LightUtilities />
      <Favorites />
      <DimLevels />
    </>
  )
}

/** A favourite is a stored copy of its light, made when it was chosen: name and state come from the light itself. */
function Favorites() {
  // The tile draws from lightSvc.lights but its touch uses the circuit in RootState, both looked
  // up by refName. A favourite whose light is gone still gets a tile, without a name and shown as
  // off.
  const { RootState, dgnSvc, favoritesSvc, lightSvc } = useServices()
  // Only an explicit true hides a favourite; an entry with no hide field stays.
  const favorites = Object.values(favoritesSvc.favorites.lights).filter(({ hide }) => hide !== true)
  if (favorites.length === 0) return null
  return (
    <div class="buttonArea">
      {favorites.map(({ refName, dimmable }) => (
        <LightTile
          key={refName}
          name={lightSvc.lights[refName]?.lightName}
          isOn={lightSvc.lights[refName]?.state === true}
          dimmable={dimmable === true}
          value={lightSvc.lights[refName]?.value}
          {...circuitTouch(RootState.circuits[refName], event => dgnSvc.configCan(refName, event), {
            holdInterval: DIMMING_INTERVAL,
          })}
        />
      ))}
    </div>
  )
}

/** Dims the coach as a whole to one of several levels, as the finger leaves. */
function DimLevels() {
  const { RootState, dgnSvc, lightSvc } = useServices()
  // Read before the hasDimmer check, so lightDimmer has to be an object even on a coach without a
  // dimmer.
  const { hide, dimmerOptions = {} } = lightSvc.lightDimmer
  if (!lightSvc.hasDimmer || hide) return null
  return (
    <div class="keyRow">
      {lightSvc.dimLevels.map(level => {
        // The level's name is the key, so each name in dimLevels needs an entry: destructuring
        // undefined throws. Here state is not a boolean but the refName of the circuit that tells
        // whether the level is on.
        const { state, pressRelease, holdRelease } = dimmerOptions[level]
        // Leaves out whatever else the entry holds, so the gesture and touchCan both work from the
        // two release commands alone.
        const commands = { pressRelease, holdRelease }
        const isOn = RootState.circuits[state]?.state === true
        return (
          <button
            key={level}
            class={isOn ? 'bttn activeBttn' : 'bttn'}
            aria-pressed={isOn}
            {...circuitTouch(commands, event => dgnSvc.touchCan(commands, event))}
          >
            {initialCaps(level)}
          </button>
        )
      })}
    </div>
  )
}
