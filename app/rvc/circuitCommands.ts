import type {
  CanCommandText,
  CanTxFrame,
  CommandList,
  ConditionalCommands,
  MessageGroups,
  Purpose,
} from '../../common/can'
import { canTxFrame } from '../../common/canTxFrame'
import { actionOf, type Circuit } from '../../common/circuit'
import { Moment } from '../../common/Moment'
import { fieldOf } from '../../common/records'
import type { CircuitEvent, Finger } from '../core/gestures'
import type { DgnSvc } from './dgnSvc'

/** An RGB light: it has actions of its own, and another circuit tells whether it is on. */
type RgbLight = Circuit & { powerRefName?: string }

/** In ms: what is overdue by so much is not sent any more. */
const TOO_LATE = 5000
/** What byte 3 of a command tells an output that is to go off. */
const OFF = 3

/** A part of a command that leaves later than its beginning. */
export interface DelayedCommand {
  /** By `performance.now()`. */
  due: number
  /** The finger that was there as it was asked for. */
  finger: Finger | undefined
  /** It begins something, or goes on with a pulse: late it could do harm. */
  begins: boolean
  /** Sends it now, and not again when it is due. It may be for something else by then. */
  send: (purpose?: Purpose) => void
  /** Forgets it. */
  drop: () => void
}

