import { render } from 'preact'
import type { Services } from '../app/services'
import { Screen } from './frame/screen'
import { homeWidgets } from './home/widgets'
import { FaultGuard } from './parts/faultGuard'
import { ServicesContext } from './useServices'

/** Draws the panel into the element, now and whenever something has changed. Fulfilled once it has all its pages. */
export async function mountView(services: Services, element: Element): Promise<void> {
  let all: Partial<typeof import('./pages')> = {}
  const draw = () =>
    render(
      <ServicesContext.Provider value={services}>
        <FaultGuard>
          <Screen {...all} />
        </FaultGuard>
      </ServicesContext.Provider>,
      element,
    )
  services.RootState.draw = draw
  for (const widget of homeWidgets.keys()) services.backendSvc.drawnWidgets.add(widget)
  draw()
  // Only the home screen is in the first script. The other pages are loaded once it is on view.
  await new Promise<void>(shown => services.timers.after(100, shown))
  all = await import('./pages')
  services.RootState.apply()
}
