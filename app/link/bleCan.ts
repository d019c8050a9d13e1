import { frameBytes } from '../../classes/ReadAndWrite/frameBytes'
import type { CanCommand, CanRxFrame, CanTxFrame } from '../../common/can'
import { canTxFrame } from '../../common/canTxFrame'
import type { BleSocketSvc } from './bleSocketSvc'

/** What the module is to do with a frame that it repeats by itself. */
const START = 1
const CONTINUE = 2
const STOP = 5
/** In ms: the module pauses unless it is told to go on within this time. */
const HOLD_TIME = 2000

/** A configured command, split at its commas: "can", the identifier and eight bytes. */
type SplitCommand = string[]

/** The frames between the panel and the coach's bus. */
export const bleCan = {
  /** A frame that cannot go now is dropped: later it could do harm. */
  sendCAN(this: BleSocketSvc, frame: CanTxFrame): void {
    if (!this.isReady || !this.connection) console.log('No connection to VARDANE')
    else if (this.connection.writeLocked && !this.isStopping) console.log('Cannot send CAN while write locked')
    else this.inTurn((ticket, connection) => connection.sendCAN(ticket, frame), true)
  },

  /** To be called when the module is locked: from then on, the stop of what has begun would be dropped. */
  stopMachinery(this: BleSocketSvc): void {
    this.isStopping = true
    this.services.SocketSvc.finishCommands()
    this.isStopping = false
  },

  /** This link needs no delay. */
  delayedCAN(this: BleSocketSvc, command: CanCommand): void {
    const frame = canTxFrame(command)
    if (frame) this.sendCAN(frame)
  },

  /** Takes what the module has received, and puts back the bytes that it left out. */
  handleCanRx(this: BleSocketSvc, frames: CanRxFrame[]): void {
    if (this.connection?.isFilterCanMasksSupported) {
      if (!this.canPrep) return
      for (const frame of frames) this.canPrep.prepCanFromObj(frame)
    }
    this.processCAN(frames)
  },

  // The module repeats a frame while a finger holds a button. `paramID` is one of its three places for such frames,
  // `index` tells several of one button apart.

  /** Fulfilled with the module's reply, as the others are. `interval` is in ms. */
  bleStartHoldMessage(
    this: BleSocketSvc,
    command: SplitCommand,
    paramID: number,
    index: number,
    interval: number,
  ): Promise<Uint8Array> {
    const message = [index + 1, START, ...twoBytes(interval), ...twoBytes(HOLD_TIME), ...bytesOf(command)]
    return this.inTurn(async (ticket, connection) => {
      await connection.getParamater(ticket, paramID)
      return connection.startIntervalMessage(ticket, paramID, message)
    }, true)
  },

  bleContinueHoldMessage(this: BleSocketSvc, paramID: number, index: number): Promise<Uint8Array> {
    return this.inTurn(
      (ticket, connection) => connection.continueIntervalMessage(ticket, paramID, [index + 1, CONTINUE]),
      true,
    )
  },

  /** Ends the repetition with a frame of its own. */
  bleStopHoldMessage(this: BleSocketSvc, command: SplitCommand, paramID: number, index: number): Promise<Uint8Array> {
    return this.bleStopHoldMessageArray([command], paramID, index)
  },

  bleStopHoldMessageArray(
    this: BleSocketSvc,
    commands: SplitCommand[],
    paramID: number,
    index: number,
  ): Promise<Uint8Array> {
    const message = [index + 1, STOP, commands.length, ...commands.flatMap(bytesOf)]
    return this.inTurn((ticket, connection) => connection.stopIntervalMessage(ticket, paramID, message), true)
  },
}

const twoBytes = (number: number) => [number & 0xff, (number >> 8) & 0xff]

const bytesOf = ([, id, ...data]: SplitCommand) => frameBytes({ id, data })
