import { isRecord } from '../../common/records'
import type { Services } from '../services'
import { Service } from './Service'

/** The screens by their names; `templates/pages.ts` adds its pages. */
export interface Screens {
  home: unknown
}
export type ScreenName = keyof Screens

/** While one of these is on view, the footer highlights its settings icon. */
const settingsScreens: ScreenName[] = [
  'settings',
  'advSettings',
  'networkSettings',
  'wifiSettings',
  'ethernetSettings',
  'editPairedDevice',
  'pairedDevices',
  'reconnectionTimerSelection',
  'options',
  'colorSelection',
  'personalizePage',
  'pickSubPage',
  'homePageSelector',
  'deviceList',
  'circuitStatus',
  'diagnostics',
  'aquahotDiagnostics',
  'techSupportEmail',
]

const powerScreens: ScreenName[] = ['acSettings', 'dcSettings', 'emsSettings', 'icStatus', 'icStatus2']

/** The screens that ask something about the page on view, which stays below them. */
const questions: ScreenName[] = [
  'chargerDisableWarning',
  'manualFloorplanSelectionWarning',
  'resetAquaHotFault',
  'resetFavoritesWarning',
  'warning',
]

const heaterScreens: ScreenName[] = ['diagnostics', 'aquahotDiagnostics']

/** Machinery is moved only by somebody who sees it: the screens that are closed from afar, and those that say why. */
const closedFromAfar: Partial<Record<ScreenName, ScreenName>> = {
  exterior: 'exteriorConfirm',
  lifts: 'exteriorConfirm',
  leveling: 'levelingConfirm',
  lippertLeveling: 'levelingConfirm',
}

/** Where a request for a screen comes from, as far as it matters. */
export type CallLocation = 'navBar' | 'hvacWidget'

/** What happens when a screen is left. */
const leaveActions: Partial<Record<ScreenName, (services: Services) => void>> = {
  lights: ({ lightSvc }) => lightSvc.setFavoritesMode(false),
  fans({ hvacSvc }) {
    if (hvacSvc.hvacButtons) hvacSvc.currentHvacZone = firstZone(hvacSvc.hvacButtons)
  },
  exterior: ({ exteriorSvc }) => exteriorSvc.clearAcknowledgements(),
  lifts: ({ exteriorSvc }) => exteriorSvc.clearAcknowledgements(),
  technician: ({ backendCtrl }) => backendCtrl.closeBackend(),
  manualFloorplanSelectionWarning({ manualFloorplanSelectionCtrl }) {
    manualFloorplanSelectionCtrl.warning = 'enter'
  },
}

type EnterAction = (services: Services, subPage?: string, callLocation?: CallLocation) => void

/** What happens when a screen comes on view. */
const enterActions: Partial<Record<ScreenName, EnterAction>> = {
  lights({ lightSvc }) {
    if (!lightSvc.lightButtons) return
    lightSvc.getLightButtons()
    const [first] = lightSvc.activeLightButtons
    if (first) lightSvc.currentLightZone = first.name
  },
  rgb: ({ lightSvc }) => lightSvc.checkNumRGBs(),
  emsSettings: ({ powerSvc }) => powerSvc.inverter.requestChargeRate(),
  fans: selectAirZone,
  floorHeat: selectAirZone,
  hvac: selectHvacZone,
  externalHvacDevice: selectHvacZone,
  settings: ({ bleSocketSvc }) => bleSocketSvc.getConnectedNetwork(),
  aquaGo: ({ aquaGoCtrl }) => aquaGoCtrl.open(),
  fusion: ({ radioCtrl }) => radioCtrl.open(),
  icStatus: ({ powerSvc }) => powerSvc.requestModelNumber(),
  icStatus2: ({ powerSvc }) => powerSvc.requestModelNumber(),
  onanGenerator: ({ powerCtrl }) => powerCtrl.openPage(),
  razaRegulatorStatus: ({ powerCtrl }) => powerCtrl.openPage(),
  goSolarCharger: ({ powerCtrl }) => powerCtrl.openPage(),
  goSolarChargerDalwyn: ({ powerCtrl }) => powerCtrl.openPage(),
  cumulativeCharger: ({ powerCtrl }) => powerCtrl.openPage(),
  solarCharger({ powerSvc }) {
    powerSvc.currentSolarCharger = powerSvc.solarChargers[1]
  },
  varioHeat: ({ varioHeatCtrl }) => varioHeatCtrl.open(),
  vdAVZone: ({ av_qvCtrl }) => av_qvCtrl.loadAV(),
  shades({ shadeSvc }) {
    if (shadeSvc.shadeButtons) shadeSvc.currentShadeZone = ''
  },
  seating({ seatingSvc }, subPage) {
    if (subPage) seatingSvc.changePage(subPage)
  },
  exterior: enterExterior,
}

function firstZone(hvacButtons: string[] | undefined): string {
  return hvacButtons?.[0] ?? 'front'
}

function lowerFirst(text: string): string {
  return text.charAt(0).toLowerCase() + text.slice(1)
}

function selectAirZone({ hvacSvc }: Services, subPage?: string): void {
  hvacSvc.currentHvacZone = subPage ? lowerFirst(subPage) : firstZone(hvacSvc.hvacButtons)
}

