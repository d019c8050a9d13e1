import type { Touches } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { Icon } from '../parts/icon'

/** In ms: while the key of a light is held, its "hold" command is sent this often and dims it step by step. */
export const DIMMING_INTERVAL = 500

interface Tile extends Touches {
  name: string | undefined
  isOn: boolean
  /** Chooses the icon; a light that doesn't say has none. */
  dimmable: unknown
  /** Whether it is a favourite, while favourites are being chosen. */
  favorite?: boolean
}

/** The key of a light. */
export function LightTile({ name, isOn, dimmable, favorite, ...touches }: Tile) {
  return (
    <button
      class={`bttn tile ${isOn ? 'lightActive' : 'lightZoneToggle'}`}
      aria-pressed={favorite ?? isOn}
      {...touches}
    >
      {favorite !== undefined && (
        <span class="mark">
          <Icon path={`img/frame/${favorite ? 'favoriteChosen' : 'favorite'}.svg`} />
        </span>
      )}
      {typeof dimmable === 'boolean' && <Icon path={`img/vardane/${dimmable ? 'dimLight' : 'light'}.svg`} />}
      <span>{markup(name)}</span>
    </button>
  )
}
