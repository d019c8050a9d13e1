import { Service } from '../core/Service'
import { storedNumber } from '../core/stored'
import type { Services } from '../services'
import type { Link, LinkKind } from './Link'

/** Seconds that the local link may be down before the remote one is tried. */
const PATIENCE = 60
/** The value of `waitToScanForConnectedDevice` with which no module is looked for while the relay server can be used. */
const NEVER = 100
/** Minutes until a module is looked for again whose link does not last. */
const LONGEST_WAIT = 30
/** In ms. */
const MINUTE = 60_000

/**
 * Which of the two links is active.
 *
 * A module that is out of reach over BLE is tried through the relay server. From there the panel comes back as soon as the
 * local link is ready again, whether or not the relay server can be reached.
 */
export class LinkChoice extends Service {
  kind: LinkKind = 'local'
  /** Seconds left until the remote link is tried. */
  connectionCountDown = PATIENCE

  readonly #countDownTimer = this.services.timers.create()
  /** The countdown runs once per outage, and not at all in one that began during an update of the firmware. */
  #countDownStarted = false
  /** The panel has come home by itself. Whether the local link lasts has yet to show. */
  #isOnTrial = false
  /** How often in a row it has, and still none has lasted. */
  #homeInVain = 0
  /** Runs while the local link proves that it lasts. */
  readonly #proof = this.services.timers.create()
  /** The owner has left a local link that was ready, and has not reached the module from afar yet. */
  #isAwayInVain = false

  constructor(
    services: Services,
    readonly links: Record<LinkKind, Link>,
  ) {
    super(services)
    services.Settings.activeSvc = 'local'
    links.local.active = true
    links.remote.on('ready', () => {
      this.#isAwayInVain = false
    })
  }

  get link(): Link {
    return this.links[this.kind]
  }

  /** Minutes on the remote link until the module is looked for over BLE; 100 means never. */
  get waitToScanForConnectedDevice(): number {
    return storedNumber(this.services.platform.storage, 'bleReconnectTimer') ?? 1
  }

  /** Something is under way, which ends over the link that it began on. */
  get #isBusy(): boolean {
    const { dgnSvc, gestures } = this.services
    return gestures.isTouched || dgnSvc.delayedCommands.length > 0
  }

  /** To be called whenever the local link is synced: it takes over, unless something is under way. */
  comeHome(): void {
    const { bleSocketSvc, webSocketSvc } = this.services
    if (this.kind === 'remote') {
      if (this.#isBusy) {
        // It connects again by itself, and is then synced once more.
        bleSocketSvc.connection?.disconnect()
        return
      }
      this.revive('local')
      this.#isOnTrial = true
    }
    this.#proof.after(MINUTE, () => this.#judgeLocalLink())
    // Why the module could not be reached from afar matters only to an owner who wanted that.
    if (!this.#isAwayInVain && !webSocketSvc.moduleNotConnectedToCloud) webSocketSvc.alertFunction()
  }

  /** Makes a link active, and connects it anew if it already was. */
  revive(kind: LinkKind): void {
    const { Settings, RootState, SocketSvc, backendSvc } = this.services
    // On the other link a stop could overtake what it is to end.
    SocketSvc.finishCommands()
    if (kind === 'remote') this.#isAwayInVain = this.links.local.isReady
    this.link.setActive(false)
    this.#isOnTrial = false
    this.kind = kind
    Settings.activeSvc = kind
    this.connectionCountDown = 30
    this.#countDownStarted = false
    // What the chassis has told over the other link may be old: machinery waits until it is heard over this one.
    RootState.resetDummyStatuses()
    if (kind === 'local') {
      // These only the relay server tells.
      RootState.vardaneServerConnection = false
      backendSvc.errorList = {}
    } else {
      this.#lookForModule()
    }
    this.link.setActive(true)
  }

  setWaitTime(minutes: number): void {
    this.services.platform.storage.set('bleReconnectTimer', String(minutes))
    this.#lookForModule()
  }

  /**
   * Has the remote link look for the module over BLE.
   *
   * A relay server that can be used is left in peace for as long as the owner wants, and for longer if it was left in vain.
   */
  #lookForModule(): void {
    const wait = this.waitToScanForConnectedDevice
    const peace = wait === NEVER ? Infinity : Math.min(wait * 2 ** this.#homeInVain, LONGEST_WAIT)
    this.services.webSocketSvc.recheckForPairedDevice(performance.now() + peace * MINUTE, () => this.#moduleFound())
  }

  /** Wakes the local link. The remote one stays in use until that is ready. */
  #moduleFound(): void {
    const { bleSocketSvc } = this.services
    // The next search is soon enough.
    if (this.#isBusy) return
    if (bleSocketSvc.hasOtherPin) {
      // Only the owner can tell the PIN.
      this.revive('local')
    } else if (!bleSocketSvc.isConnected) {
      bleSocketSvc.resting = false
      bleSocketSvc.connectPaired()
    }
  }

  /** To be called a minute after it was ready last. */
  #judgeLocalLink(): void {
    if (!this.links.local.isReady) return
    this.#homeInVain = 0
    this.#isOnTrial = false
  }

  /**
   * To be asked on every redraw: while a paired module cannot be used, the countdown to the remote link runs.
   *
   * One whose phone slots are full stays on the local link: the owner is freeing one.
   */
  followLink(): void {
    const { Settings, bleSocketSvc } = this.services
    if (this.link.isReady || !Settings.blePinCode || bleSocketSvc.tooManyDevices) this.endCountDown()
    else if (this.kind === 'local') this.#runCountDown()
  }

  #runCountDown(): void {
    const { RootState, SocketSvc, bleSocketSvc } = this.services
    if (this.#countDownStarted || !RootState.appState) return
    this.#countDownStarted = true
    if (bleSocketSvc.updatingFirmware) return
    this.connectionCountDown = PATIENCE
    this.#countDownTimer.every(1000, () => {
      if (this.connectionCountDown > 0) {
        this.connectionCountDown--
      } else {
        if (this.#isOnTrial) this.#homeInVain++
        SocketSvc.switchConnection()
      }
    })
  }

  /** Leaves the number on view. */
  stopCountDown(): void {
    this.#countDownTimer.stop()
  }

  endCountDown(): void {
    this.stopCountDown()
    this.connectionCountDown = PATIENCE
    this.#countDownStarted = false
  }
}
