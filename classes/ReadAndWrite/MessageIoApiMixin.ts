/*
 * How a message travels to one of the module's processors and back, by the example of the module's way to its server:
 *
 * 1. A page asks by name: `getServerConnectionStatus` of the table in bleRequests.ts. It waits for its turn on the link and
 *    calls the operation of the connection that has the same name, in GeneralActionsMixin.ts.
 * 2. The operation sends a request and waits for the event that answers it: exchange.ts.
 * 3. The request, `sendStmGetConnectionStatus`, is a row of messageIoRequests.ts, which makes the bytes of the message.
 * 4. `_messageIoTx` of the connection, in BleEncryptedConnectionMixin.ts or BleLegacyConnectionMixin.ts, cuts them into
 *    packets, which BleConnection.ts writes.
 * 5. The module's packets come in the same way. When a message is whole, `_onMessageIoRx` finds its row in
 *    messageIoReplies.ts, and a reader of messageIoReaders.ts tells what the bytes mean.
 * 6. The row raises `serverConnectionStatus`, an event of LinkEvents.ts. It ends the wait, and bleEvents.ts hears it, as it
 *    does what the module tells unasked.
 *
 * So a new message has its numbers in BleConstants.ts and a row in messageIoRequests.ts or messageIoReplies.ts. A reply has
 * a line in LinkEvents.ts as well, and a request that waits for one an operation in the mixin that it fits. The simulated
 * module answers it in simulator/module/processors.ts.
 */

import { type ByteOrder, bigEndian, littleEndian } from './byteOrder'
import type { ModuleLink } from './ModuleLink'
import { replies } from './messageIoReplies'
import { encryptedRequests, requests } from './messageIoRequests'

/** What every link can say to the module's processors and understands of them. */
export type MessageIoApi = typeof requests & typeof replies & ByteOrder
export type EncryptedMessageIoApi = typeof encryptedRequests

/** The messages to and from the module's processors. Their tables are in messageIoRequests.ts and messageIoReplies.ts. */
export const MessageIoApiMixin = {
  mixin(link: ModuleLink): void {
    console.log('MessageIoApiMixin')
    Object.assign(link, requests, replies, link.type === 'connectionTypeLegacy' ? bigEndian : littleEndian)
    if (link.type === 'connectionTypeEncrypted') Object.assign(link, encryptedRequests)
  },
}
