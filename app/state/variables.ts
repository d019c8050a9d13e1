import type { FanSpeeds } from '../../classes/Hvac/HvacZone'
import type { CanData } from '../../common/can'
import type { CvCircuit } from '../../common/circuit'
import { without } from '../config/refNames'
import type { Services } from '../services'
import type { BackendSvc } from './backendSvc'
import { setParkBrake } from './chassis'
import { holds } from './conditions'
import { secondaryStateSet } from './indicators'
import { processPageOpts } from './options/pages'
import { processOpts } from './options/systems'
import { proccessName, processBitwiseOpt, processCount } from './options/values'
import { overrideCircuits } from './overrides'

/** What a report of a variable says. */
export interface Report {
  data: CanData
  /** The variable is on. */
  state: boolean
  /** It was reported off; its own rules cannot change that. */
  hide: boolean
}

type Handler = (services: Services, variable: CvCircuit, report: Report) => void

const handOverToPower: Handler = ({ powerSvc }, variable, { data }) => powerSvc.processCV(variable, data)

/** Who applies a variable, by its type in lower case. The variables of any other type, "locked" among them, do nothing. */
const handlers = new Map<string, Handler>([
  ['opts', processOpts],
  ['optsbitwise', (services, variable, { data }) => processBitwiseOpt(services, variable, data)],
  ['optsacfans', chooseFanSpeeds],
  ['optsname', (services, variable, { data }) => proccessName(services, variable, data)],
  ['optscount', (services, variable, { data }) => processCount(services, variable, data)],
  ['optspage', (services, variable, { state }) => processPageOpts(services, variable, state)],
  ['optspower', handOverToPower],
  ['power', handOverToPower],
  ['optsaltags', ({ powerSvc }, variable, { state }) => powerSvc.processAltAgs(variable, state)],
  ['parkbrakecv', tellParkBrake],
  ['timer', setTimer],
  ['status', (services, variable, { data }) => secondaryStateSet(services, variable, data)],
  ['hvacbuttons', ({ hvacSvc }, variable, { data }) => hvacSvc.processCV(variable, data)],
])

/** The configuration variables that say what the coach has, and which variant of it. */
export const variables = {
  /** Applies a report of a variable, after what it locks, its own rules and what it overrides. */
  processCV(this: BackendSvc, variable: CvCircuit, data: CanData): void {
    const { services } = this
    const { refName, type, opposite = false, oppositeCondition, override } = variable
    const value = data[2]
    let state = (value !== 0) !== opposite
    variable.currentCan = data
    if (holds(services, refName, oppositeCondition)) state = !state
    const hide = !state
    lockVariable(this, variable, state)
    services.RootState.backendOptions[refName] = value
    variable.currentState = state
    services.evalSvc.circuitStateConditional(variable)
    state = Boolean(variable.currentState)
    if (override) overrideCircuits(this, variable, state)
    handlers.get(String(type).toLowerCase())?.(services, variable, { data, state, hide })
  },
}

/** While a variable is on, the one that it locks counts as 0 and hears nothing. */
function lockVariable(service: BackendSvc, { lockCV = '' }: CvCircuit, state: boolean): void {
  const { lockedCV, services } = service
  const locked: CvCircuit | undefined = services.RootState.circuits[lockCV]
  if (!locked) return
  if (state && locked.type !== 'locked') {
    lockedCV.set(lockCV, locked.type)
    // The park brake stays as it was told last: 0 would mean that it is released.
    if (!/^parkbrakecv$/i.test(String(locked.type))) service.processCV(locked, [255, 0, 0, 0, 0, 0, 0, 0])
    locked.type = 'locked'
  } else if (!state && lockedCV.has(lockCV)) {
    if (locked.type === 'locked') locked.type = lockedCV.get(lockCV)
    lockedCV.delete(lockCV)
  }
}

function chooseFanSpeeds({ hvacSvc }: Services, { room, options }: CvCircuit, { data }: Report): void {
  const zone = hvacSvc.climateZones[room ?? '']
  if (zone && options) zone.compressorFanSpeeds = options[data[2]] as FanSpeeds
}

function tellParkBrake(services: Services, { parkBrakeStatus }: CvCircuit, { data }: Report): void {
  if (parkBrakeStatus) setParkBrake(services, parkBrakeStatus[data[2]])
}

/** "galleyFanTimer" is the timer of "galleyFan". */
function setTimer({ RootState, choices }: Services, variable: CvCircuit, { data }: Report): void {
  const timed = RootState.circuits[without(variable.refName, 'Timer')]
  for (const circuit of [variable, timed]) if (circuit) choices.report(circuit, { timer: data[2] })
}