/** From a circuit that was touched to the frames that drive it. */
export const circuitCommands = {
  /**
   * Sends what a circuit is configured to do: `configCan('ceiling', 'press')`.
   *
   * What the command is for follows from what the finger has begun, unless it is given.
   */
  configCan(this: DgnSvc, circuitOrName: Circuit | string, action: string, purpose?: Purpose): void {
    const refName = typeof circuitOrName === 'string' ? circuitOrName : circuitOrName.refName
    const circuit = this.services.RootState.circuits[refName]
    if (!circuit) return
    const send = (purpose: Purpose) => {
      sendAction(this, circuit, this.begun.isCut ? action : toggled(circuit, action), purpose)
    }
    if (purpose) send(purpose)
    else touch(this, refName, circuit, action, send)
  },

  /** Sends what a record that is no circuit has for a step of a touch, under that step's name unless given. */
  touchCan(this: DgnSvc, touched: object, event: CircuitEvent, commands = fieldOf(touched, event)): void {
    touch(this, touched, touched, event, purpose => {
      if (commands) this.canHandler(commands as CommandList, purpose)
    })
  },

  /**
   * Sends what an RGB light is configured to do. Whichever of its on and off is touched, a light that is on goes off, but
   * not after dimming where that has an end of its own, nor after a touch that was cut short. Tells whether it is switched.
   */
  configCanForRGB(this: DgnSvc, light: RgbLight | undefined, action: string): boolean {
    if (!light) return false
    const power = this.services.RootState.circuits[light.powerRefName ?? '']
    const change = power?.state ? 'off' : 'on'
    const endsHold = action === 'holdRelease' && actionOf(light, action)
    const keeps = isPressing(action) || this.begun.isCut || endsHold
    const changes = power && !keeps && actionOf(light, change)
    touch(this, light.refName, light, action, purpose => sendAction(this, light, changes ? change : action, purpose))
    return Boolean(changes)
  },

  /** Sends a command list in any of its forms. */
  canHandler(this: DgnSvc, commands: CommandList | undefined, purpose: Purpose = 'begin'): void {
    if (Array.isArray(commands)) {
      for (const text of commands) if (text) sendCommand(this, text, purpose)
    } else if (isConditional(commands)) {
      this.services.evalSvc.processConditional(commands, undefined, purpose)
    } else if (typeof commands === 'object' && commands) {
      sendGroups(this, commands, purpose)
    } else if (typeof commands === 'string' && commands.startsWith('can,0x')) {
      sendCommand(this, commands, purpose)
    } else {
      console.log(`CAN message is NOT an object, I'm currently doing nothing: ${commands}`)
    }
  },

  /**
   * Sends commands one by one, `delay` milliseconds apart; the first one waits as long, or longer by `wait`.
   *
   * Each counts from when the one before has left: a phone that is busy for a moment must not shorten the pulse of a lock.
   */
  canDelay(this: DgnSvc, texts: string[], delay: number, wait = 0, purpose: Purpose = 'begin'): void {
    const [text, ...rest] = texts
    if (text === undefined || (purpose === 'begin' && !this.services.SocketSvc.takesCommands)) return
    const ms = wait + delay
    const later = purpose === 'begin' && ms > 0 ? 'goOn' : purpose
    const send = () => {
      this.canHandler([text], later)
      // A lost link must not leave the bolt of a door under power.
      const endsPulse = rest.length === 1 && switchesOff(this, rest[0], text)
      this.canDelay(rest, delay, 0, endsPulse ? 'end' : later)
    }
    // On a timer of 0 ms, the end of the touch could overtake it.
    if (ms > 0) sendAfter(this, ms, later === 'goOn', send)
    else send()
  },

  /** Sends at once what still waits for its delay, or for more than so many ms: it may be the stop of what has begun. */
  finishDelayedCommands(this: DgnSvc, ms = 0): void {
    const soon = performance.now() + ms
    sendNow(this, ({ due }) => ms === 0 || due > soon)
  },

  /**
   * Sends at once what the finger has asked for and still waits, before what ends it.
   *
   * Where a finger holds something, all of it is sent: an "off" may be among it, and an "on" does no harm right before the
   * end. Elsewhere only what begins something is sent, since it must not follow its end; after a touch that was cut short, not
   * even that.
   */
  finishBeginning(this: DgnSvc, end: unknown, isHeld: boolean): void {
    const { finger } = this.begun
    if (!finger) return
    const isMeant = (command: DelayedCommand) => command.finger === finger && (isHeld || command.begins)
    if (!isHeld && finger.end === 'cut') for (const { drop } of this.delayedCommands.filter(isMeant)) drop()
    else if (end) sendNow(this, isMeant, 'goOn')
  },

  /**
   * The frame of a configured command, with values in place of its variables.
   *
   * There is none for a text that is no command, for a mistyped one, and where a variable has no value.
   */
  frameOf(this: DgnSvc, text: CanCommandText): CanTxFrame | undefined {
    if (!isCommand(text)) return undefined
    const [, id, ...bytes] = text.trim().split(/\s*,\s*/)
    return canTxFrame([id, ...this.services.backendSvc.processCanVariables(bytes.slice(0, 8))])
  },

  /** Whether commands can be worked out now. One may be mistyped, or go by something that this coach lacks. */
  canBeSent(this: DgnSvc, commands: unknown): boolean {
    if (typeof commands === 'string') return !isCommand(commands) || this.frameOf(commands) !== undefined
    if (typeof commands !== 'object' || !commands) return true
    if (!('conditional' in commands)) return Object.values(commands).every(part => this.canBeSent(part))
    try {
      return this.canBeSent(this.services.evalSvc.getConditionalResult(commands))
    } catch {
      return false
    }
  },

  hasCan(this: DgnSvc, refName: string, action: string): boolean {
    return actionOf(this.services.RootState.circuits[refName], action) !== undefined
  },

  /** Whether the coach has a circuit and shows it. */
  checkCircuit(this: DgnSvc, refName: string): boolean {
    const circuit = this.services.RootState.circuits[refName]
    return circuit !== undefined && circuit.hide !== true
  },

  /** Whether a set of buttons leaves nothing to choose. */
  singleZone(buttons: object | undefined): boolean | undefined {
    return buttons && Object.keys(buttons).length <= 1
  },
}

/** Whether the finger is still down. What a key toggles, it toggles on release. */
function isPressing(action: string): boolean {
  return action === 'press' || action === 'hold'
}

/** A toggling circuit sends its "off" every other time. */
function toggled(circuit: Circuit, action: string): string {
  if (!Object.hasOwn(circuit, 'toggle') || isPressing(action)) return action
  circuit.toggle = !circuit.toggle
  return circuit.toggle && actionOf(circuit, 'off') ? 'off' : action
}

