/*
 * Calls the send methods of a link and compares the message that each one hands to _messageIoTx,
 * written as the destination, a colon and the bytes in hex. Destinations 01, 02 and 03 are the
 * processors that the replies come from, and FC reaches other phones. The same mixin serves
 * encrypted and plain links, and the link type decides the byte order and which methods exist at
 * all.
 */
import { expect, test } from 'vitest'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import { BleConstants } from '../../classes/BLE/BleConstants'
import type { CanTxFrame } from '../../common/can'
import { bytes } from '../bytes'
import { aMessageLink, aTicket } from './messages'

const { WRITE_LOCK_TYPE } = BleConstants
/**
 * The address byte at the end of the id, 00, is not sent. The three bytes before it go out low
 * byte first as DB FE 19, followed by the eight data bytes.
 */
const frame: CanTxFrame = {
  id: '0x19FEDB00',
  ext: true,
  data: ['0x01', '0xFF', '0xFA', '0x05', '0xFF', '0x00', '0xFF', '0xFF'],
}
/**
 * The configuration message carries dhcp, address, gateway and mask, in this order. preferEthernet
 * has no byte in it and goes out through a message of its own, sendStmSetEthernetWifiPriority.
 */
const ethernet = {
  dhcp: false,
  ipaddress: '192.168.1.50',
  gateway: '192.168.1.1',
  netmask: '255.255.255.0',
  preferEthernet: true,
}

/**
 * A row holds a function rather than a call, because the link is created inside the test.
 */
type Send = (link: BleConnection) => Promise<void>

// A PIN is made six characters long: 1234 is padded to 001234, and 1234567 keeps its last six,
// 234567. Text is sent as one byte per character, the low eight bits of its code, so the arrow
// U+2192 becomes 92. Values that are no numbers become 00, others are cut to one byte: 0x100 gives
// 00, -1 gives FF, 1.9 gives 01, and missing data bytes are 00. The end of a file takes the
// checksum before the length but sends the length first. Reading a block sends the offset, not the
// size of 100.
test.each<[string, Send, string]>([
  ['development server', link => link.sendDevMode(aTicket), '02: 00 00 09 00 00'],
  ['production server', link => link.sendProdMode(aTicket), '02: 00 00 09 00 01'],
  ['property of the BLE processor', link => link.sendNrfGetProperty(aTicket, 0x0203), '01: 01 00 03 02'],
  ['authentication log', link => link.sendNrfGetAuthenticationLog(aTicket), '01: 2A 20 00 02 09 02'],
  ['clear the log', link => link.sendNrfClearAuthenticationLog(aTicket), '01: 28 20'],
  ['property of the controller', link => link.sendStmGetProperty(aTicket, 0x0180), '02: 01 00 80 01'],
  ['set such a property', link => link.sendStmSetProperty(aTicket, 0x0085, [0, 0]), '02: 00 00 85 00 00 00'],
  ['Ethernet status', link => link.sendStmGetEthernetStatus(aTicket), '02: 01 00 03 01'],
  ['Ethernet configuration', link => link.sendStmGetEthernetConfiguration(aTicket), '02: 01 00 02 01'],
  [
    'set the Ethernet configuration',
    link => link.sendStmSetEthernetConfiguration(aTicket, ethernet),
    '02: 00 00 02 01 00 C0 A8 01 32 C0 A8 01 01 FF FF FF 00',
  ],
  ['Ethernet or Wi-Fi', link => link.sendStmGetEthernetWifiPriority(aTicket), '02: 01 00 7F 00'],
  ['prefer Ethernet', link => link.sendStmSetEthernetWifiPriority(aTicket, true), '02: 00 00 7F 00 01'],
  ['register a phone', link => link.sendStmRegisterGuid(aTicket, 'Pad', 'G1'), '02: 0B 00 03 02 50 61 64 47 31'],
  ['server connection', link => link.sendStmGetConnectionStatus(aTicket), '02: 0A 00'],
  ['scan', link => link.sendEspWifiScanMessage(aTicket), '03: 02 00'],
  ['join a new network', link => link.sendEspWifiConnectNew(aTicket, 'RVé', 'p→'), '03: 06 00 00 03 02 52 56 E9 70 92'],
  ['join a saved network', link => link.sendEspWifiConnectManual(aTicket, 4), '03: 06 00 01 04'],
  ['Wi-Fi status', link => link.sendEspWifiGetStatus(aTicket), '03: 07 00'],
  ['property of the Wi-Fi processor', link => link.sendEspWifiGetProperty(aTicket, 0x0023), '03: 01 00 23 00'],
  ['set such a property', link => link.sendEspWifiSetProperty(aTicket, 0x0003, [2, 1]), '03: 00 00 03 00 02 01'],
  ['Wi-Fi version', link => link.sendGetEspWifiVersion(aTicket), '03: 01 00 00 01'],
  ['BLE version', link => link.sendGetBleVersion(aTicket), '01: 01 00 00 01'],
  ['controller version', link => link.sendGetStmVersion(aTicket), '02: 01 00 00 01'],
  ['hardware version', link => link.sendGetHwVersion(aTicket), '02: 01 00 05 01'],
  ['short PIN', link => link.sendSetPin(aTicket, '1234'), '02: 00 00 01 01 30 30 31 32 33 34'],
  ['long PIN', link => link.sendSetPin(aTicket, '1234567'), '02: 00 00 01 01 32 33 34 35 36 37'],
  ['PIN', link => link.sendGetPin(aTicket), '02: 01 00 01 01'],
  ['repeat a frame', link => link.sendSetIntervalMessage(aTicket, 0x0182, [1, 2]), '02: 00 00 82 01 01 02'],
  ['repeated frame', link => link.sendGetIntervalMessage(aTicket), '02: 01 00 80 01'],
  ['current state', link => link.sendGetCurrentState(aTicket), '02: 05 20'],
  ['state of a DGN', link => link.sendGetCurrentStateByDgn(aTicket, '1FFBC'), '02: 24 20 BC FF 01'],
  ['state of a short DGN', link => link.sendGetCurrentStateByDgn(aTicket, '0xFEDB'), '02: 24 20 DB FE 00'],
  ['to other phones', link => link.sendBleBroadcastTest(aTicket, 'ab'), 'FC: 00 A0 61 62'],
  ['CAN frame', link => link.sendCAN(aTicket, frame), '02: 03 20 DB FE 19 01 FF FA 05 FF 00 FF FF'],
  [
    'CAN frame of odd values',
    link => link.sendCAN(aTicket, { ...frame, id: '?', data: ['0x100', '-1', '7', 'x', '1.9'] }),
    '02: 03 20 00 00 00 00 FF 07 00 01 00 00 00',
  ],
  ['reset', link => link.sendResetDevice(aTicket), '01: 1D 20'],
  ['lock', link => link.sendWriteLock(aTicket, WRITE_LOCK_TYPE.CONFIG), '02: 14 20 01'],
  ['unlock', link => link.sendWriteUnlock(aTicket, WRITE_LOCK_TYPE.AV_DATA), '02: 16 20 03'],
  [
    'block of a file',
    link => link.sendFileWriteBlock(aTicket, 0x86, 0x10200, bytes('AA BB')),
    '02: 10 20 86 00 02 01 00 AA BB',
  ],
  [
    'end of a file',
    link => link.sendFileWriteDone(aTicket, 0x86, 0xf000c3d4, 512, '1'),
    '02: 12 20 86 00 02 00 00 D4 C3 00 F0 31',
  ],
  ['file information', link => link.sendGetFileInfo(aTicket, 1), '02: 0A 20 01'],
  ['file version', link => link.sendGetFileVersion(aTicket, 1), '02: 0C 20 01'],
  ['read a block', link => link.sendReadFileBlock(aTicket, 1, 512, 100), '02: 08 20 01 00 02 00 00'],
  [
    'to an IR gateway',
    link => link.sendTcpData(aTicket, '192.168.1.70', bytes('68 69')),
    '02: 18 20 C0 A8 01 46 68 69',
  ],
  ['to an odd address', link => link.sendTcpData(aTicket, '10.x.7', bytes('68')), '02: 18 20 0A 00 07 00 68'],
  ['firmware update', link => link.startFirmwareUpdate(aTicket, 'a/b'), '02: 32 20 61 2F 62'],
  ['GPS location', link => link.sendGetGpsLocation(aTicket, 'me', 'key'), '02: 25 20 02 03 6D 65 6B 65 79'],
])('%s', async (_, send, message) => {
  // The encrypted type is needed here, because sendCAN and startFirmwareUpdate do not exist on
  // every link.
  const { link, sent } = aMessageLink('connectionTypeEncrypted')
  await send(link)
  // The whole list is compared, so a method that sends a second message fails too.
  expect(sent).toEqual([message])
})

