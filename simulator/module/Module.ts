import { BleConstants } from '../../classes/BLE/BleConstants'
import type { Bus } from '../bus'
import { hex } from '../bytes'
import type { Network } from '../coach/Network'
import type { Tell } from '../Tell'
import { AuthenticationLog } from './AuthenticationLog'
import { CanPort } from './CanPort'
import { EncryptedSession } from './EncryptedSession'
import { Ethernet } from './Ethernet'
import { Files } from './Files'
import { type Firmware, FirmwareUpdate } from './FirmwareUpdate'
import { PhoneSlots } from './PhoneSlots'
import { PinGuard } from './PinGuard'
import { PlainSession } from './PlainSession'
import type { Processor } from './Processor'
import { bleProcessor, mainController } from './processors'
import type { Session } from './Session'
import { Wifi } from './Wifi'

const {
  MESSAGE_IO_ENDPOINT_PHONE_LOCAL_MIN: FIRST_PHONE,
  MESSAGE_IO_ENDPOINT_PHONE_LOCAL_MAX: LAST_PHONE,
  MESSAGE_IO_ENDPOINT_BROADCAST_PHONES_LOCAL: ALL_PHONES,
} = BleConstants

/** The version of the main controller from which on an older module leaves out bytes. */
const SHORTENING_SINCE = 0.42

/** Its address on the coach's bus. */
const BUS_ADDRESS = 0xfb

/** The gateway between the phones and the coach's bus. */
export class Module {
  readonly name = 'VARD-104207'
  readonly address = 'C2:7A:11:00:20:27'
  readonly log: AuthenticationLog
  readonly guard: PinGuard
  readonly port: CanPort
  /** The same for phones away from the coach. */
  readonly remotePort: CanPort
  /** Those that the relay server has let in. */
  readonly remotePhones = new Set<Session>()
  readonly files: Files
  readonly phones = new PhoneSlots()
  readonly wifi: Wifi
  readonly ethernet = new Ethernet()
  readonly update: FirmwareUpdate
  /** Whether phones can find it. */
  isInReach = true
  /** Whether there is a way to the internet behind the networks of the coach. */
  hasInternet = true
  /** Every linked phone, and whom to tell when the link is lost. */
  #links = new Map<Session, () => void>()
  #processors: Processor[]
  /** With how many more requests the links are dropped; 0 means never. */
  #requestsToDrop = 0
  /** With how many more messages one stays without an answer; 0 means never. */
  #messagesToIgnore = 0

  constructor(
    readonly bus: Bus,
    readonly network: Network,
    pin: string,
    readonly firmware: Firmware,
    readonly tell: Tell,
    /** It is one of the older modules, which encrypt nothing. */
    readonly isPlain = false,
  ) {
    const openLinks = () => this.openLinks()
    const now = () => bus.now
    this.log = new AuthenticationLog(now, openLinks)
    this.guard = new PinGuard(pin, now, this.log, tell)
    const isShortening = () => !isPlain || Number.parseFloat(firmware.stm) >= SHORTENING_SINCE
    this.port = new CanPort(bus, BUS_ADDRESS, () => this.#localLinks(), 'isLocal', isShortening, tell)
    this.remotePort = new CanPort(bus, BUS_ADDRESS, () => this.remotePhones, 'isRemote', isShortening)
    this.files = new Files(openLinks, (id, { version, bytes }) => {
      if (id === BleConstants.BULK_FILE_ID_FILTER) this.#useFilter(bytes)
      tell(`file ${hex(id)} is written, ${bytes.length} bytes of version ${version}`)
    })
    this.wifi = new Wifi(bus, firmware, openLinks, tell)
    const isOnline = () => this.isOnline
    this.update = new FirmwareUpdate(bus, openLinks, isOnline, versions => {
      Object.assign(firmware, versions)
      this.restart()
    })
    this.#processors = [bleProcessor(this), mainController(this), this.wifi.processor]
  }

  /** Whether it is connected to the relay server, which phones away from the coach go through. */
  get isOnline(): boolean {
    return this.hasInternet && (this.ethernet.isPlugged || this.wifi.hasInternet)
  }

  /** The phones' commands on the bus, latest last: "1FEDB 01 FF FB 05 FF 00 FF FF". */
  get commands(): readonly string[] {
    return this.port.commands
  }

  /** Links a phone; nothing when as many are linked as it can take. */
  link(
    notify: (packet: Uint8Array, characteristic?: string) => void,
    lost: () => void,
  ): EncryptedSession | PlainSession | undefined {
    const taken = [...this.#links.keys()].map(({ endpoint }) => endpoint)
    let endpoint = FIRST_PHONE
    while (taken.includes(endpoint)) endpoint++
    if (endpoint > LAST_PHONE) return undefined
    const deliver = (destination: number, message: Uint8Array) => this.deliver(session, destination, message)
    const isHeard = () => !this.#messagesToIgnore || --this.#messagesToIgnore > 0
    const session: EncryptedSession | PlainSession = this.isPlain
      ? new PlainSession(endpoint, this, notify, deliver, isHeard)
      : new EncryptedSession(endpoint, this.guard, notify, deliver, isHeard)
    this.#links.set(session, lost)
    return session
  }

  unlink(session: Session): void {
    this.#links.delete(session)
    if (this.files.lock?.holder === session) this.files.releaseLock()
  }

  /** The phones that have given the PIN. */
  *openLinks(): Iterable<Session> {
    yield* this.#localLinks()
    yield* this.remotePhones
  }

  /** Every phone loses its link: at once, or with the last of so many more requests. */
  dropLink(requests = 0): void {
    this.#requestsToDrop = requests
    if (requests) return
    for (const [session, lost] of this.#links) {
      this.unlink(session)
      lost()
    }
  }

  /** Leaves one message without an answer: the next, or the last of so many. The PIN handshake takes two. */
  ignore(messages = 1): void {
    this.#messagesToIgnore = messages
  }

  /** Takes the coach out of the phones' reach, or brings it back. */
  setReach(isInReach: boolean): void {
    this.isInReach = isInReach
    if (!isInReach) this.dropLink()
  }

  /** Refuses so many attempts, whatever their PIN. */
  refusePin(attempts = 1): void {
    this.guard.refused = attempts
  }

  restart(): void {
    this.tell('the module restarts')
    this.dropLink()
  }

  /** Takes a phone's message to one of the processors, or to the other phones. */
  deliver(session: Session, destination: number, message: Uint8Array): void {
    if (this.#requestsToDrop && --this.#requestsToDrop === 0) {
      this.dropLink()
    } else if (destination === ALL_PHONES) {
      for (const phone of this.openLinks()) if (phone !== session) phone.send(session.endpoint, [...message])
    } else {
      this.#processors.find(({ endpoint }) => endpoint === destination)?.receive(session, message)
    }
  }

  /** Forwards frames by the filter that a phone has left here. */
  useStoredFilter(): void {
    const filter = this.files.stored.get(BleConstants.BULK_FILE_ID_FILTER)
    if (filter) this.#useFilter(filter.bytes)
  }

  #useFilter(file: Uint8Array): void {
    this.port.useFilter(file)
    this.remotePort.useFilter(file)
  }

  *#localLinks(): Iterable<Session> {
    for (const session of this.#links.keys()) if (session.isOpen) yield session
  }
}
