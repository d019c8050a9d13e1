import type { EnhancedSafetySlide } from '../../../classes/Slide/EnhancedSafetySlide'
import type { ValidSlide } from '../../../classes/Slide/ValidSystem'
import type { CommandList, Purpose } from '../../../common/can'
import { actionOf, type Circuit, hasCommands } from '../../../common/circuit'
import type { Timer } from '../../../common/timers'
import { type CircuitEvent, circuitTouch, type Finger, stepCommands, type Touches } from '../../core/gestures'
import type { ExteriorCtrl } from './exteriorCtrl'
import { bedLiftOf, isStop, type TouchCommands } from './Machinery'
import type { MachineryKind } from './operationMessages'

/** In ms: how often what is held is told to go on. */
const HOLD_INTERVAL = 500
/** In ms: for so long after a touch an awning's other key waits, since no status tells yet what the awning does. */
const PARTNER_WAIT = 1000
/** What a button is configured with for the steps of a touch while the module repeats its frames. */
const repeated = {
  press: 'intervalPress',
  pressRelease: 'intervalPressRelease',
  hold: 'intervalHold',
  holdRelease: 'intervalHoldRelease',
}

/** The last touch on a key of an awning. */
export interface AwningTouch {
  finger: Finger | undefined
  /** Runs while no status can tell yet what came of it. */
  timer: Timer
}

/** A key that moves something by which somebody could be hurt. It says what it sends, and what may hold that back; `drive` does the rest. */
export interface MachineryKey {
  /** The circuit that it drives, or command lists of its own. */
  drives: string | TouchCommands
  /** The action of that circuit for a step of the touch, where it isn't named after the step. */
  actions?: { [step in CircuitEvent]?: string }
  /** The machinery whose text the owner has to acknowledge first. */
  kind?: MachineryKind
  /** It may not move now. The page draws its lock by the same rule. */
  isLocked?(): boolean
  /** It starts nothing for a moment, and then moves under a finger that has stayed. Until then it looks locked. */
  waits?(): boolean
  /** Nobody has to see it move. */
  fromAfar?: boolean
  /**
   * Unless given, what it drives moves only for as long as a finger holds it. One that "switches" does all that it is to do
   * after a tap, too. One that "stops" what moves by itself is held back by nothing.
   */
  does?: 'switches' | 'stops'
  /** The slide moves only after a countdown. */
  countsDown?: { slide: EnhancedSafetySlide; button: Circuit }
  /** Runs before it sends anything. */
  sends?(event: CircuitEvent): void
  /** Runs when the finger has left, whatever came of the touch. */
  left?(): void
}

/**
 * Whatever could hurt somebody is driven from here: what moves outside the coach, seats, jacks.
 *
 * What a touch has started, its own end stops, and nothing holds that back: no lock, no page, no other phone. Anything else
 * is asked first, at every step. The gesture engine asks as well, after every message from the coach, and ends the touch as
 * soon as its key is locked or its link is lost. The finger must then leave and come down anew.
 */
