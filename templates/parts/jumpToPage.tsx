import type { ComponentChildren } from 'preact'
import type { Touches } from '../../app/core/gestures'
import { Icon } from './icon'

/** The way to another page, at the end of a header: `<JumpToPage {...touch(() => ...)}>All</JumpToPage>`. */
export function JumpToPage({ children, ...touches }: Touches & { children: ComponentChildren }) {
  return (
    <span class="jumpToPage" {...touches}>
      {children} <Icon path="img/frame/forward.svg" />
    </span>
  )
}
