import type { ComponentChildren } from 'preact'
import { type Touches, touch } from '../../app/core/gestures'
import type { ScreenName } from '../../app/core/navSvc'
import { useServices } from '../useServices'
import { Icon } from './icon'

interface Entry extends Partial<Touches> {
  /** The path of a picture before the label. */
  icon?: string
  label: ComponentChildren
  /** What it is called, where its label doesn't tell it from others. */
  name?: string
  /** The screen that it opens, unless touches of its own say what it does. */
  to?: ScreenName
  /** What is set on the page that it opens. */
  value?: ComponentChildren
  /** For a line that opens a part below it: whether that is open. */
  isOpen?: boolean
}

/** A line that opens a page: `<EntryRow icon="img/connection/wifi.svg" label="Wi-Fi" value="Campground 5G" to="wifiSettings" />` */
export function EntryRow({ icon, label, name, to, value, isOpen, ...touches }: Entry) {
  const { RootState } = useServices()
  const opening = to ? touch(() => RootState.changeScreen(to, 'footer')) : touches
  const arrow = isOpen === undefined ? 'forward' : isOpen ? 'up' : 'down'
  return (
    <button class="row entryRow" aria-label={name} aria-expanded={isOpen} {...opening}>
      {icon && <Icon path={icon} />}
      {label}
      <span class="quiet arrowColor">
        {value}
        <Icon path={`img/frame/${arrow}.svg`} />
      </span>
    </button>
  )
}
