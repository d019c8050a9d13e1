import { deflateSync } from 'node:zlib'
import config from '../../app/json/config.json'
import defaultFilter from '../../app/json/defaultFilter.json'
import { BleConstants } from '../../classes/BLE/BleConstants'
import type { FilterDefinition } from '../../classes/Filter/FilterDefinition'
import type { Bus } from '../bus'
import { fromText, toText, u16 } from '../bytes'
import type { Tell } from '../console'
import { AuthenticationLog } from './AuthenticationLog'
import { CanPort } from './CanPort'
import { Ethernet } from './Ethernet'
import { Files } from './Files'
import { type Firmware, FirmwareUpdate } from './FirmwareUpdate'
import { makeFilter } from './filter'
import { PhoneSlots } from './PhoneSlots'
import { PinGuard } from './PinGuard'
import { Processor } from './Processor'
import { Repeater } from './Repeater'
import { Session } from './Session'
import { Wifi } from './Wifi'

const {
  MESSAGE_IO_ENDPOINT_NRF: NRF,
  MESSAGE_IO_ENDPOINT_STM: STM,
  MESSAGE_IO_ENDPOINT_PHONE_LOCAL_MIN: FIRST_PHONE,
  MESSAGE_IO_ENDPOINT_PHONE_LOCAL_MAX: LAST_PHONE,
  MESSAGE_IO_ENDPOINT_BROADCAST_PHONES_LOCAL: ALL_PHONES,
  STATUS_OK: OK,
} = BleConstants

/** Its address on the coach's bus. */
const BUS_ADDRESS = 0xfb
export interface ModuleOptions {
  pin: string
  firmware: Firmware
}

/** The gateway between the phones and the coach's bus. */
export class Module {
  readonly name = 'VARD-104207'
  readonly address = 'C2:7A:11:00:20:27'
  readonly firmware: Firmware
  readonly guard: PinGuard
  readonly port: CanPort
  readonly files: Files
  readonly phones = new PhoneSlots()
  readonly ethernet = new Ethernet()
  readonly wifi: Wifi
  readonly log: AuthenticationLog
  /** Whether it is connected to the relay server, which phones away from the coach go through. */
  isOnline = true
  /** Whether phones can find it. */
  isInReach = true
  #links = new Map<Session, () => void>()
  #processors: Processor[]

