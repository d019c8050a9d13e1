import type { CanTxFrame } from '../../common/can'
import { Utilities } from '../../common/Utilities'
import { BleConstants as C, type WriteLockType } from '../BLE/BleConstants'
import type { ByteOrder } from './byteOrder'
import { frameBytes } from './frameBytes'
import { logSentFrame } from './frameLog'
import type { ModuleLink } from './ModuleLink'
import { sixDigits } from './sixDigits'
import type { Ticket } from './TicketDispenser'

const { MESSAGE_IO_ENDPOINT_NRF: NRF, MESSAGE_IO_ENDPOINT_STM: STM, MESSAGE_IO_ENDPOINT_ESP: ESP } = C
const { stringToBytes } = Utilities

/** A byte of a message, or a 16-bit field in the byte order of the link. */
type Field = number | { u16: number }

/**
 * A request: the processor that it goes to, the type of its message, and what follows the type.
 *
 * It is an operation that takes the ticket of the running turn and then the arguments of `body`. It waits for no reply.
 */
function request<Args extends unknown[] = []>(dest: number, type: number, body?: (...args: Args) => Field[]) {
  return function (this: ModuleLink & ByteOrder, ticket: Ticket, ...args: Args): Promise<void> {
    const message: number[] = []
    for (const field of [{ u16: type }, ...(body?.(...args) ?? [])]) {
      if (typeof field === 'object') this.writeUInt16(message, field.u16, message.length)
      else message.push(field)
    }
    return this._messageIoTx(ticket, dest, Uint8Array.from(message))
  }
}

// The processors share the types of their property messages. A property is one that the message names, or the caller.
const getAnyProperty = (dest: number) => request(dest, C.MESSAGE_IO_TYPE_STM_GET_PROPERTY, u16)

const getProperty = (dest: number, id: number) => request(dest, C.MESSAGE_IO_TYPE_STM_GET_PROPERTY, () => u16(id))

const setProperty = <Args extends unknown[]>(dest: number, id: number, value: (...args: Args) => Iterable<number>) =>
  request(dest, C.MESSAGE_IO_TYPE_STM_SET_PROPERTY, (...args: Args) => [...u16(id), ...value(...args)])

const setAnyProperty = (dest: number) =>
  request(dest, C.MESSAGE_IO_TYPE_STM_SET_PROPERTY, (id: number, value: Iterable<number>) => [...u16(id), ...value])

const u16 = (value: number): Field[] => [{ u16: value }]

/** Low byte first on every link. */
const u32 = (value: number): number[] => [value, value >>> 8, value >>> 16, value >>> 24]

const text = (value: string): number[] => [...stringToBytes(value)]

/** Two texts behind the lengths of both. */
export function twoTexts(first: string, second: string): number[] {
  if (first.length > 0xff || second.length > 0xff) throw new Error('Too long for the module')
  return [first.length, second.length, ...text(first), ...text(second)]
}

/** The addresses that the module uses while it does not get them by DHCP. */
export interface StaticEthernetSettings {
  ipaddress: string
  gateway: string
  netmask: string
  dhcp: boolean
  /** Over Wi-Fi, for the module's own connection to the relay server. */
  preferEthernet: boolean
}

