import type { CanRxFrame } from '../../common/can'
import { Listeners } from '../../common/Listeners'
import type { BleConnection } from '../BLE/BleConnection'
import type { WriteLockType } from '../BLE/BleConstants'
import type { AvDeviceUpdate, AvSectorInfo, CanAvReply } from '../CanAv/CanAvProtocol'
import type { WifiNetwork } from './WifiApiMixin'

/** An event of a link. `args` is what it tells. */
export interface LinkEvent<Args = unknown> {
  type: string
  args: Args
}

/** The two events of the connection itself. */
export interface ConnectionEvent {
  type: string
  connection: BleConnection
}

/** Declares the type of an event's `args`. The value itself is never used. */
const tells = <Args>() => undefined as Args

/** A file's id, and "success" or why the module failed. */
type FileStatus = { fileId: number; status: string }
type WriteLock = { lockType: WriteLockType | null }
type EmptySlot = { index: number; status: 'empty' }
type IrGateway = { index: number; status: 'filled'; ipAddress: string }
type PairedPhone = { index: number; status: 'filled'; friendlyName: string; guid: string }

/** An entry of the module's log of phones that tried to pair with a wrong PIN. */
export interface AuthLogEntry {
  macAddress: number[]
  badPinCount: number
  secsSinceFirstBadPin: number
  secsSinceLastBadPin: number
}

/** How long the module takes no other PIN, in two digits each. */
export interface LockOutTime {
  minutes: string
  seconds: string
}

/** Every event that a connection declares, with its `args`. */
export const connectionEvents = {
  'event.connected': tells<undefined>(),
  'event.disconnected': tells<undefined>(),

  // The PIN handshake.
  pinAuthSalt: tells<Uint8Array>(),
  pinAuthPass: tells<undefined>(),
  /** With the time until the next attempt, where the module tells it. */
  pinAuthFail: tells<LockOutTime | undefined>(),
  pinAuthDeny: tells<LockOutTime>(),
  pin: tells<string>(),
  /** On the plain link the PIN alone. */
  pinChanged: tells<string | { result: number; pin: string }>(),

  canRx: tells<CanRxFrame[]>(),
  getCurrentStateDone: tells<undefined>(),

  bleVersion: tells<string>(),
  stmVersion: tells<string>(),
  hwVersion: tells<string>(),
  wifiVersion: tells<string>(),
  fwUpdate: tells<unknown>(),
  fwUpdateStatus: tells<{ status: string; percent?: number; message?: string }>(),

  // IR gateways. On the plain link a gateway is its address alone.
  getGlobalCacheDeviceListStart: tells<undefined>(),
  globalCacheDevice: tells<string | IrGateway | EmptySlot>(),
  getGlobalCacheDeviceListEnd: tells<undefined>(),
  addGlobalCacheDevice: tells<string>(),
  rmGlobalCacheDevice: tells<string>(),
  tcpTx: tells<FileStatus>(),

  // Files and their locks.
  writeLockGranted: tells<WriteLock>(),
  writeLocked: tells<WriteLock>(),
  writeUnlocked: tells<WriteLock>(),
  fileErased: tells<FileStatus>(),
  fileWroteBlock: tells<FileStatus>(),
  fileWroteDone: tells<FileStatus>(),
  fileInfo: tells<FileStatus & { length: number; crc: number }>(),
  fileVersion: tells<FileStatus & { version: string }>(),
  fileReadBlock: tells<FileStatus & { bytes: Uint8Array }>(),

  // Phones.
  registerGuidResponse: tells<{ status: string }>(),
  pairedDevice: tells<PairedPhone | EmptySlot>(),
  pairedDeviceUpdated: tells<{ index: number }>(),
  bleBroadcastIn: tells<{ testString: string }>(),
  authenticationLog: tells<{ log: AuthLogEntry[] }>(),
  authenticationLogUpdated: tells<{ status: string; index: number; entry: AuthLogEntry }>(),
  authenticationLogCleared: tells<undefined>(),

  // The module's networks. Where it says "bytes", they are the whole message.
  serverConnectionStatus: tells<{ status: string; transport: string }>(),
  ethernetSettings: tells<{ preferEthernet: boolean }>(),
  ethernetSettingsUpdated: tells<{ result?: number; preferEthernet?: number }>(),
  ethernetConfiguration: tells<Uint8Array>(),
  ethernetConfigurationUpdated: tells<{
    error: boolean
    dhcp: boolean
    staticSubnetMask: string
    staticGateway: string
    staticIpAddress: string
  }>(),
  ethernetStatus: tells<Uint8Array>(),
  wifiScanStart: tells<undefined>(),
  wifiScanResult: tells<{ rssi: number; security: string; ssid: string }>(),
  wifiScanDone: tells<undefined>(),
  /** As the module tells it; `wifiStatus` says which saved network it is about. */
  _wifiStatus: tells<{ status: string; index?: number; reason?: string; code?: string }>(),
  wifiStatus: tells<WifiNetwork>(),
  /** The module is on a saved network, and the list of them has not been read. */
  getWifiSavedNetworks: tells<undefined>(),
  wifiPriorityList: tells<Uint8Array>(),
  wifiPriorityListChanged: tells<undefined>(),
  wifiConfig: tells<{ index: number; ssid: string; passphrase: string }>(),
  wifiConfigChanged: tells<{ index: number }>(),

  getGpsLocationAck: tells<{ status: string }>(),
  gpsLocation: tells<unknown>(),

  // The module's audio-video database.
  getAvDeviceReply: tells<CanAvReply>(),
  /** Told to all phones, whichever has set the device. */
  avDeviceUpdated: tells<CanAvReply & { status: number; device?: AvDeviceUpdate }>(),
  canAvMutexTakeReply: tells<CanAvReply>(),
  canAvMutexReleaseReply: tells<CanAvReply>(),
  avDatabaseGetVersionReply: tells<CanAvReply & { version: unknown }>(),
  avDatabaseSectorGetInfoReply: tells<CanAvReply & AvSectorInfo>(),
  avDatabaseSectorReadBlockReply: tells<CanAvReply & { data: Uint8Array }>(),
  avDatabaseSectorWriteBlockReply: tells<CanAvReply>(),
  avDatabaseSectorEraseReply: tells<CanAvReply>(),
  avGetPowerStatesReply: tells<CanAvReply>(),

  // CAN frames that the module repeats by itself.
  intervalParamInfo: tells<Uint8Array>(),
  intervalParamSetReply: tells<Uint8Array>(),
  intervalParamStartReply: tells<Uint8Array>(),
  intervalParamContinueReply: tells<Uint8Array>(),
  intervalParamStopMessageReply: tells<Uint8Array>(),
}

