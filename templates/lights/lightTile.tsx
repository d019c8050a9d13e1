import type { Touches } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { Icon } from '../parts/icon'
import { LevelBar } from '../parts/levelBar'

/** In ms: while the key of a light is held, its "hold" command is sent this often and dims it step by step. */
export const DIMMING_INTERVAL = 500

interface Tile extends Touches {
  name: string | undefined
  isOn: boolean
  /** Chooses the icon; a light that doesn't say has none. */
  dimmable: unknown
  /** In percent: how bright it is, where the key is to show it. */
  value?: number
  /** Whether it is a favourite, while favourites are being chosen. */
  favorite?: boolean
}

/** The key of a light. */
export function LightTile({ name, isOn, dimmable, value, favorite, ...touches }: Tile) {
  const level = isOn && dimmable === true ? value : undefined
  return (
    <button
      class={`bttn tile ${isOn ? 'lightActive' : 'lightZoneToggle'}`}
      aria-pressed={favorite ?? isOn}
      aria-description={level !== undefined ? `${level}%` : undefined}
      {...touches}
    >
      {favorite !== undefined && (
        <span class="mark">
          <Icon path={`img/frame/${favorite ? 'favoriteChosen' : 'favorite'}.svg`} />
        </span>
      )}
      {typeof dimmable === 'boolean' && <Icon path={`img/vardane/${dimmable ? 'dimLight' : 'light'}.svg`} />}
      <span>{markup(name)}</span>
      {level !== undefined && <LevelBar percent={level} />}
    </button>
  )
}
