import { crc32 } from 'node:zlib'
import { vi } from 'vitest'
import type { BleConnectionFactory } from '../../classes/BLE/BleConnectionFactory'
import { type LinkEventArgs, type LinkEventName, LinkEvents } from '../../classes/ReadAndWrite/LinkEvents'
import { packJson, unpackJson } from '../../classes/ReadAndWrite/packedJson'
import { TicketDispenser, type TicketHolder } from '../../classes/ReadAndWrite/TicketDispenser'
import type { Timers } from '../../common/timers'
import { aPanel } from '../panel'
import { settle } from '../settle'

export const PIN = '123456'
export const ADDRESS = 'C0:FF:EE:00:00:42'

/** Longer than a link takes to close. */
export const closing = () => vi.advanceTimersByTimeAsync(500)

/** What the module answers to an operation of the connection; a function that throws is a refusal. */
// biome-ignore lint/suspicious/noExplicitAny: each operation has arguments of its own
type Answers = Record<string, (...args: any[]) => unknown>

/** One connection to the module: its turns and events are real, its operations are answered by the module. */
export class FakeConnection {
  type = 'connectionTypeEncrypted'
  writeLocked = false
  isHwVersionSupported = true
  isRegisterGuidSupported = true
  isFilterCanMasksSupported = true
  isAvSupported = true
  isAuthenticationLoggingSupported = true
  isGpsSupported = true
  isBleBroadcastSupported = true
  isGetCurrentStateByDgnSupported = true
  isCanAvSupported = false
  filterFileVersionSupported = 6
  pushNotificationsFileVersionSupported: number | undefined = 2
  packJson = packJson
  unpackJson = unpackJson

  state: 'new' | 'connecting' | 'open' | 'closing' | 'closed' = 'new'
  events = new LinkEvents([])
  tickets: TicketDispenser
  settleConnect: { resolve(): void; reject(reason: unknown): void } | undefined
  /** Fails when the link is gone. */
  gone: Promise<never>
  lose!: (reason: unknown) => void

  constructor(
    readonly module: FakeModule,
    readonly timers: Timers,
    readonly name: string,
    readonly address: string,
  ) {
    this.tickets = new TicketDispenser(timers)
    this.gone = new Promise((_, reject) => {
      this.lose = reject
    })
    this.gone.catch(() => {})
  }

  get isInitialized() {
    return this.state === 'new'
  }

  get isConnected() {
    return this.state === 'open'
  }

  connect() {
    this.state = 'connecting'
    const connected = new Promise<void>((resolve, reject) => {
      this.settleConnect = { resolve, reject }
    })
    if (this.module.inReach) this.open()
    return connected
  }

  open() {
    this.state = 'open'
    this.settleConnect?.resolve()
  }

  async disconnect() {
    if (this.state !== 'closing' && this.state !== 'closed') await this.drop()
  }

  /** The link is lost, which takes a while. */
  async drop() {
    this.state = 'closing'
    await new Promise<void>(done => this.timers.after(300, done))
    this.state = 'closed'
    this.settleConnect?.reject('Cancelled')
    this.tell('event.disconnected')
    this.lose('Disconnected')
  }

  // biome-ignore lint/suspicious/noExplicitAny: each event has arguments of its own
  on(event: string, handler: (event: any) => void) {
    this.events.on(event, handler)
  }

  takeTicket<Result>(holder: TicketHolder<Result>, isUrgent?: boolean) {
    return this.tickets.takeTicket(holder, isUrgent)
  }

  /** Whatever else is asked of the connection. Turns are left out of what the module hears. */
  async ask(operation: string, args: unknown[]) {
    const said = args.filter(arg => typeof arg !== 'function' && !isTicket(arg))
    this.module.asked.push(
      [operation, ...said].map(part => (typeof part === 'string' ? part : JSON.stringify(part))).join(' '),
    )
    const answer = (async () => this.module.answers[operation]?.(...args.filter(arg => !isTicket(arg))))()
    return Promise.race([answer, this.gone])
  }

