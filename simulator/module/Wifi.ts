import { BleConstants } from '../../classes/BLE/BleConstants'
import type { Bus, BusNode } from '../bus'
import { fromText, toText, twoBytes } from '../bytes'
import type { Tell } from '../Tell'
import type { Firmware } from './FirmwareUpdate'
import { Processor } from './Processor'
import type { Session } from './Session'

const {
  MESSAGE_IO_ENDPOINT_ESP: ESP,
  MESSAGE_IO_TYPE_STM_PROPERTY_UPDATED: UPDATED,
  MESSAGE_IO_ESP_WIFI_PROPERTY_PRIORITY_LIST: PRIORITY_LIST,
  MESSAGE_IO_ESP_WIFI_PROPERTY_WIFI_CONFIG: SLOTS,
  MESSAGE_IO_ESP_WIFI_CONNECT_ACTION_NEW: NEW,
  MESSAGE_IO_ESP_WIFI_AUTH_OPEN: OPEN,
  MESSAGE_IO_ESP_WIFI_AUTH_WPA2_PSK: WPA2,
  MESSAGE_IO_ESP_WIFI_STATUS_DISCONNECTED: DISCONNECTED,
  MESSAGE_IO_ESP_WIFI_STATUS_CONNECTED: CONNECTED,
  MESSAGE_IO_ESP_WIFI_STATUS_GOT_IP_ADDRESS: GOT_ADDRESS,
  MESSAGE_IO_ESP_WIFI_STATUS_INTERNET_OPEN: INTERNET,
  MESSAGE_IO_ESP_WIFI_STATUS_INTERNET_CAPTIVE: SIGN_IN,
  MESSAGE_IO_ESP_WIFI_STATUS_DISCONNECTED_REASON_ASSOC_LEAVE: LEFT,
  MESSAGE_IO_ESP_WIFI_STATUS_DISCONNECTED_REASON_AUTH_FAIL: WRONG_PASSPHRASE,
  MESSAGE_IO_ESP_WIFI_STATUS_DISCONNECTED_REASON_NO_AP_FOUND: NOT_FOUND,
} = BleConstants

interface Network {
  ssid: string
  passphrase: string
}

/** The networks around the coach: the passphrase that joining takes, the signal, and how far one gets. */
const inReach = [
  { ssid: 'Pinewood Campground', passphrase: 'pinewood2027', rssi: 200, end: INTERNET },
  { ssid: 'Road Trip', passphrase: 'are-we-there-yet', rssi: 190, end: INTERNET },
  { ssid: 'Visitor Center', passphrase: '', rssi: 178, end: SIGN_IN },
  { ssid: 'Trailhead', passphrase: '', rssi: 160, end: GOT_ADDRESS },
]

/** The version of the Wi-Fi chip from which on it also names a network that it has lost. */
const NAMED_SINCE = 0.13

/** In ms: how long each step takes. */
const STEP = 500

/** The module's Wi-Fi chip. */
export class Wifi implements BusNode {
  /** By slot; there is no slot 0. */
  readonly saved: (Network | undefined)[] = [
    undefined,
    { ssid: 'Pinewood Campground', passphrase: 'pinewood2027' },
    { ssid: 'Home', passphrase: 'no-place-like-it' },
  ]
  /** The slots in the order in which they are tried. */
  order = [1, 2]
  /** The network that it is on, and how far it has got there. */
  slot = 1
  state: number = INTERNET
  /** What it does next, one thing at a time. */
  #scan: (() => void)[] = []
  #joining: (() => void)[] = []
  #dueAt = 0

  constructor(
    readonly bus: Bus,
    readonly firmware: Firmware,
    readonly phones: () => Iterable<Session>,
    readonly tell: Tell,
  ) {
    bus.join(this)
  }

