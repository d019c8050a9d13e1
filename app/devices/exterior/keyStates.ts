import type { Circuit } from '../../../common/circuit'
import { isRecord, isYes } from '../../../common/records'
import type { ExteriorCtrl } from './exteriorCtrl'
import type { WarningMessageEntry } from './interlocks'
import { bedLiftOf, isStop, type Machine, machineOf } from './Machinery'
import type { MachineryKind } from './operationMessages'

/**
 * How a key stands on its page: it can be used ("free"), or this stands in its place.
 *
 * A lock, nothing at all, or a key that unlocks it. Where a bed is in the way, it must be raised or its slide be opened
 * first, the owner is asked whether it is up ("askForBed"), or the bed has a drive of its own ("driveBed").
 */
export type KeyState = 'free' | 'locked' | 'empty' | 'unlock' | 'raiseBed' | 'openSlide' | 'askForBed' | 'driveBed'

/** How the key of a circuit stands; nothing for a circuit that moves no machinery of the kind. */
type Reader = (ctrl: ExteriorCtrl, button: Circuit, refName: string) => KeyState | undefined

const readers: Record<MachineryKind, Reader> = {
  slide: slideState,
  machine: machineState,
  awning: awningState,
  lift: (...key) => liftState(...key) ?? bedLiftState(...key),
}

/**
 * How the key of a slide, awning, machine or lift stands, by the circuit that it drives.
 *
 * Its page draws it by this, and every step of a touch is asked by this: a key that looks locked moves nothing, and one that
 * is locked while it moves something stops it.
 */
export const keyStates = {
  keyState(this: ExteriorCtrl, refName: string): KeyState {
    const { RootState, dgnSvc } = this.services
    if (!RootState.circuits[refName]) return 'empty'
    // Whatever stops something is never in the way.
    if (isStop(dgnSvc.machines, refName)) return 'free'
    // What is of no kind has no interlock, and so may not move.
    return stateOf(this, refName) ?? 'locked'
  },

  /** Whether a circuit moves machinery and may not do so now. Another page than that of its kind may have a key for it. */
  isLockedMachinery(this: ExteriorCtrl, refName: string): boolean {
    const state = stateOf(this, refName)
    return state !== undefined && !isStop(this.services.dgnSvc.machines, refName) && (this.isAway || state !== 'free')
  },

  /** Why a slide or machine is locked, for the owner. */
  lockReason(this: ExteriorCtrl, refName: string): string {
    const { RootState, dgnSvc, exteriorSvc } = this.services
    const machine = machineOf(dgnSvc.machines, refName)
    const interlock = machine ? interlockOf(this, refName, machine) : exteriorSvc.slideObj
    if (interlock && !exteriorSvc.conditionMet(interlock)) {
      return exteriorSvc.interlockText(interlock, machine ? 'machine' : 'slide')
    }
    const slide = dgnSvc.slides.find(({ buttons }) => buttons[refName])
    const lock = slide && this.genericLockStatus(`${slide.refName}Extend`)
    if (lock) return `Locked by ${(lock.name ?? 'Slide').trim()} Lock`
    if (RootState.circuits[refName]?.circuitLocked) return 'Locked by the coach'
    return this.keyState(refName) === 'locked' ? 'Locked by Bed Lift' : 'It can be used again.'
  },
}

function stateOf(ctrl: ExteriorCtrl, refName: string): KeyState | undefined {
  const button = ctrl.services.RootState.circuits[refName]
  const states = Object.values(readers).flatMap(read => (button && read(ctrl, button, refName)) ?? [])
  return states.find(state => state !== 'free') ?? states[0]
}

function slideState(ctrl: ExteriorCtrl, button: Circuit, refName: string): KeyState | undefined {
  const { dgnSvc, exteriorSvc } = ctrl.services
  const slide = dgnSvc.slides.find(({ buttons }) => buttons[refName])
  if (!slide) return undefined
  const retracts = refName === `${slide.refName}Retract`
  const isMet = exteriorSvc.conditionMet(exteriorSvc.slideObj)
  // A lock of the whole slide names this button.
  const hasLock = ctrl.genericLockStatus(`${slide.refName}Extend`) !== undefined
  const isLockable = isYes(button.lockOut) || isYes(button.parkBrakeDependant)
  const bed = retracts ? bedInTheWay(ctrl, button.bedLift) : undefined
  if (bed === 'askForBed') return bed
  if (button.circuitLocked || (isLockable && (!isMet || hasLock))) return 'locked'
  if (retracts) return isNo(button.dmBedRaisedStatus) ? 'raiseBed' : (bed ?? 'free')
  return hasLock ? 'empty' : 'free'
}

