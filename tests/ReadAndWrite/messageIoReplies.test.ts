/*
 * Feeds raw bytes into link._onMessageIoRx, together with the number of the processor or phone
 * they come from, and compares the events that the link raises. The link comes from aMessageLink,
 * whose _emitEvent collects the events in a list, so no radio or coach takes part. Most tests read
 * that list once after a single message, which also proves that nothing extra was raised. The
 * write lock, the stored versions and the Wi-Fi version are state kept on the link between
 * messages, and their tests read or set those fields directly.
 */
import { expect, test } from 'vitest'
import { BleConstants } from '../../classes/BLE/BleConstants'
import { bytes } from '../bytes'
import { aMessageLink } from './messages'

const { CONFIG, AV_DATA } = BleConstants.WRITE_LOCK_TYPE
const NRF = 0x01
const STM = 0x02
const ESP = 0x03

/**
 * The two times are wide enough to show the byte order, and 0xff000001 has its top bit set, so a
 * signed 32-bit read would give a negative number and fail.
 */
const entry = {
  macAddress: [0xc0, 1, 2, 3, 4, 5],
  badPinCount: 0x0102,
  secsSinceFirstBadPin: 0x00010000,
  secsSinceLastBadPin: 0xff000001,
}
/**
 * The same entry as bytes, numbers low byte first: six of the address, 02 01 for 0x0102, 00 00 01
 * 00 for 0x00010000 and 01 00 00 FF for 0xff000001.
 */
const ENTRY = 'C0 01 02 03 04 05 02 01 00 00 01 00 01 00 00 FF'
const addresses = { staticIpAddress: '10.0.0.2', staticGateway: '10.0.0.1', staticSubnetMask: '255.0.0.0' }

