/*
 * Follows the saved Wi-Fi networks from the module's replies to the list that the connection
 * keeps. A read asks for the order of slots, then for each network, then for the status, and later
 * reads reuse the result. Status messages that arrive unasked change the kept entries and are told
 * as wifiStatus events. The tests count requests to see whether the kept list was used or read
 * again.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import type { WifiNetwork } from '../../classes/ReadAndWrite/WifiApiMixin'
import { anOpenLink } from '../BLE/aLink'
import type { ScriptedModule } from '../BLE/ScriptedModule'
import { bytes } from '../bytes'
import { settle } from '../settle'

/**
 * The number that stands as 03 before the colon in the Wi-Fi requests.
 */
const ESP = 3

/** The module has the networks 3 "RV" and 1 "Home", of which it is on the first. */
const networks = {
  '03: 01 00 03 00': '21 20 03 00 03 00 01',
  '03: 01 00 12 00': '21 20 12 00 02 02 52 56 70 77',
  '03: 01 00 10 00': '21 20 10 00 04 00 48 6F 6D 65',
  '03: 07 00': '23 20 03 03',
}
/**
 * Slot n is read at 0x0F + n, so slot 3 is at 12 and slot 1 at 10. The reply 02 02 52 56 70 77
 * gives two lengths, then "RV" and "pw".
 */
const rv = { index: 3, ssid: 'RV', passphrase: 'pw', isSavedNetwork: true }
const home = { index: 1, ssid: 'Home', passphrase: '', isSavedNetwork: true }
const online = { connected: true, status: 'internet_open', reason: 'no reason', code: 'unknown' }

let connection: BleConnection
let module: ScriptedModule
/** What the link told of its networks. */
let told: WifiNetwork[]

beforeEach(async () => {
  ;({ connection, module } = await anOpenLink())
  told = []
  // Each event is copied, so that a later change to the same object cannot alter what was
  // recorded.
  connection.on('wifiStatus', ({ args }) => told.push({ ...args }))
  module.answer(networks)
})

const say = (message: string) => module.send(ESP, bytes(message))
const readNetworks = () => connection.takeTicket(ticket => connection.getWifiSavedNetworks(ticket))

test('reads the saved networks once, in their order', async () => {
  const list = await readNetworks()
  expect(list).toEqual([
    { ...rv, ...online },
    { ...home, connected: false, status: 'none' },
  ])
  // This checks the order of the requests too, as the keys keep the order in which they were
  // written.
  expect(module.received).toEqual(Object.keys(networks))
  expect(await readNetworks()).toBe(list)
  expect(module.received).toHaveLength(4)
})

test('an answer that comes late is none to the next question', async () => {
  const { '03: 01 00 12 00': late, '03: 01 00 10 00': answer } = networks
  // The question for slot 1 is first answered with slot 3, which must be passed over.
  module.answer({ ...networks, '03: 01 00 10 00': [late, answer] })
  expect(await readNetworks()).toMatchObject([rv, home])
})

test('reads them anew when another client has changed them', async () => {
  await readNetworks()
  module.answer({ ...networks, '03: 00 00 03 00 01 03': '09 00 03 00' })
  await connection.takeTicket(ticket => connection.setWifiPriorityListIndices(ticket, [1, 3]))
  await readNetworks()
  // The connection's own confirmed change costs one request, 4 + 1, and the list stays in use.
  expect(module.received).toHaveLength(5)
  // The same confirmation without a request of its own means that someone else made the change, so
  // the next read takes four more requests, 5 + 4.
  say('09 00 03 00')
  await readNetworks()
  expect(module.received).toHaveLength(9)
})

test('a change that the module does not confirm leaves no mark', async () => {
  await readNetworks()
  const change = connection.takeTicket(ticket => connection.setWifiPriorityListIndices(ticket, [1]))
  const failed = expect(change).rejects.toBe('Timeout')
  await vi.advanceTimersByTimeAsync(2000)
  await failed
  // After the timeout this message must no longer count as the answer to the failed change, or the
  // list would wrongly be kept. The total is 4 + 1 + 4.
  say('09 00 03 00')
  await readNetworks()
  expect(module.received).toHaveLength(9)
})

test('a new network joins the list once the module names its slot', async () => {
  const list = await readNetworks()
  await connection.takeTicket(ticket => connection.wifiConnectNew(ticket, 'Camp', 'site'))
  say('23 20 06 00')
  say('23 20 03 05')
  // The first event, from reading the networks, is skipped. Until a slot is named the network has
  // index 0; the message ending in 05 makes it a saved one in slot 5.
  expect(told.slice(1)).toEqual([
    { index: 0, ssid: 'Camp', passphrase: 'site', ...online, status: 'found_ap' },
    { index: 5, ssid: 'Camp', passphrase: 'site', isSavedNetwork: true, ...online },
  ])
  expect(list.map(({ ssid, connected }) => [ssid, connected])).toEqual([
    ['RV', false],
    ['Home', false],
    ['Camp', true],
  ])
})

test('a new network has only the slot that the module named first', async () => {
  await connection.takeTicket(ticket => connection.wifiConnectNew(ticket, 'RV', 'pw'))
  say('23 20 03 03')
  // Slot 3 has already taken the name and passphrase, so slot 7 is told without an SSID, even
  // after the list has been read.
  say('23 20 03 07')
  expect(told.map(({ index, ssid }) => [index, ssid])).toEqual([
    [3, 'RV'],
    [7, undefined],
  ])
  await readNetworks()
  say('23 20 03 07')
  expect(told.at(-1)).toMatchObject({ index: 7 })
  expect(told.at(-1)?.ssid).toBeUndefined()
})

test('an old module does not say which network it has lost', async () => {
  await readNetworks()
  // The message carries 00 in place of a slot. The first loss is put down to RV, the network then
  // connected; at the second none is connected, so it is "Unknown" and has no index.
  say('23 20 00 08')
  say('23 20 00 08')
  const lost = { connected: false, status: 'disconnected', reason: 'assoc_leave', code: '8' }
  expect(told.slice(1)).toEqual([
    { ...rv, ...lost },
    { ssid: 'Unknown', ...lost },
  ])
})

test('scans once at a time', async () => {
  const scan = () => connection.takeTicket(ticket => connection.wifiScanStart(ticket))
  const failed = expect(scan()).rejects.toBe('Timeout')
  await vi.advanceTimersByTimeAsync(2000)
  // The scan that timed out must not block the next one. Of the two after it only the first sends
  // a request, as a scan is then under way until 05 00 ends it.
  await failed
  module.answer({ '03: 02 00': '03 00' })
  await scan()
  await scan()
  expect(module.received).toEqual(['03: 02 00', '03: 02 00'])
  say('05 00')
  await scan()
  expect(module.received).toHaveLength(3)
})

test('saves a network and joins it', async () => {
  // Slot 4 is written at 0x0F + 4 = 0x13, with both lengths before the texts.
  module.answer({ '03: 00 00 13 00 02 02 52 56 70 77': '09 00 13 00' })
  await connection.takeTicket(ticket => connection.setWifiConfig(ticket, 4, 'RV', 'pw'))
  await connection.takeTicket(ticket => connection.wifiConnectManual(ticket, 4))
  await settle()
  expect(module.received).toEqual(['03: 00 00 13 00 02 02 52 56 70 77', '03: 06 00 01 04'])
})
