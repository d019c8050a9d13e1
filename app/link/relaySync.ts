import { BleConstants } from '../../classes/BLE/BleConstants'
import { isIpAddress } from '../../classes/ReadAndWrite/ipAddress'
import type { LinkEventArgs } from '../../classes/ReadAndWrite/LinkEvents'
import { readFile } from '../../classes/ReadAndWrite/readFile'
import { messageOf } from '../../common/errors'
import { readFilter, useFilter } from './moduleFilter'
import type { OwnListeners } from './relayEvents'
import type { WebSocketSvc } from './webSocketSvc'

/** The main controller from which on a module can do each of these over the relay server. */
const supportedSince = {
  allVersions: 0.36,
  masks: 0.42,
  stateOfOneDgn: 1.06,
  gps: 1.13,
  remoteSwitching: 1.13,
  hardwareVersion: 1.15,
  messageIo: 2,
}

/** In ms: what the module has for its answers when a file is read, and for each block but the first. */
const ANSWER = 2000
const BLOCK = 6000
/** In ms: how long the module may repeat what the coach has said. Those can be hundreds of frames. */
const STATE = 120_000
/** In ms: after this a filter that could not be read is asked for again. */
const FILTER_PAUSE = 10_000

/** Brings the panel in step with the module after the relay server has let it in. */
export const relaySync = {
  /** Whether the module can do it, as far as its firmware is known. */
  supports(this: WebSocketSvc, feature: keyof typeof supportedSince): boolean {
    return Number.parseFloat(this.stmVersion) >= supportedSince[feature]
  },

  /** Ends with the event "ready", or with another connection. */
  async sync(this: WebSocketSvc): Promise<void> {
    const { socket } = this
    try {
      await syncInOrder(this)
    } catch (reason) {
      console.log(`Not synced: ${messageOf(reason)}`)
      if (socket === this.socket) this.resetSocketRemote()
    }
  },

  /** Another phone may have given the module another filter. */
  configUnlocked(this: WebSocketSvc, { lockType }: LinkEventArgs<'writeUnlocked'>): void {
    if (lockType?.id === BleConstants.WRITE_LOCK_TYPE.CONFIG.id && this.supports('masks')) renewFilter(this)
  },

  /** Has the module send the latest frame of every message again. */
  requestCurrentState(this: WebSocketSvc): void {
    if (this.isSynced) this.emit('getCurrentState')
  },

  /** Has the module send the latest frames of one DGN again, "0x1FEF3". */
  requestCurrentStateByDgn(this: WebSocketSvc, dgn: string): void {
    if (this.isSynced && this.supports('stateOfOneDgn')) {
      this.emit('getCurrentStateByDgn', { dgn: String(Number.parseInt(dgn, 16)) })
    }
  },
}

async function syncInOrder(link: WebSocketSvc): Promise<void> {
  const { RootState, Settings, configLoaderSvc } = link.services
  // The versions come first: what the module can do depends on them.
  const { version } = await link.ask('stmVersion')
  // The module may have got another filter since the last connection.
  link.canPrep = undefined
  keepVersions(link, { stmVersion: version, wifiVersion: Settings.wifiVersion })
  if (!link.stmVersion) throw new Error('The module tells no version')
  if (link.supports('masks')) await syncFilter(link)
  // Before this, nobody could read the answers.
  configLoaderSvc.requestCvs()
  configLoaderSvc.requestDcLoadStatus2()
  if (link.supports('allVersions')) {
    const { fwN, fwST, fwESP, hw = '1.00' } = await link.ask('allVersions')
    keepVersions(link, { bleVersion: fwN, stmVersion: fwST, wifiVersion: fwESP })
    if (link.supports('hardwareVersion')) link.hwVersion = String(hw)
  } else {
    const { version } = await link.ask('bleVersion')
    keepVersions(link, { bleVersion: version })
  }
  const avDataVersion = inTurn(link, () => getVersion(link, BleConstants.BULK_FILE_ID_AV_DATA))
  link.avDataVersion = await orElse(avDataVersion, '')
  const { deviceList } = await link.ask('deviceList')
  link.gcSyncDeviceList(Array.isArray(deviceList) ? deviceList.filter(isIpAddress) : [])

  // The coach tells which one it is among all that it tells.
  do await link.ask('getCurrentState', {}, { answer: 'getCurrentStateDone', within: STATE })
  while (!RootState.selectedFloorPlan)
  link.isSynced = true
  link.listeners.raise('ready', {})
}