/** What every link can ask of the module. */
export const requests = {
  // Which relay server the module connects to. The bytes are the same on every link.
  sendDevMode: request(STM, C.MESSAGE_IO_TYPE_STM_SET_PROPERTY, () => {
    console.log('sendDevMode')
    return [9, 0, 0]
  }),
  sendProdMode: request(STM, C.MESSAGE_IO_TYPE_STM_SET_PROPERTY, () => {
    console.log('sendProdMode')
    return [9, 0, 1]
  }),

  sendNrfGetProperty: getAnyProperty(NRF),
  sendNrfGetPropertyRange: request(
    NRF,
    C.MESSAGE_IO_TYPE_NRF_GET_PROPERTY_RANGE,
    (propertyStart: number, propertyEnd: number) => [...u16(propertyStart), ...u16(propertyEnd)],
  ),
  sendNrfGetAuthenticationLog: request(NRF, C.MESSAGE_IO_TYPE_NRF_GET_PROPERTY_RANGE, () => {
    const slots = C.MESSAGE_IO_NRF_PROPERTY_AUTHENTICATION_LOG
    return [...u16(slots[0]), ...u16(slots[slots.length - 1])]
  }),
  sendNrfClearAuthenticationLog: request(NRF, C.MESSAGE_IO_TYPE_NRF_CLEAR_AUTHENTICATION_LOG),

  sendStmGetProperty: getAnyProperty(STM),
  sendStmSetProperty: setAnyProperty(STM),
  sendStmGetEthernetStatus: getProperty(STM, C.MESSAGE_IO_STM_PROPERTY_ETHERNET_STATUS),
  sendStmGetEthernetConfiguration: getProperty(STM, C.MESSAGE_IO_STM_PROPERTY_ETHERNET_CONFIGURATION),
  sendStmSetEthernetConfiguration: setProperty(
    STM,
    C.MESSAGE_IO_STM_PROPERTY_ETHERNET_CONFIGURATION,
    ({ dhcp, ipaddress, gateway, netmask }: StaticEthernetSettings) => [
      Number(dhcp),
      ...`${ipaddress}.${gateway}.${netmask}`.split('.').map(Number),
    ],
  ),
  sendStmGetEthernetWifiPriority: getProperty(STM, C.MESSAGE_IO_STM_PROPERTY_ETHERNET_WIFI_PRIORITY),
  sendStmSetEthernetWifiPriority: setProperty(
    STM,
    C.MESSAGE_IO_STM_PROPERTY_ETHERNET_WIFI_PRIORITY,
    (preferEthernet: boolean) => [Number(preferEthernet)],
  ),
  sendStmRegisterGuid: request(STM, C.MESSAGE_IO_TYPE_STM_REGISTER_GUID, (friendlyName: string, guid: string) => {
    if (!friendlyName) {
      console.error(
        '---- TROUBLE CONNECTING LOCALLY? ---- The phone has no name. Are the last two bytes of the floor plan id right? Is anything missing from the configuration?',
      )
    }
    return twoTexts(friendlyName, guid)
  }),
  sendStmGetConnectionStatus: request(STM, C.MESSAGE_IO_TYPE_STM_SERVER_CONNECTION_STATUS),

  sendEspWifiScanMessage: request(ESP, C.MESSAGE_IO_TYPE_ESP_WIFI_SCAN),
  sendEspWifiConnectNew: request(ESP, C.MESSAGE_IO_TYPE_ESP_WIFI_CONNECT, (ssid: string, passphrase: string) => [
    C.MESSAGE_IO_ESP_WIFI_CONNECT_ACTION_NEW,
    ...twoTexts(ssid, passphrase),
  ]),
  sendEspWifiConnectManual: request(ESP, C.MESSAGE_IO_TYPE_ESP_WIFI_CONNECT, (index: number) => [
    C.MESSAGE_IO_ESP_WIFI_CONNECT_ACTION_MANUAL,
    index,
  ]),
  sendEspWifiGetStatus: request(ESP, C.MESSAGE_IO_TYPE_ESP_WIFI_STATUS),
  sendEspWifiGetProperty: getAnyProperty(ESP),
  sendEspWifiSetProperty: setAnyProperty(ESP),
  sendGetEspWifiVersion: getProperty(ESP, C.MESSAGE_IO_ESP_WIFI_PROPERTY_FW_VERSION),
}

