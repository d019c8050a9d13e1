interface Level {
  percent?: number
  /** The class of its colour: "good", "caution", "warning", "grey" or "black"; that of water unless given. */
  color?: string
  /** In which it moves to a new level, "0.2s". */
  time?: string
}

/** How full or how much something is; its number stands beside it. */
export function LevelBar({ percent = 0, color, time = '0s' }: Level) {
  return (
    <div class="bar">
      <i class={color} style={{ width: `${percent}%`, transition: `width ${time}` }} />
    </div>
  )
}
