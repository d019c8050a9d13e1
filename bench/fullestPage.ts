/*
 * Finds the screen of the default coach that is slowest to redraw. It needs a browser document,
 * because the view is mounted once into its body and each screen is then selected in turn and
 * drawn again and again. Every redraw includes the layout that it causes.
 */
import type { CoachConfig } from '../app/config/CoachConfig'
import type { ScreenName } from '../app/core/navSvc'
import defaultConfig from '../app/json/config.json'
import { createServices, type Services } from '../app/services'
import { MemoryPlatform } from '../platform/memory'
import { pages } from '../templates/pages'
import { mountView } from '../templates/view'

const redraws = 200

/** Redraws every page of a coach with the default configuration; gives the one that takes longest. */
export async function fullestPage(): Promise<{ screen: string; ms: number }> {
  const services = createServices({ platform: new MemoryPlatform() })
  services.configLoaderSvc.populateData({ data: defaultConfig as unknown as CoachConfig })
  raiseMessages(services)
  // Draws the footer, too.
  services.bleSocketSvc.isAuthenticated = true
  await mountView(services, document.body)
  const screens = Object.keys(pages) as ScreenName[]
  const times = screens.map(screen => {
    services.navSvc.currentScreen = screen
    // The untimed rounds take in the change from the previous screen and the first runs of its
    // code.
    for (let warmUp = 0; warmUp < redraws; warmUp++) redraw(services.RootState)
    const start = performance.now()
    for (let count = 0; count < redraws; count++) redraw(services.RootState)
    // The mean of the timed rounds: 500 ms for 200 redraws gives 2.5 ms.
    return { screen, ms: (performance.now() - start) / redraws }
  })
  // On a tie the earlier screen stays.
  return times.reduce((fullest, page) => (page.ms > fullest.ms ? page : fullest))
}

function redraw({ draw }: { draw?: () => void }): void {
  draw?.()
  // Makes the browser lay out what has changed.
  document.body.getBoundingClientRect()
}

function raiseMessages({ messageCenterSvc }: Services): void {
  messageCenterSvc.addNotificationGroup('devices', {})
  // The group is added first, then 200 messages under separate keys.
  for (let device = 1; device <= 200; device++) {
    const title = `Device ${device} is silent`
    messageCenterSvc.addNotification('devices', `${device}`, { title, remedy: 'Check its cable and its fuse.' })
  }
}