// Numbers come low byte first here, so 21 20 00 01 is type 0x2021 and property 0x0100, and the
// rest, 33 2E 30 38, is the text 3.08. Slots are counted from a base property: 0x0089 is phone 9,
// 0x008E is gateway 4 and 0x0023 is network 20. In a phone, 03 02 are the lengths of its name and
// its guid, so 50 61 64 is Pad and 47 31 is G1. A guid length of 0 makes the slot empty, even
// where the name length is 3.
test.each<[string, number, string, string, unknown]>([
  ['BLE version', NRF, '21 20 00 01 33 2E 30 38', 'bleVersion', '3.08'],
  [
    'changed log entry',
    NRF,
    `09 00 04 02 04 ${ENTRY}`,
    'authenticationLogUpdated',
    { status: 'file does not exist', index: 4, entry },
  ],
  ['controller version', STM, '01 00 00 01 32 2E 31 32', 'stmVersion', '2.12'],
  ['hardware version', STM, '21 20 05 01 31 2E 32', 'hwVersion', '1.2'],
  ['PIN', STM, '21 20 01 01 31 32', 'pin', '12'],
  ['changed PIN', STM, '09 00 01 01 01 31 32', 'pinChanged', { result: 1, pin: '12' }],
  ['Ethernet preferred', STM, '21 20 7F 00 01', 'ethernetSettings', { preferEthernet: true }],
  ['Ethernet not preferred', STM, '21 20 7F 00 02', 'ethernetSettings', { preferEthernet: false }],
  ['changed preference', STM, '09 00 7F 00 00 01', 'ethernetSettingsUpdated', { result: 0, preferEthernet: 1 }],
  ['changed preference without a value', STM, '09 00 7F 00 00', 'ethernetSettingsUpdated', {}],
  ['Ethernet configuration', STM, '21 20 02 01 01 07', 'ethernetConfiguration', bytes('21 20 02 01 01 07')],
  ['Ethernet status', STM, '21 20 03 01 03', 'ethernetStatus', bytes('21 20 03 01 03')],
  [
    'changed Ethernet configuration',
    STM,
    '09 00 02 01 00 01 0A 00 00 02 0A 00 00 01 FF 00 00 00',
    'ethernetConfigurationUpdated',
    { error: false, dhcp: true, ...addresses },
  ],
  ['stored frame', STM, '21 20 82 01 05', 'intervalParamInfo', bytes('21 20 82 01 05')],
  ['started frame', STM, '09 00 80 01 00 01 01', 'intervalParamStartReply', bytes('09 00 80 01 00 01 01')],
  ['continued frame', STM, '09 00 81 01 00 01 02', 'intervalParamContinueReply', bytes('09 00 81 01 00 01 02')],
  ['stopped frame', STM, '00 00 82 01 00 01 05', 'intervalParamStopMessageReply', bytes('00 00 82 01 00 01 05')],
  [
    'IR gateway',
    STM,
    '21 20 8E 00 C0 A8 01 14',
    'globalCacheDevice',
    { index: 4, status: 'filled', ipAddress: '192.168.1.20' },
  ],
  ['no IR gateway', STM, '21 20 8A 00 00 00 00 00', 'globalCacheDevice', { index: 0, status: 'empty' }],
  [
    'phone without a name',
    STM,
    '21 20 89 00 00 02 47 31',
    'pairedDevice',
    { index: 9, status: 'filled', friendlyName: '', guid: 'G1' },
  ],
  [
    'phone',
    STM,
    '21 20 80 00 03 02 50 61 64 47 31',
    'pairedDevice',
    { index: 0, status: 'filled', friendlyName: 'Pad', guid: 'G1' },
  ],
  ['no phone', STM, '21 20 81 00 03 00', 'pairedDevice', { index: 1, status: 'empty' }],
  ['changed phone', STM, '09 00 85 00', 'pairedDeviceUpdated', { index: 5 }],
  ['phone registered', STM, '22 20 00', 'registerGuidResponse', { status: 'success' }],
  ['phone registered before', STM, '0B 00 04', 'registerGuidResponse', { status: 'success' }],
  ['phone refused', STM, '22 20 01', 'registerGuidResponse', { status: 'failed [1]' }],
  ['server connection', STM, '0A 00 01 02', 'serverConnectionStatus', { status: 'connected', transport: 'ethernet' }],
  ['odd server connection', STM, '0A 00 02 03', 'serverConnectionStatus', { status: 'unknown', transport: 'unknown' }],
  ['update: preparing', STM, '0C 00 01 09', 'fwUpdateStatus', { status: 'Preparing' }],
  ['update: downloading', STM, '0C 00 02 28', 'fwUpdateStatus', { status: 'Downloading', percent: 40 }],
  ['update: error', STM, '0C 00 05 6E 6F', 'fwUpdateStatus', { status: 'Error', message: 'no' }],
  ['update: odd', STM, '0C 00 07 28', 'fwUpdateStatus', { status: 'Unknown' }],
  ['written block', STM, '11 20 86 00', 'fileWroteBlock', { fileId: 0x86, status: 'success' }],
  ['written file', STM, '13 20 86 02', 'fileWroteDone', { fileId: 0x86, status: 'failed [2]' }],
  [
    'file information',
    STM,
    '0B 20 01 00 00 02 01 00 D4 C3 00 F0',
    'fileInfo',
    { fileId: 1, status: 'success', length: 0x10200, crc: 0xf000c3d4 },
  ],
  ['file version', STM, '0D 20 01 00 41 2D 31', 'fileVersion', { fileId: 1, status: 'success', version: 'A-1' }],
  ['read block', STM, '09 20 01 00 00 FF', 'fileReadBlock', { fileId: 1, status: 'success', bytes: bytes('00 FF') }],
  ['GPS answer', STM, '26 20 01', 'getGpsLocationAck', { status: 'failed [1]' }],
  ['GPS location', STM, '27 20 7B 22 61 22 3A 31 7D', 'gpsLocation', { a: 1 }],
  ['scanned network', ESP, '04 00 C8 03 02 52 56', 'wifiScanResult', { rssi: 200, security: 'wpa2_psk', ssid: 'RV' }],
  ['Wi-Fi version', ESP, '21 20 00 01 30 2E 31 33', 'wifiVersion', '0.13'],
  ['order of the networks', ESP, '21 20 03 00 03 00 01', 'wifiPriorityList', bytes('03 00 01')],
  ['saved network', ESP, '21 20 10 00 02 09 52 56 70 77', 'wifiConfig', { index: 1, ssid: 'RV', passphrase: 'pw' }],
  ['changed network', ESP, '00 00 23 00', 'wifiConfigChanged', { index: 20 }],
  ['Wi-Fi status', ESP, '07 00 05 02', '_wifiStatus', { status: 'scanning', index: 2 }],
  ['odd Wi-Fi status', ESP, '23 20 07 02', '_wifiStatus', { status: 'unknown', index: 2 }],
  ['text of a phone', 0x15, '00 A0 61 62', 'bleBroadcastIn', { testString: 'ab' }],
])('%s', (_, source, message, event, args) => {
  const { link, events } = aMessageLink('connectionTypeEncrypted')
  link._onMessageIoRx(source, bytes(message))
  // toEqual takes a key whose value is undefined for a missing one, so the row that expects {}
  // also passes if the handler sets its fields to undefined.
  expect(events).toEqual([[event, args]])
})

