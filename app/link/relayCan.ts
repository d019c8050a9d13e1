import { logSentFrame } from '../../classes/ReadAndWrite/frameLog'
import type { CanCommand, CanRxFrame, CanTxFrame } from '../../common/can'
import { canTxFrame } from '../../common/canTxFrame'
import { isRecord } from '../../common/records'
import { FramePump } from './FramePump'
import type { OwnListeners } from './relayEvents'
import type { WebSocketSvc } from './webSocketSvc'

/** So many frames may wait before the owner has to, and for how long, in ms. */
const CROWD = 20
const BUSY_TIME = 2000

/**
 * Commands with the messages that answer them, where the filters that older panels have written don't say so: from afar, such
 * an answer waits for up to a minute.
 */
const answers: Record<number, string> = { 131013: '0x1FFC7', 130809: '0x1FFE2' }
/** In ms after the last command: by then a device has answered. */
const ANSWER_TIME = 2000

const dgnOf = ({ id }: CanTxFrame) => (Number(id) >> 8) & 0x1ffff

/** Indicator commands, which modules take only slowly. */
const INDICATORS = 0xfed9

/** The frames between the panel and the coach's bus. */
export const relayCan = {
  /** A stop takes all that waits before it along, rather than wait for its turn. */
  async sendCAN(this: WebSocketSvc, frame: CanTxFrame, isStop = false): Promise<void> {
    if (!this.isAuthenticated) throw 'No connection to the relay server'
    const sent = this.pumps.commands.add(frame)
    if (isStop) this.pumps.commands.flush()
    await sent
  },

  async sendOneByOne(this: WebSocketSvc, frames: CanTxFrame[]): Promise<void> {
    for (const frame of frames) await this.sendCAN(frame)
  },

  delayedCAN(this: WebSocketSvc, command: CanCommand): void {
    const frame = canTxFrame(command)
    if (!frame || !this.isAuthenticated || this.services.RootState.blockCan) return
    const isIndicator = ((Number(frame.id) >> 8) & 0xffff) === INDICATORS
    const pump = isIndicator ? this.pumps.indicators : this.pumps.delayed
    pump.add(frame).catch(reason => console.log(reason))
  },
}

/** Three queues, each at a pace of its own. */
export function relayPumps(link: WebSocketSvc) {
  const { RootState, timers } = link.services
  const asking = new Map(Object.values(answers).map(answer => [answer, timers.create()]))
  const send = (frame: CanTxFrame) => {
    logSentFrame(frame)
    link.emit('canMessage', frame)
    const answer = answers[dgnOf(frame)]
    asking.get(answer)?.after(ANSWER_TIME, () => link.requestCurrentStateByDgn(answer))
  }
  const commands = new FramePump(timers, 50, frame => {
    if (commands.length > CROWD) {
      RootState.fullScreenLoadingPage = true
      link.busy.after(BUSY_TIME, () => {
        RootState.fullScreenLoadingPage = false
      })
    }
    send(frame)
  })
  // A question about a setting must not overtake the command that changes it.
  const slow = () => new FramePump(timers, 100, send, () => commands.length > 0)
  return { commands, indicators: slow(), delayed: slow() }
}

const isByte = (value: unknown) => Number.isInteger(value) && Number(value) >= 0 && Number(value) <= 0xff

/** Readers look things up by the bytes of a frame, and commands go to where it came from. */
function isFrame(frame: unknown): frame is CanRxFrame {
  const hasHead = isRecord(frame) && typeof frame.DGN === 'string' && isByte(frame.SA ?? 0)
  if (hasHead && Array.isArray(frame.data) && frame.data.every(byte => isByte(byte ?? 0))) return true
  console.warn('The relay server has sent a frame that is none')
  return false
}

/** What the module has left out may come as null. */
function withoutGaps({ DGN, SA, data }: CanRxFrame): CanRxFrame {
  return { DGN, SA: SA ?? undefined, data: data.map(byte => byte ?? 0xff) }
}

export const canListeners: OwnListeners = {
  canMessage(link, frames) {
    if (Array.isArray(frames)) link.handleCanRx(frames.filter(isFrame).map(withoutGaps))
  },
}
