import { TovrikDevice } from '../../classes/Devices/TovrikDevice'
import type { Services } from '../services'
import type { HomeLayout } from '../state/backendSvc'
import { widgetsOf } from '../state/homeScreen'
import type { ScreenName } from './navSvc'
import { Service } from './Service'

/** The height of a row of four icons in the footer. */
const ROW = 60

/** The frame around every screen: footer, help, home layout. */
export class NavCtrl extends Service {
  /** The footer is pinned open. */
  navIsLocked: boolean
  /** The footer is open: all its icons are in view, not only the first row. */
  navigationLock: boolean
  /** The window as it was when the panel started. */
  readonly width: number
  readonly height: number

  constructor(services: Services) {
    super(services)
    const { storage, page, lifeCycle, device } = services.platform
    this.navIsLocked = storage.get('navIsLocked') === 'true'
    this.navigationLock = this.navIsLocked
    this.width = page.width
    this.height = page.height
    lifeCycle.on('ready', () => services.SocketSvc.setDevice(device))
  }

  /** Turns help on or off. That of the exterior ends on its confirmation page, where there is one. */
  toggleHelp(page?: ScreenName): void {
    const { RootState, backendSvc, navSvc } = this.services
    navSvc.showHelp = !navSvc.showHelp
    if (page === 'exterior' && !backendSvc.exteriorConfirmDisable) RootState.changeScreen('exteriorConfirm', 'footer')
  }

  // Footer

  /** How far the lower edge of a footer with so many icons is from that of the screen. */
  footerOffset(icons: number): string {
    return this.navigationLock || this.services.backendSvc.customizeHome ? '0px' : this.#closedOffset(icons)
  }

  /** Leaves the first row of icons in view. */
  #closedOffset(icons: number): string {
    const rows = Math.ceil(icons / 4)
    // Phones of this size have higher rows, which keep clear of the bar at the lower edge of the screen.
    if (this.width === 375 && this.height === 812) return ['0px', '0px', '-122px'][rows] ?? '-210px'
    return `-${Math.abs((rows - 1) * ROW - 1)}px`
  }

  /** Opens or closes the footer, a pinned one only with `override`. */
  toggleFooter(override = false): void {
    if (this.navIsLocked) {
      if (!override) return
      this.toggleNavLock('unlocked')
    }
    this.#openFooter(!this.navigationLock)
  }

  #openFooter(isOpen: boolean): void {
    this.navigationLock = isOpen
    // The second of two quick taps was not meant for what the footer now bares, or lays there.
    this.services.gestures.settle()
  }

  /** Pins the open footer, or releases it. */
  toggleNavLock(state: 'locked' | 'unlocked'): void {
    this.navIsLocked = state === 'locked'
    this.services.platform.storage.set('navIsLocked', String(this.navIsLocked))
  }

  // Home layout

  /** Keeps the owner's choice of widgets. The footer stays open, but not pinned. */
  saveCustomHome(layout: HomeLayout): void {
    for (const widget of widgetsOf(layout)) widget.present = widget.checked
    this.services.platform.storage.set('customHome', JSON.stringify(Object.values(layout)))
    this.toggleNavLock('unlocked')
    this.#openFooter(true)
  }

  /** Chooses every widget again, in the first order. What is stored stays until the next save. */
  resetHomeDefault(layout: HomeLayout): void {
    layout.divViews = 1
    for (const widget of widgetsOf(layout)) {
      widget.present = true
      widget.checked = true
      widget.order = layout.divViews++
    }
    this.services.backendSvc.contentAreaObj = layout
  }

  // What pages ask for

  /** The first climate zone that is not hidden. */
  getFirstHvacZone(): string | undefined {
    const { climateZones, hvacButtons } = this.services.hvacSvc
    return hvacButtons?.find(room => !climateZones[room]?.hidden) ?? hvacButtons?.[0]
  }

  /** The devices on the CAN bus that tell enough of themselves to be shown. */
  getDeviceList(): TovrikDevice[] {
    const { deviceList } = this.services.dgnSvc
    return deviceList?.devices.filter(device => device instanceof TovrikDevice) ?? []
  }

  /** Despite its name, whether a text holds anything but letters and digits. */
  isAphaNumeric(value: unknown): boolean {
    return typeof value === 'string' && /[^A-Za-z0-9]/.test(value)
  }
}
