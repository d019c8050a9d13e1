import { BleConstants } from '../../../classes/BLE/BleConstants'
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
    // All are asked for at once, so that nothing is left to ask for when the finger leaves.
    const messages =
      this.#started > 0
        ? Array.from({ length: this.#started }, (_, i) => bleSocketSvc.bleContinueHoldMessage(FIRST + i, i))
        : this.#commandsOf(intervalHold).map((command, i) =>
            bleSocketSvc.bleStartHoldMessage(command, FIRST + i, i, bleInterval),
          )
    this.#started = messages.length
    dgnSvc.begun.count()
    this.#isBusy = true
    // After a failure nothing is asked for again: the finger has to come down anew.
    Promise.all(messages).then(() => this.#rest(), console.log)
  }

  /** Stops every frame at once, each with a last one. What is still on its way to the module doesn't start any more. */
  release({ intervalHoldRelease = [] }: Circuit): void {
    const { bleSocketSvc, dgnSvc } = this.services
    const commands = this.#commandsOf(intervalHoldRelease)
    const stops = Array.from({ length: Math.max(this.#started, commands.length) }, (_, i) => {
      const last = commands[i] ?? commands.at(-1)
      dgnSvc.begun.count()
      return bleSocketSvc.bleStopHoldMessageArray(last ? [last] : [], FIRST + i, i)
    })
    this.#started = 0
    this.#isBusy = true
    Promise.allSettled(stops).then(() => this.#rest())
  }

  #rest(): void {
    this.#isBusy = false
  }

  /**
   * The commands of a list that can be sent, in the form that the module's operations take. Whatever a configuration has in
   * its place, this doesn't fail: a stop depends on it.
   */
  #commandsOf(texts: string[]): string[][] {
    const frames = [texts].flat().flatMap(text => this.services.dgnSvc.frameOf(text) ?? [])
    return frames.slice(0, SLOTS).map(({ id, data }) => ['can', id, ...data])
  }
}
