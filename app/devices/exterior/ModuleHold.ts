import { BleConstants } from '../../../classes/BLE/BleConstants'
import { canTxFrame } from '../../../common/canTxFrame'
import type { Circuit } from '../../../common/circuit'
import type { Services } from '../../services'

const { MESSAGE_IO_STM_CAN_TX_REPEAT_ID_0: FIRST } = BleConstants
/** The module repeats so many frames at a time. */
const SLOTS = 3

/**
 * Has the module itself repeat the frames of a button while a finger holds it.
 *
 * Over Bluetooth that is steadier than a phone. The module pauses by itself when it hears nothing for two seconds.
 */
export class ModuleHold {
  /** Messages to the module are under way: a hold that comes now is left out. */
  #isBusy = false
  /** How many frames it was asked to repeat. */
  #started = 0

  constructor(readonly services: Services) {}

  /** Whether the button moves this way: only over Bluetooth, and only if it is configured for it. */
  drives({ bleInterval }: Circuit): boolean {
    return Boolean(bleInterval) && this.services.SocketSvc.activeSocket() === 'local'
  }

  /** Starts the repetition, and keeps it going at every later call. */
  hold({ bleInterval = 0, intervalHold = [] }: Circuit): void {
    if (this.#isBusy) return
    const { bleSocketSvc, dgnSvc } = this.services
    const frames = intervalHold.slice(0, SLOTS)
    // All are asked for at once, so that nothing is left to ask for when the finger leaves.
    const messages = frames.map((text, i) =>
      this.#started > 0
        ? bleSocketSvc.bleContinueHoldMessage(FIRST + i, i)
        : bleSocketSvc.bleStartHoldMessage(fieldsOf(text), FIRST + i, i, bleInterval),
    )
    this.#started = frames.length
    dgnSvc.begun.count()
    this.#isBusy = true
    // After a failure nothing is asked for again: the finger has to come down anew.
    Promise.all(messages).then(() => this.#rest(), console.log)
  }

  /** Stops every frame at once, each with a last one. What is still on its way to the module doesn't start any more. */
  release({ intervalHoldRelease = [] }: Circuit): void {
    const { bleSocketSvc, dgnSvc } = this.services
    const count = Math.min(SLOTS, Math.max(this.#started, intervalHoldRelease.length))
    const stops = Array.from({ length: count }, (_, i) => {
      const last = intervalHoldRelease[i] ?? intervalHoldRelease.at(-1)
      dgnSvc.begun.count()
      return bleSocketSvc.bleStopHoldMessageArray(last ? [fieldsOf(last)] : [], FIRST + i, i)
    })
    this.#started = 0
    this.#isBusy = true
    Promise.allSettled(stops).then(() => this.#rest())
  }

  #rest(): void {
    this.#isBusy = false
  }
}

/** The fields of a command with every byte as "0x6E", where a configuration may have written "6E". */
function fieldsOf(command: string): string[] {
  const [word, ...fields] = command.split(',').map(field => field.trim())
  const { id = '', data = [] } = canTxFrame(fields) ?? {}
  return [word, id, ...data]
}
