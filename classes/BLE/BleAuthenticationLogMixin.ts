import { exchange } from '../ReadAndWrite/exchange'
import type { AuthLogEntry, LinkEventArgs } from '../ReadAndWrite/LinkEvents'
import type { MessageIoApi } from '../ReadAndWrite/MessageIoApiMixin'
import type { ModuleLink } from '../ReadAndWrite/ModuleLink'
import type { Ticket } from '../ReadAndWrite/TicketDispenser'

class AuthenticationLogState {
  /** The link's copy of the log. */
  _authenticationLog: AuthLogEntry[] = []
}

/** A BLE link, or the one through the relay server. */
interface Link extends ModuleLink, MessageIoApi, AuthenticationLogApi {}

const operations = {
  async getAuthenticationLog(this: Link, ticket: Ticket): Promise<void> {
    const { log } = await exchange(this, 5, () => this.sendNrfGetAuthenticationLog(ticket), 'authenticationLog')
    this._authenticationLog = log
  },

  async clearAuthenticationLog(this: Link, ticket: Ticket): Promise<void> {
    await exchange(this, 5, () => this.sendNrfClearAuthenticationLog(ticket), 'authenticationLogCleared')
    this._authenticationLog = []
  },

  /** Takes over one entry that has changed. Where others are missing before it, the log is read anew. */
  _handleAuthenticationLogUpdated(this: Link, index: number, entry: AuthLogEntry): void {
    if (index <= this._authenticationLog.length) {
      this._authenticationLog[index] = entry
      return
    }
    console.warn('Authentication log index exceeds log length.')
    // Its failure is in the log of the turns.
    this.takeTicket(ticket => this.getAuthenticationLog(ticket)).catch(() => {})
  },
}

/** Keeps a link's copy of the log up to date. */
export function authenticationLogUpdated(
  link: Link,
  { status, index, entry }: Partial<LinkEventArgs<'authenticationLogUpdated'>>,
): void {
  if (index === undefined || entry === undefined) console.log('Invalid authenticationLogUpdated event received.')
  else if (status === 'success') link._handleAuthenticationLogUpdated(index, entry)
}

export type AuthenticationLogApi = typeof operations & AuthenticationLogState

/** The module's log of phones that tried to pair with a wrong PIN. */
export const BleAuthenticationLogMixin = {
  mixin(link: ModuleLink): void {
    Object.assign(link, operations, new AuthenticationLogState())
  },
}
