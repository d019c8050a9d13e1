import type { ComponentChildren } from 'preact'
import type { Touches } from '../../app/core/gestures'
import { markup, plain } from '../../app/core/markup'
import type { GridPoint, JackPosition, LevelingButton } from '../../classes/Leveling/LevelingSystem'
import { pictureOf } from '../parts/circuitKey'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

/** In ms: how often a held key sends what it is to go on with. */
const HOLD_INTERVAL = 1000

interface Key {
  button: LevelingButton | undefined
  /** What it moves, which tells it from the keys of others. */
  of?: string
  /** The icon of one that has none of its own. */
  icon?: string
  active?: string
  /** Hears whether a finger has come or left. */
  touched?: (isDown: boolean) => void
}

/** A key of a leveling system. */
export function LevelingKey({ button, of = '', icon, active = 'activeBttn', touched }: Key) {
  const { exteriorCtrl, levelingSvc } = useServices()
  if (!button || button.hide) return <span />
  const touches: Touches = exteriorCtrl.machineryTouch(levelingSvc.levelingKey(button, touched), HOLD_INTERVAL)
  const path = pictureOf(button.icon) ?? icon
  return (
    <button
      class={`bttn ${button.state ? active : ''}`}
      aria-label={plain(`${button.displayName ?? ''} ${of}`).trim()}
      aria-pressed={button.state === true}
      {...touches}
    >
      {path && <Icon path={path} />}
      <span>{markup(button.displayName)}</span>
    </button>
  )
}

interface Arrangement {
  positions: JackPosition[]
  /** Which of the two keys of a position stands above the other, and their usual icons. */
  upper: 'extendJack' | 'retractJack'
  icons: Record<'extendJack' | 'retractJack', string>
  /** Four positions stand in the corners around the picture, or on its sides. */
  hasCorners?: boolean
  touched?: (position: number, key: 'extendJack' | 'retractJack', isDown: boolean) => void
  /** The picture of the coach. */
  children: ComponentChildren
}

/** The jacks of a coach around its picture. */
export function Jacks({ positions, upper, icons, hasCorners = false, touched, children }: Arrangement) {
  const keys =
    upper === 'extendJack' ? (['extendJack', 'retractJack'] as const) : (['retractJack', 'extendJack'] as const)
  const keyOf = (jack: JackPosition, position: number, key: 'extendJack' | 'retractJack'): Key => ({
    button: jack[key],
    of: jack.displayName,
    icon: icons[key],
    touched: isDown => touched?.(position, key, isDown),
  })
  return (
    <div class={`jacks ${hasCorners ? 'corners' : ''}`}>
      {positions.map((jack, position) => (
        <div key={jack.displayName}>
          <LevelingKey {...keyOf(jack, position, keys[0])} />
          {markup(jack.displayName)}
          <LevelingKey {...keyOf(jack, position, keys[1])} />
        </div>
      ))}
      {children}
    </div>
  )
}

/** Three rows of three dots: the coach from above, its front first. */
export function Grid<Point extends GridPoint>({
  rows,
  colorOf,
}: {
  rows: Point[][]
  colorOf: (point: Point) => string | undefined
}) {
  return (
    <div class="jackGrid" aria-hidden="true">
      {rows.flat().map((point, i) => (
        <i key={`${i}`} class={point.hide ? 'dot unseen' : 'dot'} style={{ color: colorOf(point) }} />
      ))}
    </div>
  )
}