/** Does a step of a touch. A key with something for a finger that stays is held. */
function touch(
  dgnSvc: DgnSvc,
  driven: unknown,
  record: object,
  action: string,
  send: (purpose: Purpose) => void,
): void {
  dgnSvc.begun.step(driven, action, purpose => {
    if (purpose === 'end') dgnSvc.finishBeginning(fieldOf(record, action), Boolean(fieldOf(record, 'hold')))
    send(purpose)
  })
}

function sendAction(dgnSvc: DgnSvc, circuit: Circuit, action: string, purpose: Purpose): void {
  const commands = actionOf(circuit, action)
  if (isConditional(commands)) dgnSvc.services.evalSvc.processCanConditional(commands, undefined, false, purpose)
  else if (commands) dgnSvc.canHandler(commands, purpose)
}

/** Whether a command switches off the output that the one before it drives. */
function switchesOff(dgnSvc: DgnSvc, text: CanCommandText, before: CanCommandText): boolean {
  const [off, driving] = [text, before].map(text => dgnSvc.frameOf(text))
  return off?.id === driving?.id && off?.data[0] === driving?.data[0] && Number(off?.data[3]) === OFF
}

function isConditional(commands: CommandList | undefined): commands is ConditionalCommands {
  return typeof commands === 'object' && commands !== null && 'conditional' in commands
}

/**
 * Sends each group at once or after its delay, which counts from now.
 *
 * Those after the first are sent as an end, which no lock or lost link keeps back: one of them may close a valve again. Delayed
 * ones that move machinery are sent as what goes on: never late, and before the end of the touch.
 */
function sendGroups(dgnSvc: DgnSvc, groups: MessageGroups, purpose: Purpose): void {
  const all = Object.values(groups)
  const first = Math.min(...all.map(({ delay }) => Number(delay) || 0))
  for (const { delay, message, messages } of all) {
    const ms = Number(delay)
    const begins = ms === first && (purpose === 'begin' || purpose === 'move')
    const later = purpose === 'move' ? 'goOn' : purpose === 'begin' && !begins ? 'end' : purpose
    const send = (purpose: Purpose) => dgnSvc.canHandler(message ?? messages, purpose)
    if (Number.isNaN(ms)) send(purpose)
    else sendAfter(dgnSvc, ms, begins, (purpose = later) => send(purpose))
  }
}

function sendNow({ delayedCommands }: DgnSvc, isMeant: (command: DelayedCommand) => boolean, purpose?: Purpose): void {
  for (let next = delayedCommands.find(isMeant); next; next = delayedCommands.find(isMeant)) {
    try {
      next.send(purpose)
    } catch (error) {
      console.error(error)
    }
  }
}

function sendAfter(
  { begun, delayedCommands, services }: DgnSvc,
  ms: number,
  begins: boolean,
  send: DelayedCommand['send'],
): void {
  const asked = new Moment()
  const command: DelayedCommand = {
    due: performance.now() + ms,
    finger: begun.finger,
    begins,
    send(purpose) {
      command.drop()
      send(purpose)
    },
    drop() {
      timer.stop()
      delayedCommands.splice(delayedCommands.indexOf(command), 1)
    },
  }
  const timer = services.timers.after(ms, () => {
    // A phone may sleep in between. It must not lock a door as it wakes.
    if (begins && asked.isOver(ms + TOO_LATE)) command.drop()
    else command.send()
  })
  begun.count()
  delayedCommands.push(command)
  delayedCommands.sort((one, other) => one.due - other.due)
}

function sendCommand(dgnSvc: DgnSvc, text: CanCommandText, purpose: Purpose): void {
  const frame = dgnSvc.frameOf(text)
  if (frame) dgnSvc.services.SocketSvc.sendCAN([frame.id, ...frame.data], purpose)
}

const isCommand = (text: string) => /^\s*can\s*,/i.test(text)
