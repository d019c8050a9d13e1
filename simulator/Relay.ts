import { BleConstants as C } from '../classes/BLE/BleConstants'
import type { BusNode } from './bus'
import { fromText, hex, readU16, twoBytes } from './bytes'
import { Diagnostics } from './Diagnostics'
import { dgnIn } from './module/CanPort'
import { checksumOf } from './module/Files'
import type { Module } from './module/Module'
import type { Session } from './module/Session'
import type { Tell } from './Tell'

const { MESSAGE_IO_ENDPOINT_STM: STM, MESSAGE_IO_DELIMITER_BYTE: DELIMITER, BULK_FILE_BLOCK_SIZE: BLOCK } = C
const start = fromText('Z:')
const end = fromText(';')
const HEADER = 9

/** How both ends tell the relay server something: an event, and what belongs to it. */
type Say = (event: string, told?: unknown) => void

/** The relay server, through which phones away from the coach reach its module. */
export class Relay implements BusNode {
  /** Whether phones get through to it. */
  isUp = true
  /** It lets no phone in, whatever its PIN. */
  isRefusing = false
  /** The phone that updates the module and wants all others kept out, by its key. */
  updater: string | undefined
  readonly diagnostics = new Diagnostics(() => {
    for (const phone of this.#phones) if (phone.isOpen) phone.tellDiagnostics()
  })
  #phones = new Set<RelayPhone>()

  constructor(
    readonly module: Module,
    readonly tell: Tell,
  ) {
    module.bus.join(this, this.diagnostics)
    module.network.hear(report => this.#tellPhones('deviceFeedback', report))
  }

  /** By which phones find the coach. */
  get coachId(): string {
    return this.module.name.replace('VARD-', 'VARDANE-')
  }

  /** `lose` ends the connection of the phone. */
  connect(say: Say, lose: () => void): RelayPhone {
    const phone = new RelayPhone(this, say, lose)
    this.#phones.add(phone)
    say('reqIdentity')
    return phone
  }

  disconnect(phone: RelayPhone): void {
    phone.leave()
    this.#phones.delete(phone)
  }

  /** Forgets the phones that it has let in, as when their owner removes them at the module. */
  removePhones(): void {
    for (const { say, key } of this.#phones) say('ackRemovePair', { deviceKey: key })
  }

  addIrGateway(ip: string): void {
    this.module.network.irGateways.push(ip)
    for (const { say } of this.#phones) say('deviceListAdd', { ip })
  }

  /** A key of the coach's hand-held audio-video remote, such as "AVOff". */
  pressHandheld(key: string): void {
    this.#tellPhones('avHandheld', key)
  }

  /** Takes it out of the phones' reach, or brings it back. */
  setReach(isUp: boolean): void {
    this.isUp = isUp
    if (!isUp) for (const { lose } of this.#phones) lose()
  }

  #tellPhones(event: string, told: unknown): void {
    for (const phone of this.#phones) if (phone.isOpen) phone.say(event, told)
  }

  /** Phones learn when the module is off line. */
  live(): void {
    if (this.module.isOnline) return
    for (const phone of this.#phones) {
      if (!phone.isOpen) continue
      phone.leave()
      phone.say('coachOffline')
    }
  }
}

interface Pairing {
  channel: string
  coachPassword?: string
  deviceUUIDKey: string
}

/** A phone's connection to the relay server, and through it to the module. */
export class RelayPhone implements Session {
  readonly endpoint = C.MESSAGE_IO_ENDPOINT_PHONE_REMOTE
  isOpen = false
  /** By which the relay server knows the phone. */
  key = ''

  constructor(
    readonly relay: Relay,
    readonly say: Say,
    readonly lose: () => void,
  ) {}

  receive(event: string, told: unknown): void {
    requests[event]?.(this, told)
  }

  /** Every message has its event, or goes as it is. */
  send(source: number, message: number[]): void {
    const type = source === STM ? readU16(message) : undefined
    if (type === C.MESSAGE_IO_TYPE_STM_CAN_RX) {
      const [SA, ...data] = message.slice(5)
      this.say('canMessage', [{ DGN: hex(dgnIn(message.slice(2)), 5), SA, data }])
    } else if (type === C.MESSAGE_IO_TYPE_STM_DUMP_CAN_FILTER_DONE) {
      this.say('getCurrentStateDone')
    } else {
      const length = twoBytes(message.length + end.length)
      const header = [...start, source, DELIMITER, this.endpoint, DELIMITER, ...length, DELIMITER]
      this.say('messageIo', { message: Buffer.from([...header, ...message, ...end]).toString('base64') })
    }
  }

  enter({ channel, coachPassword, deviceUUIDKey }: Pairing): void {
    const { module, coachId, isRefusing, updater, tell } = this.relay
    this.key = deviceUUIDKey
    if (![coachId, module.name].includes(channel) || !module.isOnline) {
      this.say('coachNotFound')
    } else if (updater && updater !== deviceUUIDKey) {
      this.say('connectionBlocked')
    } else if (isRefusing || coachPassword !== module.guard.pin) {
      tell('the relay server refuses a phone')
      this.say('ackAuthorizationRefused')
    } else {
      tell('a phone is connected through the relay server')
      this.isOpen = true
      module.remotePhones.add(this)
      this.say('ackAuthorizationAccepted', { coachID: coachId })
      this.tellDiagnostics()
    }
  }

  tellDiagnostics(): void {
    this.say('diagnosticData', this.relay.diagnostics.report)
  }

  leave(): void {
    this.isOpen = false
    this.relay.module.remotePhones.delete(this)
  }
}

interface FileRequest {
  id: number
  offset: number
}

/** What phones ask. Of the module, only those get anything that were let in. */
// biome-ignore lint/suspicious/noExplicitAny: each request has fields of its own
const requests: Record<string, (phone: RelayPhone, told: any) => void> = {
  attemptPairing: (phone, pairing: Pairing) => phone.enter(pairing),
  leave: phone => phone.leave(),
  ackRemovePair: phone => phone.leave(),
  blockRemoteConnection({ relay }, { device }) {
    relay.updater = device.deviceUUIDKey
  },
  unblockRemoteConnection({ relay }) {
    relay.updater = undefined
  },
  ...whenOpen({
    stmVersion: ({ say, relay }) => say('stmVersion', { version: relay.module.firmware.stm }),
    bleVersion: ({ say, relay }) => say('bleVersion', { version: `${relay.module.firmware.ble},` }),
    allVersions({ say, relay }) {
      const { ble, stm, wifi, hardware } = relay.module.firmware
      say('allVersions', { fwN: `${ble},`, fwST: stm, fwESP: wifi, hw: hardware })
    },
    deviceList: ({ say, relay }) => say('deviceList', { deviceList: relay.module.network.irGateways }),

    fileVersion({ say, relay }, { id }: FileRequest) {
      say('fileVersion', { version: relay.module.files.stored.get(id)?.version ?? '' })
    },
    fileInfo({ say, relay }, { id }: FileRequest) {
      const file = relay.module.files.stored.get(id)
      if (!file) say('fileInfoNack')
      else say('fileInfo', { size: hex(file.bytes.length), checksum: hex(checksumOf(file), 8) })
    },
    fileRead({ say, relay }, { id, offset }: FileRequest) {
      const file = relay.module.files.stored.get(id)
      if (!file) say('fileReadNack')
      else say('fileRead', { uuid: Buffer.from(file.bytes.subarray(offset, offset + BLOCK)).toString('hex') })
    },

    getCurrentState: phone => phone.relay.module.remotePort.replay(phone),
    getCurrentStateByDgn: (phone, { dgn }) => phone.relay.module.remotePort.replay(phone, Number(dgn)),
    canMessage({ relay }, { id, data }: { id: string; data: string[] }) {
      const identifier = Number(id)
      const content = [identifier >> 8, identifier >> 16, identifier >> 24].map(byte => byte & 0xff)
      relay.module.port.send([...content, ...data.map(Number)])
    },
    messageIo(phone, { message }: { message: string }) {
      const frame = Buffer.from(message, 'base64')
      phone.say('messageIoAck')
      phone.relay.module.deliver(phone, frame[4], frame.subarray(HEADER, -end.length))
    },

    tcpAV({ relay }, { controlDeviceIpAddress, controlCommand }) {
      relay.module.network.send(controlDeviceIpAddress, controlCommand)
    },
    getGpsLocation({ say }) {
      say('getGpsLocationAck')
      say('gpsLocation', { latitude: 44.428, longitude: -110.5885 })
    },
    remoteSwitching({ say, relay }, { pulseWidth }) {
      relay.tell(`a pulse of ${pulseWidth} ms`)
      say('remoteSwitching', { success: '1' })
    },
  }),
}

function whenOpen(table: typeof requests): typeof requests {
  return Object.fromEntries(
    Object.entries(table).map(([event, answer]) => [
      event,
      (phone, told) => {
        if (phone.isOpen) answer(phone, told)
      },
    ]),
  )
}
