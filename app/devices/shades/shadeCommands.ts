import type { CommandList, Purpose } from '../../../common/can'
import { actionOf, hasCommands } from '../../../common/circuit'
import { without } from '../../config/refNames'
import { upperFirst } from '../../core/filters'
import type { CircuitEvent } from '../../core/gestures'
import { DIMMER } from '../lighting/Light'
import {
  numbersOf,
  opposites,
  partsOf,
  type Shade,
  type ShadeCommand,
  type ShadeTexts,
  type Side,
  wayIn,
} from './Shade'
import { runControllers, stopControllers } from './shadeJogs'
import { free } from './shadeLocks'
import type { ShadeSvc } from './shadeSvc'

/** What a finger does to a shade. */
interface Touched {
  name: string
  shade: Shade
  command: ShadeCommand
  side: Side
  touch: CircuitEvent
  /** Of what it has the shade do. */
  purpose: Purpose
}

/** From a finger on the key of a shade to the commands of its wiring. */
export const shadeCommands = {
  /** The press of a key: `shadeToggle('bedLeftShade', 'up', 'dayCircuit', 'press')`. */
  shadeToggle(this: ShadeSvc, name: string, command: ShadeCommand, side: Side, touch: CircuitEvent): void {
    const shade = this.shades[name]
    if (!shade) return
    const hasOwn = !shade.location && shade.canMessages?.[command]
    touchShade(this, { name, shade, command, side, touch }, hasOwn ? command : undefined)
  },

  /** What follows the press, and every touch of a master: `shadeCanMessages('front', 'stop', 'dayCircuit', 'holdRelease')`. */
  shadeCanMessages(this: ShadeSvc, name: string, command: ShadeCommand, side: Side, event: CircuitEvent): void {
    const shade = this.shades[name]
    if (!shade) return
    // After a tap a shade runs by itself. What was cut short was none, and ends as a hold does.
    const touch = this.services.dgnSvc.begun.isCut ? 'holdRelease' : event
    const { canMessages = {}, location = 'shadeModel' } = shade
    const ofTouch = touch + upperFirst(command)
    const own = location === 'shadeModel' ? [ofTouch, command].find(text => canMessages[text]) : undefined
    touchShade(this, { name, shade, command, side, touch }, own)
  },

  /** The keys for shades on the home screen drive two circuits. One that would also move a locked shade rests. */
  isPairLocked(this: ShadeSvc, refName: 'shadeUp' | 'shadeDown'): boolean {
    const circuit = this.services.RootState.circuits[refName]
    const commands = (['press', 'pressRelease', 'hold'] as const).map(touch => actionOf(circuit, touch) ?? [])
    const allowed = commands.map(list => freeCommands(this, {}, list, refName === 'shadeUp' ? 'up' : 'down'))
    return JSON.stringify(allowed) !== JSON.stringify(commands)
  },
}

/** `own` is the name of the text that the shade has for this. */
function touchShade(shadeSvc: ShadeSvc, touched: Omit<Touched, 'purpose'>, own: string | undefined): void {
  const { SocketSvc, dgnSvc } = shadeSvc.services
  const { shade, touch } = touched
  // What waits for a slow link would move it on once the finger has left.
  if (touch === 'hold' && SocketSvc.isSending) return
  const send = (purpose: Purpose) => {
    if (purpose === 'end') dgnSvc.finishBeginning(true, touch === 'holdRelease')
    act(shadeSvc, { ...touched, purpose: touch === 'press' || touch === 'hold' ? 'move' : purpose }, own)
  }
  // What a tap has begun goes on by itself, also where it still waits for the link.
  if (touch === 'pressRelease' && dgnSvc.begun.has(shade)) send('end')
  else dgnSvc.begun.step(shade, touch, send)
}

function act(shadeSvc: ShadeSvc, touched: Touched, own: string | undefined): void {
  const { name, shade, command, side, touch, purpose } = touched
  const parts = partsOf(shade[side])
  if (shade.hasGroupCommands) {
    tellGroup(shadeSvc, touched)
    return
  }
  if (own) {
    const instances = free(shadeSvc, shade, parts.shade ?? [], command, 'shade')
    if (stopCheck(shadeSvc, touched)) replaceShadeInstance(shadeSvc, instances, shade.canMessages, own, purpose)
    return
  }
  for (const part of Object.keys(parts)) {
    if (part === 'joggable') shadeSvc.shadeJog(name, command, side, touch, purpose)
    else if (part.includes('shade')) driveControllers(shadeSvc, touched, part)
    else if (part === 'z4' && shade.location === 'masterJog') shadeSvc.z4ShadeJog(name, command, side, touch, purpose)
    else if (part === 'z4') driveOutputs(shadeSvc, touched)
  }
}

