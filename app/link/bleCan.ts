import { frameBytes } from '../../classes/ReadAndWrite/frameBytes'
import { logSentFrame } from '../../classes/ReadAndWrite/frameLog'
import { twoBytes } from '../../common/bytes'
import type { CanCommand, CanTxFrame } from '../../common/can'
import { canTxFrame } from '../../common/canTxFrame'
import { Moment } from '../../common/Moment'
import type { BleSocketSvc } from './bleSocketSvc'

/** What the module is to do with a frame that it repeats by itself. */
const START = 1
const CONTINUE = 2
const STOP = 5
/** In ms: the module pauses unless it is told to go on within this time. */
const HOLD_TIME = 2000
/** In ms: how long it has to confirm that it has stopped. */
const STOP_PATIENCE = 500

/** A configured command, split at its commas: "can", the identifier and eight bytes. */
type SplitCommand = string[]

/** The frames between the panel and the coach's bus. */
export const bleCan = {
  async sendCAN(
    this: BleSocketSvc,
    frame: CanTxFrame,
    isStop = false,
    isWanted = () => true,
    isUrgent = true,
  ): Promise<void> {
    if (!(isStop ? this.isAuthenticated : this.isReady)) throw 'No connection to VARDANE'
    if (!isStop && !this.takesCommands) throw 'Cannot send CAN while write locked'
    await this.inTurn((ticket, connection) => {
      Object.assign(ticket, { isWanted, isUrgent })
      return connection.sendCAN(ticket, frame)
    }, true)
  },

  async sendOneByOne(this: BleSocketSvc, frames: CanTxFrame[]): Promise<void> {
    // All but the first pass a lock, as a stop does: one that comes meanwhile would keep them back for good.
    for (const [i, frame] of frames.entries()) await this.sendCAN(frame, i > 0, undefined, false)
  },

  /** This link needs no delay. */
  delayedCAN(this: BleSocketSvc, command: CanCommand): void {
    const frame = canTxFrame(command)
    if (frame) this.sendCAN(frame).catch(reason => console.log(reason))
  },

  /**
   * Has the module repeat a frame every `interval` ms for as long as a finger holds a button.
   *
   * `paramID` is one of its three places for such frames, `index` tells several of one button apart. Gives the module's
   * reply, and fails when the repetition is stopped before it has begun.
   */
  bleStartHoldMessage(
    this: BleSocketSvc,
    command: SplitCommand,
    paramID: number,
    index: number,
    interval: number,
  ): Promise<Uint8Array> {
    const frame = frameOf(command)
    const message = [index + 1, START, ...twoBytes(interval), ...twoBytes(HOLD_TIME), ...frameBytes(frame)]
    this.holds.set(paramID, message)
    return this.inTurn(async (ticket, connection) => {
      if (connection.type === 'connectionTypeLegacy') throw 'The module cannot repeat frames'
      ticket.isWanted = () => this.holds.get(paramID) === message
      await connection.getParamater(ticket, paramID)
      if (this.holds.get(paramID) !== message) throw 'Stopped'
      if (!this.services.SocketSvc.takesCommands) throw 'The module takes no commands'
      logSentFrame(frame)
      return connection.startIntervalMessage(ticket, paramID, message)
    }, true)
  },

  /** Keeps the module from pausing, unless it was stopped. It wants to hear this at least every two seconds. */
  bleContinueHoldMessage(this: BleSocketSvc, paramID: number, index: number): Promise<Uint8Array> {
    return this.inTurn(async (ticket, connection) => {
      ticket.isWanted = () => this.holds.has(paramID)
      return connection.continueIntervalMessage(ticket, paramID, [index + 1, CONTINUE])
    }, true)
  },

  /** Ends what `bleStartHoldMessage` has begun, with a last frame. Stops need not wait for each other. */
  bleStopHoldMessage(this: BleSocketSvc, command: SplitCommand, paramID: number, index: number): Promise<Uint8Array> {
    return this.bleStopHoldMessageArray([command], paramID, index)
  },

  /** Ends what `bleStartHoldMessage` has begun, with several last frames. */
  bleStopHoldMessageArray(
    this: BleSocketSvc,
    commands: SplitCommand[],
    paramID: number,
    index: number,
  ): Promise<Uint8Array> {
    const { SocketSvc, timers } = this.services
    const frames = commands.map(frameOf)
    const message = [index + 1, STOP, frames.length, ...frames.flatMap(frameBytes)]
    const stop = (isWanted = () => true) =>
      this.inTurn((ticket, connection) => {
        ticket.isWanted = isWanted
        for (const frame of frames) logSentFrame(frame)
        return connection.stopIntervalMessage(ticket, paramID, message)
      }, true)
    this.holds.delete(paramID)
    const stopped = stop()
    // A module that has missed it would go on. What another touch has begun since then has a stop of its own.
    const reminder = timers.every(STOP_PATIENCE, () => {
      if (!this.holds.has(paramID)) stop(() => reminder.running)
    })
    const settled = stopped.finally(() => reminder.stop())
    settled.catch(() => {
      if (this.isAuthenticated && this.connection?.isConnected) return
      const lost = new Moment()
      SocketSvc.stopLater(async link => {
        if (link === this) return stop()
        // Through the relay server only the movement has to end, once the module has paused for want of its phone.
        if (lost.elapsed < HOLD_TIME) throw 'The module still goes on by itself'
        return Promise.all(frames.map(frame => link.sendCAN(frame, true)))
      })
    })
    return stopped
  },
}

const frameOf = ([, id, ...data]: SplitCommand): CanTxFrame => ({ id, ext: true, data })