/** What an encrypted link can ask as well. The plain link has requests of its own for most of it. */
export const encryptedRequests = {
  sendGetBleVersion: getProperty(NRF, C.MESSAGE_IO_NRF_PROPERTY_FW_VERSION),
  sendGetStmVersion: getProperty(STM, C.MESSAGE_IO_STM_PROPERTY_FW_VERSION),
  sendGetHwVersion: getProperty(STM, C.MESSAGE_IO_STM_PROPERTY_HW_VERSION),
  sendSetPin: setProperty(STM, C.MESSAGE_IO_STM_PROPERTY_PAIRING_PIN, (pin: string) => text(sixDigits(pin))),
  sendGetPin: getProperty(STM, C.MESSAGE_IO_STM_PROPERTY_PAIRING_PIN),
  sendResetDevice: request(NRF, C.MESSAGE_IO_TYPE_NRF_RESET_DEVICE),
  startFirmwareUpdate: request(STM, C.MESSAGE_IO_TYPE_STM_INITIATE_FIRMWARE_UPDATE, (url: string) => {
    console.log(`format startFirmwareUpdate ${url}`)
    return text(url)
  }),

  sendCAN: request(STM, C.MESSAGE_IO_TYPE_STM_CAN_TX, (frame: CanTxFrame) => {
    logSentFrame(frame)
    return frameBytes(frame)
  }),
  /** The property is one of the three slots that hold a CAN frame for the module to repeat. */
  sendSetIntervalMessage: setAnyProperty(STM),
  sendGetIntervalMessage: getProperty(STM, C.MESSAGE_IO_STM_CAN_TX_REPEAT_ID_0),
  sendGetCurrentState: request(STM, C.MESSAGE_IO_TYPE_STM_DUMP_CAN_FILTER),
  sendGetCurrentStateByDgn: request(STM, C.MESSAGE_IO_TYPE_STM_DUMP_CAN_FILTER_BY_DGN, (dgnString: string) => {
    const dgn = Number.parseInt(dgnString, 16)
    return [dgn, dgn >> 8, (dgn >> 16) & 1]
  }),

  sendWriteLock: request(STM, C.MESSAGE_IO_TYPE_STM_FILE_WRITE_LOCK, ({ id }: WriteLockType) => [id]),
  sendWriteUnlock: request(STM, C.MESSAGE_IO_TYPE_STM_FILE_WRITE_UNLOCK, ({ id }: WriteLockType) => [id]),
  sendFileWriteBlock: request(
    STM,
    C.MESSAGE_IO_TYPE_STM_FILE_WRITE,
    (fileId: number, offset: number, bytes: Uint8Array) => [fileId, ...u32(offset), ...bytes],
  ),
  sendFileWriteDone: request(
    STM,
    C.MESSAGE_IO_TYPE_STM_FILE_WRITE_DONE,
    (fileId: number, crc: number, length: number, version: string) => [
      fileId,
      ...u32(length),
      ...u32(crc),
      ...text(version),
    ],
  ),
  sendGetFileInfo: request(STM, C.MESSAGE_IO_TYPE_STM_FILE_GET_INFO, (fileId: number) => [fileId]),
  sendGetFileVersion: request(STM, C.MESSAGE_IO_TYPE_STM_FILE_GET_VERSION, (fileId: number) => [fileId]),
  /** The module decides how long the block is. */
  sendReadFileBlock: request(
    STM,
    C.MESSAGE_IO_TYPE_STM_FILE_READ,
    (fileId: number, offset: number, _length: number) => [fileId, ...u32(offset)],
  ),

  sendTcpData: request(STM, C.MESSAGE_IO_TYPE_STM_SEND_TCP, (dest: string, bytes: Uint8Array) => {
    const [a, b, c, d] = dest.split('.').map(part => Number.parseInt(part, 10))
    return [a, b, c, d, ...bytes]
  }),
  sendBleBroadcastTest: request(
    C.MESSAGE_IO_ENDPOINT_BROADCAST_PHONES_LOCAL,
    C.MESSAGE_IO_TYPE_BLE_BROADCAST_TEST,
    text,
  ),
  /** Signs in to the source of the location. */
  sendGetGpsLocation: request(STM, C.MESSAGE_IO_TYPE_STM_GET_GPS_LOCATION, (username: string, password: string) =>
    twoTexts(username, password),
  ),
}
