import type { ComponentChildren } from 'preact'
import type { ScreenName } from '../../app/core/navSvc'
import { BoxHead } from '../parts/boxHead'
import { JumpToPage } from '../parts/jumpToPage'

interface Page {
  icon?: string
  title: ComponentChildren
  /** The page that leads here, and what it is called. */
  back?: [screen: ScreenName, name: string]
  /** Its other pages, above the box. */
  tabs?: ComponentChildren
  /** What the configuration paints the box with. */
  color?: string
  children: ComponentChildren
}

/** The page of one device: `<DevicePage title="RELiON BATTERY"><Batteries /><Readings of={...} /></DevicePage>`. */
export function DevicePage({ icon = 'img/vardane/battery.svg', title, back, tabs, color, children }: Page) {
  const [screen, name] = back ?? ['home', 'Home Page']
  return (
    <div class="contentArea">
      {tabs}
      <section class="contentBox lines" style={{ backgroundColor: color }}>
        <BoxHead icon={icon} title={title}>
          <JumpToPage to={screen}>{name}</JumpToPage>
        </BoxHead>
        {children}
      </section>
    </div>
  )
}
