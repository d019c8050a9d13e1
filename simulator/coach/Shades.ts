import type { Tell } from '../Tell'
import { circuitsOf } from './circuits'
import { DGN } from './DGN'
import { type Family, type Message, presentation } from './Family'

/** Percent per second: a shade takes 20 s from end to end. */
const SPEED = 5

interface Shade {
  instance: number
  name: string
  /** In percent: 100 is up. */
  height: number
  moves: 'up' | 'down' | undefined
  /** Seconds that it still moves. */
  left: number
}

export class Shades implements Family {
  readonly address = 0x9a
  readonly shades: Shade[] = circuitsOf('windowShadeControlStatus').map(({ number, name }) => ({
    instance: number,
    name,
    height: 100,
    moves: undefined,
    left: 0,
  }))

  readonly messages: Message[] = [
    { dgn: DGN.WINDOW_SHADE_CONTROL_STATUS, every: 5, onChange: true, data: () => this.shades.map(status) },
    ...presentation(5, 4),
  ]

  readonly commands: Family['commands'] = {
    [DGN.WINDOW_SHADE_CONTROL_COMMAND]: ([instance, , , command, duration]) => {
      const shade = this.shades.find(shade => shade.instance === instance)
      if (!shade) return
      // The highest bits are the direction.
      shade.moves = ([undefined, 'down', 'up'] as const)[command >> 6]
      shade.left = duration
      this.tell(`shades ${shade.name} ${shade.moves ?? `stopped at ${Math.round(shade.height)}%`}`)
    },
  }

  constructor(readonly tell: Tell) {}

  live(seconds: number): void {
    for (const shade of this.shades) {
      if (!shade.moves) continue
      const way = shade.moves === 'up' ? SPEED : -SPEED
      shade.height = Math.max(0, Math.min(100, shade.height + way * seconds))
      shade.left -= seconds
      if (shade.left <= 0 || shade.height === (way > 0 ? 100 : 0)) shade.moves = undefined
    }
  }
}

/** Instance, group, motor level, and in bits 4 to 7 of the next byte whether it goes up or down; seconds left. */
function status({ instance, moves, left }: Shade): number[] {
  const direction = { up: 0x10, down: 0x40 }
  return [instance, 0xff, moves ? 200 : 0, moves ? direction[moves] : 0, moves ? Math.ceil(left) : 0]
}
