import type { CanCommand, CanRxFrame, Purpose } from '../../common/can'
import { canTxFrame } from '../../common/canTxFrame'
import { messageOf } from '../../common/errors'
import type { Listener } from '../../common/Listeners'
import type { Timer } from '../../common/timers'
import type { DeviceInformation } from '../../platform/Platform'
import type { ConfigFinding } from '../config/CoachConfig'
import { serviceWith } from '../core/Service'
import type { Link, LinkKind, PhoneIdentity, ServerConnection } from '../link/Link'
import { LinkChoice } from '../link/LinkChoice'
import { PendingStops } from '../link/PendingStops'
import type { Services } from '../services'
import { Silence } from './Silence'

/** In ms: so long an app goes on for certain that was put away. */
const LAST_MOMENTS = 4000

class CoachState {
  /** What is wrong with the configuration. */
  compiledErrors: ConfigFinding[] = []
}

/** The one door to the module: behind it stand the local and the remote link, one of them active. */
export class SocketSvc extends serviceWith(CoachState) {
  /** A configuration has been applied. */
  configDataReady = false
  /** Takes every list of received frames; installed by the receive router. */
  processCANImpl: (frames: CanRxFrame[]) => void = () => {}

  readonly #choice: LinkChoice
  readonly #stops: PendingStops
  /** Waits for the rest of a command before a link may be closed or renewed. */
  readonly #finishing = this.services.timers.create()
  /** How many commands have not left yet. */
  #leaving = 0
  #device: DeviceInformation
  readonly #silence = new Silence(this.services)