/** A master that tells all of its shades at once. What stops them depends on where a master has sent any last. */
function tellGroup(shadeSvc: ShadeSvc, { shade, command, side, touch, purpose }: Touched): void {
  const { dgnSvc } = shadeSvc.services
  const { upMessages, downMessages } = partsOf(shade[side]).canMessages ?? {}
  if (command === 'up' || command === 'down') shadeSvc.previousDirection = command
  const way = shadeSvc.previousDirection
  if (!way) return
  const messages = { up: upMessages, down: downMessages }[way]
  // Where a hold has no end of its own, that of a tap is all that can stop them.
  const steps = dgnSvc.begun.isCut ? [touch, 'pressRelease' as const] : [touch]
  const commands = steps.map(step => messages?.[step]).find(hasCommands)
  if (!commands) return
  const allowed = purpose === 'end' ? commands : freeCommands(shadeSvc, shade, commands, way)
  dgnSvc.canHandler(allowed, purpose)
}

/** What a master sends to all of its shades, in whatever form, without the commands to those that are locked. */
function freeCommands(shadeSvc: ShadeSvc, master: Shade, commands: CommandList, way: 'up' | 'down'): CommandList {
  return JSON.parse(JSON.stringify(commands), (_, value) => {
    const [, id, number] = (typeof value === 'string' && /^\s*can\s*,\s*(\w+)\s*,\s*(\w+)/i.exec(value)) || []
    if (!id) return value
    const wiring = id === DIMMER ? 'z4' : 'shade'
    return free(shadeSvc, master, [Number.parseInt(number, 16)], way, wiring).length > 0 ? value : ''
  })
}

/**
 * Controllers run by themselves. What starts one stops it if it runs already, so it is sent only once while a key is held.
 *
 * Those of a master, and of a mixed shade with texts of its own, also hear of the end of a tap, and go on.
 */
function driveControllers(shadeSvc: ShadeSvc, { shade, command, side, touch, purpose }: Touched, part: string): void {
  const instances = partsOf(shade[side])[part] as number[]
  const hearsOfTaps = shadeSvc.isMaster(shade) || (part === 'shade' && shade.canMessages?.[command])
  if (touch === 'holdRelease') stopControllers(shadeSvc, instances, purpose)
  else if (touch === 'press' || (touch === 'pressRelease' && hearsOfTaps)) {
    // The end of a tap doesn't say which way that went.
    const ways = command === 'stop' ? (['up', 'down'] as const) : [command]
    const told = ways.reduce((numbers, way) => free(shadeSvc, shade, numbers, way, 'shade'), instances)
    runControllers(shadeSvc, told, command, purpose)
  }
}

/** Dimmer outputs: those of the other direction stop first. */
function driveOutputs(shadeSvc: ShadeSvc, touched: Touched): void {
  if (!stopCheck(shadeSvc, touched)) return
  const { shade, command, side, touch, purpose } = touched
  const isMixed = shade.location === 'mixed'
  const texts = isMixed ? shade.z4CanMessages : shade.canMessages
  const { z4 = {} } = partsOf(shade[side])
  if (command === 'stop') {
    replaceShadeInstance(shadeSvc, isMixed ? Object.values(z4).flat() : numbersOf(shade, 'z4'), texts, command, purpose)
    return
  }
  const way = wayIn(z4, command)
  if (!z4[way]) console.error(`ERROR: Shade command for ${side} error command unknown`)
  replaceShadeInstance(shadeSvc, z4[opposites[way]], texts, 'stop', purpose)
  const outputs = free(shadeSvc, shade, z4[way] ?? [], command, 'z4')
  replaceShadeInstance(shadeSvc, outputs, texts, touch === 'hold' && !isMixed ? `${way}Hold` : way, purpose)
}

/** Sends a text to each number in turn. One for "up" also opens. */
function replaceShadeInstance(
  { services }: ShadeSvc,
  numbers: number[] = [],
  texts: ShadeTexts = {},
  name: string,
  purpose: Purpose,
): void {
  const text = texts[name] ?? texts[name.replace('open', 'up').replace('close', 'down')]
  if (!text) {
    console.error(`ERROR: Shade command error command unknown ${name}`)
    return
  }
  for (const number of numbers) {
    const byte = `0x${number.toString(16).padStart(2, '0')}`
    services.dgnSvc.canHandler(JSON.parse(JSON.stringify(text).replaceAll('{shadeCircuits}', byte)), purpose)
  }
}

/** The touch that a shade with texts of its own doesn't hear of, by its stop type. */
const unheard: Record<string, CircuitEvent> = { touchstop: 'holdRelease', holdstop: 'pressRelease' }

/**
 * Whether a shade with texts of its own hears of a touch. A stop type that ends with a side, "touchstopNight", is for that
 * side only. What is cut short stops any shade.
 */
function stopCheck({ services }: ShadeSvc, { shade: { stopType = 'holdstop' }, touch, side }: Touched): boolean {
  const [, type = '', itsSide] = /^(.*stop)?(.*)$/.exec(stopType.toLowerCase()) ?? []
  const isMeant = !itsSide || without(itsSide, 'circuit', 'shade') === without(side.toLowerCase(), 'circuit', 'shade')
  return services.dgnSvc.begun.isCut || unheard[isMeant ? type : 'holdstop'] !== touch
}