export type LinkEventName = keyof typeof connectionEvents
export type LinkEventArgs<Name extends LinkEventName> = (typeof connectionEvents)[Name]
export type LinkEventHandler<Args = unknown> = (event: LinkEvent<Args>) => void

/** Events whose `args` can hold a PIN or a passphrase. */
const secret: ReadonlySet<string> = new Set(['pin', 'pinChanged', 'wifiConfig', 'wifiStatus'] satisfies LinkEventName[])

/** The listeners of one link. */
export class LinkEvents {
  #listeners = new Listeners()

  /** A pattern finds only the names that are declared here. */
  constructor(readonly declared: string[]) {}

  on(event: string | RegExp, handler: LinkEventHandler): void {
    for (const name of this.#names(event)) this.#listeners.on(name, handler)
  }

  off(event: string | RegExp, handler: LinkEventHandler): void {
    for (const name of this.#names(event)) this.#listeners.off(name, handler)
  }

  /** Tells and logs what happened on the link. */
  raise(name: string, args: unknown): void {
    if (secret.has(name)) console.log(`Event ${name}`)
    else if (name !== 'canRx') console.log(`Event ${name}`, args)
    this.emit({ type: name, args })
  }

  /** Hands one event to every listener in turn. */
  emit(event: LinkEvent | ConnectionEvent): void {
    this.#listeners.raise(event.type, event)
  }

  #names(event: string | RegExp): string[] {
    return typeof event === 'string' ? [event] : this.declared.filter(name => event.test(name))
  }
}
