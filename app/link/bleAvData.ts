import type { BleConnection } from '../../classes/BLE/BleConnection'
import { BleConstants } from '../../classes/BLE/BleConstants'
import type { LinkEventArgs } from '../../classes/ReadAndWrite/LinkEvents'
import type { Ticket } from '../../classes/ReadAndWrite/TicketDispenser'
import { Utilities } from '../../common/Utilities'
import { underWriteLock, unlessMissing } from './bleFiles'
import type { BleSocketSvc } from './bleSocketSvc'

const { BULK_FILE_ID_AV_DATA: FILE } = BleConstants
const { AV_DATA: LOCK } = BleConstants.WRITE_LOCK_TYPE

/** What the owner chose in the AV setup, both as JSON. */
interface AvSelection {
  zones: string
  deviceList: string
}

/** The same with where it came from: "cached", "new", "read", or "not-supported" alone. */
export type AvData = Partial<AvSelection> & { status: string }

type Lock = LinkEventArgs<'writeLocked'>

const textOf = ({ zones, deviceList }: AvSelection) => JSON.stringify({ zones, deviceList })

const withStatus = (text: string, status: string): AvData => ({ ...JSON.parse(text), status })

/** The choices of the AV setup, which the phones of one coach share through a file of the module. */
export const bleAvData = {
  /** The part of the sync that reads the version of the module's AV data. */
  async syncAvDataVersion(this: BleSocketSvc, ticket: Ticket, connection: BleConnection): Promise<void> {
    const file = connection.isAvSupported ? await unlessMissing(connection.getFileVersion(ticket, FILE)) : undefined
    this.avDataVersion = file?.version ?? ''
  },

  /** Gives the module a new selection. The same one goes again only if the module did not get it. */
  updateAVSelection(this: BleSocketSvc, selection: AvSelection): void {
    const text = textOf(selection)
    if (text === this.services.Settings.avData && !this.avDataWriteFailed) return
    const version = String(Date.now())
    this.keepAvData(text, version, 'cached')
    this.sendAvData(text, version).catch(() => {})
  },

  /** Tells the AV pages the selection that phone and module agree on; `selection` is what they show now. */
  getAV(this: BleSocketSvc, selection: AvSelection): void {
    const { avData, avDataVersion } = this.services.Settings
    const onBoard = this.avDataVersion
    if (!this.connection?.isAvSupported) {
      this.avData = { status: 'not-supported' }
      this.tellAvData()
    } else if (avData && avDataVersion === onBoard) {
      this.avData = withStatus(avData, 'cached')
      this.tellAvData()
    } else if (onBoard === '' || onBoard === ' ' || onBoard.startsWith('\0')) {
      this.keepAvData(textOf(selection), onBoard, 'new')
      this.tellAvData()
    } else if (avData && avDataVersion && avDataVersion > onBoard) {
      const sent = () => {
        this.avData = withStatus(avData, 'cached')
        this.tellAvData()
      }
      this.sendAvData(avData, avDataVersion).then(sent, () => {})
    } else {
      this.inTurn((ticket, connection) => this.takeAvData(ticket, connection, onBoard))
    }
  },

  tellAvData(this: BleSocketSvc): void {
    this.listeners.raise('updateAVRemotes', this.avData)
  },

  keepAvData(this: BleSocketSvc, text: string, version: string, status: string): void {
    const { Settings } = this.services
    this.avData = withStatus(text, status)
    this.avDataVersion = version
    Settings.avData = text
    Settings.avDataVersion = version
  },

  async sendAvData(this: BleSocketSvc, text: string, version: string): Promise<void> {
    this.avDataWriteFailed = false
    try {
      await this.inTurn((ticket, connection) => this.writeAvData(ticket, connection, text, version))
    } catch (error) {
      this.avDataWriteFailed = true
      throw error
    }
  },

  /** The lock's release is what tells the other phones. */
  async writeAvData(
    this: BleSocketSvc,
    ticket: Ticket,
    connection: BleConnection,
    text: string,
    version: string,
  ): Promise<void> {
    this.writingAvData = true
    try {
      await underWriteLock(connection, ticket, LOCK, async () => {
        await connection.fileWrite(ticket, FILE, connection.packJson(text), version)
      })
    } finally {
      this.writingAvData = false
    }
  },

  async readAvData(this: BleSocketSvc, ticket: Ticket, connection: BleConnection): Promise<string> {
    return connection.unpackJson(await connection.fileRead(ticket, FILE))
  },

  /** Takes over the module's selection. */
  async takeAvData(this: BleSocketSvc, ticket: Ticket, connection: BleConnection, version: string): Promise<void> {
    this.keepAvData(await this.readAvData(ticket, connection), version, 'read')
    this.tellAvData()
  },

  // Another phone writes its selection

  avDataLocked(this: BleSocketSvc, { lockType }: Lock): void {
    if (lockType?.id === LOCK.id) this.avDataReread.stop()
  },

  /** Reads the new selection, after a while of its own so that not all phones ask at once. */
  avDataUnlocked(this: BleSocketSvc, { lockType }: Lock): void {
    if (lockType?.id !== LOCK.id || this.writingAvData) return
    this.avDataReread.after(100 * Utilities.getRandomIntInclusive(0, 25), () => {
      this.inTurn(async (ticket, connection) => {
        const { version } = await connection.getFileVersion(ticket, FILE)
        if (version !== this.avDataVersion) await this.takeAvData(ticket, connection, version)
      })
    })
  },
}
