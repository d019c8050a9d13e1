import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'

interface ZoneBar<Key> {
  /** Each by its key, with the name that it shows. */
  zones: [key: Key, name: string][]
  current: string
  choose: (key: Key) => void
  /** The class of the colours of all but the current one. */
  idle?: string
}

/** The rooms or zones of a page, one of them on view; nothing for a page without any. */
export function Zones<Key extends string>({ zones, current, choose, idle = '' }: ZoneBar<Key>) {
  if (zones.length === 0) return null
  return (
    <div class="zones">
      {zones.map(([key, name]) => (
        <button
          key={key}
          class={`bttn ${key === current ? 'zoneSelected' : idle}`}
          aria-current={key === current}
          {...touch(() => choose(key))}
        >
          <span>{markup(name)}</span>
        </button>
      ))}
    </div>
  )
}
