import { isRecord } from '../../common/records'
import { HomeDiv } from '../core/HomeDiv'
import { storedJson } from '../core/stored'
import type { Services } from '../services'
import type { BackendSvc, HomeLayout, HomeWidget } from './backendSvc'

/** What a coach must have for a widget. The widgets are made, and so placed, in this order. */
const needs: Record<HomeWidget, (services: Services) => unknown> = {
  lightingDiv: ({ backendSvc }) => backendSvc.views.lights,
  seatingDiv: ({ backendSvc }) => backendSvc.views.seating,
  shadeDiv: ({ backendSvc, shadeSvc }) => backendSvc.views.shades && isShown(shadeSvc.shades.shadeMaster),
  locksDiv: ({ RootState, backendSvc }) => RootState.doorLocks && !backendSvc.views.doorLocks,
  tvLiftDiv: ({ dgnSvc }) => dgnSvc.systems.hasTvLift,
  homeUtilDiv: services => services.dgnSvc.systems.homeScreenUtilities || hasUtilities(services),
  actionDiv: ({ backendSvc }) => backendSvc.actionItems,
  hvacDiv: ({ backendSvc, hvacSvc }) => backendSvc.views.hvac || hvacSvc.homeTempOn,
  tanksDiv: ({ tankSvc }) => tankSvc.tanksExist || tankSvc.aquaGo,
  powerDiv: hasPower,
  goPowerDiv: ({ powerSvc }) => powerSvc.goPower,
  solarChargerDiv: ({ HomeCtrl }) => HomeCtrl.isSolarChargerDiv(),
}
const allWidgets = Object.keys(needs) as HomeWidget[]

/** Which widgets the home screen has, and where. */
export const homeScreen = {
  /** Makes the widgets of what the coach has got since; those that are there keep their place. */
  populateHomeScreen(this: BackendSvc): void {
    for (const widget of allWidgets) makeIfNeeded(this, widget)
    // The climate may be known only later.
    this.climateRetry.after(15_000, () => makeIfNeeded(this, 'hvacDiv'))
    layCustomHome(this)
  },

  /** Puts a new widget below the others. */
  populateHome(this: BackendSvc, widget: HomeWidget): void {
    if (!this.drawnWidgets.has(widget)) return
    const layout = this.contentAreaObj
    layout.divViews++
    layout[widget] = new HomeDiv(layout.divViews, widget)
    layout.activeViews = layout.divViews
    layCustomHome(this)
  },

  /** Ends the customizing without saving it: the widgets stand again as after a start of the panel. */
  leaveCustomHome(this: BackendSvc): void {
    this.customizeHome = false
    const widgets = allWidgets.map(name => this.contentAreaObj[name]).filter(isWidget)
    for (const [i, widget] of widgets.entries()) Object.assign(widget, { present: true, checked: true, order: i + 1 })
    layCustomHome(this)
  },

  hasJacks(this: BackendSvc): boolean {
    return showsCircuits(this.services, 'jackLevelExtend', 'jackLevelRetract')
  },

  hasShadePair(this: BackendSvc): boolean {
    const { RootState } = this.services
    return showsCircuits(this.services, 'shadeUp', 'shadeDown') && Boolean(RootState.circuits.shadeControl?.name)
  },

  hasBedLift(this: BackendSvc): boolean {
    const { disableOptions } = this.services.dgnSvc
    return showsCircuits(this.services, 'bedLiftRaise', 'bedLiftLower') && disableOptions.bedLift?.state !== false
  },
}

/** Whether the coach has now what a widget is about. */
export function isNeeded(services: Services, widget: HomeWidget): boolean {
  return Boolean(needs[widget](services))
}

function makeIfNeeded(service: BackendSvc, widget: HomeWidget): void {
  const { contentAreaObj, services } = service
  if (!contentAreaObj[widget].refName && isNeeded(services, widget)) service.populateHome(widget)
}

/** Puts the widgets where the owner wants them, unless he is busy with that. One that the stored layout lacks keeps its place. */
function layCustomHome({ contentAreaObj, customizeHome, services }: BackendSvc): void {
  if (customizeHome) return
  const stored = storedJson(services.platform.storage, 'customHome', Array.isArray) ?? []
  const widgets = widgetsOf(contentAreaObj)
  for (const { refName, present, checked, order } of stored.filter(isWidget)) {
    const widget = widgets.find(widget => widget.refName === refName)
    if (widget) Object.assign(widget, { present, checked, order })
  }
}

function showsCircuits({ dgnSvc }: Services, ...refNames: string[]): boolean {
  return refNames.every(refName => dgnSvc.checkCircuit(refName))
}

/** The widgets that were made, in the order of the layout's record. */
export function widgetsOf(layout: HomeLayout): HomeDiv[] {
  return Object.values(layout).filter(isWidget)
}

function isWidget(value: unknown): value is HomeDiv {
  return isRecord(value) && typeof value.refName === 'string' && typeof value.order === 'number'
}

function isShown(shade: unknown): boolean {
  return isRecord(shade) && !shade.hide
}

function hasUtilities({ backendSvc, radioSvc }: Services): boolean {
  return backendSvc.hasJacks() || backendSvc.hasShadePair() || backendSvc.hasBedLift() || radioSvc.audio !== undefined
}

function hasPower(services: Services): unknown {
  const { power, fsiChargers } = services.powerSvc
  const { views } = services.backendSvc
  return (
    power.dcPower?.house ||
    views.acSettings ||
    views.dcSettings ||
    views.powerPage ||
    hasGenerator(services) ||
    fsiChargers.length > 0
  )
}

/** Whether there is a generator, or what starts one by itself. */
export function hasGenerator({ RootState, powerSvc: { power } }: Services): unknown {
  return RootState.forceGenerator || RootState.hasGenerator || power.hasAgs || power.acPower?.ags?.agsExists
}