// These events carry no argument. The list drops undefined parts, so an event raised with an
// explicit undefined looks the same here. The link has no type, and its messages are still read
// low byte first.
test.each<[string, number, string, string]>([
  ['the log is cleared', NRF, '29 20', 'authenticationLogCleared'],
  ['the state was replayed', STM, '06 20', 'getCurrentStateDone'],
  ['a scan begins', ESP, '03 00', 'wifiScanStart'],
  ['a scan ends', ESP, '05 00', 'wifiScanDone'],
  ['the networks have another order', ESP, '09 00 03 00', 'wifiPriorityListChanged'],
])('%s', (_, source, message, event) => {
  const { link, events } = aMessageLink()
  link._onMessageIoRx(source, bytes(message))
  expect(events).toEqual([[event]])
})

// Input that must pass without an event and without an exception. For a repeated frame the last
// byte decides: 01 and 02 raise events in the table above, while 00 and 03 stay silent. The log
// ends at property 0x0209, so a range up to 0x020A is dropped whole, although its first entry is
// well formed. The location is a lone opening brace, so the parse error has to be caught inside
// the handler, and an empty message has not even a type to read.
test.each<[string, number, string]>([
  ['an unknown processor', 0x04, '04 20 DB FE 01 42'],
  ['a phone at the relay server', 0x20, '00 A0 61'],
  ['an unknown type', STM, '06 00'],
  ['an unknown property', ESP, '21 20 FF FF 01 01 61 62'],
  ['a frame that is repeated no more', STM, '09 00 80 01 00 01 00'],
  ['a frame that was paused', STM, '09 00 80 01 00 01 03'],
  ['a range beyond the log', NRF, `2B 20 00 02 0A 02 00 02 10 00 ${ENTRY}`],
  ['a location that is no JSON', STM, '27 20 7B'],
  ['nothing', STM, ''],
])('says nothing about %s', (_, source, message) => {
  const { link, events } = aMessageLink()
  link._onMessageIoRx(source, bytes(message))
  expect(events).toEqual([])
})

test('logs no value that it does not know', () => {
  const { link } = aMessageLink()
  // Property 0x0024 lies just behind the last saved network, 0x0023. The log line may hold the
  // four bytes of type and property, in decimal, but not the value bytes after them, which could
  // spell out a network name and its passphrase.
  link._onMessageIoRx(ESP, bytes('21 20 24 00 01 02 41 70 77'))
  expect(console.log).toHaveBeenLastCalledWith('Unexpected get property response: 33,32,36,0')
})

// The DGN is three bytes, low byte first, written as five hex digits: DB FE 01 gives 1FEDB, and FF
// EA 00 gives 0EAFF with its leading zero kept. The next byte is the source address, 0x42. Data
// shorter than eight bytes is filled up with undefined, because toEqual still compares the lengths
// of arrays.
test.each([
  ['a whole frame', '04 20 DB FE 01 42 01 02 03 04 05 06 07 08', '1FEDB', [1, 2, 3, 4, 5, 6, 7, 8]],
  ['a frame of the first page', '04 20 FF EA 00 42 00 00 00 00 00 00 00 00', '0EAFF', [0, 0, 0, 0, 0, 0, 0, 0]],
  ['a frame without its masked bytes', '04 20 DB FE 01 42 09 08', '1FEDB', [9, 8, ...Array(6).fill(undefined)]],
])('receives %s', (_, message, DGN, data) => {
  const { link, events } = aMessageLink('connectionTypeEncrypted')
  link._onMessageIoRx(STM, bytes(message))
  expect(events).toEqual([['canRx', [{ DGN, SA: 0x42, data }]]])
})

