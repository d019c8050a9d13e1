import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { named } from './named'
import { NONE } from './units'

/** Percent per second: a shade takes 20 s from end to end. */
const SPEED = 5

interface Shade {
  instance: number
  name: string
  /** In percent: 100 is up. */
  position: number
  moves: 'up' | 'down' | undefined
  /** Seconds that it still moves. */
  left: number
  locked: boolean
  lastCommand: number
  /** It runs only as long as it is told to, and has its instance in place of its group. */
  isJoggable: boolean
}

export class Shades implements Family {
  readonly address = 0x9a
  readonly controller = { type: 5, instance: 4 }
  readonly shades: Shade[]

  readonly messages: Message[] = [
    { dgn: DGN.WINDOW_SHADE_CONTROL_STATUS, every: 5, onChange: true, data: () => this.shades.map(status) },
  ]

  readonly commands: Family['commands'] = {
    [DGN.WINDOW_SHADE_CONTROL_COMMAND]: ([instance, , , command, duration]) => {
      const shade = this.shades.find(shade => shade.instance === instance)
      if (shade) this.#obey(shade, command, duration)
    },
  }

  constructor(readonly coach: Coach) {
    this.shades = coach.circuits('windowShadeControlStatus').map(({ number, name, type }) => ({
      instance: number,
      name,
      position: 100,
      moves: undefined,
      left: 0,
      locked: false,
      lastCommand: NONE,
      isJoggable: type === 'joggable',
    }))
  }

  /** By its name in the configuration, as people say it: "ps shade day". */
  find(name: string): Shade {
    return named('shade', this.shades, name)
  }

  live(seconds: number): void {
    for (const shade of this.shades) {
      if (!shade.moves) continue
      const way = shade.moves === 'up' ? SPEED : -SPEED
      shade.position = Math.max(0, Math.min(100, shade.position + way * seconds))
      shade.left -= seconds
      if (shade.left <= 0 || shade.position === (way > 0 ? 100 : 0)) shade.moves = undefined
    }
  }

  #obey(shade: Shade, command: number, duration: number): void {
    // Some panels send this at the end of a tap, but it is no command.
    if (command === 0) return
    shade.lastCommand = command
    if (command === 0x21 || command === 0x22) shade.locked = command === 0x21
    // The highest bits are the direction. With bit 2 the motor stops if it runs.
    const way = shade.locked ? undefined : ([undefined, 'down', 'up'] as const)[command >> 6]
    shade.moves = command & 0x04 && shade.moves ? undefined : way
    shade.left = duration
    this.coach.tell(`shades ${shade.name} ${shade.moves ?? `stopped at ${Math.round(shade.position)}%`}`)
  }
}

/**
 * Instance, group, motor level, then two bits each for the lock, for whether the motor runs, and for up and down; seconds
 * left and last command.
 */
function status({ instance, isJoggable, moves, left, locked, lastCommand }: Shade): number[] {
  const motor = moves ? { up: 0x14, down: 0x44 }[moves] : 0
  return [
    instance,
    isJoggable ? instance : NONE,
    moves ? 200 : 0,
    motor | Number(locked),
    moves ? Math.ceil(left) : 0,
    lastCommand,
  ]
}
