import { BleConstants as C, writeLockTypeFromId } from '../BLE/BleConstants'
import type { ByteOrder } from './byteOrder'
import type { AuthLogEntry, LinkEventArgs, LinkEventName } from './LinkEvents'
import { type ModuleLink, writeLockReported } from './ModuleLink'
import * as read from './messageIoReaders'

/** Takes what follows the type of a message, or the id of its property. */
type Handler = (body: Uint8Array, received: read.Received) => void

/** One id, or several that mean the same or are slots of one kind. */
type Row = [ids: number | readonly number[], handler: Handler]

/** Finds the row by the 16-bit number that the body begins with. */
function byId(rows: Row[], unknown: Handler = () => {}): Handler {
  const table = new Map(
    rows.flatMap(([ids, handler]) => [ids].flat().map((id, slot) => [id, { handler, slot }] as const)),
  )
  return (body, received) => {
    const row = table.get(received.link.readUInt16(body))
    if (row) row.handler(body.subarray(2), { ...received, slot: row.slot })
    else unknown(body, received)
  }
}

/** Raises an event with what `reader` finds in the message. */
function raises<Name extends LinkEventName>(
  event: Name,
  reader?: (body: Uint8Array, received: read.Received) => LinkEventArgs<Name>,
): Handler {
  return (body, received) => received.link._emitEvent(event, reader?.(body, received))
}

// The value stays out of the log: it may be a passphrase.

function logsProperty(_: Uint8Array, { bytes }: read.Received): void {
  console.log(`Unexpected get property response: ${bytes.subarray(0, 4)}`)
}

function logsUpdate(_: Uint8Array, { bytes }: read.Received): void {
  console.log(`Unexpected property updated message: ${bytes.subarray(0, 4)}`)
}

function logsType(body: Uint8Array, { link }: read.Received): void {
  console.warn(`Unknown message type: 0x${link.readUInt16(body).toString(16).toUpperCase()}`)
}

/** A part of the log: each entry comes with its id and its length. The module may leave some out. */
function authenticationLog(body: Uint8Array, received: read.Received): void {
  const { link } = received
  const ids = C.MESSAGE_IO_NRF_PROPERTY_AUTHENTICATION_LOG
  const first = link.readUInt16(body)
  const last = link.readUInt16(body, 2)
  if (!ids.includes(first) || !ids.includes(last)) return
  const log: AuthLogEntry[] = []
  let at = 4
  for (let id = first; id <= last; id++) {
    if (link.readUInt16(body, at) === id) {
      const end = at + 4 + link.readUInt16(body, at + 2)
      log.push(read.authLogEntry(body.subarray(at + 4, end), received))
      at = end
    } else {
      console.log('ERROR in nRF get authentication log property range!')
    }
  }
  link._emitEvent('authenticationLog', { log })
}

const lockEvents = ['writeUnlocked', 'writeLocked', 'writeLockGranted'] as const

/** That others are locked out is nothing new to the phone that holds the lock. */
function writeLock([id, status]: Uint8Array, { link }: read.Received): void {
  const event = lockEvents[status]
  if (!event || (event === 'writeLocked' && link.writeLockGranted)) return
  writeLockReported(link, event, writeLockTypeFromId(id))
}

/** What the module has done with a CAN frame that it repeats, by the code of the action. */
const repeatedFrameActions: Handler[] = [
  () => {},
  raises('intervalParamStartReply', read.wholeMessage),
  raises('intervalParamContinueReply', read.wholeMessage),
  (_, { bytes }) =>
    console.warn(
      'No event or listener setup for this reply. A new continue message likely did not make it to the module before the timeout.',
      bytes,
    ),
  (_, { bytes }) => console.warn('no event or listener setup for this reply', bytes),
  raises('intervalParamStopMessageReply', read.wholeMessage),
]

function repeatedFrame(body: Uint8Array, received: read.Received): void {
  const code = body[2]
  const action = repeatedFrameActions[code]
  if (action) action(body, received)
  else console.warn(`Unexpected action of a repeated frame: ${code}`, received.bytes)
}

const repeatedFrames = [
  C.MESSAGE_IO_STM_CAN_TX_REPEAT_ID_0,
  C.MESSAGE_IO_STM_CAN_TX_REPEAT_ID_1,
  C.MESSAGE_IO_STM_CAN_TX_REPEAT_ID_2,
]
/** Network 1 comes first. */
const savedNetworks = C.MESSAGE_IO_ESP_WIFI_PROPERTY_WIFI_CONFIG.slice(1)