// On the plain link type 0x0001 goes out as 00 01, and the range 0x0200 to 0x0209 as 02 00 02 09.
// The server choice keeps 09 00 for property 0x0009, exactly as on the encrypted link.
test.each<[string, Send, string]>([
  ['a property', link => link.sendStmGetProperty(aTicket, 0x0100), '02: 00 01 01 00'],
  ['a range', link => link.sendNrfGetAuthenticationLog(aTicket), '01: 20 2A 02 00 02 09'],
  ['the server, as on every link', link => link.sendProdMode(aTicket), '02: 00 00 09 00 01'],
])('high bytes come first on the plain link: %s', async (_, send, message) => {
  const { link, sent } = aMessageLink('connectionTypeLegacy')
  await send(link)
  expect(sent).toEqual([message])
})

// The methods are absent rather than failing when called, so a caller has to check for them first.
// A link without a type lacks startFirmwareUpdate as well.
test('only an encrypted link gets the requests that the plain link has in words', () => {
  expect(aMessageLink('connectionTypeLegacy').link.sendCAN).toBeUndefined()
  expect(aMessageLink().link.startFirmwareUpdate).toBeUndefined()
})

test('refuses a text that its length byte cannot describe', () => {
  const { link, sent } = aMessageLink()
  // The error is thrown by the call itself and is no rejected promise, so the arrow function is
  // enough to catch it. 256 is the first length that does not fit, as it would be stored as 0.
  expect(() => link.sendEspWifiConnectNew(aTicket, 'Home', 'x'.repeat(256))).toThrow('Too long')
  expect(sent).toEqual([])
})
