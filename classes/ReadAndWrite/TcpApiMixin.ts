import { Utilities } from '../../common/Utilities'
import type { BleConnection } from '../BLE/BleConnection'
import type { Ticket } from './TicketDispenser'

interface WaitingText {
  dest: string
  bytes: Uint8Array
  hasLeft: () => void
  isLost: (reason: unknown) => void
}

class TcpState {
  tcpSendQueue: WaitingText[] = []
}

const operations = {
  /**
   * Has the module send a text to a device on the coach's network. Texts that wait for the link leave together.
   *
   * It takes a turn of its own: whoever waits for it inside a turn waits for ever.
   */
  tcpSend(this: BleConnection, dest: string, text: string): Promise<void> {
    return new Promise((hasLeft, isLost) => {
      this.tcpSendQueue.push({ dest, bytes: Utilities.stringToBytes(text), hasLeft, isLost })
      this.takeTicket(ticket => sendWaiting(this, ticket)).catch(isLost)
    })
  },
}

/** After one that cannot be sent, none is. */
async function sendWaiting(connection: BleConnection, ticket: Ticket): Promise<void> {
  const texts = connection.tcpSendQueue.splice(0)
  try {
    for (const { dest, bytes, hasLeft } of texts) {
      await connection.sendTcpData(ticket, dest, bytes)
      hasLeft()
    }
  } catch (error) {
    for (const { isLost } of texts) isLost(error)
  }
}

export type TcpApi = typeof operations & TcpState

export const TcpApiMixin = {
  mixin(connection: BleConnection): void {
    Object.assign(connection, operations, new TcpState())
  },
}
