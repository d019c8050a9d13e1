import { bits, u16 } from '../../common/bytes'
import type { CanData, CommandList } from '../../common/can'
import { Utilities } from '../../common/Utilities'

/** What moves a room, by how its key is touched. */
type Action = 'press' | 'pressRelease' | 'hold' | 'holdRelease'

/** What a configuration says of a direction: commands in place of the usual ones. */
type Direction = { buttonText?: string } & { [action in Action]?: CommandList }

export interface ValidSlideConfig {
  name?: string
  refName?: string
  hide?: boolean
  priority?: number
  extend?: Direction
  retract?: Direction
}

const [STOP, EXTEND, RETRACT] = [0, 1, 2]

const sealStates = ['Transition', 'Deflated', 'Inflated', 'Vacuumed', 'Low Vacuum', 'FAULT HIGH PRESSURE']
const valveActions = ['No action', 'Inflating', 'Venting', 'Vacuuming']
const [SEAL, GENERAL] = [0x20, 0x68]

/** Slide rooms with inflatable seals, which a controller of their own drives. */
export class ValidSystem {
  /** The first has instance 1. */
  readonly slides: ValidSlide[]

  constructor(
    rooms: ValidSlideConfig[],
    readonly hide = false,
  ) {
    this.slides = rooms.map((room, i) => new ValidSlide(room, i + 1))
  }

  /** What the controller says in a message of its own: byte 0 tells what that is about. */
  VALID_SLIDES(data: CanData): void {
    if (data[0] === SEAL) this.slides[data[2] - 1]?.DAT_SEAL_STATUS_SINGLE(data)
    if (data[0] === GENERAL) this.DAT_SLIDE_GENERAL_STATUS(data)
  }

  /** Two bits for each room from the fifth on, of which the first tells whether it is in. */
  DAT_SLIDE_GENERAL_STATUS(data: CanData): void {
    const rooms = u16(data, 3) >> 4
    for (const [i, slide] of this.slides.entries()) {
      slide.slideStatus = bits(rooms, 2 * i, 1) ? 'Retracted' : 'Extended'
    }
  }

  SLIDE_STATUS(data: CanData): void {
    this.slides[data[0] - 1]?.SLIDE_STATUS_SINGLE(data)
  }
}

/** One of these rooms. */
export class ValidSlide {
  readonly name: string
  readonly hide: boolean
  readonly priority: number
  /** Whether the room moves that way. */
  readonly extend = { state: false }
  readonly retract = { state: false }
  /** Empty until it is told, as are the next two. */
  sealState = ''
  valveAction = ''
  /** "Extended" or "Retracted". */
  slideStatus = ''

  constructor(
    readonly config: ValidSlideConfig,
    readonly instance: number,
  ) {
    this.name = config.name ?? ''
    this.hide = config.hide ?? false
    this.priority = config.priority ?? 0
  }

  DAT_SEAL_STATUS_SINGLE(data: CanData): void {
    const seal = sealStates[bits(data[7], 0, 3)]
    if (seal) this.sealState = seal
    else console.log('Invalid Valid Slides status message')
    this.valveAction = valveActions[bits(data[7], 3, 2)]
  }

  SLIDE_STATUS_SINGLE([, , motion]: CanData): void {
    if (motion > RETRACT) return
    this.extend.state = motion === EXTEND
    this.retract.state = motion === RETRACT
  }

  /** What moves the room that way while its key is held, and stops it at the end of every touch. */
  commandsOf(direction: 'extend' | 'retract'): { [action in Action]?: CommandList } {
    const stop = this.#command(STOP)
    return {
      pressRelease: stop,
      hold: this.#command(direction === 'extend' ? EXTEND : RETRACT),
      holdRelease: stop,
      ...this.config[direction],
    }
  }

  #command(motion: number): CommandList {
    return [`can,0x0DFFE700,${Utilities.convertToHex(this.instance)},0,${motion},0xff,0xff,0xff,0xff,0xff`]
  }
}