function selectHvacZone({ hvacSvc }: Services, subPage?: string, callLocation?: CallLocation): void {
  const { hvacButtons, defaultHvacSubpage } = hvacSvc
  if (!hvacButtons) return
  if (!subPage || !hvacButtons.includes(subPage)) {
    hvacSvc.currentHvacZone = firstZone(hvacButtons)
    return
  }
  const opensOnFirst = defaultHvacSubpage === 'hvacButtons[0]' && callLocation !== undefined
  hvacSvc.currentHvacZone = lowerFirst(opensOnFirst ? hvacButtons[0] : subPage)
}

/** Opens the exterior screen on a page that the coach has, or goes where its machinery is. */
function enterExterior({ exteriorCtrl, exteriorSvc, navSvc }: Services): void {
  if (exteriorSvc.enhancedSlideSafetyPage) exteriorSvc.setEnhancedSlideSafetyPage()
  const pages = exteriorCtrl.pages.map(([page]) => page)
  const { exteriorPage } = exteriorSvc
  const isThere = pages.includes(exteriorPage)
  if (pages.includes('slide')) return
  if (pages.includes('awning')) {
    if (exteriorPage === 'slide') exteriorSvc.setExteriorPage('awning')
  } else if (pages.length === 0) {
    navSvc.changeScreen('home')
  } else if (pages.includes('lifts') && (!isThere || exteriorPage === 'lifts')) {
    navSvc.changeScreen('lifts')
  } else if (!isThere) {
    exteriorSvc.setExteriorPage(pages[0])
  }
}

/** Which screen is on view, and what happens on the way from one to the next. */
export class NavSvc extends Service {
  currentScreen: ScreenName = 'home'
  /** The page on view: the current screen, or what lies below its question. */
  page: ScreenName = 'home'
  /** The help of every screen covers it. */
  showHelp = false
  /** The Ethernet page holds edits that are not saved; it is not left before the owner has decided about them. */
  staleDataExists = false
  staleDataWarning = false
  /** The screen that was asked for while edits were not saved. */
  heldPage: ScreenName | false = false

  /** The page on view belongs to the settings. */
  get onSettings(): boolean {
    return settingsScreens.includes(this.page)
  }

  /** The page on view belongs to the power page. */
  powerPageNavStatus(): boolean {
    return powerScreens.includes(this.page)
  }

  /** Shows a screen, if need be on one of its zones or tabs. */
  changeScreen(screen: ScreenName, subPage?: string, callLocation?: CallLocation): void {
    if (this.currentScreen === 'ethernetSettings' && this.staleDataExists) {
      this.heldPage = screen
      this.staleDataWarning = true
      return
    }
    const [asked, zone] = screen === 'hvac' ? this.#hvacPageType(subPage) : [screen, subPage]
    const page = (this.services.exteriorCtrl.isAway && closedFromAfar[asked]) || asked
    if (page === 'exteriorConfirm') this.#networkWakeCommand()
    this.#leavePage(page)
    // The second of two quick taps was not meant for what lies there now.
    if (page !== this.currentScreen) this.services.gestures.settle()
    this.currentScreen = page
    if (!questions.includes(page)) this.page = page
    if (page === 'vdAVZone') {
      const { RootState } = this.services
      RootState.showAVzones = true
      RootState.showAVremote = false
    }
    this.#goToPage(page, zone, callLocation)
    this.heldPage = false
  }

  /**
   * Floors and vent fans stand among the rooms of the climate, and have screens of their own. So has a climate device of
   * another maker, which opens on the first zone.
   */
  #hvacPageType(zone?: string): [screen: ScreenName, zone?: string] {
    if (zone === 'floorHeat' || zone === 'fans') return [zone, zone]
    const { Hvac, hvacButtons } = this.services.hvacSvc
    const record = hvacButtons && zone ? Hvac[zone] : undefined
    const isExternal = isRecord(record) && record.type === 'externalDevice'
    return isExternal ? ['externalHvacDevice', hvacButtons?.[0]] : ['hvac', zone]
  }

  /** The chassis tells whether the coach is parked, which machinery must know; this bridge sleeps until it is asked. */
  #networkWakeCommand(): void {
    const { powerSvc, dgnSvc } = this.services
    if (powerSvc.power.dcPower?.chassis?.chassisBridge?.type?.toLowerCase() !== 'midcity') return
    dgnSvc.canHandler(['can,0x18EFFC00,0x02,0xFF,0xFF,0xFF,0xFF,0xFF,0xFF,0x02'])
  }

  #leavePage(next: ScreenName): void {
    const { powerSvc, sideBarCtrl } = this.services
    if (next !== this.currentScreen) this.#endHeaterTest(this.currentScreen)
    leaveActions[this.currentScreen]?.(this.services)
    sideBarCtrl.cancelAgs()
    powerSvc.genStartRequested = false
    powerSvc.hvacLoadWarning = false
    powerSvc.remoteConfirm = false
  }

  #goToPage(screen: ScreenName, subPage?: string, callLocation?: CallLocation): void {
    this.#endHeaterTest(screen)
    enterActions[screen]?.(this.services, subPage, callLocation)
  }

  /** The hydronic heater is tested only while somebody watches. */
  #endHeaterTest(screen: ScreenName): void {
    if (heaterScreens.includes(screen)) this.services.aquaHotSvc.endTest()
  }
}