  tell<Name extends LinkEventName>(type: Name, args?: LinkEventArgs<Name>) {
    this.events.emit({ type, args })
  }
}

const isTicket = (value: unknown) => typeof value === 'object' && value !== null && 'isForfeited' in value

/** The module, as the link service reaches it through a factory of connections. */
export class FakeModule {
  inReach = true
  /** Every operation with its arguments: "registerGuid Test phone-1". */
  asked: string[] = []
  connections: FakeConnection[] = []
  /** Files by their ids. */
  files: Record<number, { version: string; bytes: Uint8Array }> = {}
  /** What every connection can do, where that is other than with the newest firmware. */
  abilities: Partial<FakeConnection> = {}
  answers: Answers = {
    getBleVersion: () => '05.02',
    getStmVersion: () => '02.28',
    getWifiVersion: () => '01.16',
    getHwVersion: () => '02.00',
    getGlobalCacheDeviceList: () => [],
    getServerConnectionStatus: () => ({ status: 'connected', transport: 'wifi' }),
    getFileVersion: (fileId: number) => ({ fileId, version: this.#file(fileId).version }),
    getFileInfo: (fileId: number) => ({ fileId, crc: crc32(this.#file(fileId).bytes) }),
    fileRead: (fileId: number) => this.#file(fileId).bytes,
    fileWrite: (fileId: number, bytes: Uint8Array, version: string, progress?: (step: object) => void) => {
      progress?.({ fileId, written: 0 })
      this.files[fileId] = { version, bytes }
      progress?.({ fileId, written: bytes.length })
    },
  }

  constructor(readonly timers: Timers) {}

  refuse(operation: string, reason: unknown): void {
    this.answers[operation] = () => Promise.reject(reason)
  }

  /** The latest connection. */
  get connection(): FakeConnection {
    return this.connections[this.connections.length - 1]
  }

  get factory(): BleConnectionFactory {
    return {
      scan: async () => new Map(),
      createConnection: (name: string, address: string) => {
        const known = this.connections.find(known => known.address === address && known.state !== 'closed')
        return known ?? this.#connect(name, address)
      },
    } as unknown as BleConnectionFactory
  }

  #connect(name: string, address: string) {
    const connection = new FakeConnection(this, this.timers, name, address)
    Object.assign(connection, this.abilities)
    const whole = new Proxy(connection, {
      get(target, member, receiver) {
        if (member in target || typeof member === 'symbol' || member === 'then')
          return Reflect.get(target, member, receiver)
        return (...args: unknown[]) => target.ask(member, args)
      },
    })
    this.connections.push(whole)
    return whole
  }

  #file(id: number) {
    const file = this.files[id]
    if (!file) throw new Error('file does not exist')
    return file
  }
}

/** A panel and a module in reach of each other, paired unless the test says otherwise. */
export async function aLinkedPanel({
  paired = true,
  pin = PIN as string | null,
  prepare = (_: FakeModule) => {},
} = {}) {
  const panel = aPanel({ stored: paired ? { BLEName: 'VARD-0042', blePairedDevice: ADDRESS } : {} })
  vi.mocked(panel.bleSocketSvc.sendCAN).mockRestore()
  if (paired) panel.Settings.blePinCode = pin
  const module = new FakeModule(panel.timers)
  const link = panel.bleSocketSvc
  const heard: [event: string, args: unknown][] = []
  const raise = link.listeners.raise.bind(link.listeners)
  vi.spyOn(link.listeners, 'raise').mockImplementation((event, args) => {
    heard.push([event, args])
    raise(event, args)
  })
  panel.SocketSvc.processCANImpl = vi.fn()
  prepare(module)
  link.bleConnectionFactory = module.factory
  link.bluetoothChanged({ status: 'enabled' })
  await settle()
  return Object.assign(panel, { link, module, heard })
}

/** The same once it has synced, with a module that has been asked nothing since. */
export async function aReadyPanel(abilities: Partial<FakeConnection> = {}) {
  const panel = await aLinkedPanel({
    prepare(module) {
      module.abilities = abilities
    },
  })
  panel.module.asked = []
  panel.heard.length = 0
  return panel
}
