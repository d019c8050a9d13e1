import { touch } from '../../app/core/gestures'

interface Key {
  name: string
  /** As CSS writes it. */
  color: string
  isChosen: boolean
  choose: () => void
}

/** The key of a colour that a zone can have. */
export function ColorKey({ name, color, isChosen, choose }: Key) {
  return (
    <button
      class={isChosen ? 'bttn colorKey chosenColor' : 'bttn colorKey'}
      aria-pressed={isChosen}
      style={{ backgroundColor: color }}
      {...touch(choose)}
    >
      <span>{name}</span>
    </button>
  )
}