function machineState(ctrl: ExteriorCtrl, button: Circuit, refName: string): KeyState | undefined {
  const { dgnSvc, exteriorSvc } = ctrl.services
  const machine = machineOf(dgnSvc.machines, refName)
  if (!machine) return undefined
  const retracts = refName === machine.ret
  const isLockable = isYes(machine.parkBrakeDependent) || isYes(button.lockOut)
  const isMet = exteriorSvc.conditionMet(interlockOf(ctrl, refName, machine))
  if (button.circuitLocked || (!isMet && (isLockable || retracts))) return 'locked'
  if (!retracts) return 'free'
  if (isNo(machine.dmBedRaisedStatus)) return 'raiseBed'
  // The bed over the slide may be up, which says nothing of this one.
  if (!isRecord(machine.bedLift) && isYes(machine.bedLift) && !ctrl.bypass) return 'askForBed'
  return bedInTheWay(ctrl, machine.bedLift) ?? 'free'
}

/** That of the slides governs what extends a machine, unless its button asks for that of the machines. */
function interlockOf({ services }: ExteriorCtrl, refName: string, { ret }: Machine): WarningMessageEntry | undefined {
  const { RootState, exteriorSvc } = services
  return refName === ret || RootState.circuits[refName]?.machineObj ? exteriorSvc.machineObj : exteriorSvc.slideObj
}

/** What retracts under a bed may only do so when that is up. Nothing may tell that but the owner. */
function bedInTheWay({ bypass, services }: ExteriorCtrl, bedLift: unknown): KeyState | undefined {
  const { backendSvc, dgnSvc } = services
  const { bedLiftStatus } = backendSvc
  if (!bedLift || bypass || bedLiftStatus === 'hideButton') return undefined
  if (!isRecord(bedLift) || !bedLift.isBedLift) return 'askForBed'
  const canDrive = bedLiftStatus === 'showButton' || bedLiftStatus === 'bedMoving'
  return canDrive && dgnSvc.bedSlide ? 'driveBed' : 'locked'
}

/** An awning may be out in a wind: of three buttons, the one that retracts it stays unless its lock is asked for. */
function awningState(ctrl: ExteriorCtrl, button: Circuit, refName: string): KeyState | undefined {
  const { dgnSvc, exteriorSvc, RootState } = ctrl.services
  const awning = dgnSvc.awnings.find(({ buttons }) => buttons[refName])
  if (!awning) return undefined
  const { buttonCount, buttons } = awning
  const isMet = exteriorSvc.conditionMet(exteriorSvc.awningObj)
  const hasLock = isYes(button.lockOut)
  const is = (direction: string) => refName === awning.refName + direction
  if (is('Ext') && ctrl.isIgnitionOn && !RootState.circuits.ignitionOverride) return 'locked'
  // With four buttons, a locked output counts only while the condition fails: it may unlock by itself.
  if (buttonCount === 4 && (is('Ext') || is('Ret')) && button.circuitLocked && !hasLock && !isMet) {
    return is('Ext') && button.unlock ? 'unlock' : 'locked'
  }
  if (is('Ret') && buttonCount === 3) {
    const extend = buttons[`${awning.refName}Ext`]
    return isYes(extend?.lockOut) && !isMet && isYes(button.lockThreeButtonRet) ? 'locked' : 'free'
  }
  if (is('Toggle') && buttonCount > 1) return hasLock ? 'empty' : 'free'
  const isLockable = hasLock && (is('Ext') || is('Ret') || is('Toggle'))
  return isLockable && !isMet ? 'locked' : 'free'
}

/** The keys on the home screen, whose circuits need not have the type of a lift. */
const bedOfHome = ['bedLiftRaise', 'bedLiftLower']

/** A lift that has no key, since its refName tells no direction, may go up with its television. */
function liftState(ctrl: ExteriorCtrl, { lockOut, lockStatus, type }: Circuit, refName: string): KeyState | undefined {
  const { RootState, dgnSvc, exteriorSvc } = ctrl.services
  const keys = Object.values(dgnSvc.lifts).flatMap(({ directions }) => Object.values(directions))
  if (![type].flat().includes('lift') && ![...keys, ...bedOfHome].includes(refName)) return undefined
  if (ctrl.isIgnitionOn && refName.includes('Ext')) return 'locked'
  if (!isYes(lockOut)) return 'free'
  if (!exteriorSvc.conditionMet(exteriorSvc.liftObj)) return 'locked'
  return lockStatus && !RootState.circuits[lockStatus]?.state ? 'empty' : 'free'
}

/** The bed comes down into its slide. */
function bedLiftState({ services }: ExteriorCtrl, { circuitLocked }: Circuit, refName: string): KeyState | undefined {
  const bed = bedLiftOf(services.dgnSvc.bedLift, refName)
  if (!bed) return undefined
  if (circuitLocked) return 'locked'
  return refName === bed.down && isNo(bed.dmBedSlideExtendStatus) ? 'openSlide' : 'free'
}

/** Whether a status says no. Without one, nothing is in the way. */
const isNo = (status: unknown) => status != null && !isYes(status)
