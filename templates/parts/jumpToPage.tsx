import type { ComponentChildren } from 'preact'
import { touch } from '../../app/core/gestures'
import type { CallLocation, ScreenName } from '../../app/core/navSvc'
import { useServices } from '../useServices'
import { Icon } from './icon'

interface Jump {
  /** The screen, and the zone or tab on which it opens. */
  to: ScreenName
  subPage?: string
  callLocation?: CallLocation
  /** What it is called, where its text doesn't tell it from others. */
  label?: string
  children: ComponentChildren
}

/** The way to another page, at the end of a header: `<JumpToPage to="lights">All</JumpToPage>`. */
export function JumpToPage({ to, subPage, callLocation, label, children }: Jump) {
  const { RootState } = useServices()
  return (
    <button
      class="jumpToPage"
      aria-label={label}
      {...touch(() => RootState.changeScreen(to, 'footer', subPage, callLocation))}
    >
      {children} <Icon path="img/frame/forward.svg" />
    </button>
  )
}
