import type { Slide } from '../../../classes/Slide/Slide'
import type { Circuit } from '../../../common/circuit'
import { fieldOf, isYes } from '../../../common/records'
import type { ScreenName } from '../../core/navSvc'
import { addOperations, type Joined, serviceWith } from '../../core/Service'
import { type AwningTouch, drive } from './drive'
import type { ExteriorPage } from './exteriorSvc'
import type { WarningMessageEntry } from './interlocks'
import { keyStates } from './keyStates'
import type { SlideLock } from './Machinery'
import { ModuleHold } from './ModuleHold'

const operations = [drive, keyStates] as const

export interface ExteriorCtrl extends Joined<typeof operations> {}

/** The oldest firmware of the main controller that repeats frames by itself. */
export const MODULE_HOLD_FIRMWARE = 1.1
/** In ms: for so long after the last touch the owner's word counts that the bed is up. */
const BED_IS_UP = 10_000

class CoachState {
  /** The owner has said that the bed is up. */
  bypass = false
  /** The question about the bed is open. */
  bedLiftWarning = false
  /** The locked circuit whose text is on view, and whether it is. */
  currentSlide: Circuit | undefined
  showSlideLockoutMessage = false
  /** The last touches on keys of awnings, by refName. */
  readonly awningTouches = new Map<string, AwningTouch>()
}

/** The screens of slides, awnings, lifts and machines. */
export class ExteriorCtrl extends serviceWith(CoachState) {
  readonly moduleHold = new ModuleHold(this.services)
  readonly bedTimer = this.services.coachTimers.create()
  /** The screen on which a text had to be acknowledged. */
  askedOn: ScreenName = 'exterior'

  /** Machinery is moved only by somebody who sees it. */
  get isAway(): boolean {
    const { RootState, SocketSvc } = this.services
    return SocketSvc.activeSocket() === 'remote' && RootState.moduleType === 'vardane'
  }

  get isIgnitionOn(): boolean {
    const { RootState, backendSvc } = this.services
    return backendSvc.ignitionSwitchStatus || RootState.ignitionSwitchStatus
  }

  // The page

  /** The pages that the coach has machinery for, with their names. */
  get pages(): [page: ExteriorPage, name: string][] {
    const { RootState, dgnSvc, exteriorSvc } = this.services
    const { hasAwnings, hasLifts, hasSlides } = exteriorSvc
    const pages: [page: ExteriorPage, name: string, isThere: boolean][] = [
      ['slide', 'Slides', hasSlides],
      ['awning', 'Awnings', hasAwnings],
      ['lifts', 'Lifts', hasLifts],
      ['machine', dgnSvc.machineName, RootState.hasMachine && dgnSvc.machinesNotEmpty],
    ]
    return pages.flatMap(([page, name, isThere]) => (isThere ? [[page, name]] : []))
  }

  /** The one on view: that which was opened last, if the coach has it. Lifts may have a screen of their own. */
  get page(): ExteriorPage {
    const { exteriorSvc, navSvc } = this.services
    if (navSvc.currentScreen === 'lifts') return 'lifts'
    const pages = this.pages.map(([page]) => page)
    return pages.find(page => page === exteriorSvc.exteriorPage) ?? pages[0] ?? 'slide'
  }

  openPage(page: ExteriorPage): void {
    const { RootState, exteriorSvc, navSvc } = this.services
    exteriorSvc.setExteriorPage(page)
    exteriorSvc.setEnhancedSlideSafetyPage()
    // Opened anew, the screen would ask for another acknowledgement.
    if (navSvc.currentScreen !== 'exterior') RootState.changeScreen('exterior', 'footer')
  }

  getPageTitle(): string {
    const { pages } = this
    return pages.length === 1 ? pages[0][1] : 'Coach Controls'
  }

  displaySubNav(): boolean {
    return this.pages.length > 1
  }

  /** Whether machinery may move, and its page is on view. */
  conditionMet(entry: WarningMessageEntry | undefined, page: string): boolean {
    return this.page === page && this.services.exteriorSvc.conditionMet(entry)
  }

  /** Back to where the owner was asked. */
  acknowledge(): void {
    const { RootState, exteriorSvc } = this.services
    exteriorSvc.setAcknowledgement()
    RootState.changeScreen(this.askedOn, 'footer')
  }

  // The bed that must be up before what is under it moves

  bedLift(): void {
    this.bedLiftWarning = true
  }

  bedLiftNo(): void {
    this.bedLiftWarning = false
  }

  bedLiftYes(): void {
    this.bedLiftWarning = false
    this.bypass = true
    this.keepBedUp()
  }

  /** What the owner has said counts on: the bed doesn't move while what is under it does. */
  keepBedUp(): void {
    if (this.bypass) this.bedTimer.after(BED_IS_UP, () => this.forgetBed())
  }

  forgetBed(): void {
    this.bypass = false
    this.bedTimer.stop()
  }

