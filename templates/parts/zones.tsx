import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'

interface ZoneBar {
  /** Each by its key, with the name that it shows. */
  zones: [key: string, name: string][]
  current: string
  choose: (key: string) => void
}

/** The rooms or zones of a page, one of them on view; nothing for a page without any. */
export function Zones({ zones, current, choose }: ZoneBar) {
  if (zones.length === 0) return null
  return (
    <div class="zones">
      {zones.map(([key, name]) => (
        <button
          key={key}
          class={key === current ? 'bttn zoneSelected' : 'bttn'}
          aria-current={key === current}
          {...touch(() => choose(key))}
        >
          <span>{markup(name)}</span>
        </button>
      ))}
    </div>
  )
}
