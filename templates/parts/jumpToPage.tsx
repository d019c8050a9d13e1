import type { ComponentChildren } from 'preact'
import { touch } from '../../app/core/gestures'
import type { CallLocation } from '../../app/core/navSvc'
import { useServices } from '../useServices'
import { Icon } from './icon'

interface Jump {
  /** The screen, and the zone or tab on which it opens. */
  to: string
  subPage?: string
  callLocation?: CallLocation
  children: ComponentChildren
}

/** The way to another page, at the end of a header: `<JumpToPage to="lights">All</JumpToPage>`. */
export function JumpToPage({ to, subPage, callLocation, children }: Jump) {
  const { RootState } = useServices()
  return (
    <button class="jumpToPage" {...touch(() => RootState.changeScreen(to, 'footer', subPage, callLocation))}>
      {children} <Icon path="img/frame/forward.svg" />
    </button>
  )
}
