/*
 * Adds to a connection a request for the module's location, made with an account's credentials and
 * settled by the events that the module's answers raise.
 */
import { ConnectionBasedAction } from '../ReadAndWrite/ConnectionBasedAction'
import type { Ticket } from '../ReadAndWrite/TicketDispenser'
import type { BleConnection } from './BleConnection'

/** Where the module learns the location. */
export interface GpsAccount {
  username: string
  password: string
}

const operations = {
  /** Gives the location as the module tells it. */
  getGpsLocation(this: BleConnection, ticket: Ticket, { username, password }: GpsAccount): Promise<unknown> {
    return new ConnectionBasedAction<unknown>(this, ticket, 8 * ConnectionBasedAction.DEFAULT_TIMEOUT)
      .on('start', () => this.sendGetGpsLocation(ticket, username, password))
      .on('getGpsLocationAck', ({ args: { status }, reject }) => {
        // Success only acknowledges the request, so the promise stays open until `gpsLocation`
        // brings the result. Any other status rejects at once, with the status itself as the
        // reason.
        if (status !== 'success') reject(status)
      })
      .on('gpsLocation', ({ args, resolve }) => resolve(args))
      .start()
  },
}

export type GpsApi = typeof operations

export const GpsMixin = {
  mixin(connection: BleConnection): void {
    Object.assign(connection, operations)
  },
}
