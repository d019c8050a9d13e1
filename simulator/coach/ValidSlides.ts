import { twoBytes } from '../bytes'
import { tellChanges } from '../Tell'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { NONE } from './units'

const [STOP, EXTEND] = [0, 1]
const [DEFLATED, INFLATED, TRANSITION] = [1, 2, 0]
const [NO_ACTION, INFLATING, VENTING] = [0, 1, 2]
/** In percent per second. */
const SPEED = 10
/** In seconds: how long a seal takes, and after how long without a command a room stops. */
const SEALING = 2
const PATIENCE = 2

interface Room {
  instance: number
  /** In percent: 100 is out. */
  position: number
  motion: number
  /** Seconds since the last command. */
  silence: number
  /** Seconds that the seal has been venting, up to `SEALING`: then the room may move. */
  vented: number
  /** Tells what is wrong with its running. */
  protest: ReturnType<typeof tellChanges>
}

/** The controller of slide rooms with inflatable seals. A seal is let out before its room moves, and fills when it rests. */
export class ValidSlides implements Family {
  readonly address = 0x9e
  readonly rooms: Room[]

  readonly messages: Message[] = [
    {
      dgn: DGN.SLIDE_STATUS,
      every: 5,
      onChange: true,
      data: () => this.rooms.map(room => [room.instance, NONE, room.motion]),
    },
    { dgn: DGN.PROPRIETARY_STATUS, every: 5, onChange: true, data: () => [...this.rooms.map(seal), this.#places()] },
  ]

  readonly commands: Family['commands'] = {
    [DGN.SLIDE_COMMAND]: ([instance, , motion]) => {
      const room = this.rooms[instance - 1]
      if (room) Object.assign(room, { motion, silence: 0 })
    },
  }

  constructor(readonly coach: Coach) {
    const { validSlides } = coach.configuration as { validSlides?: { slides: object[] } }
    this.rooms = (validSlides?.slides ?? []).map((_, i) => ({
      instance: i + 1,
      position: 0,
      motion: STOP,
      silence: 0,
      vented: 0,
      protest: tellChanges(protest => coach.tell(`slide room ${i + 1} ${protest}`)),
    }))
  }

  live(seconds: number): void {
    for (const room of this.rooms) this.#move(room, seconds)
  }

  #move(room: Room, seconds: number): void {
    room.silence += seconds
    if (room.motion === STOP) {
      room.vented = Math.max(0, room.vented - seconds)
      room.protest(undefined)
      return
    }
    room.vented = Math.min(SEALING, room.vented + seconds)
    if (room.vented === SEALING) {
      const way = room.motion === EXTEND ? SPEED : -SPEED
      room.position = Math.max(0, Math.min(100, room.position + way * seconds))
    }
    room.protest(this.coach.chassis.ignition ? 'MOVES WITH THE IGNITION ON' : undefined)
    if (room.silence <= PATIENCE) return
    room.motion = STOP
    room.protest('WAS LEFT WITHOUT A FINGER, and has stopped')
  }

  /** Two bits for each room from the fifth on: the first is set while it is in. */
  #places(): number[] {
    const bits = this.rooms.map(({ position }, i) => Number(position === 0) << (4 + 2 * i))
    return [0x68, 0xcf, NONE, ...twoBytes(bits.reduce((all, bit) => all | bit, 0))]
  }
}

/** Its state is in the lowest three bits of the last byte, what its valve does in the next two. */
function seal({ instance, motion, vented }: Room): number[] {
  const state = vented === 0 ? INFLATED : vented === SEALING ? DEFLATED : TRANSITION
  const idle = motion === STOP ? vented === 0 : vented === SEALING
  const valve = idle ? NO_ACTION : motion === STOP ? INFLATING : VENTING
  return [0x20, 0xcf, instance, NONE, NONE, NONE, NONE, state | (valve << 3)]
}