test('reads the entries of the log that are there', () => {
  const { link, events } = aMessageLink()
  // The header names the range 0x0200 to 0x0209. Each entry then brings its own property number
  // and a length, 10 00 for 16 bytes. Numbers 0x0200 and 0x0203 are there, and the result closes
  // the gap between them.
  link._onMessageIoRx(NRF, bytes(`2B 20 00 02 09 02 00 02 10 00 ${ENTRY} 03 02 10 00 ${ENTRY}`))
  expect(events).toEqual([['authenticationLog', { log: [entry, entry] }]])
  // The count is exact, so one more console.log on this path fails the test. Of the ten numbers in
  // the range, two have an entry and eight have none.
  expect(console.log).toHaveBeenCalledTimes(1 + 8)
})

test('reads high bytes first on the plain link, but not those of 32 bits', () => {
  const { link, events } = aMessageLink('connectionTypeLegacy')
  // The type is read as 20 0B, high byte first, but the length 00 02 00 00 is still low byte first
  // and gives 512. Read the other way it would be 131072, and the checksum 16777216 instead of 1.
  link._onMessageIoRx(STM, bytes('20 0B 01 00 00 02 00 00 01 00 00 00'))
  link._onMessageIoRx(0x10, bytes('A0 00 61'))
  expect(events).toEqual([
    ['fileInfo', { fileId: 1, status: 'success', length: 512, crc: 1 }],
    ['bleBroadcastIn', { testString: 'a' }],
  ])
})

// From version 0.13 the index of the network stands before the reason, so 05 07 is index 5 and
// reason 7. Version 0.12 and an unknown version send the reason alone. The code is the reason in
// hex without a leading zero, also when the reason has no name.
test.each([
  ['0.13', '23 20 00 05 07', { status: 'disconnected', index: 5, reason: 'not_assoced', code: '7' }],
  ['0.13', '23 20 00 05 C8', { status: 'disconnected', index: 5, reason: 'beacon_timeout', code: 'C8' }],
  ['0.13', '23 20 00 05 18', { status: 'disconnected', index: 5, reason: 'unknown', code: '18' }],
  ['0.12', '23 20 00 07', { status: 'disconnected', reason: 'not_assoced', code: '7' }],
  [undefined, '23 20 00 07', { status: 'disconnected', reason: 'not_assoced', code: '7' }],
])('a Wi-Fi processor of version %s tells of a lost network: %s', (version, message, status) => {
  const { link, events } = aMessageLink()
  if (version) link._wifiVersion = Number(version)
  link._onMessageIoRx(ESP, bytes(message))
  // toStrictEqual, unlike toEqual, fails on a key that is present but undefined, so the older
  // layout must yield a status without any index key.
  expect(events).toStrictEqual([['_wifiStatus', status]])
})

test('follows the write lock', () => {
  const { link, events } = aMessageLink('connectionTypeEncrypted')
  // Reads the three fields anew at each call, since every message may change them.
  const lock = () => [link.writeLocked, link.writeLockGranted, link.writeLockType]
  const say = (message: string) => link._onMessageIoRx(STM, bytes(message))

  // The third byte is the lock type and the fourth the state: 01 means locked but not granted, 02
  // means granted to this link.
  say('15 20 03 01')
  expect(lock()).toEqual([true, false, AV_DATA])
  say('15 20 01 02')
  expect(lock()).toEqual([true, true, CONFIG])
  // Once the lock is granted, neither a report that another type is locked nor the unknown state
  // 07 may take it away, and neither raises an event.
  say('15 20 03 01')
  say('15 20 03 07')
  expect(lock()).toEqual([true, true, CONFIG])
  // The release clears all three fields, although its byte 09 is not the type that was held.
  say('17 20 09 00')
  expect(lock()).toEqual([false, false, null])
  expect(events).toEqual([
    ['writeLocked', { lockType: AV_DATA }],
    ['writeLockGranted', { lockType: CONFIG }],
    ['writeUnlocked', { lockType: null }],
  ])
})

test('keeps versions as numbers', () => {
  const { link } = aMessageLink()
  // The text 02.9 becomes the number 2.9, while a lone question mark becomes NaN, for which every
  // comparison with a minimum version is false.
  link._onMessageIoRx(STM, bytes('21 20 00 01 30 32 2E 39'))
  link._onMessageIoRx(NRF, bytes('21 20 00 01 3F'))
  expect([link._stmVersion, link._bleVersion]).toEqual([2.9, Number.NaN])
})
