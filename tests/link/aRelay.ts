import { vi } from 'vitest'
import { MemorySocket } from '../../platform/memory'
import { aPanel } from '../panel'
import { settle } from '../settle'

/** In ms. */
const ANSWER = 10

// biome-ignore lint/suspicious/noExplicitAny: each request has fields of its own
type Answers = Record<string, (told: any) => [event: string, told?: unknown] | undefined>

/** A panel on its remote link. The relay server is the test: it says what `says` and `answers` tell. */
export async function aRemotePanel({ stored = {}, answers = {} as Answers } = {}) {
  const panel = aPanel({ stored: { coachID: 'VARDANE-0042', blePairedDevice: 'C0:FF:EE:00:00:42', ...stored } })
  panel.Settings.blePinCode = '1234'
  const relay = {
    answers,
    /** Every connection that was opened. */
    sockets: [] as MemorySocket[],
    says: (event: string, told?: unknown) => void relay.sockets.at(-1)?.receive(event, told),
    /** What the panel has sent since the last call: "attemptPairing", or all that came with it. */
    heard: () =>
      relay.sockets.flatMap(({ sent }) => sent.splice(0)) as [event: string, told: Record<string, unknown>][],
    events: () => relay.heard().map(([event]) => event),
    /** Lets the panel in, which then syncs. */
    async accepts() {
      relay.says('connect')
      relay.says('ackAuthorizationAccepted', {})
      await vi.advanceTimersByTimeAsync(20 * ANSWER)
    },
  }
  panel.platform.openSocket = url => {
    const socket = new MemorySocket(url)
    const emit = socket.emit.bind(socket)
    socket.emit = (event: unknown, ...told: unknown[]) => {
      emit(event, ...told)
      const answer = relay.answers[String(event)]?.(told[0])
      if (answer) setTimeout(() => socket.receive(...answer), ANSWER)
    }
    relay.sockets.push(socket)
    return socket
  }
  panel.SocketSvc.processCANImpl = vi.fn()
  panel.SocketSvc.setActiveSocket('remote')
  await settle()
  return Object.assign(panel, { link: panel.webSocketSvc, relay })
}
