import { readAvData, type AvData as StoredAvData } from '../../classes/AV/AvData'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import { BleConstants } from '../../classes/BLE/BleConstants'
import type { LinkEventArgs } from '../../classes/ReadAndWrite/LinkEvents'
import type { Ticket } from '../../classes/ReadAndWrite/TicketDispenser'
import { underWriteLock } from '../../classes/ReadAndWrite/underWriteLock'
import { unlessMissing } from '../../classes/ReadAndWrite/unlessMissing'
import { Utilities } from '../../common/Utilities'
import type { BleSocketSvc } from './bleSocketSvc'

const { BULK_FILE_ID_AV_DATA: FILE } = BleConstants
const { AV_DATA: LOCK } = BleConstants.WRITE_LOCK_TYPE

/** What the owner chose in the AV setup, both as JSON. */
interface AvSelection {
  zones: string
  deviceList: string
}

/** The choices of the AV setup with where they came from: "cached", "new", "read", or "not-supported" alone. */
export type AvData = Partial<AvSelection> & { status: string }

type Lock = LinkEventArgs<'writeLocked'>

const textOf = ({ zones, deviceList }: StoredAvData) =>
  JSON.stringify({ zones: jsonOf(zones), deviceList: jsonOf(deviceList) })

const jsonOf = (list: unknown) => (typeof list === 'string' ? list : JSON.stringify(list))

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
    if (text === storedText(this) && !this.avDataWriteFailed) return
    const version = String(Date.now())
    keepAvData(this, text, version, 'cached')
    sendAvData(this, text, version).catch(() => {})
  },

  /** Tells the AV pages the selection that phone and module agree on; `selection` is what they show now. */
  getAV(this: BleSocketSvc, selection: AvSelection): void {
    const { avDataVersion } = this.services.Settings
    const avData = storedText(this)
    const onBoard = this.avDataVersion
    if (!this.connection?.isAvSupported) {
      this.avData = { status: 'not-supported' }
      tellAvData(this)
    } else if (avData && avDataVersion === onBoard) {
      this.avData = withStatus(avData, 'cached')
      tellAvData(this)
    } else if (onBoard === '' || onBoard === ' ' || onBoard.startsWith('\0')) {
      keepAvData(this, textOf(selection), onBoard, 'new')
      tellAvData(this)
    } else if (avData && avDataVersion && avDataVersion > onBoard) {
      const sent = () => {
        this.avData = withStatus(avData, 'cached')
        tellAvData(this)
      }
      sendAvData(this, avData, avDataVersion).then(sent, () => {})
    } else {
      this.inTurn((ticket, connection) => takeAvData(this, ticket, connection, onBoard))
    }
  },

  // Another phone writes its selection

  avDataLocked(this: BleSocketSvc, { lockType }: Lock): void {
    if (lockType?.id === LOCK.id) this.avDataReread.stop()
  },

  /**
   * Reads the new selection, after a while of its own so that not all phones ask at once.
   *
   * What this phone could not write, because of the other one, still goes to the module if it is newer.
   */
  avDataUnlocked(this: BleSocketSvc, { lockType }: Lock): void {
    if (lockType?.id !== LOCK.id || this.writingAvData) return
    this.avDataReread.after(100 * Utilities.getRandomIntInclusive(0, 25), () => {
      this.inTurn(async (ticket, connection) => {
        const { version } = await connection.getFileVersion(ticket, FILE)
        const unwritten = this.avDataWriteFailed && this.avDataVersion > version && storedText(this)
        if (unwritten) sendAvData(this, unwritten, this.avDataVersion).catch(() => {})
        else if (version !== this.avDataVersion) await takeAvData(this, ticket, connection, version)
      })
    })
  },
}

/** The selection that the phone has, whoever has stored it. */
function storedText({ services: { Settings, configLoaderSvc } }: BleSocketSvc): string | undefined {
  const stored = configLoaderSvc.saveAV(Settings.avData)
  return stored && textOf(stored.avData)
}

function tellAvData({ listeners, avData }: BleSocketSvc): void {
  listeners.raise('updateAVRemotes', avData)
}

function keepAvData(link: BleSocketSvc, text: string, version: string, status: string): void {
  const { Settings } = link.services
  link.avData = withStatus(text, status)
  link.avDataVersion = version
  Settings.avData = text
  Settings.avDataVersion = version
}

async function sendAvData(link: BleSocketSvc, text: string, version: string): Promise<void> {
  link.avDataWriteFailed = false
  try {
    await link.inTurn((ticket, connection) => writeAvData(link, ticket, connection, text, version))
  } catch (error) {
    link.avDataWriteFailed = true
    throw error
  }
}

/** The lock's release is what tells the other phones. */
async function writeAvData(
  link: BleSocketSvc,
  ticket: Ticket,
  connection: BleConnection,
  text: string,
  version: string,
): Promise<void> {
  // Such a module knows but one lock: other phones would take this for a new configuration.
  if (!connection.isAvSupported) return
  link.writingAvData = true
  try {
    await underWriteLock(connection, ticket, LOCK, async () => {
      await connection.fileWrite(ticket, FILE, connection.packJson(text), version)
    })
  } finally {
    link.writingAvData = false
  }
}

/** Takes over the module's selection. */
async function takeAvData(
  link: BleSocketSvc,
  ticket: Ticket,
  connection: BleConnection,
  version: string,
): Promise<void> {
  const text = connection.unpackJson(await connection.fileRead(ticket, FILE))
  // What nobody can read must not take the place of what the phone has.
  readAvData(JSON.parse(text))
  keepAvData(link, text, version, 'read')
  tellAvData(link)
}
