import { ConnectionBasedAction } from './ConnectionBasedAction'
import type { LinkEventArgs, LinkEventName } from './LinkEvents'

/**
 * Sends a request and waits for the event that answers it, whoever caused it. Gives what the event tells.
 *
 * `patience` is the time-out as a multiple of the usual one.
 */
export function exchange<Name extends LinkEventName>(
  link: ConnectionBasedAction['link'],
  patience: number,
  request: () => Promise<void>,
  reply: Name,
): Promise<LinkEventArgs<Name>> {
  return new ConnectionBasedAction<LinkEventArgs<Name>>(link)
    .setTimeout(patience * ConnectionBasedAction.DEFAULT_TIMEOUT)
    .on('start', request)
    .on(reply, ({ args, resolve }) => resolve(args as LinkEventArgs<Name>))
    .start()
}
