import type { BleConnection } from '../../classes/BLE/BleConnection'
import type { AvDeviceId, AvDeviceUpdate } from '../../classes/CanAv/CanAvProtocol'
import type { AvDatabaseUpdate } from '../../classes/CanAv/databaseUpdate'
import type { StoredInstallation } from '../../classes/CanAv/storedInstallation'
import type { AvZoneDevices } from '../../classes/CanAv/ZoneDeviceMap'
import type { LinkEventArgs } from '../../classes/ReadAndWrite/LinkEvents'
import type { Ticket } from '../../classes/ReadAndWrite/TicketDispenser'
import { messageOf } from '../../common/errors'
import { isRecord } from '../../common/records'
import { storedJson } from '../core/stored'
import type { BleSocketSvc } from './bleSocketSvc'

/**
 * What the app asks of a module that switches audio and video by itself. What that answers stays with the connection.
 *
 * Any other module doesn't get the question: the event "canAvNotSupported" tells so.
 */
export const bleCanAv = {
  getAvDevice(this: BleSocketSvc, device: AvDeviceId): void {
    ask(this, 'getAvDeviceNack', 'AV Device Get', (ticket, connection) => connection.getAvDevice(ticket, device))
  },

  setAvDevice(this: BleSocketSvc, device: AvDeviceUpdate): void {
    ask(this, 'setAvDeviceNack', 'AV Device Set', (ticket, connection) => connection.setAvDevice(ticket, device))
  },

  readAvZoneDeviceMap(this: BleSocketSvc): void {
    ask(this, 'readAvZoneDeviceMapNack', 'AV Zone Device Map Read', (ticket, connection) => {
      console.warn('read av zone device map')
      return connection.readAvZoneDeviceMap(ticket)
    })
  },

  /** Derives the map from what the owner has set up, and the activity list too: `writeAvActivityList` sends that. */
  writeAvZoneDeviceMap(this: BleSocketSvc): void {
    ask(this, 'writeAvZoneDeviceMapNack', 'AV Zone Device Map Write', (ticket, connection) =>
      connection.writeAvZoneDeviceMap(ticket, installation(this)),
    )
  },

  readAvActivityList(this: BleSocketSvc): void {
    ask(this, 'readAvActivityListNack', 'AV Activity List Read', (ticket, connection) =>
      connection.readAvActivityList(ticket),
    )
  },

  writeAvActivityList(this: BleSocketSvc): void {
    ask(this, 'writeAvActivityListNack', 'AV Activity List Write', (ticket, connection) =>
      connection.writeAvActivityList(ticket),
    )
  },

  /** Keeps the module from what the type says. */
  canAvMutexTake(this: BleSocketSvc, type: number): void {
    ask(this, 'takeCanAvMutexNack', 'AV Database Mutex Take', (ticket, connection) =>
      connection.canAvMutexTake(ticket, type),
    )
  },

  /** Gives false once the module has answered, whatever that was. */
  canAvMutexRelease(this: BleSocketSvc, type: number): Promise<false> | undefined {
    const over = () => false as const
    return ask(this, 'releaseCanAvMutexNack', 'AV Database Mutex Release', (ticket, connection) =>
      connection.canAvMutexRelease(ticket, type),
    )?.then(over, over)
  },

  avDatabaseHeaderRead(this: BleSocketSvc): void {
    ask(this, 'readAvDatabaseHeaderNack', 'AV Database Header Read', (ticket, connection) =>
      connection.avDatabaseHeaderRead(ticket),
    )
  },

  /** Gives the module a new database. */
  avDatabaseReadAndWrite(this: BleSocketSvc, update: AvDatabaseUpdate): void {
    ask(this, 'readAndWriteAvDatabaseNack', 'AV Database Update', (ticket, connection) =>
      connection.avDatabaseReadAndWrite(ticket, update, installation(this)),
    )
  },

  avGetPowerStates(this: BleSocketSvc): void {
    ask(this, 'avGetPowerStatesNack', 'AV Get Power States', (ticket, connection) =>
      connection.avGetPowerStates(ticket),
    )
  },

  /** A phone has changed a device in the module's zone-device map. */
  avDeviceUpdated(this: BleSocketSvc, { device, status }: Partial<LinkEventArgs<'avDeviceUpdated'>> = {}): void {
    const { connection } = this
    if (!connection?.isCanAvSupported) return
    if (!device) console.log('Invalid avDeviceUpdated event received.')
    else if (status === connection.MESSAGE_IO_ERROR_CODES_CAN_AV?.[0]) connection._handleAvDeviceUpdated(device)
  },
}

/** Has one turn for all that the work needs. Its failure is logged under the title. */
function ask(
  link: BleSocketSvc,
  notSynced: string,
  title: string,
  work: (ticket: Ticket, connection: BleConnection) => Promise<unknown>,
): Promise<void> | undefined {
  const askInTurn = async (ticket: Ticket, connection: BleConnection) => {
    try {
      await work(ticket, connection)
    } catch (error) {
      console.error(`${title} (${messageOf(error)})`)
    }
  }
  if (!link.connection?.isCanAvSupported) link.listeners.raise('canAvNotSupported')
  else if (link.isSynced) return link.inTurn(askInTurn)
  else link.listeners.raise(notSynced)
  return undefined
}

/** The store's key for the map that the module has yet to get back. */
const WITHDRAWN = 'withdrawnAvMap'

const isMap = (stored: unknown): stored is AvZoneDevices => isRecord(stored)

/** What the module's map and list are made of. */
function installation({ services }: BleSocketSvc): StoredInstallation {
  const { av_qvCtrl, configLoaderSvc, platform } = services
  const { storage } = platform
  return {
    ...configLoaderSvc.storedAV()?.avData,
    getIRCodes: file => av_qvCtrl.getIRCodes(file),
    get withdrawnMap() {
      return storedJson(storage, WITHDRAWN, isMap) ?? undefined
    },
    set withdrawnMap(map) {
      if (map) storage.set(WITHDRAWN, JSON.stringify(map))
      else storage.remove(WITHDRAWN)
    },
  }
}
