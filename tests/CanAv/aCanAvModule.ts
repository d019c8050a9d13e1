import { crc32 } from 'node:zlib'
import { expect } from 'vitest'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import { BleConstants } from '../../classes/BLE/BleConstants'
import { CanAvMixin } from '../../classes/CanAv/CanAvMixin'
import type { CanAvProtocol } from '../../classes/CanAv/CanAvProtocol'
import type { AvDatabaseUpdate } from '../../classes/CanAv/databaseUpdate'
import type { LinkEventArgs, LinkEventName } from '../../classes/ReadAndWrite/LinkEvents'
import { aSimulatedCoach, eventually } from '../simulator/aSimulatedCoach'

const SECTOR = 4096
const [DONE, REFUSED] = [0, 7]
/** The files of this module. */
export const [MAP, LIST] = [0x50, 0x51]

/** A database as it is written. `sectors` says in which of them the commands of a model begin. */
export function aDatabase(sectors: Record<string, number>, body: Uint8Array, isPlain = false): AvDatabaseUpdate {
  const entries = Buffer.alloc(32 * Object.keys(sectors).length)
  for (const [i, [id, sector]] of Object.entries(sectors).entries()) {
    if (isPlain) entries.writeUInt16BE(sector, 32 * i)
    else entries.writeUInt16LE(sector, 32 * i)
    entries.write(id, 32 * i + 2, 'latin1')
  }
  const head = Buffer.alloc(96)
  head.writeUInt32LE(entries.length, 0)
  head.writeUInt32LE(crc32(entries), 4)
  const data = Buffer.concat([head, entries])
  return {
    paramsBody: { size: body.length, data: body },
    paramsHeader: { size: data.length, data },
    paramsBodyRead: { size: body.length, crc: crc32(body) },
  }
}

/** A panel and a module that keeps an audio-video database. Its numbers and messages stand for those to come. */
export async function aCanAvModule({ plain = false } = {}) {
  const simulated = aSimulatedCoach({ plain })
  const { panel, module } = simulated
  const link = panel.bleSocketSvc
  /** As flash keeps them: what is written twice without being erased is lost. */
  const sectors = Buffer.alloc(384 * SECTOR, 0xff)
  /** "erase 0", "write 3 512 88" ... */
  const asked: string[] = []
  /** How it answers a request, "erase 0", other than well: with an error, not at all (-1), or with wrong bytes. */
  const answers = new Map<string, number | 'damaged'>()
  /** How often the module can store something until its power fails. */
  let changesLeft = Number.POSITIVE_INFINITY

  function change(): void {
    if (changesLeft > 0) changesLeft--
    else throw 'Disconnected'
  }

  function protocolOf(connection: BleConnection): CanAvProtocol {
    async function answer<Name extends LinkEventName>(request: string, event: Name, told: object = {}): Promise<void> {
      if (changesLeft === 0) throw 'Disconnected'
      asked.push(request)
      const answer = answers.get(request) ?? DONE
      if (answer === -1) return
      const reply = answer === 'damaged' ? { error: DONE, data: new Uint8Array(512) } : { error: answer, ...told }
      queueMicrotask(() => connection._emitEvent(event, reply as LinkEventArgs<Name>))
    }
    return {
      MESSAGE_IO_ERROR_CODES_CAN_AV: [DONE, REFUSED],
      BULK_FILE_ID_CAN_AV_ZONE_DEVICE_MAP: MAP,
      BULK_FILE_ID_CAN_AV_ACTIVITY_LIST: LIST,
      // Those of this module are not known yet.
      AV_ZONE_DEVICE_MAP: BleConstants.WRITE_LOCK_TYPE.TCP,
      AV_ZONE_ACTIVITY_LIST: BleConstants.WRITE_LOCK_TYPE.ETHERNET_SETTINGS,
      sendGetAvDevice: () => answer('getDevice', 'getAvDeviceReply'),
      sendSetAvDevice: (_, device, version) =>
        answer(`setDevice ${version}`, 'avDeviceUpdated', { device, status: DONE }),
      sendCanAvMutexTake: (_, type) => answer(`take ${type}`, 'canAvMutexTakeReply'),
      sendCanAvMutexRelease: (_, type) => answer(`release ${type}`, 'canAvMutexReleaseReply'),
      sendAvDatabaseGetVersion: () => answer('version', 'avDatabaseGetVersionReply', { version: 1 }),
      sendAvDatabaseSectorGetInfo: (_, sector, type) =>
        answer(`info ${sector} ${type}`, 'avDatabaseSectorGetInfoReply', {
          revision: 0,
          size: sectors.readUInt32LE(0),
          crc: sectors.readUInt32LE(4),
          nextFreeSector: 0,
        }),
      sendAvDatabaseSectorReadBlock(_, sector, offset, size) {
        const start = SECTOR * sector + offset
        const data = Uint8Array.from(sectors.subarray(start, start + size))
        return answer(`read ${sector} ${offset} ${size}`, 'avDatabaseSectorReadBlockReply', { data })
      },
      async sendAvDatabaseSectorWriteBlock(_, sector, offset, size, crc, data) {
        change()
        expect([data.length, crc]).toEqual([size, crc32(data)])
        const start = SECTOR * sector + offset
        for (const [i, byte] of data.entries()) sectors[start + i] &= byte
        await answer(`write ${sector} ${offset} ${size}`, 'avDatabaseSectorWriteBlockReply')
      },
      async sendAvDatabaseSectorErase(_, sector) {
        change()
        const request = `erase ${sector}`
        if (!answers.has(request)) sectors.fill(0xff, SECTOR * sector, SECTOR * (sector + 1))
        await answer(request, 'avDatabaseSectorEraseReply')
      },
      sendAvGetPowerStates: () => answer('powerStates', 'avGetPowerStatesReply'),
    }
  }

  await eventually(() => expect(link.isReady).toBe(true))
  const connection = link.connection as BleConnection
  CanAvMixin.mixin(connection)
  Object.assign(connection, protocolOf(connection))
  const { fileWrite } = connection
  connection.fileWrite = async (...file) => {
    change()
    return fileWrite.apply(connection, file)
  }

  return {
    ...simulated,
    link,
    connection,
    sectors,
    asked,
    answers,
    fileOf: (id: number) => module.files.stored.get(id)?.bytes,
    /** Has the power fail once the module has stored so many things; it comes back with the next call. */
    cutPower(changes = Number.POSITIVE_INFINITY): void {
      changesLeft = changes
    },
    /** Puts a database there that was written before. */
    keep({ paramsBody, paramsHeader }: AvDatabaseUpdate): void {
      sectors.fill(0xff)
      sectors.set(paramsHeader.data, 0)
      sectors.set(paramsBody.data, 3 * SECTOR)
    },
  }
}
