import type { CanData } from '../../common/can'
import type { Condition, CvCircuit } from '../../common/circuit'
import { without } from '../config/refNames'
import type { BackendSvc } from './backendSvc'

/** What a report of a variable says. */
interface Report {
  data: CanData
  /** The variable is on. */
  state: boolean
  /** It was reported off; its own rules cannot change that. */
  hide: boolean
}

type Handler = (service: BackendSvc, variable: CvCircuit, report: Report) => void

const handOverToPower: Handler = ({ services }, variable, { data }) => services.powerSvc.processCV(variable, data)

/** Who applies a variable, by its type in lower case. The variables of any other type, "locked" among them, do nothing. */
const handlers = new Map<string, Handler>([
  ['opts', (service, variable, { data, state, hide }) => service.processOpts(variable, state, data, hide)],
  ['optsbitwise', (service, variable, { data }) => service.processBitwiseOpt(variable, data)],
  ['optsacfans', chooseFanSpeeds],
  ['optsname', (service, variable, { data }) => service.proccessName(variable, data)],
  ['optscount', (service, variable, { data }) => service.processCount(variable, data)],
  ['optspage', (service, variable, { state }) => service.processPageOpts(variable, state)],
  ['optspower', handOverToPower],
  ['power', handOverToPower],
  ['optsaltags', ({ services }, variable, { state }) => services.powerSvc.processAltAgs(variable, state)],
  ['parkbrakecv', setParkBrake],
  ['timer', setTimer],
  ['status', (service, variable, { data }) => service.secondaryStateSet(variable, data)],
  ['hvacbuttons', ({ services }, variable, { data }) => services.hvacSvc.processCV(variable, data)],
])

/** The configuration variables that say what the coach has, and which variant of it. */
export const variables = {
  /** Applies a report of a variable, after what it locks, its own rules and what it overrides. */
  processCV(this: BackendSvc, variable: CvCircuit, data: CanData): void {
    const { RootState, dgnSvc } = this.services
    const { refName, type, opposite = false, oppositeCondition, override } = variable
    const value = data[2]
    let state = (value !== 0) !== opposite
    variable.currentCan = data
    if (this.holds(variable, oppositeCondition)) state = !state
    const hide = !state
    this.lockVariable(variable, state)
    RootState.backendOptions[refName] = value
    variable.currentState = state
    dgnSvc.circuitStateConditional(variable)
    state = Boolean(variable.currentState)
    if (override) this.runOnce('overrideCircuits', () => this.overrideCircuits(variable, state))
    handlers.get(String(type).toLowerCase())?.(this, variable, { data, state, hide })
  },

  /** Whether a condition of a variable holds. One that cannot be evaluated does not, and is logged. */
  holds(this: BackendSvc, { refName }: CvCircuit, condition: Condition | undefined): boolean {
    const { dgnSvc } = this.services
    try {
      return Boolean(dgnSvc.eval(condition))
    } catch (error) {
      dgnSvc.throwError(`${refName}: ${error}`)
      return false
    }
  },

  /** While a variable is on, the one that it locks counts as 0 and hears nothing. */
  lockVariable(this: BackendSvc, { lockCV = '' }: CvCircuit, state: boolean): void {
    const locked: CvCircuit | undefined = this.services.RootState.circuits[lockCV]
    if (!locked) return
    if (state && locked.type !== 'locked') {
      this.lockedCV.set(lockCV, locked.type)
      this.processCV(locked, [255, 0, 0, 0, 0, 0, 0, 0])
      locked.type = 'locked'
    } else if (!state && this.lockedCV.has(lockCV)) {
      if (locked.type === 'locked') locked.type = this.lockedCV.get(lockCV)
      this.lockedCV.delete(lockCV)
    }
  },
}

function chooseFanSpeeds({ services }: BackendSvc, { room, options }: CvCircuit, { data }: Report): void {
  const zone = services.hvacSvc.Hvac[room ?? '']
  if (zone && options) zone.compressorFanSpeeds = options[data[2]]
}

function setParkBrake(service: BackendSvc, { parkBrakeStatus }: CvCircuit, { data }: Report): void {
  if (!parkBrakeStatus) return
  const value = parkBrakeStatus[data[2]]
  service.setParkBrake(value)
  service.services.RootState.parkBrakeStatus = value
}

/** "galleyFanTimer" is the timer of "galleyFan". */
function setTimer({ services }: BackendSvc, variable: CvCircuit, { data }: Report): void {
  const timed = services.RootState.circuits[without(variable.refName, 'Timer')]
  for (const circuit of [variable, timed]) if (circuit) circuit.timer = data[2]
}
