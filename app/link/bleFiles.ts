import type { BleConnection } from '../../classes/BLE/BleConnection'
import { BleConstants } from '../../classes/BLE/BleConstants'
import { deprecatedFilterFile } from '../../classes/Filter/deprecatedFilterFile'
import type { FilterDefinition } from '../../classes/Filter/FilterDefinition'
import { filterFile } from '../../classes/Filter/filterFile'
import { VardaneFile } from '../../classes/Filter/VardaneFile'
import { PushNotificationFile, type PushRules } from '../../classes/Notifications/PushNotificationFile'
import type { LinkEventArgs } from '../../classes/ReadAndWrite/LinkEvents'
import type { Ticket } from '../../classes/ReadAndWrite/TicketDispenser'
import { underWriteLock } from '../../classes/ReadAndWrite/underWriteLock'
import { unlessMissing } from '../../classes/ReadAndWrite/unlessMissing'
import { messageOf } from '../../common/errors'
import { Utilities } from '../../common/Utilities'
import type { CoachConfig } from '../config/CoachConfig'
import { versionOf } from '../config/document'
import type { BleSocketSvc } from './bleSocketSvc'
import type { OnBoard } from './Link'
import { readFilter, useFilter } from './moduleFilter'

const { WRITE_LOCK_TYPE } = BleConstants

/** The filter file of a module is one of three, by its age. */
function filterFileId({ isAvSupported, isFilterCanMasksSupported }: BleConnection): number {
  if (!isAvSupported) return BleConstants.BULK_FILE_ID_FILTER_DEPRECATED
  return isFilterCanMasksSupported ? BleConstants.BULK_FILE_ID_FILTER : BleConstants.BULK_FILE_ID_FILTER_LEGACY
}

/**
 * Whether the module has answered, though not with what was asked for.
 *
 * Of a link that is silent or lost this says nothing of the module: over another one, it may answer.
 */
export function isRefusal({ isConnected }: BleConnection, error: unknown): boolean {
  return isConnected && messageOf(error) !== 'Timeout'
}

/** Another phone may have written the file while it was read, so one that seems damaged is read once more. */
async function readTwice(connection: BleConnection, ticket: Ticket, fileId: number): Promise<Uint8Array> {
  try {
    return await connection.fileRead(ticket, fileId)
  } catch (error) {
    if (!isRefusal(connection, error)) throw error
    return connection.fileRead(ticket, fileId)
  }
}

/** Passes the result of `work` to `done`, or its error to `failed`. */
function answer<Result>(work: Promise<Result>, done: (result: Result) => void, failed: (error: unknown) => void): void {
  work.then(done, failed).catch(error => console.error(error))
}

