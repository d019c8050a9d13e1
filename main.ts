import { installBleSimulator } from './app/link/BleSimulator'
import { createServices, type Services } from './app/services'
import { openPlatform } from './platform'
import { mountView } from './templates/view'

/** Starts the panel in an element of the page. */
export async function start(element: HTMLElement): Promise<void> {
  const services = createServices({ platform: await openPlatform() })
  if (import.meta.env.MODE === 'simulator') installBleSimulator(services)
  setUp(services)
  services.gestures.attach(element)
  mountView(services, element)
}

/** Brings the services to life, each of which waits for the platform or the module by itself. */
export function setUp(services: Services): void {
  const { platform, build, RootState } = services
  if (build.production) services.remoteHelp.start()
  platform.lifeCycle.on('ready', () => deviceReady(services))
  // Reading a service creates it.
  Object.values(services)
  for (const event of ['ready', 'pause', 'resume'] as const) platform.lifeCycle.on(event, () => RootState.apply())
}

function deviceReady({ platform, build, RootState }: Services): void {
  platform.page.fixTextSize().catch(error => console.warn(`The system's text size may scale the panel: ${error}`))
  platform.page.quietKeyboard()
  platform.page.ignoreClicks()
  RootState.production = build.production
}
