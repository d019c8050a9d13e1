import type { Awning } from '../../../classes/Awning/Awning'
import type { ButtonGroup } from '../../../classes/Machinery/ButtonGroup'
import type { Slide } from '../../../classes/Slide/Slide'
import type { Circuit } from '../../../common/circuit'
import { isRecord } from '../../../common/records'
import type { ExteriorCtrl } from './exteriorCtrl'
import { type BedLift, bedLiftOf, type Machine, machineOf } from './Machinery'

/**
 * How a key stands on its page: it can be used ("free"), or this stands in its place.
 *
 * A lock, nothing at all, or a key that unlocks it. Where a bed is in the way, it must be raised or its slide be opened
 * first, the owner is asked whether it is up ("askForBed"), or the bed has a drive of its own ("driveBed").
 */
export type KeyState = 'free' | 'locked' | 'empty' | 'unlock' | 'raiseBed' | 'openSlide' | 'askForBed' | 'driveBed'

/**
 * How the key of a slide, awning, machine or lift stands, by the circuit that it drives.
 *
 * Its page draws it by this, and every step of a touch is asked by this: a key that looks locked moves nothing, and one that
 * is locked while it moves something stops it.
 */
export const keyStates = {
  keyState(this: ExteriorCtrl, refName: string): KeyState {
    const { RootState, dgnSvc } = this.services
    const button = RootState.circuits[refName]
    if (!button) return 'empty'
    // Whatever stops something is never in the way.
    if (refName.endsWith('Stop')) return 'free'
    const has = (group: ButtonGroup) => group.buttons[refName] !== undefined
    const slide = dgnSvc.slides.find(has)
    if (slide) return slideState(this, slide, button)
    const awning = dgnSvc.awnings.find(has)
    if (awning) return awningState(this, awning, button)
    const machine = machineOf(dgnSvc.machines, refName)
    if (machine) return machineState(this, machine, button)
    const lift = Object.values(dgnSvc.lifts).some(({ directions }) => Object.values(directions).includes(refName))
    if (lift) return liftState(this, button)
    const bed = bedLiftOf(dgnSvc.bedLift, refName)
    return bed ? bedLiftState(bed, button) : 'free'
  },
}

function slideState(ctrl: ExteriorCtrl, slide: Slide, button: Circuit): KeyState {
  const retracts = button.refName === `${slide.refName}Retract`
  const isMet = ctrl.conditionMet(ctrl.services.exteriorSvc.slideObj, 'slide')
  // A lock of the whole slide names this button.
  const hasLock = ctrl.genericLockStatus(`${slide.refName}Extend`)
  const isLockable = button.lockOut === true || button.parkBrakeDependant === true
  const bed = retracts ? bedInTheWay(ctrl, button.bedLift) : undefined
  if (bed === 'askForBed') return bed
  if (button.circuitLocked || (isLockable && (!isMet || hasLock))) return 'locked'
  if (retracts) return button.dmBedRaisedStatus === false ? 'raiseBed' : (bed ?? 'free')
  return hasLock ? 'empty' : 'free'
}

function machineState(ctrl: ExteriorCtrl, machine: Machine, button: Circuit): KeyState {
  const { exteriorSvc } = ctrl.services
  const retracts = button.refName === machine.ret
  const entry = retracts || button.machineObj ? exteriorSvc.machineObj : exteriorSvc.slideObj
  const isLockable = machine.parkBrakeDependent === true || button.lockOut === true
  const isMet = exteriorSvc.conditionMet(entry)
  if (button.circuitLocked || (!isMet && (isLockable || retracts))) return 'locked'
  if (!retracts) return 'free'
  if (machine.dmBedRaisedStatus === false) return 'raiseBed'
  // The bed over the slide may be up, which says nothing of this one.
  if (machine.bedLift === true && !ctrl.bypass) return 'askForBed'
  return bedInTheWay(ctrl, machine.bedLift) ?? 'free'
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
function awningState(ctrl: ExteriorCtrl, awning: Awning, button: Circuit): KeyState {
  const { exteriorSvc, RootState } = ctrl.services
  const { buttonCount, refName } = awning
  const isMet = ctrl.conditionMet(exteriorSvc.awningObj, 'awning')
  const extend = awning.buttons[`${refName}Ext`]
  const is = (direction: string) => button.refName === refName + direction
  if (is('Ext') && ctrl.isIgnitionOn && !RootState.circuits.ignitionOverride) return 'locked'
  // With four buttons, a locked output counts only while the condition fails: it may unlock by itself.
  if (buttonCount === 4 && (is('Ext') || is('Ret')) && button.circuitLocked && !button.lockOut && !isMet) {
    return is('Ext') && button.unlock ? 'unlock' : 'locked'
  }
  if (is('Ret') && buttonCount === 3) return extend?.lockOut && !isMet && button.lockThreeButtonRet ? 'locked' : 'free'
  if (is('Toggle') && buttonCount > 1) return button.lockOut ? 'empty' : 'free'
  const isLockable = button.lockOut === true && (is('Ext') || is('Ret') || is('Toggle'))
  return isLockable && !isMet ? 'locked' : 'free'
}

function liftState(ctrl: ExteriorCtrl, { lockOut, lockStatus, refName }: Circuit): KeyState {
  const { exteriorSvc, RootState } = ctrl.services
  if (ctrl.isIgnitionOn && refName.includes('Ext')) return 'locked'
  if (!lockOut) return 'free'
  if (!exteriorSvc.conditionMet(exteriorSvc.liftObj)) return 'locked'
  return lockStatus && !RootState.circuits[lockStatus]?.state ? 'empty' : 'free'
}

/** The bed comes down into its slide. */
function bedLiftState({ dmBedSlideExtendStatus, down }: BedLift, { circuitLocked, refName }: Circuit): KeyState {
  if (circuitLocked) return 'locked'
  return refName === down && dmBedSlideExtendStatus === false ? 'openSlide' : 'free'
}
