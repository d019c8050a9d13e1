import type { ValidSystem } from '../../../classes/Slide/ValidSystem'
import type { Circuit, ConfigRecord } from '../../../common/circuit'
import { registry } from '../../../common/records'
import { Service } from '../../core/Service'

/** Slides, awnings, lifts and other machinery. So far it keeps only their configuration and the page on view. */
export class ExteriorSvc extends Service {
  hasSlides = false
  hasAwnings = false
  hasLifts = false
  /** "slide", "awning", "machine" ... */
  exteriorPage = 'slide'
  enhancedSlideSafetyPage: string | false = false
  acknowledgementPending = true
  /** Kind of machinery to the text that the owner acknowledges before it moves. */
  acknowledgementMessages: Record<string, string> | undefined
  /** What must hold before a slide may move. */
  slideObj: ConfigRecord | undefined
  /** What must hold before a machine may move. */
  machineObj: ConfigRecord | undefined
  /** What must hold before an awning may move. */
  awningObj: ConfigRecord | undefined
  /** What must hold before a lift may move. */
  liftObj: ConfigRecord | undefined
  /** What the owner is told of `slideObj`, as for machines and awnings. */
  slideMessage = ''
  machineMessage = ''
  awningMessage = ''
  /** The awning is closed. */
  awningTiltClosed = false
  /** The awning hangs to the left. */
  awningTiltLeft = false
  /** The awning hangs to the right. */
  awningTiltRight = false
  /** The configuration has warning texts of its own. */
  hasConfigWarningMessages = false
  /** Which operator warning the configuration chooses; "disable" for none. */
  userMessageSelection: string | null = null
  customPopupWarning: string | undefined

  /** Slide to the circuit that tells of its fault. */
  exteriorSlideFaults: Record<string, Circuit> = {}
  /** Awning to the circuit that tells of its fault. */
  exteriorAwningFaults: Record<string, Circuit> = {}
  /** Lift to the circuit that tells of its fault. */
  exteriorLiftFaults: Record<string, Circuit> = {}
  /** The slide rooms with inflatable seals. */
  validSystem: ValidSystem | undefined

  override forgetCoach(): void {
    this.hasSlides = false
    this.hasAwnings = false
    this.hasLifts = false
    this.slideObj = undefined
    this.machineObj = undefined
    this.awningObj = undefined
    this.liftObj = undefined
    this.exteriorSlideFaults = registry()
    this.exteriorAwningFaults = registry()
    this.exteriorLiftFaults = registry()
    this.validSystem = undefined
  }

  // What the maker of the coach says of machinery that may not move. So far no maker is known.

  getSlideObj(_manufacturer: string | undefined, _section: string, _key: string): unknown {
    return undefined
  }
  getMachineObj(_manufacturer: string | undefined, _section: string, _key: string): unknown {
    return undefined
  }
  operationMessage(_key: unknown, _manufacturer: string | undefined, _kind: unknown): string {
    return ''
  }

  /** Whether all that machinery waits for is given. So far nothing is known to be. */
  conditionMet(_warning: ConfigRecord | undefined): boolean {
    return false
  }

  setExteriorPage(page: string): void {
    this.exteriorPage = page
  }

  setEnhancedSlideSafetyPage(page: string | false = false): void {
    this.enhancedSlideSafetyPage = page
  }

  clearAcknowledgements(): void {
    this.acknowledgementPending = true
  }
}