export const drive = {
  drive(this: ExteriorCtrl, key: MachineryKey, event: CircuitEvent): void {
    const { dgnSvc, gestures } = this.services
    if (event.endsWith('Release')) key.left?.()
    if (key.does === 'stops') {
      send(this, key, event, 'stop')
      return
    }
    dgnSvc.begun.step(key.drives, event, purpose => {
      if (purpose === 'end') end(this, key, event)
      else if (key.waits?.()) return
      else if (mayStart(this, key)) begin(this, key, event)
      else gestures.endHold()
    })
  },

  /** What a key of a page does when it is touched. */
  machineryTouch(this: ExteriorCtrl, key: MachineryKey, holdInterval = HOLD_INTERVAL): Touches {
    const stops = key.does === 'stops'
    const commands = stepCommands(step => commandsOf(this, key, step))
    return circuitTouch(commands, event => this.drive(key, event), {
      holdInterval,
      isLocked: () => !stops && isBarred(this, key),
      isMachinery: !stops,
      stops,
    })
  },

  /** The key of a slide, machine, awning or lift, by the circuit that it drives. */
  machineryKey(this: ExteriorCtrl, kind: MachineryKind, refName: string): MachineryKey {
    const { RootState, dgnSvc } = this.services
    const button = RootState.circuits[refName] ?? { refName }
    const stops = isStop(dgnSvc.machines, refName)
    return {
      drives: refName,
      kind,
      does: stops ? 'stops' : undefined,
      isLocked: () =>
        !stops && (this.keyState(refName) !== 'free' || isPartnerMoving(this, button) || breaksMakersRule(this, kind)),
      waits: button.lockedBy ? () => partnerTouch(this, button)?.timer.running === true : undefined,
      sends: event => {
        if (button.lockedBy) noteTouch(this, button)
        // A bed that moves is no longer where the owner has said.
        if (kind === 'lift' || bedLiftOf(dgnSvc.bedLift, refName)) this.forgetBed()
        else if (kind !== 'awning' && event !== 'press') this.keepBedUp()
      },
    }
  },

  /** The key of a slide that moves only after a countdown. Its page is the warning, so nothing has to be acknowledged. */
  countDownKey(this: ExteriorCtrl, slide: EnhancedSafetySlide, button: Circuit): MachineryKey {
    return {
      drives: button.refName,
      countsDown: { slide, button },
      isLocked: () => this.keyState(button.refName) !== 'free',
      sends: () => this.keepBedUp(),
      left: () => slide.resetButtonTime(),
    }
  },

  /** The key of a slide room with seals. */
  validSlideKey(this: ExteriorCtrl, slide: ValidSlide, direction: 'extend' | 'retract'): MachineryKey {
    const { exteriorSvc } = this.services
    return {
      drives: slide.commandsOf(direction),
      kind: 'slide',
      isLocked: () => !this.conditionMet(exteriorSvc.slideObj, 'slide'),
    }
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
  return (isAway && !key.fromAfar) || !services.SocketSvc.takesCommands || key.isLocked?.() === true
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

// From a step of a touch to the commands

function begin(ctrl: ExteriorCtrl, key: MachineryKey, event: CircuitEvent): void {
  const { SocketSvc, dgnSvc } = ctrl.services
  const { countsDown } = key
  const isHeld = event === 'press' || event === 'hold'
  if (isHeld && countsDown && !countsDown.slide.countDown(countsDown.button, event)) {
    ctrl.keepBedUp()
    return
  }
  // What waits for a slow link would move it on once the finger has left.
  if (event === 'hold' && SocketSvc.isSending) return
  // Neither without its stop, nor with one of its two motors.
  const steps = [event, 'pressRelease', 'holdRelease'] as const
  if (!isHeld || key.does) send(ctrl, key, event, 'begin')
  else if (steps.every(step => dgnSvc.canBeSent(commandsOf(ctrl, key, step)))) {
    // After a wait the first hold is the first that the awning hears.
    if (key.waits && event === 'hold' && !dgnSvc.begun.has(key.drives)) send(ctrl, key, 'press', 'move')
    send(ctrl, key, event, 'move')
  } else dgnSvc.throwError(`Nothing moves unless all of its commands can be sent: ${JSON.stringify(key.drives)}`)
}

/**
 * After a tap some machinery runs by itself. What was cut short was none, and ends as a hold does. Where it has nothing for
 * that, the end of a press stops what has begun.
 */
function end(ctrl: ExteriorCtrl, key: MachineryKey, event: CircuitEvent): void {
  const step = ctrl.services.dgnSvc.begun.isCut && !key.does ? 'holdRelease' : event
  const steps = isRepeated(ctrl, key) ? [event, step] : [step, 'pressRelease' as const]
  const last = steps.find(one => hasCommands(commandsOf(ctrl, key, one)))
  ctrl.services.dgnSvc.finishBeginning(last ?? isRepeated(ctrl, key), key.does !== 'switches')
  send(ctrl, key, last ?? event, 'end')
}

function send(ctrl: ExteriorCtrl, key: MachineryKey, event: CircuitEvent, purpose: Purpose): void {
  const { dgnSvc } = ctrl.services
  const { drives } = key
  key.sends?.(event)
  if (isRepeated(ctrl, key)) sendByModule(ctrl, key, event, purpose)
  else if (typeof drives === 'string') dgnSvc.configCan(drives, actionFor(ctrl, key, event), purpose)
  else if (drives[event]) dgnSvc.canHandler(drives[event], purpose)
}

/** While a finger stays, the module itself repeats the frames. With old firmware nothing starts, and whatever stops still does. */
function sendByModule(ctrl: ExteriorCtrl, key: MachineryKey, event: CircuitEvent, purpose: Purpose): void {
  const { bleSocketSvc, dgnSvc } = ctrl.services
  const button = circuitOf(ctrl, key) as Circuit
  const begins = purpose === 'begin' || purpose === 'move'
  if (begins && bleSocketSvc.fwIsOutOfDate) {
    bleSocketSvc.fwOutOfDateWarning = true
  } else if (event === 'hold') {
    // After a countdown the first hold is the first that the slide hears.
    if (key.countsDown && !dgnSvc.begun.has(key.drives)) dgnSvc.configCan(button, 'intervalPress', purpose)
    ctrl.moduleHold.hold(button)
  } else if (event === 'holdRelease') {
    ctrl.moduleHold.release(button)
  } else {
    dgnSvc.configCan(button, actionFor(ctrl, key, event), purpose)
  }
}

/** Slides and machines may have the module repeat their frames. */
function isRepeated(ctrl: ExteriorCtrl, key: MachineryKey): boolean {
  const button = circuitOf(ctrl, key)
  const isSlide = key.kind === 'slide' || key.kind === 'machine' || key.countsDown !== undefined
  if (!isSlide || key.actions || !button || !ctrl.moduleHold.drives(button)) return false
  if (key.does !== 'stops') return true
  // A "Stop" must not wait until the finger leaves, and may have its press only among the usual commands.
  return hasCommands(button.intervalPress) || (!hasCommands(button.press) && hasCommands(button.intervalPressRelease))
}

function circuitOf({ services }: ExteriorCtrl, { drives }: MachineryKey): Circuit | undefined {
  return typeof drives === 'string' ? services.RootState.circuits[drives] : undefined
}

/** The action of its circuit. A tap that ends a countdown is not one that the module has heard of. */
function actionFor(ctrl: ExteriorCtrl, key: MachineryKey, event: CircuitEvent): string {
  const isOfModule = isRepeated(ctrl, key) && !(key.countsDown && event === 'pressRelease')
  return isOfModule ? repeated[event] : (key.actions?.[event] ?? event)
}

function commandsOf(ctrl: ExteriorCtrl, key: MachineryKey, event: CircuitEvent): CommandList | undefined {
  const { drives } = key
  if (typeof drives !== 'string') return drives[event]
  return actionOf(circuitOf(ctrl, key), actionFor(ctrl, key, event))
}

/** The last touch on the other key of an awning: those that must not run together name each other. */
function partnerTouch({ awningTouches }: ExteriorCtrl, { lockedBy = '' }: Circuit): AwningTouch | undefined {
  return awningTouches.get(lockedBy)
}

/** Whether a finger holds the other key, or the awning moves that way by itself. A report may be older than the last touch. */
function isPartnerMoving(ctrl: ExteriorCtrl, button: Circuit): boolean {
  const { finger, timer } = partnerTouch(ctrl, button) ?? {}
  const isHeld = finger !== undefined && !finger.end
  return isHeld || (!timer?.running && ctrl.services.RootState.circuits[button.lockedBy ?? '']?.state === true)
}

function noteTouch({ awningTouches, services }: ExteriorCtrl, { refName }: Circuit): void {
  const { coachTimers, dgnSvc } = services
  const timer = awningTouches.get(refName)?.timer ?? coachTimers.create()
  awningTouches.set(refName, { finger: dgnSvc.begun.finger, timer: timer.after(PARTNER_WAIT, () => {}) })
}
