import type { ComponentChildren } from 'preact'
import { BoxHead } from '../parts/boxHead'
import { Zones } from '../parts/zones'
import { useServices } from '../useServices'

/** The head of the machinery's screen: its pages, and what is to be known of the one on view. */
export function MachineryHead({ children }: { children?: ComponentChildren }) {
  const { backendSvc, exteriorCtrl, navSvc } = useServices()
  const hasPages = exteriorCtrl.displaySubNav()
  const icon = navSvc.currentScreen === 'lifts' && !hasPages ? 'lifts' : 'exterior'
  return (
    <section class="contentBox lead">
      <BoxHead icon={`img/${backendSvc.icons[icon]}`} title={exteriorCtrl.getPageTitle()} />
      {hasPages && (
        <Zones zones={exteriorCtrl.pages} current={exteriorCtrl.page} choose={page => exteriorCtrl.openPage(page)} />
      )}
      {children}
    </section>
  )
}
