import { widgetsOf } from '../state/homeScreen'
import type { SettingsCtrl } from './settingsCtrl'

/** In ms: how long a choice is confirmed. */
const CONFIRMATION = 1000

/** The owner's own home screen, and the page that the panel opens on instead. */
export const landingPage = {
  /** Lets the owner choose and order the widgets of the home screen. */
  startCustomize(this: SettingsCtrl): void {
    const { RootState, backendSvc } = this.services
    RootState.changeScreen('home', 'footer')
    backendSvc.customizeHome = true
    for (const widget of widgetsOf(backendSvc.contentAreaObj)) widget.present = true
  },

  /** Takes the page to open on; "remove" makes it the home screen again. */
  setCustomHomePage(this: SettingsCtrl, page: string): void {
    const { storage } = this.services.platform
    const isReset = page === 'remove'
    if (isReset) storage.remove('customHomePage')
    else storage.set('customHomePage', page)
    storage.remove('customSubPage')
    confirm(this, isReset ? 'Reset' : 'Saved')
  },

  /** Takes the zone of that page to open on. */
  setCustomSubPage(this: SettingsCtrl, zone: string): void {
    this.services.platform.storage.set('customSubPage', zone)
    confirm(this, 'Room saved')
  },
}

function confirm(settings: SettingsCtrl, text: string): void {
  settings.savedText = text
  settings.savedTextEnd.after(CONFIRMATION, () => {
    settings.savedText = ''
  })
}
