/*
 * Counts wrong PINs for each phone and shows the counts to linked phones as properties. An entry's
 * place in the list decides which property it has, so entries are only appended or all removed at
 * once. A new wrong PIN goes out to the phones straight away; a phone can also ask for a range of
 * properties or clear the list.
 */
import { BleConstants } from '../../classes/BLE/BleConstants'
import { fourBytes, readU16, twoBytes } from '../bytes'
import type { Handler } from './Processor'
import type { Session } from './Session'

const {
  MESSAGE_IO_ENDPOINT_NRF: NRF,
  MESSAGE_IO_NRF_PROPERTY_AUTHENTICATION_LOG: PROPERTIES,
  STATUS_OK: OK,
} = BleConstants

interface Entry {
  /** The endpoint of its link. */
  phone: number
  wrongPins: number
  /** In ms. */
  first: number
  last: number
}

/** Which phones tried to pair with a wrong PIN. */
export class AuthenticationLog {
  #entries: Entry[] = []

  constructor(
    readonly now: () => number,
    readonly phones: () => Iterable<Session>,
  ) {}

  readonly handlers: Record<number, Handler> = {
    [BleConstants.MESSAGE_IO_TYPE_NRF_GET_PROPERTY_RANGE]: (phone, content) => {
      const [start, end] = [readU16(content), readU16(content, 2)]
      const records = this.#entries.flatMap((entry, i) => {
        const bytes = this.#bytes(entry)
        // Both ends of the range count, and a property without an entry adds no record.
        return PROPERTIES[i] < start || PROPERTIES[i] > end
          ? []
          : [...twoBytes(PROPERTIES[i]), ...twoBytes(bytes.length), ...bytes]
      })
      const type = BleConstants.MESSAGE_IO_TYPE_NRF_GET_PROPERTY_RANGE_REPLY
      phone.send(NRF, [...twoBytes(type), ...twoBytes(start), ...twoBytes(end), ...records])
    },
    [BleConstants.MESSAGE_IO_TYPE_NRF_CLEAR_AUTHENTICATION_LOG]: phone => {
      this.#entries = []
      phone.send(NRF, twoBytes(BleConstants.MESSAGE_IO_TYPE_NRF_AUTHENTICATION_LOG_CLEARED))
    },
  }

  /** Notes a wrong PIN; a full log takes no further phone. */
  add(phone: number): void {
    const now = this.now()
    let place = this.#entries.findIndex(entry => entry.phone === phone)
    if (place < 0 && this.#entries.length === PROPERTIES.length) return
    // push returns the new length, so the third phone gets place 2 and with it PROPERTIES[2].
    if (place < 0) place = this.#entries.push({ phone, wrongPins: 0, first: now, last: now }) - 1
    const entry = this.#entries[place]
    entry.wrongPins++
    entry.last = now
    const notice = [...twoBytes(BleConstants.MESSAGE_IO_TYPE_NRF_PROPERTY_UPDATED), ...twoBytes(PROPERTIES[place]), OK]
    for (const other of this.phones()) other.send(NRF, [...notice, ...this.#bytes(entry)])
  }

  #bytes({ phone, wrongPins, first, last }: Entry): number[] {
    // Ages in seconds instead of times: with now at 95000, a first try at 5000 is sent as 90.
    const [sinceFirst, sinceLast] = [first, last].map(time => fourBytes((this.now() - time) / 1000))
    return [...bluetoothAddress(phone), ...twoBytes(wrongPins), ...sinceFirst, ...sinceLast]
  }
}

/**
 * The endpoint is the last byte, so phones with different endpoints show different addresses.
 */
const bluetoothAddress = (phone: number) => [0xd0, 0, 0, 0, 0, phone]