// The messages of each processor. It may answer a request with the type of the request itself.

const bleProperties = byId([[C.MESSAGE_IO_NRF_PROPERTY_FW_VERSION, raises('bleVersion', read.version('_bleVersion'))]])
const bleUpdates = byId([
  [C.MESSAGE_IO_NRF_PROPERTY_AUTHENTICATION_LOG, raises('authenticationLogUpdated', read.authLogUpdate)],
])
const fromBleProcessor = byId([
  [[C.MESSAGE_IO_TYPE_NRF_GET_PROPERTY, C.MESSAGE_IO_TYPE_NRF_GET_PROPERTY_REPLY], bleProperties],
  [[C.MESSAGE_IO_TYPE_NRF_SET_PROPERTY, C.MESSAGE_IO_TYPE_NRF_PROPERTY_UPDATED], bleUpdates],
  [[C.MESSAGE_IO_TYPE_NRF_GET_PROPERTY_RANGE, C.MESSAGE_IO_TYPE_NRF_GET_PROPERTY_RANGE_REPLY], authenticationLog],
  [C.MESSAGE_IO_TYPE_NRF_AUTHENTICATION_LOG_CLEARED, raises('authenticationLogCleared')],
])

const controllerProperties = byId(
  [
    [C.MESSAGE_IO_STM_PROPERTY_FW_VERSION, raises('stmVersion', read.version('_stmVersion'))],
    [C.MESSAGE_IO_STM_PROPERTY_HW_VERSION, raises('hwVersion', read.version('_hwVersion'))],
    [C.MESSAGE_IO_STM_PROPERTY_PAIRING_PIN, raises('pin', read.text)],
    [C.MESSAGE_IO_STM_PROPERTY_ETHERNET_WIFI_PRIORITY, raises('ethernetSettings', read.preferEthernet)],
    [C.MESSAGE_IO_STM_PROPERTY_ETHERNET_CONFIGURATION, raises('ethernetConfiguration', read.wholeMessage)],
    [C.MESSAGE_IO_STM_PROPERTY_ETHERNET_STATUS, raises('ethernetStatus', read.wholeMessage)],
    [C.MESSAGE_IO_STM_PROPERTY_ETHERNET_DEVICE, raises('globalCacheDevice', read.irGateway)],
    [C.MESSAGE_IO_STM_PROPERTY_PAIRED_DEVICE, raises('pairedDevice', read.pairedPhone)],
    [repeatedFrames, raises('intervalParamInfo', read.wholeMessage)],
  ],
  logsProperty,
)
const controllerUpdates = byId(
  [
    [C.MESSAGE_IO_STM_PROPERTY_PAIRING_PIN, raises('pinChanged', read.changedPin)],
    [C.MESSAGE_IO_STM_PROPERTY_ETHERNET_WIFI_PRIORITY, raises('ethernetSettingsUpdated', read.ethernetPriority)],
    [C.MESSAGE_IO_STM_PROPERTY_ETHERNET_CONFIGURATION, raises('ethernetConfigurationUpdated', read.ethernetUpdate)],
    [C.MESSAGE_IO_STM_PROPERTY_PAIRED_DEVICE, raises('pairedDeviceUpdated', (_, { slot }) => ({ index: slot }))],
    [repeatedFrames, repeatedFrame],
  ],
  logsUpdate,
)
const fromMainController = byId([
  [C.MESSAGE_IO_TYPE_STM_CAN_RX, raises('canRx', read.canRxFrames)],
  [[C.MESSAGE_IO_TYPE_STM_GET_PROPERTY, C.MESSAGE_IO_TYPE_STM_GET_PROPERTY_REPLY], controllerProperties],
  [[C.MESSAGE_IO_TYPE_STM_SET_PROPERTY, C.MESSAGE_IO_TYPE_STM_PROPERTY_UPDATED], controllerUpdates],
  [C.MESSAGE_IO_TYPE_STM_DUMP_CAN_FILTER_DONE, raises('getCurrentStateDone')],
  [
    [C.MESSAGE_IO_TYPE_STM_REGISTER_GUID, C.MESSAGE_IO_TYPE_STM_REGISTER_GUID_ACK],
    raises('registerGuidResponse', read.registration),
  ],
  [C.MESSAGE_IO_TYPE_STM_SERVER_CONNECTION_STATUS, raises('serverConnectionStatus', read.serverConnection)],
  [C.MESSAGE_IO_TYPE_STM_FW_UPDATE_STATUS, raises('fwUpdateStatus', read.firmwareUpdate)],
  [[C.MESSAGE_IO_TYPE_STM_FILE_WRITE_LOCK_REPLY, C.MESSAGE_IO_TYPE_STM_FILE_WRITE_UNLOCK_REPLY], writeLock],
  [C.MESSAGE_IO_TYPE_STM_FILE_WRITE_ACK, raises('fileWroteBlock', read.file)],
  [C.MESSAGE_IO_TYPE_STM_FILE_WRITE_DONE_ACK, raises('fileWroteDone', read.file)],
  [C.MESSAGE_IO_TYPE_STM_FILE_GET_INFO_REPLY, raises('fileInfo', read.fileInfo)],
  [C.MESSAGE_IO_TYPE_STM_FILE_GET_VERSION_REPLY, raises('fileVersion', read.fileVersion)],
  [C.MESSAGE_IO_TYPE_STM_FILE_READ_REPLY, raises('fileReadBlock', read.fileBlock)],
  [C.MESSAGE_IO_TYPE_STM_GET_GPS_LOCATION_ACK, raises('getGpsLocationAck', read.gpsAnswer)],
  [C.MESSAGE_IO_TYPE_STM_GPS_LOCATION, raises('gpsLocation', body => JSON.parse(read.text(body)))],
])

