import type { Purpose } from '../../../common/can'
import type { CircuitEvent } from '../../core/gestures'
import { DIMMER } from '../lighting/Light'
import { opposites, partsOf, type ShadeCommand, type Side, wayIn } from './Shade'
import { free, ignoredBy } from './shadeLocks'
import type { ShadeSvc } from './shadeSvc'

const CONTROLLER = '0x19FEDF00'
const FULL = 200

/** In seconds: it runs by itself after a tap, and while a finger holds its key it is asked every second to go on. */
const [RUN, JOG] = [30, 2]
const runs: Partial<Record<ShadeCommand, number>> = { up: 0x85, down: 0x45 }
const jogs: Partial<Record<ShadeCommand, number>> = { up: 0x81, down: 0x41 }

type Jog = (
  this: ShadeSvc,
  name: string,
  command: ShadeCommand,
  side: Side,
  touch: CircuitEvent,
  purpose?: Purpose,
) => void

/** The commands to shades that have none of their own. */
export const shadeJogs: Record<'shadeJog' | 'z4ShadeJog', Jog> = {
  shadeJog(name, command, side, touch, purpose) {
    const shade = this.shades[name]
    const { joggable = [] } = partsOf(shade[side])
    if (command === 'stop') {
      if (isHeld(touch)) stopControllers(this, joggable, purpose)
      return
    }
    if (touch === 'press' && shade.ignorePress) return
    const ignored = ignoredBy(shade, command)
    const instances = free(this, shade, joggable, command, 'shade').filter(instance => !ignored.includes(instance))
    const level = touch === 'press' && shade.sendMotorZero ? 0 : FULL
    const [code = 0, seconds] = isHeld(touch) ? [jogs[command], JOG] : [runs[command], RUN]
    send(this, CONTROLLER, instances, [level, code, seconds], purpose)
  },

  /** The same for the dimmer outputs of a master. Those of the other direction are switched off first. */
  z4ShadeJog(name, command, side, touch, purpose) {
    const shade = this.shades[name]
    const { z4 = {} } = partsOf(shade[side])
    const switchOff = (outputs: number[] = []) => send(this, DIMMER, outputs, [0, 3, 0], purpose)
    if (command === 'stop') {
      if (isHeld(touch)) switchOff(Object.values(z4).flat())
      return
    }
    const way = wayIn(z4, command)
    switchOff(z4[opposites[way]])
    const [code, seconds] = isHeld(touch) ? [1, JOG] : [5, RUN]
    send(this, DIMMER, free(this, shade, z4[way] ?? [], way, 'z4'), [FULL, code, seconds], purpose)
  },
}

const isHeld = (touch: CircuitEvent) => touch === 'hold' || touch === 'holdRelease'

/** Lets controllers run by themselves. */
export function runControllers(shadeSvc: ShadeSvc, instances: number[], command: ShadeCommand, purpose: Purpose): void {
  send(shadeSvc, CONTROLLER, instances, [FULL, runs[command] ?? 0, RUN], purpose)
}

export function stopControllers(shadeSvc: ShadeSvc, instances: number[], purpose?: Purpose): void {
  send(shadeSvc, CONTROLLER, instances, [0, 4, 0], purpose)
}

function send(
  { services }: ShadeSvc,
  id: string,
  numbers: number[],
  [level, command, seconds]: [level: number, command: number, seconds: number],
  purpose?: Purpose,
): void {
  for (const number of numbers) {
    services.SocketSvc.sendCAN([id, number, 0xff, level, command, seconds, 0, 0xff, 0xff], purpose)
  }
}
