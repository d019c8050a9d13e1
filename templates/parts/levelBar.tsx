import type { ComponentChildren } from 'preact'

interface Level {
  percent?: number
  /** The class of its colour: "good", "caution", "warning", "grey" or "black"; that of water unless given. */
  color?: string
  /** The colour that a configuration gives, for the class "ownColor". */
  ownColor?: string
  /** In which it moves to a new level, "0.2s". */
  time?: string
  isUpright?: boolean
  /** What is drawn over it. */
  children?: ComponentChildren
}

/** How full or how much something is; its number stands beside it. */
export function LevelBar({ percent = 0, color, ownColor, time = '0s', isUpright = false, children }: Level) {
  const length = isUpright ? 'height' : 'width'
  const style = { [length]: `${Math.max(0, percent)}%`, transition: `${length} ${time}`, '--own': ownColor }
  return (
    <div class={isUpright ? 'bar upright' : 'bar'}>
      <i class={color} style={style} />
      {children}
    </div>
  )
}
