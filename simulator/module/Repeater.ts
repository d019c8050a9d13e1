import { BleConstants } from '../../classes/BLE/BleConstants'
import type { BusNode } from '../bus'
import { readU16 } from '../bytes'
import type { CanPort } from './CanPort'
import type { Property } from './Processor'

const { MESSAGE_IO_STM_CAN_TX_REPEAT_ID_0: FIRST, STATUS_OK: OK } = BleConstants
const [START, CONTINUE, PAUSE, STOP, STOP_WITH_MESSAGES] = [1, 2, 3, 4, 5]
/** An identifier without its source address, and the data. */
const MESSAGE = 11

interface Slot {
  setting: number[]
  /** In ms; it pauses when nobody says in time that it shall go on. */
  interval: number
  patience: number
  dueAt: number
  pausesAt: number
}

/** Repeats messages on the bus for as long as somebody holds a key on a phone. */
export class Repeater implements BusNode {
  #slots: Slot[] = [0, 1, 2].map(() => ({ setting: [0, 0], interval: 0, patience: 0, dueAt: Infinity, pausesAt: 0 }))

  constructor(
    readonly port: CanPort,
    /** Tells the phones that a slot has paused. */
    readonly paused: (property: number, notice: number[]) => void,
  ) {
    port.bus.join(this)
  }

  readonly properties: Record<number, Property> = Object.fromEntries(
    this.#slots.map((slot, i) => [
      FIRST + i,
      { get: () => slot.setting, set: value => [OK, value[0], this.#perform(slot, value)] } satisfies Property,
    ]),
  )

  live(): void {
    const { now } = this.port.bus
    for (const [i, slot] of this.#slots.entries()) {
      if (now < slot.dueAt) continue
      if (now >= slot.pausesAt) {
        slot.dueAt = Infinity
        this.paused(FIRST + i, [OK, slot.setting[0], PAUSE])
      } else {
        slot.dueAt = now + slot.interval
        this.port.send(slot.setting.slice(6))
      }
    }
  }

  /** Answers with what it did. */
  #perform(slot: Slot, value: Uint8Array): number {
    const { now } = this.port.bus
    const action = value[1]
    if (action === START) {
      slot.setting = [...value]
      slot.interval = readU16(value, 2)
      slot.patience = readU16(value, 4)
      slot.dueAt = now
    }
    if (action === START || action === CONTINUE) slot.pausesAt = now + slot.patience
    if (action === STOP || action === STOP_WITH_MESSAGES) slot.dueAt = Infinity
    if (action === STOP_WITH_MESSAGES) {
      for (let i = 0; i < value[2]; i++) this.port.send(value.slice(3 + MESSAGE * i, 3 + MESSAGE * (i + 1)))
    }
    return action
  }
}