  /** Has a bed with a drive of its own go up, or begin anew after two minutes. */
  driveBed(action: 'press' | 'reset'): void {
    const { backendSvc, dgnSvc } = this.services
    const isLocked = () => (backendSvc.bedLiftStatus === 'resetLift') !== (action === 'reset')
    this.drive({ drives: { pressRelease: dgnSvc.bedSlide?.[action] }, kind: 'slide', isLocked }, 'pressRelease')
  }

  // Locks

  /** Whether a lock of slides is closed, where anything tells. */
  slideLockStatus(lock: SlideLock): boolean | undefined {
    const status = this.#tells(lock, 'Status')
    const indicator = this.#tells(lock, 'Indicator')
    if (!status) return undefined
    if (indicator) return isState(indicator.lock, indicator.state)
    return typeof status.state === 'boolean' ? status.state : undefined
  }

  /** The closed lock that governs a circuit, if any: its indicator lists what it governs. */
  genericLockStatus(circuit: string): SlideLock | undefined {
    return Object.values(this.services.dgnSvc.slideLocks).find(lock => {
      const indicator = this.#tells(lock, 'Indicator')
      const governed = indicator ? [fieldOf(indicator, 'target')].flat() : []
      return governed.includes(circuit) && this.slideLockStatus(lock) === true
    })
  }

  /** What tells of a lock is named after one of its keys. */
  #tells({ lock, unlock }: SlideLock, what: 'Status' | 'Indicator'): Circuit | undefined {
    const { circuits } = this.services.RootState
    return circuits[lock + what] ?? circuits[unlock + what]
  }

  /** Explains why a key is locked. */
  processSlideLockout(buttonOrName: Circuit | string): void {
    const refName = typeof buttonOrName === 'string' ? buttonOrName : buttonOrName.refName
    this.currentSlide = this.services.RootState.circuits[refName]
    this.showSlideLockoutMessage = this.currentSlide !== undefined
  }

  /** That explanation: the maker's own, or the reason. */
  get lockoutText(): string {
    const { RootState, exteriorSvc } = this.services
    const { lockOutMessage, refName } = this.currentSlide ?? { refName: '' }
    const { manufacturer } = RootState.coach
    const ofMaker = exteriorSvc.getSlideObj(manufacturer, 'lockOutMessage', String(lockOutMessage))
    return ofMaker ?? this.lockReason(refName)
  }

  slideLockoutMessage(): void {
    this.showSlideLockoutMessage = false
    this.currentSlide = undefined
  }

  disableLocks(): void {
    const { currentSlide } = this
    this.slideLockoutMessage()
    if (currentSlide)
      this.drive({ drives: currentSlide.refName, actions: { press: 'disableLock' }, does: 'switches' }, 'press')
  }

  /** Unlocks an output that only the key of its awning can unlock. */
  unlockAwning(refName: string): void {
    const isLocked = () => this.keyState(refName) !== 'unlock'
    this.drive({ drives: refName, actions: { press: 'unlock' }, does: 'switches', kind: 'awning', isLocked }, 'press')
  }

  /** Locks or unlocks the awnings. */
  awningLockControl(refName: string): void {
    const pressRelease = this.services.RootState.circuits[refName]?.state ? 'enable' : 'disable'
    this.drive({ drives: refName, actions: { pressRelease } }, 'pressRelease')
  }

  // Slides whose frames the module repeats

  /** Whether the module can move all slides that count on it. */
  validFWForBLESlides(): boolean {
    const { bleSocketSvc, dgnSvc } = this.services
    return (
      !bleSocketSvc.fwIsOutOfDate || !dgnSvc.slides.some(slide => buttonsOf(slide).some(button => button?.bleInterval))
    )
  }

  /** Whether a slide counts on a newer main controller than the coach has. */
  moduleIntervalStmVersionCheck(slide: Slide): boolean {
    const version = Number.parseFloat(this.services.RootState.stmVersion ?? '')
    return version < MODULE_HOLD_FIRMWARE && buttonsOf(slide).some(button => button?.bleInterval)
  }

  /** Whether any does. */
  get updateStmFirmware(): boolean {
    return this.services.dgnSvc.slides.some(slide => this.moduleIntervalStmVersionCheck(slide))
  }

  /** Opens the page of the slides that move only after a countdown: first its warning, then its keys. */
  setEnhancedSlideSafetyPage(page?: string | false): void {
    const { bleSocketSvc, exteriorSvc } = this.services
    if (page && !this.validFWForBLESlides()) bleSocketSvc.fwOutOfDateWarning = true
    else exteriorSvc.setEnhancedSlideSafetyPage(page)
  }
}

addOperations(ExteriorCtrl, operations)

/** Whether a circuit has the state that a configuration names: it may have written 1 or "true" for on. */
function isState(named: unknown, state: unknown): boolean {
  return named === state || (named != null && typeof state === 'boolean' && isYes(named) === state)
}

function buttonsOf({ buttons, refName }: Slide): (Circuit | undefined)[] {
  return [buttons[`${refName}Extend`], buttons[`${refName}Retract`]]
}
