import { type ByteOrder, bigEndian, littleEndian } from './byteOrder'
import { type ModuleLink, mixInto } from './ModuleLink'
import { replies } from './messageIoReplies'
import { encryptedRequests, requests } from './messageIoRequests'

/** What every link can say to the module's processors and understands of them. */
export type MessageIoApi = typeof requests & typeof replies & ByteOrder
export type EncryptedMessageIoApi = typeof encryptedRequests

/** The messages to and from the module's processors. Their tables are in messageIoRequests.ts and messageIoReplies.ts. */
export const MessageIoApiMixin = {
  mixin(link: ModuleLink): void {
    console.log('MessageIoApiMixin')
    mixInto(link, requests, replies, link.type === 'connectionTypeLegacy' ? bigEndian : littleEndian)
    if (link.type === 'connectionTypeEncrypted') mixInto(link, encryptedRequests)
  },
}
