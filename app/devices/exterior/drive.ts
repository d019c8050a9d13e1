import type { EnhancedSafetySlide } from '../../../classes/Slide/EnhancedSafetySlide'
import type { ValidSlide } from '../../../classes/Slide/ValidSystem'
import type { Circuit } from '../../../common/circuit'
import { type CircuitEvent, circuitTouch, type Touches } from '../../core/gestures'
import type { ExteriorCtrl } from './exteriorCtrl'
import { bedLiftOf, machineOf } from './Machinery'
import type { MachineryKind } from './operationMessages'

/** In ms: how often what is held is told to go on. */
const HOLD_INTERVAL = 500
/** In ms: for so long after a touch an awning's other key is dead, since no status tells yet that the awning moves. */
const PARTNER_LOCK = 1000

/** A key that moves something outside the coach. */
export interface MachineryKey {
  /** The machinery whose text the owner has to acknowledge first. */
  kind?: MachineryKind
  /** It may not move now. The page draws its lock by the same rule. */
  isLocked?(): boolean
  /** Sends what a step of the touch asks for. */
  send(event: CircuitEvent): void
  /** It stops what moves by itself. Nothing may hold it back. */
  stops?: boolean
  /** Runs when the finger has left, whatever came of the touch. */
  left?(): void
}

/**
 * Whatever moves outside the coach is driven from here.
 *
 * What a touch has started, its own end stops, and nothing holds that back: no lock, no page, no other phone. Anything else
 * is asked first, at every step. The gesture engine asks as well, after every message from the coach, and ends the touch as
 * soon as its key is locked or its link is lost. The finger must then leave and come down anew.
 */
export const drive = {
  drive(this: ExteriorCtrl, key: MachineryKey, event: CircuitEvent): void {
    const { SocketSvc, gestures } = this.services
    const endsMovement = gestures.endsSomething
    if (gestures.acting && !key.stops) gestures.acting.movesMachinery = true
    if (event.endsWith('Release')) key.left?.()
    if (key.stops && !endsMovement) SocketSvc.sendStop(() => key.send(event))
    else if (!endsMovement && !mayStart(this, key)) gestures.endHold()
    // What waits for a slow link would move it on once the finger has left.
    else if (event !== 'hold' || !SocketSvc.isSending) key.send(event)
  },

  /** What a key of a page does when it is touched. */
  machineryTouch(this: ExteriorCtrl, key: MachineryKey, holdInterval = HOLD_INTERVAL): Touches {
    const isLocked = () => !key.stops && isBarred(this, key)
    return circuitTouch(event => this.drive(key, event), { holdInterval, isLocked })
  },

  /** The key of a slide, machine, awning or lift, by the circuit that it drives. */
  machineryKey(this: ExteriorCtrl, kind: MachineryKind, refName: string): MachineryKey {
    const { RootState, dgnSvc } = this.services
    const button = RootState.circuits[refName] ?? { refName }
    const sendsItself = kind === 'awning' || kind === 'lift'
    const stops = isStop(this, refName)
    return {
      kind,
      stops,
      isLocked: () =>
        !stops && (this.keyState(refName) !== 'free' || isPartnerMoving(this, button) || breaksMakersRule(this, kind)),
      send: event => {
        if (button.lockedBy) lockPartner(this, button)
        // A bed that moves is no longer where the owner has said.
        if (kind === 'lift' || bedLiftOf(dgnSvc.bedLift, refName)) this.forgetBed()
        if (sendsItself) dgnSvc.configCan(refName, event)
        else moveSlide(this, button, event)
      },
    }
  },

  /** The key of a slide that moves only after a countdown. Its page is the warning, so nothing has to be acknowledged. */
  countDownKey(this: ExteriorCtrl, slide: EnhancedSafetySlide, button: Circuit): MachineryKey {
    const { moduleHold } = this
    return {
      isLocked: () => this.keyState(button.refName) !== 'free',
      left: () => slide.resetButtonTime(),
      send: event => {
        this.keepBedUp()
        if (event === 'pressRelease' || event === 'holdRelease') {
          moveSlide(this, button, event)
        } else if (slide.countDown(button, event)) {
          if (moduleHold.drives(button) && moduleHold.isAtRest) moveSlide(this, button, 'press')
          moveSlide(this, button, event)
        }
      },
    }
  },

  /** The key of a slide room with seals. */
  validSlideKey(this: ExteriorCtrl, slide: ValidSlide, direction: 'extend' | 'retract'): MachineryKey {
    const { exteriorSvc } = this.services
    return {
      kind: 'slide',
      isLocked: () => !this.conditionMet(exteriorSvc.slideObj, 'slide'),
      send: event => slide.sendValidSlideMessages(direction, event),
    }
  },

  /** Passes a touch on to a slide or machine, to an awning or to a lift. */
  slideConfigCan(this: ExteriorCtrl, buttonOrName: Circuit | string, event: CircuitEvent): void {
    const refName = typeof buttonOrName === 'string' ? buttonOrName : buttonOrName.refName
    const kind = machineOf(this.services.dgnSvc.machines, refName) ? 'machine' : 'slide'
    this.drive(this.machineryKey(kind, refName), event)
  },

  awningConfigCan(this: ExteriorCtrl, refName: string, event: CircuitEvent): void {
    this.drive(this.machineryKey('awning', refName), event)
  },

  liftConfigCan(this: ExteriorCtrl, refName: string, event: CircuitEvent): void {
    this.drive(this.machineryKey('lift', refName), event)
  },

  // What the owner has to acknowledge before machinery of a kind moves

  checkAcknowledgement(this: ExteriorCtrl, kind: MachineryKind): boolean {
    return this.services.exteriorSvc.acknowledgementPending && textFor(this, kind) !== undefined
  },

  /** Shows the text, if it is due. */
  promptAcknowledgement(this: ExteriorCtrl, kind: MachineryKind): void {
    if (!this.checkAcknowledgement(kind)) return
    const { RootState, exteriorSvc, navSvc } = this.services
    exteriorSvc.currentAcknowledgementMessage = textFor(this, kind) ?? ''
    if (navSvc.currentScreen !== 'acknowledgement') this.askedOn = navSvc.currentScreen
    RootState.changeScreen('acknowledgement', 'footer')
  },
}

