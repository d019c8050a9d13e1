import { BleConstants } from '../../classes/BLE/BleConstants'
import { fromText, toText, u16 } from '../bytes'
import type { Firmware } from './FirmwareUpdate'
import { Processor } from './Processor'
import type { Session } from './Session'

const {
  MESSAGE_IO_ENDPOINT_ESP: ESP,
  MESSAGE_IO_ESP_WIFI_PROPERTY_WIFI_CONFIG: SLOTS,
  MESSAGE_IO_ESP_WIFI_CONNECT_ACTION_NEW: NEW,
  MESSAGE_IO_ESP_WIFI_AUTH_OPEN: OPEN,
  MESSAGE_IO_ESP_WIFI_AUTH_WPA2_PSK: WPA2,
  MESSAGE_IO_ESP_WIFI_STATUS_DISCONNECTED: DISCONNECTED,
  MESSAGE_IO_ESP_WIFI_STATUS_CONNECTED: CONNECTED,
  MESSAGE_IO_ESP_WIFI_STATUS_GOT_IP_ADDRESS: GOT_ADDRESS,
  MESSAGE_IO_ESP_WIFI_STATUS_INTERNET_OPEN: INTERNET,
  MESSAGE_IO_ESP_WIFI_STATUS_DISCONNECTED_REASON_AUTH_FAIL: WRONG_PASSPHRASE,
  MESSAGE_IO_ESP_WIFI_STATUS_DISCONNECTED_REASON_NO_AP_FOUND: NOT_FOUND,
} = BleConstants

interface Network {
  ssid: string
  passphrase: string
}

/** The networks around the coach; the passphrase is what joining takes. */
const inReach = [
  { ssid: 'Pinewood Campground', passphrase: 'pinewood2027', rssi: 55 },
  { ssid: 'Visitor Center', passphrase: '', rssi: 70 },
  { ssid: 'Road Trip', passphrase: 'are-we-there-yet', rssi: 40 },
]

/** The module's Wi-Fi chip. */
export class Wifi {
  /** By slot; there is no slot 0. */
  readonly saved: (Network | undefined)[] = [undefined, inReach[0]]
  /** The slots in the order in which they are tried. */
  order = [1]
  /** The network that it is on. */
  slot = 1

  constructor(
    readonly firmware: Firmware,
    readonly phones: () => Iterable<Session>,
  ) {}

  readonly processor = new Processor(
    ESP,
    {
      [BleConstants.MESSAGE_IO_TYPE_ESP_WIFI_SCAN]: phone => {
        phone.send(ESP, u16(BleConstants.MESSAGE_IO_TYPE_ESP_WIFI_SCAN_REPLY))
        for (const { ssid, passphrase, rssi } of inReach) {
          const item = [rssi, passphrase ? WPA2 : OPEN, ssid.length, ...fromText(ssid)]
          phone.send(ESP, [...u16(BleConstants.MESSAGE_IO_TYPE_ESP_WIFI_SCAN_ITEM), ...item])
        }
        phone.send(ESP, u16(BleConstants.MESSAGE_IO_TYPE_ESP_WIFI_SCAN_DONE))
      },
      [BleConstants.MESSAGE_IO_TYPE_ESP_WIFI_CONNECT]: (_, content) => {
        this.#join(content[0] === NEW ? this.#save(readNetwork(content.subarray(1))) : content[1])
      },
      [BleConstants.MESSAGE_IO_TYPE_ESP_WIFI_STATUS]: phone => {
        phone.send(ESP, this.slot ? status(INTERNET, this.slot) : status(DISCONNECTED, 0, NOT_FOUND))
      },
    },
    {
      [BleConstants.MESSAGE_IO_ESP_WIFI_PROPERTY_FW_VERSION]: { get: () => fromText(this.firmware.wifi) },
      [BleConstants.MESSAGE_IO_ESP_WIFI_PROPERTY_PRIORITY_LIST]: {
        get: () => this.order,
        set: order => {
          this.order = [...order]
          return []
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

  /** Answers with the slot of the network. */
  #save(network: Network): number {
    const known = this.saved.findIndex(saved => saved?.ssid === network.ssid)
    const slot = known > 0 ? known : Math.min(this.saved.length, SLOTS.length - 1)
    this.saved[slot] = network
    if (!this.order.includes(slot)) this.order.unshift(slot)
    return slot
  }

  #join(slot: number): void {
    const network = this.saved[slot]
    const found = inReach.find(({ ssid }) => ssid === network?.ssid)
    const isRight = found && found.passphrase === network?.passphrase
    this.slot = isRight ? slot : 0
    const steps = isRight
      ? [CONNECTED, GOT_ADDRESS, INTERNET].map(step => status(step, slot))
      : [status(DISCONNECTED, slot, found ? WRONG_PASSPHRASE : NOT_FOUND)]
    for (const step of steps) for (const phone of this.phones()) phone.send(ESP, step)
  }
}

const status = (...content: number[]) => [...u16(BleConstants.MESSAGE_IO_TYPE_ESP_WIFI_STATUS_REPLY), ...content]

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
