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
  /** Whether it looks switched on; unless given, its state tells. */
  isOn?: boolean
  /** Hears whether a finger has come or left. */
  touched?: (isDown: boolean) => void
}

/** A key of a leveling system. */
export function LevelingKey({
  button,
  of = '',
  icon,
  active = 'activeBttn',
  isOn = button?.state === true,
  touched,
}: Key) {
  const { exteriorCtrl, levelingSvc } = useServices()
  if (!button || button.hide) return <span />
  const touches: Touches = exteriorCtrl.machineryTouch(levelingSvc.levelingKey(button, touched), HOLD_INTERVAL)
  const path = pictureOf(button.icon) ?? icon
  return (
    <button
      class={`bttn ${isOn ? active : 'exteriorBttn'}`}
      aria-label={plain(`${button.displayName ?? ''} ${of}`).trim()}
      aria-pressed={isOn}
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
  const lower = upper === 'extendJack' ? 'retractJack' : 'extendJack'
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
          <LevelingKey {...keyOf(jack, position, upper)} />
          {markup(jack.displayName)}
          <LevelingKey {...keyOf(jack, position, lower)} />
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
      {rows.flat().map((point, i) => {
        const picture = pictureOf(point.image)
        return (
          <span key={`${i}`} class="oneOf">
            {picture && <Icon path={picture} />}
            <i class={point.hide ? 'dot unseen' : 'dot'} style={{ color: colorOf(point) }} />
          </span>
        )
      })}
    </div>
  )
}
