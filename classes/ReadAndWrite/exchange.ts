import { ConnectionBasedAction } from './ConnectionBasedAction'
import type { LinkEventArgs, LinkEventName } from './LinkEvents'

/**
 * Sends a request and waits for the event that answers it, whoever caused it. Gives what the event tells.
 *
 * `patience` is the time-out as a multiple of the usual one. `isAnswer` tells the answer from others of its kind.
 */
export function exchange<Name extends LinkEventName>(
  link: ConnectionBasedAction['link'],
  patience: number,
  request: () => Promise<void>,
  reply: Name,
  isAnswer: (args: LinkEventArgs<Name>) => boolean = () => true,
): Promise<LinkEventArgs<Name>> {
  return new ConnectionBasedAction<LinkEventArgs<Name>>(link)
    .setTimeout(patience * ConnectionBasedAction.DEFAULT_TIMEOUT)
    .on('start', request)
    .on(reply, event => {
      const args = event.args as LinkEventArgs<Name>
      if (isAnswer(args)) event.resolve(args)
    })
    .start()
}
