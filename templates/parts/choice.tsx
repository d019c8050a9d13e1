import { touch } from '../../app/core/gestures'
import { markup, plain } from '../../app/core/markup'

interface OneOfAFew<Key> {
  /** Each by its key, with the name that it shows. */
  options: [key: Key, name: string][]
  /** What is chosen, where the names of the keys don't tell them from others on the page. */
  label?: string
  current: Key | undefined
  choose: (key: Key) => void
  /** Whether a key does nothing now. */
  rests?: (key: Key) => boolean
  /** The names are too long for one line: each gets its own. */
  stacked?: boolean
}

/** One of a few, as keys that share a shape: `<Choice options={[['low', 'Low'], ['high', 'High']]} ... />`. */
export function Choice<Key extends string | number>({
  options,
  label,
  current,
  choose,
  rests,
  stacked,
}: OneOfAFew<Key>) {
  return (
    <div class={stacked ? 'segments stacked' : 'segments'}>
      {options.map(([key, name]) => (
        <button
          key={key}
          class={key === current ? 'bttn activeBttn' : 'bttn'}
          aria-label={label && plain(`${label} ${name}`)}
          aria-pressed={key === current}
          aria-disabled={rests?.(key)}
          {...touch(() => choose(key))}
        >
          <span>{markup(name)}</span>
        </button>
      ))}
    </div>
  )
}
