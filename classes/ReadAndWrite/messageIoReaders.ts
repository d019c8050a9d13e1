import { u32 } from '../../common/bytes'
import type { CanRxFrame } from '../../common/can'
import { Utilities } from '../../common/Utilities'
import { BleConstants } from '../BLE/BleConstants'
import type { ByteOrder } from './byteOrder'
import type { AuthLogEntry, LinkEventArgs } from './LinkEvents'
import type { ModuleLink } from './ModuleLink'

/** What a reader gets beside the body of a message. */
export interface Received {
  link: ModuleLink & ByteOrder
  /** The whole message. */
  bytes: Uint8Array
  /** The position of its id among those that its row lists. */
  slot: number
}

const serverStatuses = ['disconnected', 'connected']
const transports = ['none', 'wifi', 'ethernet']
const updateStatuses = [undefined, 'Preparing', 'Downloading', 'Verifying', 'Installing', 'Error']
const securities = ['open', 'wep', 'wpa_psk', 'wpa2_psk', 'wpa_wpa2_psk']
const wifiStatuses = [
  'disconnected',
  'authenticated',
  'got_ip_address',
  'internet_open',
  'internet_capture',
  'scanning',
  'found_ap',
]
const disconnectReasons: Record<number, string> = {
  1: 'unspecified',
  2: 'auth_expire',
  3: 'auth_leave',
  4: 'assoc_expired',
  5: 'assoc_toomany',
  6: 'not_authed',
  7: 'not_assoced',
  8: 'assoc_leave',
  9: 'assoc_not_authed',
  10: 'disassoc_pwrcap_bad',
  11: 'disassoc_supchan_bad',
  13: 'ie_invalid',
  14: 'mic_failure',
  15: '4way_handshake_timeout',
  16: 'group_key_update_timeout',
  17: 'ie_in_4way_differs',
  18: 'cipher_invalid',
  19: 'pairwise_cipher_invalid',
  20: 'akmp_invalid',
  21: 'unsupp_rsn_ie_version',
  22: 'invalid_rsn_ie_cap',
  23: '802_1x_auth_failed',
  200: 'beacon_timeout',
  201: 'no_ap_found',
  202: 'auth_fail',
  203: 'assoc_fail',
  204: 'handshake_timeout',
}

/** The status byte of a reply: "success", or "failed [1]". */
export function statusText(code: number): string {
  return code === BleConstants.STATUS_OK ? 'success' : `failed [${code}]`
}

function fileStatusText(code: number): string {
  return code === BleConstants.ERROR_FILE_DOES_NOT_EXIST ? 'file does not exist' : statusText(code)
}

/** The addresses with which a message ends, each as "192.168.1.10". */
export function lastAddresses(message: Uint8Array, count: number): string[] {
  const bytes = message.subarray(-4 * count)
  return Array.from({ length: count }, (_, i) => bytes.subarray(4 * i, 4 * i + 4).join('.'))
}

// The readers below get the body of a message: what follows its type, or the id of its property.

export const text = (body: Uint8Array): string => Utilities.bytesToString(body)

export const wholeMessage = (_: Uint8Array, { bytes }: Received): Uint8Array => bytes

/** Keeps a version as a number, by which the link knows what the module can do. */
export function version(field: '_bleVersion' | '_stmVersion' | '_hwVersion' | '_wifiVersion') {
  return (body: Uint8Array, { link }: Received): string => {
    link[field] = Number.parseFloat(text(body))
    return text(body)
  }
}

/** The module may leave bytes out: then the last positions have no value. */
export function canRxFrames([low, high, page, SA, ...data]: Uint8Array): CanRxFrame[] {
  const dgn = low | (high << 8) | (page << 16)
  const DGN = dgn.toString(16).toUpperCase().padStart(5, '0')
  return [{ DGN, SA, data: Array.from({ length: BleConstants.CAN_MESSAGE_LENGTH }, (_, byte) => data[byte]) }]
}

export function registration([code]: Uint8Array): LinkEventArgs<'registerGuidResponse'> {
  return { status: code === BleConstants.ERROR_GUID_ALREADY_REGISTERED ? 'success' : statusText(code) }
}

export function serverConnection([status, transport]: Uint8Array): LinkEventArgs<'serverConnectionStatus'> {
  return { status: serverStatuses[status] ?? 'unknown', transport: transports[transport] ?? 'unknown' }
}

