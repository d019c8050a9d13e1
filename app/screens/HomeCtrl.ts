import { isName } from '../../common/records'
import type { ScreenName } from '../core/navSvc'
import { addOperations, type Joined, Service } from '../core/Service'
import type { Services } from '../services'
import { circuitKeys, type KeyTouch } from './circuitKeys'
import { homeLayout } from './homeLayout'
import { powerWidgets } from './powerWidgets'

const operations = [circuitKeys, homeLayout, powerWidgets] as const
export interface HomeCtrl extends Joined<typeof operations> {}

/** The pages that can open on a zone, and what puts them there. The climate finds its zone with the configuration. */
const zones: Record<string, (services: Services, zone: string) => void> = {
  lights({ lightSvc }, zone) {
    lightSvc.currentLightZone = zone
  },
  shades({ shadeSvc }, zone) {
    shadeSvc.currentShadeZone = zone
  },
  hvac() {},
}

/** The home screen: its widgets, and the page that the owner would rather see first. */
export class HomeCtrl extends Service {
  /** The list of action modes is open. */
  toggleActionItems = false
  /** The touch on a key that is under way. */
  keyTouch: KeyTouch | undefined

  constructor(services: Services) {
    super(services)
    this.#openLandingPage()
  }

  #openLandingPage(): void {
    const { navSvc, platform } = this.services
    const page = platform.storage.get('customHomePage')
    const zone = platform.storage.get('customSubPage')
    if (!isName(page) || (zone && !Object.hasOwn(zones, page))) return
    navSvc.changeScreen(page as ScreenName)
    if (zone) zones[page](this.services, zone)
  }
}

addOperations(HomeCtrl, operations)
