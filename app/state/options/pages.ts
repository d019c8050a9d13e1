import type { CvCircuit } from '../../../common/circuit'
import { fieldOf } from '../../../common/records'
import { without } from '../../config/refNames'
import type { ExteriorPage } from '../../devices/exterior/exteriorSvc'
import type { Services } from '../../services'
import { noteState } from '../conditions'
import { writeField } from '../fields'
import { countMachines } from './machinery'

/** A variable that says whether the coach has a screen, or machinery of a kind. */
interface PageOption extends CvCircuit {
  pages?: string | string[]
  /** Everything but the pages takes it the other way round. */
  useOpposite?: boolean
  /** It shows pages and never hides them. */
  enableOnly?: boolean
  /** With `enableOnly`: a circuit, one of its fields, and the value that this one gets. */
  target?: [refName: string, field: string, value: unknown]
}

/** What is no screen of its own, and the flag that says whether the coach has it. */
const flags = new Map<string, (services: Services) => [owner: object, flag: string]>([
  ['slide', ({ exteriorSvc }) => [exteriorSvc, 'hasSlides']],
  ['machine', ({ RootState }) => [RootState, 'hasMachine']],
  ['lift', ({ exteriorSvc }) => [exteriorSvc, 'hasLifts']],
  ['awning', ({ exteriorSvc }) => [exteriorSvc, 'hasAwnings']],
  ['tanks', ({ tankSvc }) => [tankSvc, 'tanksExist']],
])

export function processPageOpts(services: Services, option: PageOption, shown: boolean): void {
  const { refName, useOpposite = false, enableOnly } = option
  const pages = [option.pages ?? []].flat().map(String)
  const state = shown !== useOpposite
  noteState(services, option, state, pages)
  if (enableOnly) {
    if (state) enable(services, option, pages)
    return
  }
  if (/machine/i.test(refName) || pages.includes('leveling')) countMachines(services)
  const circuit = services.RootState.circuits[refName]
  if (circuit) circuit.state = state
  if (!option.pages) console.error('Pages not defined')
  for (const page of pages) showPage(services, page, shown)
}

function enable({ RootState, backendSvc }: Services, { target }: PageOption, pages: string[]): void {
  const added = pages.filter(page => backendSvc.views[page] !== true)
  for (const page of added) writeField(backendSvc.views, page, true)
  if (added.length > 0) backendSvc.populateHomeScreen()
  const [refName = '', field = '', value] = target ?? []
  const circuit = RootState.circuits[refName]
  if (circuit && fieldOf(circuit, field)) writeField(circuit, field, value)
}

function showPage(services: Services, page: string, shown: boolean): void {
  const { backendSvc, dgnSvc, hvacSvc, seatingSvc } = services
  const flag = flags.get(page)
  if (Object.hasOwn(backendSvc.views, page)) {
    showScreen(services, page, shown)
  } else if (flag) {
    const [owner, name] = flag(services)
    setFlag(services, owner, name, shown)
    leaveMissingPage(services)
  } else if (/seat/i.test(page)) {
    seatingSvc.availablePage(without(page.toLowerCase(), 'seat'), shown)
  } else if (page === 'hvac') {
    setFlag(services, hvacSvc, 'singleZone', dgnSvc.singleZone(hvacSvc.hvacButtons))
  }
}

export function showScreen(services: Services, screen: string, shown: boolean): void {
  setFlag(services, services.backendSvc.views, screen, shown)
}

/** With another flag the footer has other icons, and the home screen may have one more box. */
function setFlag({ RootState, backendSvc }: Services, owner: object, name: string, value: unknown): void {
  const flags = owner as Record<string, unknown>
  if (flags[name] === value) return
  flags[name] = value
  RootState.recalculateNav()
  backendSvc.populateHomeScreen()
}

/** The pages of the exterior screen that take the place of another one, the first choice first. */
const substitutes: ExteriorPage[] = ['awning', 'slide', 'machine']

/** The exterior screen goes on to a page that the coach has. */
function leaveMissingPage({ exteriorCtrl, exteriorSvc }: Services): void {
  const pages = exteriorCtrl.pages.map(([page]) => page)
  if (pages.length === 0 || pages.includes(exteriorSvc.exteriorPage)) return
  exteriorSvc.setExteriorPage(substitutes.find(page => pages.includes(page)) ?? pages[0])
}
