import type { Touches } from '../../app/core/gestures'
import { Icon } from './icon'

/** What each key does; without that it isn't there. */
type Pad = { [Key in 'up' | 'left' | 'ok' | 'right' | 'down']?: Touches }

const arrows = [
  { side: 'up', icon: 'up', name: 'Up' },
  { side: 'left', icon: 'back', name: 'Left' },
  { side: 'right', icon: 'forward', name: 'Right' },
  { side: 'down', icon: 'down', name: 'Down' },
] as const

/** The arrows of a remote around its "OK": `<DPad up={repeat(...)} ok={touch(...)} />` */
export function DPad(pad: Pad) {
  return (
    <div class="dPad">
      {arrows.map(
        ({ side, icon, name }) =>
          pad[side] && (
            <button key={side} class="bttn" style={{ gridArea: side }} aria-label={name} {...pad[side]}>
              <Icon path={`img/frame/${icon}.svg`} />
            </button>
          ),
      )}
      {pad.ok && (
        <button class="bttn" style={{ gridArea: 'ok' }} {...pad.ok}>
          OK
        </button>
      )}
    </div>
  )
}
