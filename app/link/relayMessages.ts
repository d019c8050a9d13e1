import type { MessageIoApiClass } from '../../classes/ReadAndWrite/MessageIoApiClass'
import type { Ticket } from '../../classes/ReadAndWrite/TicketDispenser'
import type { OwnListeners } from './relayEvents'
import type { WebSocketSvc } from './webSocketSvc'

/** The firmware of the BLE chip from which on the module keeps a log of those who gave it a wrong PIN. */
const LOG_SINCE = 3.08

/** What goes to the module's processors themselves. */
export const relayMessages = {
  getAuthenticationLog(this: WebSocketSvc): void {
    askForLog(this, 'authenticationLog', (module, ticket) => module.getAuthenticationLog(ticket))
  },

  clearAuthenticationLog(this: WebSocketSvc): void {
    askForLog(this, 'authenticationLogCleared', (module, ticket) => module.clearAuthenticationLog(ticket))
  },
}

/** The log itself stays with `messageIoApi`. */
function askForLog(
  { bleVersion, isSynced, listeners, messageIoApi }: WebSocketSvc,
  answer: string,
  work: (module: MessageIoApiClass, ticket: Ticket) => Promise<void>,
): void {
  if (!isSynced) return
  if (!(Number.parseFloat(bleVersion) >= LOG_SINCE)) {
    listeners.raise('authenticationLogNotSupported')
    return
  }
  messageIoApi
    .takeTicket(ticket => work(messageIoApi, ticket))
    .then(
      () => listeners.raise(answer),
      // It is in the log of the turns.
      () => {},
    )
}

export const messageListeners: OwnListeners = {
  messageIo(link, { message }) {
    if (link.supports('messageIo')) link.messageIoApi.receive(message)
  },
  messageIoAck: () => console.log('The module has got the message'),
  messageIoNack: () => console.log('The module has not got the message'),
}