function isBarred({ isAway, services }: ExteriorCtrl, key: MachineryKey): boolean {
  return isAway || !services.SocketSvc.takesCommands || key.isLocked?.() === true
}

function mayStart(ctrl: ExteriorCtrl, key: MachineryKey): boolean {
  if (isBarred(ctrl, key)) return false
  if (!key.kind || !ctrl.checkAcknowledgement(key.kind)) return true
  ctrl.promptAcknowledgement(key.kind)
  return false
}

/** Machines without a text of their own have that of the slides. */
function textFor({ services }: ExteriorCtrl, kind: MachineryKind): string | undefined {
  const { acknowledgementMessages: texts = {} } = services.exteriorSvc
  return texts[kind] ?? (kind === 'machine' ? texts.slide : undefined)
}

/** One maker wants ignition and park brake off, whatever its configurations say. */
function breaksMakersRule({ isIgnitionOn, services }: ExteriorCtrl, kind: MachineryKind): boolean {
  const { coach, parkBrakeStatus } = services.RootState
  if (coach.make !== 'Brek' || kind === 'awning' || kind === 'lift') return false
  return isIgnitionOn || parkBrakeStatus === true || parkBrakeStatus === undefined
}

function isStop({ services }: ExteriorCtrl, refName: string): boolean {
  return refName.endsWith('Stop') || Object.values(services.dgnSvc.machines).some(({ stop }) => stop === refName)
}

/** Slides and machines may have the module repeat their frames. */
function moveSlide(ctrl: ExteriorCtrl, button: Circuit, event: CircuitEvent): void {
  const { bleSocketSvc, dgnSvc } = ctrl.services
  if (event !== 'press') ctrl.keepBedUp()
  if (!ctrl.moduleHold.drives(button)) dgnSvc.configCan(button, event)
  else if (bleSocketSvc.fwIsOutOfDate && !event.endsWith('Release')) bleSocketSvc.fwOutOfDateWarning = true
  else if (event === 'hold') ctrl.moduleHold.hold(button)
  else if (event === 'holdRelease') ctrl.moduleHold.release(button)
  else dgnSvc.configCan(button, event === 'press' ? 'intervalPress' : 'intervalPressRelease')
}

/** The keys of an awning that must not run together name each other. */
function isPartnerMoving({ deadKeys, services }: ExteriorCtrl, { lockedBy }: Circuit): boolean {
  if (!lockedBy) return false
  return services.RootState.circuits[lockedBy]?.state === true || deadKeys.get(lockedBy)?.running === true
}

function lockPartner({ deadKeys, services }: ExteriorCtrl, { refName }: Circuit): void {
  const timer = deadKeys.get(refName) ?? services.coachTimers.create()
  deadKeys.set(
    refName,
    timer.after(PARTNER_LOCK, () => {}),
  )
}
