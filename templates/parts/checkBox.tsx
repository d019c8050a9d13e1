import { touch } from '../../app/core/gestures'
import { Icon } from './icon'

interface Checked {
  label: string
  isOn: boolean
  flip: () => void
}

/** The box at the end of a line, which is checked or not. Enter in a field of the same form leaves it alone. */
export function CheckBox({ label, isOn, flip }: Checked) {
  return (
    <button type="button" class="iconKey" aria-label={label} aria-pressed={isOn} {...touch(flip)}>
      <Icon path={`img/frame/${isOn ? 'checked' : 'unchecked'}.svg`} />
    </button>
  )
}
