import type { BleConnection } from '../BLE/BleConnection'
import { BleConstants } from '../BLE/BleConstants'
import { exchange } from './exchange'
import type { LinkEventArgs } from './LinkEvents'
import type { Ticket } from './TicketDispenser'

const { MESSAGE_IO_STM_PROPERTY_PAIRED_DEVICE: SLOTS } = BleConstants

/** A phone that the module knows, with the nickname that this phone's owner may have given it. */
export type PairedPhone = Extract<LinkEventArgs<'pairedDevice'>, { status: 'filled' }> & { customName?: string }

class PairedDevicesState {
  /** In the order of their slots, once they have been read. A nickname that a page sets here stays. */
  _pairedDevices: PairedPhone[] | undefined
}

/**
 * Whether a phone can have a nickname, which is stored under its GUID.
 *
 * Other phones choose their GUIDs: one without a digit could be the key of something else that the panel stores.
 */
export const canHaveNickname = (guid: string): boolean => /\d/.test(guid)

const operations = {
  getPairedDevice(this: BleConnection, ticket: Ticket, slot: number): Promise<LinkEventArgs<'pairedDevice'>> {
    const request = () => this.sendStmGetProperty(ticket, SLOTS[slot])
    return exchange(this, 2, request, 'pairedDevice', ({ index }) => index === slot)
  },

  /** Asks the module only once per connection. */
  async getPairedDevices(this: BleConnection, ticket: Ticket): Promise<PairedPhone[]> {
    if (this._pairedDevices) return this._pairedDevices
    const phones: PairedPhone[] = []
    for (const slot of SLOTS.keys()) {
      const phone = await this.getPairedDevice(ticket, slot)
      if (phone.status === 'empty') continue
      const customName = canHaveNickname(phone.guid) ? this.platform.storage.get(phone.guid) : null
      phones.push({ ...phone, ...(customName !== null && { customName }) })
    }
    this._pairedDevices = phones
    return phones
  },

  /** Makes the module forget a phone, and this phone its nickname. */
  async removePairedDevice(this: BleConnection, ticket: Ticket, guid: string): Promise<PairedPhone[]> {
    // Since the slots were read, another phone may have got the one of this phone.
    this._pairedDevices = undefined
    const phones = await this.getPairedDevices(ticket)
    const phone = phones.find(phone => phone.guid === guid)
    if (!phone) return phones
    const noNames = [0, 0]
    const request = () => this.sendStmSetProperty(ticket, SLOTS[phone.index], noNames)
    await exchange(this, 2, request, 'pairedDeviceUpdated')
    phones.splice(phones.indexOf(phone), 1)
    if (canHaveNickname(guid)) this.platform.storage.remove(guid)
    return phones
  },
}

export type PairedDevicesApi = typeof operations & PairedDevicesState

/** The phones that have registered with the module, ten at most. */
export const PairedDevicesApiMixin = {
  mixin(connection: BleConnection): void {
    Object.assign(connection, operations, new PairedDevicesState())
  },
}
