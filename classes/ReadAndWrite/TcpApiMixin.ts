import { Utilities } from '../../common/Utilities'
import type { BleConnection } from '../BLE/BleConnection'

class TcpState {
  tcpSendQueue: { dest: string; bytes: Uint8Array }[] = []
}

const operations = {
  /**
   * Has the module send a text to a device on the coach's network. Texts that wait for the link leave together.
   *
   * It takes a turn of its own: whoever waits for it inside a turn waits for ever.
   */
  tcpSend(this: BleConnection, dest: string, text: string): Promise<void> {
    this.tcpSendQueue.push({ dest, bytes: Utilities.stringToBytes(text) })
    return this.takeTicket(async ticket => {
      for (const { dest, bytes } of this.tcpSendQueue.splice(0)) await this.sendTcpData(ticket, dest, bytes)
    })
  },
}

export type TcpApi = typeof operations & TcpState

export const TcpApiMixin = {
  mixin(connection: BleConnection): void {
    Object.assign(connection, operations, new TcpState())
  },
}
