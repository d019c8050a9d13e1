/*
 * Keeps a fixed table of phones with one slot per property id. A registration message takes the
 * first free slot, while a property write replaces or empties the slot of its id. Both read a
 * phone through the same layout, which property replies also use, so its reader and writer must
 * change together.
 */
import { BleConstants } from '../../classes/BLE/BleConstants'
import { fromText, toText, twoBytes } from '../bytes'
import type { Handler, Property } from './Processor'

const {
  MESSAGE_IO_ENDPOINT_STM: STM,
  MESSAGE_IO_TYPE_STM_REGISTER_GUID_ACK: ANSWER,
  MESSAGE_IO_STM_PROPERTY_PAIRED_DEVICE: PROPERTIES,
  STATUS_OK: OK,
  ERROR_GUID_ALREADY_REGISTERED: KNOWN,
} = BleConstants
const FULL = 1

interface Phone {
  name: string
  guid: string
}

/** The phones that the module remembers. */
export class PhoneSlots {
  readonly slots: (Phone | undefined)[] = PROPERTIES.map(() => undefined)

  readonly handlers: Record<number, Handler> = {
    [BleConstants.MESSAGE_IO_TYPE_STM_REGISTER_GUID]: (phone, content) => {
      phone.send(STM, [...twoBytes(ANSWER), this.#register(readPhone(content))])
    },
  }

  readonly properties: Record<number, Property> = Object.fromEntries(
    PROPERTIES.map((id, slot) => [
      id,
      {
        get: () => phoneBytes(this.slots[slot]),
        set: value => {
          const phone = readPhone(value)
          // Without a guid the slot becomes free again, whatever the name, and the reply then
          // describes an empty phone.
          this.slots[slot] = phone.guid ? phone : undefined
          return [OK, ...phoneBytes(this.slots[slot])]
        },
      } satisfies Property,
    ]),
  )

  /** Takes every slot that is free. */
  fill(): void {
    for (const [i, phone] of this.slots.entries()) {
      this.slots[i] = phone ?? { name: `Guest ${i + 1}`, guid: `guest-${i + 1}` }
    }
  }

  #register(phone: Phone): number {
    // Checked before looking for room, so a known guid gets KNOWN even when every slot is taken,
    // and its stored name stays.
    if (this.slots.some(slot => slot?.guid === phone.guid)) return KNOWN
    const free = this.slots.indexOf(undefined)
    if (free < 0) return FULL
    this.slots[free] = phone
    return OK
  }
}

function readPhone(bytes: Uint8Array): Phone {
  // Both lengths come first: with 5 and 3, the name fills bytes 2 to 6 and the guid 7 to 9.
  const guidStart = 2 + bytes[0]
  return {
    name: toText(bytes.subarray(2, guidStart)),
    guid: toText(bytes.subarray(guidStart, guidStart + bytes[1])),
  }
}

function phoneBytes({ name, guid }: Phone = { name: '', guid: '' }): number[] {
  return [name.length, guid.length, ...fromText(name), ...fromText(guid)]
}