  constructor(
    readonly bus: Bus,
    { pin, firmware }: ModuleOptions,
    readonly tell: Tell,
  ) {
    const open = () => this.#openLinks()
    const now = () => bus.now
    this.firmware = { ...firmware }
    this.guard = new PinGuard(pin, now, (session, isRight) => this.#judged(session, isRight))
    this.port = new CanPort(bus, BUS_ADDRESS, open)
    this.files = new Files(open, (id, { version, bytes }) => {
      if (id === BleConstants.BULK_FILE_ID_FILTER) this.port.useFilter(bytes)
      tell(`file ${id.toString(16)} written, version ${version}, ${bytes.length} bytes`)
    })
    this.wifi = new Wifi(() => this.firmware.wifi, open)
    this.log = new AuthenticationLog(now, open)
    this.#processors = [this.#bleProcessor(), this.#mainController(), this.wifi.processor]
    this.#storeFiles()
  }

  /** The phones' commands on the bus, latest last: "1FEDB 01 FF FB 05 FF 00 FF FF". */
  get commands(): readonly string[] {
    return this.port.commands
  }

  /** Links a phone; nothing when as many are linked as it can take. */
  link(notify: (packet: Uint8Array) => void, lost: () => void): Session | undefined {
    const taken = [...this.#links.keys()].map(({ endpoint }) => endpoint)
    const endpoint = Array.from({ length: LAST_PHONE - FIRST_PHONE + 1 }, (_, i) => FIRST_PHONE + i).find(
      endpoint => !taken.includes(endpoint),
    )
    if (endpoint === undefined) return undefined
    const phone = [0xd0, 0, 0, 0, 0, endpoint]
    const session: Session = new Session(endpoint, phone, this.guard, notify, (destination, message) => {
      this.#route(session, destination, message)
    })
    this.#links.set(session, lost)
    return session
  }

  unlink(session: Session): void {
    this.#links.delete(session)
    if (this.files.lock?.holder === session) this.files.releaseLock()
  }

  /** Every phone loses its link. */
  dropLink(): void {
    for (const [session, lost] of this.#links) {
      this.unlink(session)
      lost()
    }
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

  *#openLinks(): Iterable<Session> {
    for (const session of this.#links.keys()) if (session.isOpen) yield session
  }

  #judged(session: Session, isRight: boolean): void {
    if (!isRight) this.log.add(session.phone)
    this.tell(isRight ? 'a phone is connected' : 'a phone gave a wrong PIN')
  }

  #route(session: Session, destination: number, message: Uint8Array): void {
    if (destination === ALL_PHONES) {
      for (const phone of this.#openLinks()) if (phone !== session) phone.send(session.endpoint, [...message])
      return
    }
    this.#processors.find(({ endpoint }) => endpoint === destination)?.receive(session, message)
  }

  #restart(): void {
    this.dropLink()
    this.tell('the module restarts')
  }

  #bleProcessor(): Processor {
    return new Processor(
      NRF,
      { ...this.log.handlers, [BleConstants.MESSAGE_IO_TYPE_NRF_RESET_DEVICE]: () => this.#restart() },
      { [BleConstants.MESSAGE_IO_NRF_PROPERTY_FW_VERSION]: { get: () => fromText(this.firmware.ble) } },
    )
  }

  #mainController(): Processor {
    const { guard, port, files, phones, ethernet } = this
    const update = new FirmwareUpdate(
      this.bus,
      () => this.#openLinks(),
      versions => {
        Object.assign(this.firmware, versions)
        this.#restart()
      },
    )
    const repeater = new Repeater(port, (property, notice) => {
      const type = BleConstants.MESSAGE_IO_TYPE_STM_PROPERTY_UPDATED
      for (const phone of this.#openLinks()) phone.send(STM, [...u16(type), ...u16(property), ...notice])
    })
    return new Processor(
      STM,
      {
        ...port.handlers,
        ...files.handlers,
        ...phones.handlers,
        ...update.handlers,
        [BleConstants.MESSAGE_IO_TYPE_STM_SERVER_CONNECTION_STATUS]: phone => {
          const transport = this.isOnline ? BleConstants.MESSAGE_IO_STM_TRANSPORT_WIFI : 0
          const type = BleConstants.MESSAGE_IO_TYPE_STM_SERVER_CONNECTION_STATUS
          phone.send(STM, [...u16(type), Number(this.isOnline), transport])
        },
        [BleConstants.MESSAGE_IO_TYPE_STM_SEND_TCP]: (phone, content) => {
          this.tell(`to ${content.subarray(0, 4).join('.')}: ${toText(content.subarray(4)).trim()}`)
          phone.send(STM, [...u16(BleConstants.MESSAGE_IO_TYPE_STM_SEND_TCP_REPLY), OK])
        },
        [BleConstants.MESSAGE_IO_TYPE_STM_GET_GPS_LOCATION]: phone => {
          const location = JSON.stringify({ latitude: 44.428, longitude: -110.5885 })
          phone.send(STM, [...u16(BleConstants.MESSAGE_IO_TYPE_STM_GET_GPS_LOCATION_ACK), OK])
          phone.send(STM, [...u16(BleConstants.MESSAGE_IO_TYPE_STM_GPS_LOCATION), ...fromText(location)])
        },
      },
      {
        ...phones.properties,
        ...ethernet.properties,
        ...repeater.properties,
        // No IR gateway is on the coach's network.
        ...Object.fromEntries(
          BleConstants.MESSAGE_IO_STM_PROPERTY_ETHERNET_DEVICE.map(id => [id, { get: () => [0, 0, 0, 0] }]),
        ),
        [BleConstants.MESSAGE_IO_STM_PROPERTY_FW_VERSION]: { get: () => fromText(this.firmware.stm) },
        [BleConstants.MESSAGE_IO_STM_PROPERTY_HW_VERSION]: { get: () => fromText(this.firmware.hardware) },
        [BleConstants.MESSAGE_IO_STM_PROPERTY_PAIRING_PIN]: {
          get: () => fromText(guard.pin),
          set: value => {
            guard.pin = toText(value)
            this.tell(`the PIN is now ${guard.pin}`)
            return [OK, ...value]
          },
        },
      },
    )
  }

  /** What the last phone left here: the coach's configuration and its filter. */
  #storeFiles(): void {
    const coach = { year: '2020', manufacturer: 'Ostrelin', make: 'Corvelle', model: 'J', ver: 'V1', minorVer: 0 }
    const document = deflateSync(Buffer.from(JSON.stringify({ ...config, coach }), 'latin1'))
    const filter = makeFilter(defaultFilter as FilterDefinition)
    const { stored } = this.files
    stored.set(BleConstants.BULK_FILE_ID_CONFIG, { version: config.version, bytes: document })
    stored.set(BleConstants.BULK_FILE_ID_FILTER, { version: config.version, bytes: filter })
    stored.set(BleConstants.BULK_FILE_ID_MAC_ADDRESS, {
      version: '1',
      bytes: Uint8Array.of(2, 0x7a, 0x11, 0, 0x20, 0x27),
    })
    this.port.useFilter(filter)
  }
}
