import type { ValidSystem } from '../../../classes/Slide/ValidSystem'
import type { Circuit } from '../../../common/circuit'
import { registry } from '../../../common/records'
import { addOperations, type Joined, serviceWith } from '../../core/Service'
import { exteriorStatuses } from './exteriorStatuses'
import { interlocks, type WarningMessageEntry } from './interlocks'
import { type MachineryKind, operationMessages } from './operationMessages'

const operations = [exteriorStatuses, interlocks, operationMessages] as const

export interface ExteriorSvc extends Joined<typeof operations> {}

const REMOTE_WARNING =
  'You are using a remote connection <br>(WiFi or cellular data).</br> To operate the slides, awnings, or lifts you must be connected locally.'

/** In ms: the page is on view before the awnings are asked where they are. */
const BEFORE_ASKING = 500

/** The pages of the exterior screen: each kind of machinery has one. */
export type ExteriorPage = Exclude<MachineryKind, 'lift'> | 'lifts'

class CoachState {
  hasSlides = false
  hasAwnings = false
  hasLifts = false
  /** Where the owner is on the way to a slide that moves only after a countdown: "warning" or "control". */
  enhancedSlideSafetyPage: string | false = false

  /** What must hold before machinery of each kind may move, and the line that says so. */
  slideObj: WarningMessageEntry | undefined
  machineObj: WarningMessageEntry | undefined
  awningObj: WarningMessageEntry | undefined
  liftObj: WarningMessageEntry | undefined
  slideMessage = ''
  machineMessage = ''
  awningMessage = ''
  liftMessage = ''
  /** The text while the plug of a truck locks the controls. */
  truckPlugMessage: string | undefined
  /** The configuration has such entries. */
  hasConfigWarningMessages = false
  /** Which operator warning the configuration chooses; "disable" for none. */
  userMessageSelection: string | null = null
  customPopupWarning: string | undefined
  /** The operator warning, and the one for whoever is away from the coach. */
  userWarningMessage = ''
  remoteOperatorWarningMessage = REMOTE_WARNING

  /** Kind of machinery to the text that the owner acknowledges before it moves. */
  acknowledgementMessages: Record<string, string> | undefined
  /** It is still due. One acknowledgement counts for all kinds, until the owner leaves the page. */
  acknowledgementPending = true
  /** The text that is on view. */
  currentAcknowledgementMessage = ''

  /** Slide, awning or lift to the circuit that tells of its fault. */
  exteriorSlideFaults = registry<Circuit>()
  exteriorAwningFaults = registry<Circuit>()
  exteriorLiftFaults = registry<Circuit>()
  /** Which way an awning hangs. */
  awningTiltClosed = false
  awningTiltLeft = false
  awningTiltRight = false
  /** The slide rooms with inflatable seals. */
  validSystem: ValidSystem | undefined
}

/** Slides, awnings, lifts and other machinery: which there are, what they wait for, and what they report. */
export class ExteriorSvc extends serviceWith(CoachState) {
  /** The texts of the app's own file, once they are there. */
  messages: unknown
  /** The one that was opened last. */
  exteriorPage: ExteriorPage = 'slide'

  setExteriorPage(page: ExteriorPage): void {
    const { SocketSvc, coachTimers } = this.services
    this.exteriorPage = page
    if (page === 'awning') coachTimers.after(BEFORE_ASKING, () => SocketSvc.requestCurrentStateByDgn('0x1FEF3'))
  }

  setEnhancedSlideSafetyPage(page: string | false = false): void {
    this.enhancedSlideSafetyPage = page
  }

  setAcknowledgement(): void {
    this.acknowledgementPending = false
  }

  clearAcknowledgements(): void {
    this.acknowledgementPending = true
  }
}

addOperations(ExteriorSvc, operations)
