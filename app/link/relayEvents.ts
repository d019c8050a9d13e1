import type { Listener } from '../../common/Listeners'
import { canListeners } from './relayCan'
import { connectionListeners } from './relayConnection'
import { messageListeners } from './relayMessages'
import { pairingListeners } from './relayPairing'
import { syncListeners } from './relaySync'
import type { WebSocketSvc } from './webSocketSvc'

/** What the link itself does with an event. What the relay server tells with it may be anything. */
// biome-ignore lint/suspicious/noExplicitAny: each event has fields of its own
export type OwnListeners = Record<string, (link: WebSocketSvc, told: any) => void>

/** In ms: far longer than a module takes for an answer. */
const PATIENCE = 30_000

/** What the relay server understands. Whatever else the app asks needs the local link. */
const requests = new Set([
  'ackIdentity',
  'ackRemovePair',
  'attemptPairing',
  'blockRemoteConnection',
  'unblockRemoteConnection',
  'canMessage',
  'fileInfo',
  'fileVersion',
  'fileRead',
  'bleVersion',
  'stmVersion',
  'allVersions',
  'deviceList',
  'getCurrentState',
  'fwUpdate',
  'getGpsLocation',
  'remoteSwitching',
  'messageIo',
  'getCurrentStateByDgn',
  'leave',
])

/** What the app asks of the relay server by name, and what it hears from it. */
export const relayEvents = {
  on(this: WebSocketSvc, event: string, listener: Listener): void {
    this.listeners.on(event, listener)
    if (this.heard.has(event)) return
    this.heard.add(event)
    this.hear(event)
  },

  off(this: WebSocketSvc, event: string, listener: Listener): void {
    this.listeners.off(event, listener)
  },

  /** Has an event of the open connection reach its listeners. */
  hear(this: WebSocketSvc, event: string): void {
    this.socket?.on(event, told => {
      const translate = translations[event]
      if (translate) translate(this, told)
      else this.listeners.raise(event, told)
      this.services.RootState.apply()
    })
  },

  /** Sends a request at once or never. One that the relay server does not know is dropped. */
  emit(this: WebSocketSvc, event: string, data?: unknown, callback?: (answer: unknown) => void): void {
    if (event === 'tcpAV') sendToGateway(this, data as { data: string })
    else if (requests.has(event)) send(this, event, ...payload(this, event, data as object), callback)
    else console.warn('Unsupported event:', event)
  },

  emitUnchanged(this: WebSocketSvc, event: string, data?: unknown, callback?: (answer: unknown) => void): void {
    send(this, event, data, callback)
  },

  /**
   * Sends a request and waits for its answer, an event that has the same name unless another is given.
   *
   * It fails when the connection ends, when the module refuses, or after `within` ms: an answer may be lost on its way.
   */
  async ask(
    this: WebSocketSvc,
    request: string,
    data: object = {},
    { answer = request, within = PATIENCE }: { answer?: string; within?: number } = {},
    // biome-ignore lint/suspicious/noExplicitAny: each answer has fields of its own, and they may be anything
  ): Promise<any> {
    const timeOut = this.services.timers.create()
    const refusal = `${request}Nack`
    let resolve: Listener = () => {}
    let fail: Listener = () => {}
    try {
      return await new Promise((resolved, failed) => {
        resolve = told => resolved(told ?? {})
        fail = failed
        this.on(answer, resolve)
        this.on(refusal, fail)
        this.unanswered.add(fail)
        timeOut.after(within, () => fail('Timeout'))
        this.emit(request, data)
      })
    } finally {
      timeOut.stop()
      this.off(answer, resolve)
      this.off(refusal, fail)
      this.unanswered.delete(fail)
    }
  },
}

function send({ socket }: WebSocketSvc, event: string, ...message: unknown[]): void {
  // The socket would keep it until it is connected again, when it could do harm.
  if (socket?.connected) socket.emit(event, ...message.filter(part => part !== undefined))
  else console.log('socket not loaded')
}

/** What goes with a request: the phone's identity, and what was asked. */
function payload(link: WebSocketSvc, event: string, data: object = {}): object[] {
  if (event === 'canMessage') {
    const { id, data: bytes } = data as { id: string; data: string[] }
    return [{ id, data: bytes }]
  }
  const device = phoneOf(link)
  if (event !== 'ackIdentity' && event !== 'attemptPairing') return [{ ...data, device }]
  const { platform, deviceUUIDKey, coachID } = device
  const phone = { platform, deviceUUIDKey, deviceToken: link.registrationId }
  const identity = { ...data, ...phone, tags: ['vardane'], device: { ...phone, coachID: coachID ?? undefined } }
  return event === 'ackIdentity' ? [identity, {}] : [identity]
}

/** As the relay server knows them. */
const systems = { android: 'Android', ios: 'iOS', web: 'web' }

/** The phone as it is now. A request leaves a moment later, when the phone may have no coach any more. */
function phoneOf({ services }: WebSocketSvc) {
  const device = services.SocketSvc.getDevice()
  return { ...device, platform: systems[device.platform] }
}

/**
 * Sends a command to an IR gateway on the coach's network. One for another device comes back as "tcpAVLost", as does each without
 * a connection: no gateway is known then.
 */
function sendToGateway(link: WebSocketSvc, { data }: { data: string }): void {
  const { controlDeviceIpAddress, controlCommand } = JSON.parse(data)
  const isGateway = link.gcDeviceList.has(controlDeviceIpAddress)
  if (isGateway) send(link, 'tcpAV', { controlDeviceIpAddress, controlCommand, device: phoneOf(link) })
  else link.listeners.raise('tcpAVLost', { data })
}

/** Listeners get these in another form, and only from a module that can tell where it is. */
export const translations: OwnListeners = {
  getGpsLocationAck: link => tellPlace(link, 'getGpsLocationAck', 'success'),
  getGpsLocationNack: link => tellPlace(link, 'getGpsLocationAck', 'failed'),
  gpsLocation: (link, location) => tellPlace(link, 'gpsLocation', location),
}

function tellPlace(link: WebSocketSvc, event: string, told: unknown): void {
  if (link.isSynced && link.supports('gps')) link.listeners.raise(event, told)
}

export const ownListeners: OwnListeners = {
  ...connectionListeners,
  ...pairingListeners,
  ...syncListeners,
  ...canListeners,
  ...messageListeners,
  getGpsLocation(link, request) {
    if (link.isSynced && link.supports('gps')) link.emit('getGpsLocation', request)
  },
  remoteSwitching(link, { success }) {
    if (!link.isSynced || !link.supports('remoteSwitching')) return
    link.listeners.raise(success === '1' ? 'remoteSwitchingAck' : 'remoteSwitchingNack')
  },
  serialMessageRead: (_, message) => console.log('serialMessageRead', message),
}
