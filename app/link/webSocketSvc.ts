import { MessageIoApiClass } from '../../classes/ReadAndWrite/MessageIoApiClass'
import { TicketDispenser } from '../../classes/ReadAndWrite/TicketDispenser'
import { Utilities } from '../../common/Utilities'
import type { Socket } from '../../platform/Platform'
import { addOperations, type Joined } from '../core/Service'
import type { Services } from '../services'
import type { Link, ServerConnection } from './Link'
import { LinkSvc, LOCK_TIME } from './LinkSvc'
import { rangeCheck } from './rangeCheck'
import { relayCan, relayPumps } from './relayCan'
import { relayConnection } from './relayConnection'
import { ownListeners, relayEvents, translations } from './relayEvents'
import { relayMessages } from './relayMessages'
import { relayPairing } from './relayPairing'
import { relaySync } from './relaySync'

const operations = [relayConnection, relayPairing, relayEvents, relaySync, relayCan, relayMessages, rangeCheck] as const
export interface WebSocketSvc extends Joined<typeof operations> {}

const SIGNS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789'

/** The link to the module through the relay server, to which phone and module both are connected. */
export class WebSocketSvc extends LinkSvc implements Link {
  // The connection to the relay server
  socket: Socket | undefined
  /** The events that the relay server may tell: those that somebody has ever listened to. */
  readonly heard = new Set(Object.keys(translations))
  /** Ends the wait for each answer that has yet to come. */
  readonly unanswered = new Set<(reason: string) => void>()
  /** How many connections were opened since they last were left in peace for a second. */
  openings = 0
  /** Opens the next connection. */
  readonly opening = this.services.timers.create()
  /** Counts the openings anew once none has followed for a second. */
  readonly peace = this.services.timers.create()

  // Pairing
  /** Introduces the phone anew until the relay server has let it in. */
  readonly pairingRetry = this.services.timers.create()
  /** The phone's push registration. */
  registrationId: string | undefined
  /** The relay server keeps this phone out while the module updates its firmware. */
  connectionBlockedDueToFWUpdate = false
  /** What the relay server has yet to hear: that it is to keep the other phones of a coach out, or to let them in again. */
  unsaid: 'blockRemoteConnection' | 'unblockRemoteConnection' | undefined

  // What the owner is told of the link
  moduleAlert = false
  /** It shows when the link is left, unless that is connected again before. */
  moduleAlertMessage = ''
  /** The alert offers an update of the firmware, without which the module does not reach the relay server. */
  moduleNotConnectedToCloud = false

  // The sync: the firmware of the module, as texts that are empty until it is known
  bleVersion = ''
  stmVersion = ''
  wifiVersion = ''
  hwVersion = ''
  readonly fileTurns = new TicketDispenser(this.services.timers)

  // Frames and messages
  readonly pumps = relayPumps(this)
  /** Takes the cover away with which the owner waits for many frames. */
  readonly busy = this.services.timers.create()
  readonly messageIoApi = new MessageIoApiClass(this.services.timers, this)

  /** Looks for the module over BLE. */
  readonly lookout = this.services.timers.create()
  /** The coach that the phone wanted to be let into last. */
  offeredCoachId: string | null = null
  /** The PIN that the relay server was given last, and those that it has refused since the app began to use this link. */
  offeredPin: string | null = null
  readonly refusedPins = new Set<string | null>()
  /** When this link was last ready, or the app began to use it, by `performance.now()`. */
  unreadySince = 0

  readonly #screenId = Array.from({ length: 5 }, () => SIGNS[Utilities.getRandomIntInclusive(0, 61)]).join('')

  constructor(services: Services) {
    super(services)
    for (const [event, listener] of Object.entries(ownListeners)) this.on(event, told => listener(this, told ?? {}))
    // Its end may never get here. Another connection knows nothing of a lock.
    this.messageIoApi.on('writeLocked', () => this.foreignLock.after(LOCK_TIME, () => this.resetSocketRemote()))
    this.messageIoApi.on('writeUnlocked', () => this.foreignLock.stop())
    this.messageIoApi.on('writeUnlocked', ({ args }) => this.configUnlocked(args))
    for (const event of ['writeLocked', 'writeUnlocked'] as const) {
      this.messageIoApi.on(event, ({ args }) => this.listeners.raise(event, args))
    }
    if (services.Settings.blockedCoach) this.unsaid = 'unblockRemoteConnection'
    this.resetSocketRemote()
  }

  /** The panel is in use before it is in step with the module. */
  get takesCommands(): boolean {
    return this.isAuthenticated && !this.messageIoApi.writeLocked
  }

  get isShortening(): boolean {
    return this.supports('masks') || !this.stmVersion
  }

  getHardwareVersion(): string {
    return this.hwVersion
  }

  // The channels of the relay server: a phone is in that of its coach once it is let in

  /** The relay server takes nobody into another one. */
  join(channel: string): void {
    this.emit('join', { channel })
  }

  leave(channel: string | null): void {
    this.emit('leave', { channel })
  }

  getChannel(): string {
    return ''
  }

  /** Five random letters and digits, the same as long as the panel runs. */
  getScreenId(): string {
    return this.#screenId
  }

  /** Whoever hears from the module over this link knows that it is there. */
  getServerConnectionStatus(): ServerConnection {
    return { status: 'connected', transport: 'unknown' }
  }
}

addOperations(WebSocketSvc, operations)