/** Keeps what the module has told, and shows it. */
function keepVersions(
  link: WebSocketSvc,
  told: Partial<Record<'bleVersion' | 'stmVersion' | 'wifiVersion', unknown>>,
): void {
  const { RootState, Settings } = link.services
  for (const [name, version] of Object.entries(told)) {
    if (typeof version === 'string') link[name as keyof typeof told] = version.replace(',', '')
  }
  const versions = [link.bleVersion, link.stmVersion, link.wifiVersion].join('|')
  RootState.serverVersion = versions
  Settings.serverVersion = versions
}

/** A filter that cannot be read now is asked for again, since frames have to wait for it. */
async function syncFilter(link: WebSocketSvc): Promise<void> {
  const { socket, services } = link
  const files = {
    getVersion: (id: number) => getVersion(link, id),
    getChecksum: async (id: number) => (await getInfo(link, id)).crc,
    read: (id: number) => read(link, id),
  }
  try {
    useFilter(link, await inTurn(link, () => readFilter(link, files)))
  } catch (error) {
    if (error === 'Disconnected') throw error
    console.log(`The filter of the module was not read: ${messageOf(error)}`)
    const { filterFile } = services.Settings
    // As long as nothing says otherwise, it is the one that the phone has.
    if (filterFile) useFilter(link, filterFile)
    else services.timers.after(FILTER_PAUSE, () => socket === link.socket && renewFilter(link))
  }
}

/** Finds out by which filter the module forwards frames now, and what they have said meanwhile. */
function renewFilter(link: WebSocketSvc): void {
  syncFilter(link).then(
    () => link.requestCurrentState(),
    // The next connection begins with it.
    () => {},
  )
}

/** The result, or `otherwise` where a file cannot be read: only the end of the connection ends the sync. */
async function orElse<Result>(work: Promise<Result>, otherwise: Result): Promise<Result> {
  try {
    return await work
  } catch (error) {
    if (error === 'Disconnected') throw error
    console.log(`A file of the module was not read: ${messageOf(error)}`)
    return otherwise
  }
}

// Files of the module

/** Runs `work` while nobody else reads a file: no answer says which question it belongs to. */
function inTurn<Result>(link: WebSocketSvc, work: () => Promise<Result>): Promise<Result> {
  const { socket } = link
  return link.fileTurns.takeTicket(async () => {
    if (socket !== link.socket) throw 'Disconnected'
    return work()
  })
}

async function getVersion(link: WebSocketSvc, id: number): Promise<string> {
  const { version } = await link.ask('fileVersion', { id }, { within: ANSWER })
  return String(version ?? '')
}

async function getInfo(link: WebSocketSvc, id: number): Promise<{ length: number; crc: number }> {
  const { size, checksum } = await link.ask('fileInfo', { id }, { within: ANSWER })
  return { length: Number.parseInt(size, 16), crc: Number.parseInt(checksum, 16) }
}

async function read(link: WebSocketSvc, id: number): Promise<Uint8Array> {
  return readFile(await getInfo(link, id), async offset => {
    const { uuid } = await link.ask('fileRead', { id, offset }, { within: offset ? BLOCK : ANSWER })
    return Uint8Array.from(String(uuid).match(/../g) ?? [], byte => Number.parseInt(byte, 16))
  })
}

export const syncListeners: OwnListeners = {
  deviceListAdd(link, { ip }) {
    if (isIpAddress(ip)) link.gcAddDevice(ip)
  },
  deviceListRemove: (link, { ip }) => link.gcRemoveDevice(ip),
}
