import type { CommandList, ConditionalCommands, MessageGroups } from '../../common/can'
import { actionOf, type Circuit } from '../../common/circuit'
import type { GestureEngine } from '../core/gestures'
import type { DgnSvc } from './dgnSvc'

/** An RGB light: it has actions of its own, and another circuit tells whether it is on. */
type RgbLight = Circuit & { powerRefName?: string }

/** In ms: what is overdue by so much is not sent any more. */
const TOO_LATE = 5000

/** A part of a command that leaves later than its beginning. */
export interface DelayedCommand {
  due: number
  /** The touch that begins something with it. */
  touch: GestureEngine['acting']
  /** Its device needs the time that it has since the part before. */
  isPaced: boolean
  /** Sends it now, and not again when it is due. */
  send: () => void
}

/** From a circuit that was touched to the frames that drive it. */
export const circuitCommands = {
  /** Sends what a circuit is configured to do: `configCan('ceiling', 'press')`. */
  configCan(this: DgnSvc, circuitOrName: Circuit | string, action: string): void {
    const refName = typeof circuitOrName === 'string' ? circuitOrName : circuitOrName.refName
    const circuit = this.services.RootState.circuits[refName]
    if (circuit) sendAction(this, circuit, toggled(circuit, action))
  },

  /**
   * Sends what an RGB light is configured to do. Whichever of its on and off is touched, a light that is on goes off, but
   * not after dimming where that has an end of its own.
   */
  configCanForRGB(this: DgnSvc, light: RgbLight | undefined, action: string): void {
    if (!light) return
    const power = this.services.RootState.circuits[light.powerRefName ?? '']
    const change = power?.state ? 'off' : 'on'
    const endsHold = action === 'holdRelease' && actionOf(light, action)
    const changes = power && !isPressing(action) && !endsHold && actionOf(light, change)
    sendAction(this, light, changes ? change : action)
  },

  /** Sends a command list in any of its forms. */
  canHandler(this: DgnSvc, commands: CommandList | undefined): void {
    if (Array.isArray(commands)) {
      for (const text of commands) if (text) sendCommand(this, text)
    } else if (isConditional(commands)) {
      this.services.evalSvc.processConditional(commands)
    } else if (typeof commands === 'object' && commands) {
      sendGroups(this, commands)
    } else if (typeof commands === 'string' && commands.startsWith('can,0x')) {
      sendCommand(this, commands)
    } else {
      console.log(`CAN message is NOT an object, I'm currently doing nothing: ${commands}`)
    }
  },

  /**
   * Sends commands one by one, `delay` milliseconds apart; the first one waits as long, or longer by `wait`.
   *
   * Each counts from when the one before has left: a phone that is busy for a moment must not shorten the pulse of a lock.
   */
  canDelay(this: DgnSvc, [text, ...rest]: string[], delay: number, wait = 0): void {
    if (text === undefined) return
    const due = Date.now() + wait + delay
    const send = () => {
      // A phone may sleep in between. It must not lock a door as it wakes.
      if (Date.now() >= due + TOO_LATE) return
      this.canHandler([text])
      this.canDelay(rest, delay)
    }
    sendAfter(this, wait + delay, send, true)
  },

  /** Sends at once what still waits for its delay: it may be the stop of what has begun. */
  finishDelayedCommands(this: DgnSvc, keepsPace = false): void {
    sendNow(this, ({ isPaced }) => !isPaced || !keepsPace)
  },

  /** Sends at once what a touch still wanted to begin, before what ends it: afterwards nobody would stop it. */
  finishBeginning(this: DgnSvc): void {
    const { acting } = this.services.gestures
    sendNow(this, ({ touch }) => touch !== undefined && touch === acting)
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

function sendAction(dgnSvc: DgnSvc, circuit: Circuit, action: string): void {
  const commands = actionOf(circuit, action)
  if (isConditional(commands)) dgnSvc.services.evalSvc.processCanConditional(commands)
  else if (commands) dgnSvc.canHandler(commands)
}

function isConditional(commands: CommandList | undefined): commands is ConditionalCommands {
  return typeof commands === 'object' && commands !== null && 'conditional' in commands
}

/** Sends each group at once or after its delay, which counts from now. */
function sendGroups(dgnSvc: DgnSvc, groups: MessageGroups): void {
  for (const { delay, message, messages } of Object.values(groups)) {
    const send = () => dgnSvc.canHandler(message ?? messages)
    const ms = Number(delay)
    if (Number.isNaN(ms)) send()
    else sendAfter(dgnSvc, ms, send)
  }
}

function sendNow({ delayedCommands }: DgnSvc, isMeant: (command: DelayedCommand) => boolean): void {
  for (let next = delayedCommands.find(isMeant); next; next = delayedCommands.find(isMeant)) {
    try {
      next.send()
    } catch (error) {
      console.error(error)
    }
  }
}

function sendAfter({ delayedCommands, services }: DgnSvc, ms: number, send: () => void, isPaced = false): void {
  const { SocketSvc, gestures } = services
  const touch = gestures.isEnding ? undefined : gestures.acting
  // Its end has something to stop from now on.
  if (touch) touch.hasSent = true
  const sendAsPart = SocketSvc.isUrgent ? () => SocketSvc.sendStop(send) : gestures.continued(send)
  const command: DelayedCommand = {
    due: Date.now() + ms,
    touch,
    isPaced,
    send() {
      timer.stop()
      delayedCommands.splice(delayedCommands.indexOf(command), 1)
      sendAsPart()
    },
  }
  const timer = services.timers.after(ms, command.send)
  delayedCommands.push(command)
  delayedCommands.sort((one, other) => one.due - other.due)
}

function sendCommand({ services: { SocketSvc, backendSvc } }: DgnSvc, text: string): void {
  const [word, CANID, ...fields] = text.trim().split(/\s*,\s*/)
  if (word.toLowerCase() !== 'can') return
  const bytes = backendSvc.processCanVariables(fields.slice(0, 8))
  if (!bytes.every(isByte)) return
  const [byte0, byte1, byte2, byte3, byte4, byte5, byte6, byte7] = bytes
  SocketSvc.sendCAN({ CANID, byte0, byte1, byte2, byte3, byte4, byte5, byte6, byte7 })
}

/** Anything else is a variable that has no value: its command must not go out with some other byte in that place. */
function isByte(field: string): boolean {
  return /^\d|^[\da-f]{1,2}$/i.test(field)
}