  readonly processor = new Processor(
    ESP,
    {
      [BleConstants.MESSAGE_IO_TYPE_ESP_WIFI_SCAN]: phone => {
        const say = (type: number, content: number[] = []) => phone.send(ESP, [...twoBytes(type), ...content])
        say(BleConstants.MESSAGE_IO_TYPE_ESP_WIFI_SCAN_REPLY)
        for (const { ssid, passphrase, rssi } of inReach) {
          const item = [rssi, passphrase ? WPA2 : OPEN, ssid.length, ...fromText(ssid)]
          this.#scan.push(() => say(BleConstants.MESSAGE_IO_TYPE_ESP_WIFI_SCAN_ITEM, item))
        }
        this.#scan.push(() => say(BleConstants.MESSAGE_IO_TYPE_ESP_WIFI_SCAN_DONE))
      },
      [BleConstants.MESSAGE_IO_TYPE_ESP_WIFI_CONNECT]: (_, content) => {
        this.#join(content[0] === NEW ? this.#save(readNetwork(content.subarray(1))) : content[1])
      },
      [BleConstants.MESSAGE_IO_TYPE_ESP_WIFI_STATUS]: phone => {
        phone.send(ESP, this.slot ? this.#status(this.state, this.slot) : this.#status(DISCONNECTED, 0, NOT_FOUND))
      },
    },
    {
      [BleConstants.MESSAGE_IO_ESP_WIFI_PROPERTY_FW_VERSION]: { get: () => fromText(this.firmware.wifi) },
      [PRIORITY_LIST]: {
        get: () => this.order,
        set: order => {
          this.order = [...order]
          this.tell(`Wi-Fi networks: ${this.order.map(slot => this.saved[slot]?.ssid).join(', ') || 'none'}`)
          // All phones have a copy of the list.
          for (const phone of this.phones()) phone.send(ESP, [...twoBytes(UPDATED), ...twoBytes(PRIORITY_LIST)])
          if (this.slot && !this.order.includes(this.slot)) this.#report(DISCONNECTED, this.slot, LEFT)
          return undefined
        },
      },
      ...Object.fromEntries(
        SLOTS.slice(1).map((id, i) => [
          id,
          {
            get: () => networkBytes(this.saved[i + 1]),
            set: (value: Uint8Array) => {
              this.saved[i + 1] = readNetwork(value)
              return []
            },
          },
        ]),
      ),
    },
  )

  get hasInternet(): boolean {
    return this.slot > 0 && this.state === INTERNET
  }

  live(): void {
    if (this.bus.now < this.#dueAt) return
    this.#dueAt = this.bus.now + STEP
    this.#scan.shift()?.()
    this.#joining.shift()?.()
  }

  /** Answers with the slot of the network. One whose passphrase is wrong is saved all the same. */
  #save(network: Network): number {
    const known = this.saved.findIndex(saved => saved?.ssid === network.ssid)
    const slot = known > 0 ? known : Math.min(this.saved.length, SLOTS.length - 1)
    this.saved[slot] = network
    if (!this.order.includes(slot)) this.order.push(slot)
    return slot
  }

  /** Where it is not let in, it goes back to the first network that it can join. */
  #join(slot: number): void {
    if (this.slot) this.#report(DISCONNECTED, this.slot, LEFT)
    const reason = this.#refusal(slot)
    this.#joining = reason ? [() => this.#report(DISCONNECTED, slot, reason)] : []
    const joined = reason ? this.order.find(other => !this.#refusal(other)) : slot
    if (!joined) return
    const { end = GOT_ADDRESS } = seen(this.saved[joined]) ?? {}
    for (const step of new Set([CONNECTED, GOT_ADDRESS, end])) this.#joining.push(() => this.#report(step, joined))
  }

  /** Why it cannot join a network; 0 if it can. */
  #refusal(slot: number): number {
    const network = seen(this.saved[slot])
    if (!network) return NOT_FOUND
    return network.passphrase === this.saved[slot]?.passphrase ? 0 : WRONG_PASSPHRASE
  }

  #report(state: number, slot: number, ...reason: number[]): void {
    this.slot = state === DISCONNECTED ? 0 : slot
    this.state = state
    for (const phone of this.phones()) phone.send(ESP, this.#status(state, slot, ...reason))
  }

  #status(state: number, slot: number, ...reason: number[]): number[] {
    const isNamed = state !== DISCONNECTED || Number.parseFloat(this.firmware.wifi) >= NAMED_SINCE
    const details = isNamed ? [slot, ...reason] : reason
    return [...twoBytes(BleConstants.MESSAGE_IO_TYPE_ESP_WIFI_STATUS_REPLY), state, ...details]
  }
}

const seen = (network: Network | undefined) => inReach.find(({ ssid }) => ssid === network?.ssid)

function readNetwork(bytes: Uint8Array): Network {
  const passphraseStart = 2 + bytes[0]
  return {
    ssid: toText(bytes.subarray(2, passphraseStart)),
    passphrase: toText(bytes.subarray(passphraseStart, passphraseStart + bytes[1])),
  }
}

function networkBytes({ ssid, passphrase }: Network = { ssid: '', passphrase: '' }): number[] {
  return [ssid.length, passphrase.length, ...fromText(ssid), ...fromText(passphrase)]
}