const wifiProperties = byId(
  [
    [C.MESSAGE_IO_ESP_WIFI_PROPERTY_FW_VERSION, raises('wifiVersion', read.version('_wifiVersion'))],
    [C.MESSAGE_IO_ESP_WIFI_PROPERTY_PRIORITY_LIST, raises('wifiPriorityList', body => body)],
    [savedNetworks, raises('wifiConfig', read.savedNetwork)],
  ],
  logsProperty,
)
const wifiUpdates = byId(
  [
    [C.MESSAGE_IO_ESP_WIFI_PROPERTY_PRIORITY_LIST, raises('wifiPriorityListChanged')],
    [savedNetworks, raises('wifiConfigChanged', (_, { slot }) => ({ index: slot + 1 }))],
  ],
  logsUpdate,
)
const fromWifiProcessor = byId(
  [
    [C.MESSAGE_IO_TYPE_ESP_WIFI_SCAN_REPLY, raises('wifiScanStart')],
    [C.MESSAGE_IO_TYPE_ESP_WIFI_SCAN_ITEM, raises('wifiScanResult', read.scannedNetwork)],
    [C.MESSAGE_IO_TYPE_ESP_WIFI_SCAN_DONE, raises('wifiScanDone')],
    [[C.MESSAGE_IO_TYPE_ESP_WIFI_GET_PROPERTY, C.MESSAGE_IO_TYPE_ESP_WIFI_GET_PROPERTY_REPLY], wifiProperties],
    [[C.MESSAGE_IO_TYPE_ESP_WIFI_SET_PROPERTY, C.MESSAGE_IO_TYPE_ESP_WIFI_PROPERTY_UPDATED], wifiUpdates],
    [
      [C.MESSAGE_IO_TYPE_ESP_WIFI_STATUS, C.MESSAGE_IO_TYPE_ESP_WIFI_STATUS_REPLY],
      raises('_wifiStatus', read.wifiStatus),
    ],
  ],
  logsType,
)

const fromPhone = byId([
  [C.MESSAGE_IO_TYPE_BLE_BROADCAST_TEST, raises('bleBroadcastIn', body => ({ testString: read.text(body) }))],
])

const senders = new Map([
  [C.MESSAGE_IO_ENDPOINT_NRF as number, fromBleProcessor],
  [C.MESSAGE_IO_ENDPOINT_STM, fromMainController],
  [C.MESSAGE_IO_ENDPOINT_ESP, fromWifiProcessor],
])
for (let phone = C.MESSAGE_IO_ENDPOINT_PHONE_LOCAL_MIN; phone <= C.MESSAGE_IO_ENDPOINT_PHONE_LOCAL_MAX; phone++) {
  senders.set(phone, fromPhone)
}

export const replies = {
  /** Takes every message that has arrived whole. One that cannot be read is dropped, and the link goes on. */
  _onMessageIoRx(this: ModuleLink & ByteOrder, source: number, bytes: Uint8Array): void {
    try {
      senders.get(source)?.(bytes, { link: this, bytes, slot: 0 })
    } catch (error) {
      console.error(error)
    }
  },
}
