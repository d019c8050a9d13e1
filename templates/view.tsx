import { render } from 'preact'
import type { Services } from '../app/services'
import { FaultGuard } from './frame/faultGuard'
import { Screen } from './frame/screen'
import { homeWidgets } from './home/widgets'
import { ServicesContext } from './useServices'

/** Draws the panel into the element, now and whenever something has changed. */
export function mountView(services: Services, element: Element): void {
  const draw = () =>
    render(
      <ServicesContext.Provider value={services}>
        <FaultGuard>
          <Screen />
        </FaultGuard>
      </ServicesContext.Provider>,
      element,
    )
  services.RootState.draw = draw
  for (const widget of homeWidgets.keys()) services.backendSvc.drawnWidgets.add(widget)
  draw()
}
