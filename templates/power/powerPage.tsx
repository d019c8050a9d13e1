/*
 * Frames each power page with a spoken heading and, where the configuration has the common power
 * page, a row of tabs. One table lists the tabs, and both the heading and the row are drawn from
 * it.
 */
import type { ComponentChildren } from 'preact'
import type { ScreenName } from '../../app/core/navSvc'
import type { Services } from '../../app/services'
import { Zones } from '../parts/zones'
import { useServices } from '../useServices'

interface Tab {
  screen: ScreenName
  name: string
  /**
   * Left out for a tab that is always offered. It gets the services at each drawing, so a tab can
   * come and go with the configuration.
   */
  isThere?(services: Services): boolean
}

/**
 * The order is that of the tabs on screen.
 */
const tabs: Tab[] = [
  { screen: 'acSettings', name: 'AC' },
  { screen: 'dcSettings', name: 'DC' },
  { screen: 'emsSettings', name: 'EMS', isThere: ({ backendSvc }) => backendSvc.views.emsPage },
  { screen: 'icStatus', name: 'I/C' },
  { screen: 'icStatus2', name: 'I/C 2', isThere: ({ powerCtrl }) => powerCtrl.hasTwoInverters() },
]

/** One of the power pages: its boxes, below the way to the others where the footer has only one icon for them all. */
export function PowerPage({ children }: { children: ComponentChildren }) {
  const services = useServices()
  const { RootState, backendSvc, navSvc } = services
  const shown = tabs.filter(({ isThere }) => !isThere || isThere(services))
  // The heading searches the full table and not just the offered tabs, so a page whose tab is left
  // out still gets its name. On a screen outside the table the name is simply empty.
  return (
    <>
      <h2 class="onlyHeard">Power: {tabs.find(({ screen }) => screen === navSvc.page)?.name}</h2>
      <div class="contentArea">
        {backendSvc.views.powerPage && (
          <Zones
            zones={shown.map(({ screen, name }) => [screen, name])}
            current={navSvc.page}
            choose={screen => RootState.changeScreen(screen, 'footer')}
          />
        )}
        {children}
      </div>
    </>
  )
}
