import type { ComponentChildren, VNode } from 'preact'
import type { Touches } from '../../app/core/gestures'
import { Icon } from './icon'

interface Head extends Partial<Touches> {
  /** The path of a picture, or a key in its place. */
  icon?: string | VNode
  title: ComponentChildren
  /** By which a dialog is named after its title. */
  id?: string
  /** What stands at its end, such as a `JumpToPage`. */
  children?: ComponentChildren
}

/** The head of a box: `<BoxHead icon="img/vardane/light.svg" title="Lights"><JumpToPage to="lights">All</JumpToPage></BoxHead>` */
export function BoxHead({ icon, title, id, children, ...touches }: Head) {
  return (
    <header {...touches}>
      {typeof icon === 'string' ? <Icon path={icon} /> : icon}
      <h2 id={id}>{title}</h2>
      {children}
    </header>
  )
}
