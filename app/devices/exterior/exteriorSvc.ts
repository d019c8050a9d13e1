import type { ValidSystem } from '../../../classes/Slide/ValidSystem'
import type { CanData } from '../../../common/can'
import type { Circuit, ConfigRecord } from '../../../common/circuit'
import { Service } from '../../core/Service'

/** Slides, awnings, lifts and other machinery. So far it keeps only which of their pages is on view. */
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
  /** What must hold before each kind of machinery may move. */
  slideObj: ConfigRecord | undefined
  machineObj: ConfigRecord | undefined
  awningObj: ConfigRecord | undefined
  liftObj: ConfigRecord | undefined
  /** The configuration has warning texts of its own. */
  hasConfigWarningMessages = false
  /** Which operator warning it chooses; "disable" for none. */
  userMessageSelection: string | null = null
  customPopupWarning: string | undefined

  /** What is faulty, by refName, to the circuit that tells of the fault. */
  exteriorSlideFaults: Record<string, Circuit> = {}
  exteriorAwningFaults: Record<string, Circuit> = {}
  exteriorLiftFaults: Record<string, Circuit> = {}
  /** The slide rooms with inflatable seals. */
  validSystem: ValidSystem | undefined

  /** A lock-out text for the coach's maker. */
  getSlideObj(_manufacturer: string | undefined, _section: string, _key: string): unknown {
    return undefined
  }
  getMachineObj(_manufacturer: string | undefined, _section: string, _key: string): unknown {
    return undefined
  }
  /** Chooses the warnings and messages for the coach's maker. */
  messageManager(): void {}

  /** Take what one of the module's own outputs does with an awning, a slide or a machine. */
  P8AwningStatus(_circuit: Circuit, _data: CanData, _extends: boolean, _retracts: boolean): void {}
  P8SlideStatus(_circuit: Circuit, _data: CanData, _extends: boolean, _retracts: boolean): void {}
  P8MachineStatus(_circuit: Circuit, _data: CanData, _extends: boolean, _retracts: boolean): void {}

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
