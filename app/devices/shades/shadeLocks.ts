import { numbersOf, type Shade, type ShadeCommand, type Wiring } from './Shade'
import type { ShadeSvc } from './shadeSvc'

/** What locks each way, and what takes the place of the lock. */
const locks = {
  up: ['lockOutShadeUp', 'ignoreUp'],
  down: ['lockOutShadeDown', 'ignoreDown'],
} as const

const lockOf = (command: ShadeCommand) => locks[command === 'up' || command === 'open' ? 'up' : 'down']

/** The numbers that never move that way. */
export const ignoredBy = (shade: Shade, command: ShadeCommand): number[] => shade[lockOf(command)[1]] ?? []

/** Whether a shade, or some of its numbers, may only move that way under a condition. */
export function hasLock(shade: Shade, command: ShadeCommand): boolean {
  const [lock, ignored] = lockOf(command)
  return shade[lock] === true && !shade[ignored]
}

/** Whether that condition doesn't hold now. */
export const isLocked = (shadeSvc: ShadeSvc, shade: Shade, command: ShadeCommand): boolean =>
  hasLock(shade, command) && !shadeSvc.passed

/** Those of the numbers that the touched shade or master may move now: none that belongs to a locked shade. */
export function free(
  shadeSvc: ShadeSvc,
  touched: Shade,
  numbers: number[],
  command: ShadeCommand,
  wiring: Wiring,
): number[] {
  if (command === 'stop') return numbers
  const shades = shadeSvc.all.filter(shade => shade === touched || !shadeSvc.isMaster(shade))
  const locked = shades.filter(shade => isLocked(shadeSvc, shade, command))
  const isHeldBy = (shade: Shade, number: number) =>
    (shade === touched || numbersOf(shade, wiring).includes(number)) &&
    (shade.lockOutCircuits?.includes(number) ?? true)
  return numbers.filter(number => !locked.some(shade => isHeldBy(shade, number)))
}