  constructor(services: Services) {
    super(services)
    const { bleSocketSvc, webSocketSvc, platform } = services
    const links: Record<LinkKind, Link> = { local: bleSocketSvc, remote: webSocketSvc }
    this.#choice = new LinkChoice(services, links)
    this.#stops = new PendingStops(services, Object.values(links))
    this.#device = { ...platform.device }
    for (const link of Object.values(links)) {
      link.processCAN = frames => this.processCAN(frames)
      link.on('open', () => link.active && this.services.aquaHotSvc.endTest())
    }
    bleSocketSvc.on('synced', () => this.#enter(() => this.#choice.comeHome()))
    platform.lifeCycle.on('ready', () => this.#readAppState())
    platform.lifeCycle.on('pause', () => this.#enter(() => this.#pause()))
    platform.lifeCycle.on('resume', () => this.#enter(() => this.#resume()))
  }

  get #link(): Link {
    return this.#choice.link
  }

  /** Runs what an event from outside asks for, then shows what it changed. */
  #enter(action: () => void): void {
    try {
      action()
    } catch (error) {
      console.error(error)
    }
    this.services.RootState.apply()
  }

  // Frames

  /**
   * Sends a command, unless it is too late or too early for what it is for.
   *
   * In a command given as a record, the texts that were sent replace the bytes.
   */
  sendCAN(command: CanCommand, purpose: Purpose = 'begin'): void {
    const { RootState, dgnSvc } = this.services
    const begins = purpose === 'begin' || purpose === 'move'
    if (RootState.blockCan && begins) return
    const frame = canTxFrame(command)
    if (!frame) return
    dgnSvc.begun.count()
    const isWanted = purpose === 'move' ? dgnSvc.begun.untilEnd() : undefined
    this.#leaving++
    this.#link
      .sendCAN(frame, !begins, isWanted)
      .catch(reason => {
        console.log(messageOf(reason))
        const isLate = purpose === 'end' || purpose === 'stop'
        if (isLate) this.stopLater(link => link.sendCAN(frame, true), purpose === 'stop' ? Infinity : undefined)
      })
      .finally(() => this.#leaving--)
  }

  /** Whether a command can begin something now. What ends something needs less. */
  get takesCommands(): boolean {
    return !this.services.RootState.blockCan && this.#link.takesCommands
  }

  /** Whether the link still has commands to send. */
  get isSending(): boolean {
    return this.#leaving > 0
  }

  /** Whether something has yet to leave before the way to the module may close. */
  get isFinishing(): boolean {
    return this.isSending || this.#stops.areWaiting
  }

  /** Has what ends something sent as soon as a link is open, if that is within two minutes or so many ms. */
  stopLater(...stop: Parameters<PendingStops['add']>): void {
    this.#stops.add(...stop)
  }

  /**
   * Sends commands one by one, each when the one before has left. A touch goes out between them.
   *
   * It fails when one cannot leave, which is logged: whoever has no use for that can leave it alone.
   */
  sendOneByOne(commands: CanCommand[]): Promise<void> {
    const frames = commands.map(canTxFrame).filter(frame => frame !== undefined)
    const { blockCan } = this.services.RootState
    const sent = blockCan ? Promise.reject('The bus is blocked') : this.#link.sendOneByOne(frames)
    sent.catch(reason => console.log(messageOf(reason)))
    return sent
  }

  /** Sends a command at the pace that the module keeps up with. */
  delayedCAN(command: CanCommand): void {
    this.#link.delayedCAN(command)
  }

  /**
   * Ends what a finger keeps moving and the test of the heater, and sends the delayed parts of commands.
   *
   * To be called while that is still possible, before the way to the module closes. Parts that are due before can keep their
   * time if the way stays open for so many ms.
   */
  finishCommands(ms = 0): void {
    this.endTouch()
    this.services.dgnSvc.finishDelayedCommands(ms)
  }

  /** Ends what a finger keeps moving and the test of the heater, while the way to the module stays open. */
  endTouch(): void {
    const { aquaHotSvc, exteriorCtrl, gestures } = this.services
    gestures.endHold()
    // A phone's timers stand still while it sleeps, and the bed may come down meanwhile.
    exteriorCtrl.forgetBed()
    aquaHotSvc.endTest()
  }

  /** Takes the frames of both links. */
  processCAN(frames: CanRxFrame[]): void {
    this.processCANImpl(frames)
  }

  /**
   * Runs `action` once the message that is being read was not heard again for so many ms, or for longer where the module may
   * hold it back for longer. While there is no link nothing is heard, which says nothing of the device.
   *
   * What the device has said up to then is not read again: it would seem to be back.
   */
  awaitSilence(timer: Timer, ms: number, action: () => void): void {
    this.#silence.await(timer, ms, action)
  }

  requestCurrentState(): void {
    this.#link.requestCurrentState()
  }

  /** Asks for the latest frames of one DGN, "0x1FEF3". */
  requestCurrentStateByDgn(dgn: string): void {
    this.#link.requestCurrentStateByDgn(dgn)
  }

  // Events and requests

  /** Hears an event of whichever link is active when it arrives. */
  on(event: string, handler: Listener): void {
    if (this.services.RootState.moduleType !== 'vardane') {
      this.#link.on(event, args => this.#enter(() => handler(args)))
      return
    }
    for (const link of Object.values(this.#choice.links)) {
      link.on(event, args => {
        if (link === this.#link) this.#enter(() => handler(args))
      })
    }
  }

  emit(event: string, data?: unknown): void {
    this.#link.emit(event, data)
  }

  emitUnchanged(event: string, data?: unknown, callback?: (answer: unknown) => void): void {
    this.#link.emitUnchanged(event, data, callback)
  }

  /** Only the local link carries the configuration; on the remote one nothing happens. */
  writeConfig(...request: Parameters<NonNullable<Link['writeConfig']>>): void {
    this.#link.writeConfig?.(...request)
  }

  requestConfig(...request: Parameters<NonNullable<Link['requestConfig']>>): void {
    this.#link.requestConfig?.(...request)
  }

  requestConfigVersion(...request: Parameters<NonNullable<Link['requestConfigVersion']>>): void {
    if (this.activeSocket() === 'local') this.#link.requestConfigVersion?.(...request)
  }

  /** The answer comes as an event, "authenticationLog" for one. */
  getAuthenticationLog(): void {
    if (this.activeSocket() === 'local') this.emit('getAuthenticationLog')
    else this.services.webSocketSvc.getAuthenticationLog()
  }

  clearAuthenticationLog(): void {
    if (this.activeSocket() === 'local') this.emit('clearAuthenticationLog')
    else this.services.webSocketSvc.clearAuthenticationLog()
  }

  /** Keeps other phones off the relay server while the module updates its firmware. */
  blockRemoteConnection(): void {
    this.services.webSocketSvc.blockRemoteConnection()
  }

  unblockRemoteConnection(): void {
    this.services.webSocketSvc.unblockRemoteConnection()
  }

  /** Takes the phone's push registration. */
  registrationId(id: string): void {
    this.services.webSocketSvc.registrationId = id
  }

  // The state of the active link

  /**
   * Pages ask this on every redraw, which also drives the switch between the links: while a paired module is out of
   * reach, the countdown to the other link runs.
   */
  isConnected(): boolean {
    this.#choice.followLink()
    return this.#link.isConnected
  }

  /** Connected, authenticated and synced. */
  isReady(): boolean {
    return this.#link.isReady
  }

  isPaired(): boolean | undefined {
    return this.#link.isPaired
  }

  connecting(): boolean | undefined {
    return this.#link.connecting
  }

  authenticating(): boolean {
    return this.#link.authenticating
  }

  isAuthenticated(): boolean {
    return this.#link.isAuthenticated
  }

  authenticationLastError(): string | null | undefined {
    return this.#link.authenticationLastError
  }

  showCoachIdError(): boolean | undefined {
    return this.#link.showCoachIdError
  }

  setShowCoachIdError(show: boolean): void {
    this.#link.showCoachIdError = show
  }

  getHardwareVersion(): string {
    return this.#link.getHardwareVersion()
  }

  getIP(): string | undefined {
    return this.#link.getIP?.()
  }

  getServerConnectionStatus(): ServerConnection {
    return this.#link.getServerConnectionStatus()
  }

  // Pairing

  /** Takes the module's name and address on the local link, the coach id and the PIN on the remote one. */
  pair(...credentials: Parameters<Link['pair']>): void {
    this.#link.pair(...credentials)
  }

  unPair(): void {
    this.finishCommands()
    // While the local link closes, the remote one would still bring the coach back.
    this.#choice.stopCountDown()
    this.#link.unPair()
  }

  setDevice(device: DeviceInformation): void {
    this.#device = { ...device }
  }

  /** The phone as the module and the relay server know it. */
  getDevice(): PhoneIdentity {
    const { Settings, RootState } = this.services
    const { uuid } = this.#device
    // The backup of another phone brings its key as well: the module would take the two for one.
    if (!Settings.deviceUUIDKey?.startsWith(uuid)) Settings.deviceUUIDKey = `${uuid}${Date.now()}`
    RootState.alreadyPaired = Boolean(Settings.coachId)
    return Object.assign(this.#device, { deviceUUIDKey: Settings.deviceUUIDKey, coachID: Settings.coachId })
  }

  // Which link is active

  activeSocket(): LinkKind {
    return this.#choice.kind
  }

  /** Seconds left until the other link is tried. */
  get connectionCountDown(): number {
    return this.#choice.connectionCountDown
  }

  /** Minutes on the remote link until the module is looked for over BLE; 100 means never. */
  get waitToScanForConnectedDevice(): number {
    return this.#choice.waitToScanForConnectedDevice
  }

  setActiveSocket(kind: LinkKind): void {
    if (kind !== this.activeSocket()) this.reviveSocket(kind)
  }

  /** Makes a link active, and connects it anew if it already was. */
  reviveSocket(kind: LinkKind): void {
    if (!(kind in this.#choice.links)) {
      console.error(`Invalid socket type: ${kind}`)
      return
    }
    this.#choice.revive(kind)
  }

  switchConnection(): void {
    this.#choice.stopCountDown()
    if (this.activeSocket() === 'local') {
      this.setActiveSocket('remote')
      this.services.RootState.changeScreen('home', 'footer')
    } else {
      this.setActiveSocket('local')
    }
  }

  setWaitTimeForConnectedDevice(minutes: number): void {
    this.#choice.setWaitTime(minutes)
  }

  // Background and return

  async #readAppState(): Promise<void> {
    const { RootState, platform } = this.services
    if (platform.device.platform !== 'ios') return
    try {
      RootState.appState = await platform.lifeCycle.isActive()
    } catch (error) {
      console.error(error)
      RootState.appState = true
    }
  }

  #pause(): void {
    const { RootState } = this.services
    // First of all, so that machinery gets its stop while the link is open.
    this.finishCommands(LAST_MOMENTS)
    RootState.resetDummyStatuses()
    RootState.appState = false
    this.#choice.endCountDown()
    this.#onceFinished(() => this.#closeLinks())
    console.log('Device Paused')
  }

  #closeLinks(): void {
    this.#link.closeConnection()
    // It may still be open from before the switch to the remote link.
    if (this.activeSocket() === 'remote') this.services.bleSocketSvc.closeConnection()
  }

  #resume(): void {
    const { RootState } = this.services
    RootState.appState = true
    RootState.resetDummyStatuses()
    this.#onceFinished(() => this.reviveSocket('local'))
    console.log('Device Resumed')
  }

  /** Who locks a door may put the phone away, or take it up again, before that has heard all of it. */
  #onceFinished(action: () => void): void {
    const [next] = this.services.dgnSvc.delayedCommands
    if (next) this.#finishing.after(next.due - performance.now(), () => this.#onceFinished(action))
    else {
      this.#finishing.stop()
      action()
    }
  }
}