/** The configuration, its filter and the push rules, which phone and module keep the same. */
export const bleFiles = {
  async loadDefaultFilter(this: BleSocketSvc): Promise<void> {
    try {
      this.defaultFilter = (await this.services.platform.dataFile('defaultFilter.json')) as FilterDefinition
    } catch (error) {
      console.error(error)
    }
  },

  // The configuration

  /** `envelope` is the document in its envelope, as JSON. */
  writeConfig(this: BleSocketSvc, envelope: string, done: () => void, failed: (error: unknown) => void): void {
    const work = this.inTurn((ticket, connection) => {
      const { data }: { data: CoachConfig } = JSON.parse(envelope)
      const config = connection.packJson(JSON.stringify(data))
      const filter = new VardaneFile(filterFileId(connection), versionOf(data), filterFor(this, data, connection))
      return writeConfigFiles(this, ticket, connection, config, filter)
    })
    answer(work, done, failed)
  },

  requestConfigVersion(this: BleSocketSvc, done: (onBoard: OnBoard) => void, failed: (error: unknown) => void): void {
    const work = this.inTurn(async (ticket, connection) => {
      const versionOf = async (fileId: number) =>
        (await unlessMissing(connection.getFileVersion(ticket, fileId)))?.version ?? ''
      const version = await versionOf(BleConstants.BULK_FILE_ID_CONFIG)
      const filterVersion = await versionOf(filterFileId(connection))
      return { version, hasFilter: filterVersion === version && !this.isFilterDamaged }
    })
    answer(work, done, failed)
  },

  /** Fails with "Unreadable" when the module has a file that is none, which another attempt would not change. */
  requestConfig(
    this: BleSocketSvc,
    done: (envelope: { data: unknown }) => void,
    failed: (error: unknown) => void,
  ): void {
    answer(readJson(this, BleConstants.BULK_FILE_ID_CONFIG), done, failed)
  },

  /** The part of the sync that finds out which bytes the module leaves out of its frames. */
  async syncFilter(this: BleSocketSvc, ticket: Ticket, connection: BleConnection): Promise<void> {
    if (!connection.isFilterCanMasksSupported) return
    const files = {
      getVersion: async (id: number) => (await connection.getFileVersion(ticket, id)).version,
      getChecksum: async (id: number) => (await connection.getFileInfo(ticket, id)).crc,
      read: (id: number) => readTwice(connection, ticket, id),
    }
    try {
      useFilter(this, await unlessMissing(readFilter(this, files)))
    } catch (error) {
      if (!isRefusal(connection, error)) throw error
      // Frames wait until the module has got another one.
      this.canPrep = undefined
      console.error(`The filter of the module cannot be read: ${messageOf(error)}`)
    }
  },

  /** Another phone may have given the module another filter, by which it leaves out other bytes from now on. */
  async configUnlocked(this: BleSocketSvc, { lockType }: LinkEventArgs<'writeUnlocked'>): Promise<void> {
    if (lockType?.id !== WRITE_LOCK_TYPE.CONFIG.id) return
    const { connection, services } = this
    const { filterFile } = services.Settings
    try {
      await this.inTurn((ticket, connection) => this.syncFilter(ticket, connection))
      // What came by the new filter meanwhile was read by the old one.
      if (services.Settings.filterFile !== filterFile) this.requestCurrentState()
    } catch {
      if (connection === this.connection) this.dropConnection()
    }
  },

  // The push rules

  /** Gives the module the rules by which it notifies the owner while no phone is connected. */
  savePushNotificationConfig(this: BleSocketSvc, rules: PushRules): void {
    const failed = (error: unknown) => this.listeners.raise('savePushNotificationConfigFailed', error)
    const connection = this.openConnection()
    if (!connection) {
      failed('Disconnected')
      return
    }
    // Fails on links whose modules know no such rules.
    const file = PushNotificationFile.convertJsonToBin(rules, connection.pushNotificationsFileVersionSupported)
    this.inTurn(ticket => {
      const version = String(Date.now())
      return underWriteLock(connection, ticket, WRITE_LOCK_TYPE.PUSH_NOTIFICATIONS, async () => {
        await connection.fileWrite(ticket, BleConstants.BULK_FILE_ID_PUSH_NOTIFICATIONS, file, version)
        const copy = connection.packJson(JSON.stringify(rules))
        await connection.fileWrite(ticket, BleConstants.BULK_FILE_ID_PUSH_NOTIFICATIONS_JSON, copy, version)
      })
    }).then(() => this.listeners.raise('savePushNotificationConfigSuccess'), failed)
  },

  requestPushNotificationConfig(
    this: BleSocketSvc,
    done: (envelope: { data: unknown }) => void,
    failed: (error: unknown) => void,
  ): void {
    answer(readJson(this, BleConstants.BULK_FILE_ID_PUSH_NOTIFICATIONS_JSON), done, failed)
  },
}

/** The file that has the module forward what the coach's circuits need. */
function filterFor({ defaultFilter }: BleSocketSvc, config: CoachConfig, connection: BleConnection): Uint8Array {
  if (!connection.isFilterCanMasksSupported)
    return Utilities.stringToBytes(new deprecatedFilterFile().processNodeList(config))
  if (!defaultFilter) throw new Error('There is no default filter')
  const definition = new filterFile().processNodeList(config, defaultFilter)
  return filterFile.convertFilterJsonToBin(definition, connection.filterFileVersionSupported)
}

async function writeConfigFiles(
  link: BleSocketSvc,
  ticket: Ticket,
  connection: BleConnection,
  config: Uint8Array,
  filter: VardaneFile,
): Promise<void> {
  const progress = ({ written }: { written: number }) => {
    link.amountDownloaded += written
  }
  link.fileToWriteSize = config.length + filter.bytes.length
  link.amountDownloaded = 0
  await underWriteLock(connection, ticket, WRITE_LOCK_TYPE.CONFIG, async () => {
    await connection.fileWrite(ticket, BleConstants.BULK_FILE_ID_CONFIG, config, filter.version, progress)
    await connection.fileWrite(ticket, filter.id, filter.bytes, filter.version, progress)
    // From now on the module forwards frames by the new filter.
    useFilter(link, filter)
  })
}

function readJson(link: BleSocketSvc, fileId: number): Promise<{ data: unknown }> {
  return link.inTurn(async (ticket, connection) => {
    try {
      return { data: JSON.parse(connection.unpackJson(await readTwice(connection, ticket, fileId))) }
    } catch (error) {
      if (!isRefusal(connection, error)) throw error
      console.error(error)
      throw 'Unreadable'
    }
  })
}