export function firmwareUpdate(body: Uint8Array): LinkEventArgs<'fwUpdateStatus'> {
  const status = updateStatuses[body[0]] ?? 'Unknown'
  if (status === 'Downloading' || status === 'Verifying') return { status, percent: body[1] }
  if (status === 'Error') return { status, message: text(body.subarray(1)) }
  return { status }
}

export function file([fileId, status]: Uint8Array): LinkEventArgs<'fileWroteBlock'> {
  return { fileId, status: fileStatusText(status) }
}

export function fileInfo(body: Uint8Array): LinkEventArgs<'fileInfo'> {
  return { ...file(body), length: u32(body, 2), crc: u32(body, 6) }
}

export function fileVersion(body: Uint8Array): LinkEventArgs<'fileVersion'> {
  return { ...file(body), version: text(body.subarray(2)) }
}

export function fileBlock(body: Uint8Array): LinkEventArgs<'fileReadBlock'> {
  return { ...file(body), bytes: body.subarray(2) }
}

export function irGateway(body: Uint8Array, { slot }: Received): LinkEventArgs<'globalCacheDevice'> {
  const ipAddress = body.subarray(0, 4).join('.')
  return ipAddress === '0.0.0.0' ? { index: slot, status: 'empty' } : { index: slot, status: 'filled', ipAddress }
}

export function pairedPhone(body: Uint8Array, { slot }: Received): LinkEventArgs<'pairedDevice'> {
  const [nameLength, guidLength] = body
  if (!guidLength) return { index: slot, status: 'empty' }
  const guid = 2 + nameLength
  return {
    index: slot,
    status: 'filled',
    friendlyName: text(body.subarray(2, guid)),
    guid: text(body.subarray(guid)),
  }
}

export function changedPin(body: Uint8Array): LinkEventArgs<'pinChanged'> {
  return { result: body[0], pin: text(body.subarray(1)) }
}

export function preferEthernet([preferred]: Uint8Array): LinkEventArgs<'ethernetSettings'> {
  return { preferEthernet: preferred === 1 }
}

/** A message of another length tells nothing. */
export function ethernetPriority(body: Uint8Array): LinkEventArgs<'ethernetSettingsUpdated'> {
  const [result, preferEthernet] = body
  return body.length === 2 ? { result, preferEthernet } : {}
}

export function ethernetUpdate(body: Uint8Array): LinkEventArgs<'ethernetConfigurationUpdated'> {
  const [staticIpAddress, staticGateway, staticSubnetMask] = lastAddresses(body, 3)
  return { error: body[0] === 1, dhcp: body[1] === 1, staticSubnetMask, staticGateway, staticIpAddress }
}

export function authLogEntry(bytes: Uint8Array, { link }: Received): AuthLogEntry {
  return {
    macAddress: [...bytes.subarray(0, 6)],
    badPinCount: link.readUInt16(bytes, 6),
    secsSinceFirstBadPin: u32(bytes, 8),
    secsSinceLastBadPin: u32(bytes, 12),
  }
}

export function authLogUpdate(body: Uint8Array, received: Received): LinkEventArgs<'authenticationLogUpdated'> {
  return {
    status: fileStatusText(body[0]),
    index: received.slot,
    entry: authLogEntry(body.subarray(1), received),
  }
}

export function gpsAnswer([code]: Uint8Array): LinkEventArgs<'getGpsLocationAck'> {
  return { status: fileStatusText(code) }
}

export function scannedNetwork(body: Uint8Array): LinkEventArgs<'wifiScanResult'> {
  return { rssi: body[0], security: securities[body[1]] ?? 'unknown', ssid: text(body.subarray(3)) }
}

export function savedNetwork(body: Uint8Array, { slot }: Received): LinkEventArgs<'wifiConfig'> {
  const passphrase = 2 + body[0]
  return { index: slot + 1, ssid: text(body.subarray(2, passphrase)), passphrase: text(body.subarray(passphrase)) }
}

/** From version 0.13 on the Wi-Fi processor names the saved network also when it has lost it. */
export function wifiStatus([code, second, third]: Uint8Array, { link }: Received): LinkEventArgs<'_wifiStatus'> {
  const status = wifiStatuses[code] ?? 'unknown'
  if (status !== 'disconnected') return { status, index: second }
  const namesNetwork = link._wifiVersion >= 0.13
  const reason: number | undefined = namesNetwork ? third : second
  return {
    status,
    ...(namesNetwork && { index: second }),
    reason: disconnectReasons[reason ?? 0] ?? 'unknown',
    code: reason?.toString(16).toUpperCase(),
  }
}
