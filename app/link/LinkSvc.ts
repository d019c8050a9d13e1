import { isNeverShortened, type prepCanIn } from '../../classes/Filter/prepCanIn'
import { logFrame } from '../../classes/ReadAndWrite/frameLog'
import type { CanRxFrame } from '../../common/can'
import { Listeners } from '../../common/Listeners'
import { Service } from '../core/Service'

/** What the app is told of a box on the coach's network that sends infrared codes. */
const irGateway = (address: string) => ({
  protocol: 'GlobalCache',
  address,
  port: 4998,
  make: 'GlobalCache',
  model: 'iTachIP2IR',
})

/** In ms: how long another phone may keep the module locked. */
export const LOCK_TIME = 120_000

/** What the two links to the module have in common. */
export abstract class LinkSvc extends Service {
  /** The app uses this link. */
  active = false
  isConnected = false
  authenticating = false
  isAuthenticated = false
  isSynced = false
  /** What is wrong with the coach's identity shows on the screen. */
  showCoachIdError = false

  readonly listeners = new Listeners()
  processCAN: (frames: CanRxFrame[]) => void = () => {}
  /** Puts back the bytes that the module leaves out of its frames. Until it is there, such frames are dropped. */
  canPrep: prepCanIn | undefined
  /** Runs while another phone writes to the module. */
  readonly foreignLock = this.services.timers.create()
  /** The version of the module's AV data; empty when it has none. */
  avDataVersion = ''
  /** The addresses of the IR gateways that the app was told of. */
  readonly gcDeviceList = new Set<string>()

  /** Whether the module may leave bytes out. */
  abstract get isShortening(): boolean

  get isReady(): boolean {
    return this.isConnected && this.isAuthenticated && this.isSynced
  }

  /** Takes what the module has received, and puts back the bytes that it left out. */
  handleCanRx(received: CanRxFrame[]): void {
    const frames = this.isShortening && !this.canPrep ? received.filter(isNeverShortened) : received
    if (frames.length === 0) return
    if (this.isShortening) for (const frame of frames) this.canPrep?.prepCanFromObj(frame)
    if (this.services.remoteHelp.remoteHelpOn) for (const frame of frames) logFrame(frame)
    this.processCAN(frames)
  }

  /** Tells the app which IR gateways have come and gone, when these are all that the module knows. */
  gcSyncDeviceList(addresses: string[]): void {
    for (const address of addresses) this.gcAddDevice(address)
    for (const address of this.gcDeviceList) if (!addresses.includes(address)) this.gcRemoveDevice(address)
  }

  gcAddDevice(address: string): void {
    if (this.gcDeviceList.has(address)) return
    this.gcDeviceList.add(address)
    this.listeners.raise('device-found', irGateway(address))
  }

  gcRemoveDevice(address: string): void {
    if (this.gcDeviceList.delete(address)) this.listeners.raise('device-lost', irGateway(address))
  }
}
