/*
 * Runs the encrypted link from connecting to closing, against a scripted module or, in the first
 * test, against fixed bytes. Each direction has a running key stream, so packets must be
 * encrypted, sent and taken in one order; many tests disturb that order, or the handshake before
 * it, and look at whether the link closes or goes on. Where a promise is to fail, its expectation
 * is attached before the fake clock moves, since a rejection that nobody handles would fail the
 * run. Several tests also count timers, because one left behind would still fire after the link is
 * gone.
 */
import { expect, test, vi } from 'vitest'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import { ConnectionBasedAction } from '../../classes/ReadAndWrite/ConnectionBasedAction'
import type { Ticket } from '../../classes/ReadAndWrite/TicketDispenser'
import { bytes, hex } from '../bytes'
import { settle } from '../settle'
import { aLink, anOpenLink } from './aLink'

const MAIN_CONTROLLER = 2
/**
 * Fake milliseconds after which the tests expect a link that was given up to be closed.
 */
const CLOSED = 500

/**
 * Numbers above 255 wrap when they are put into bytes: 256 becomes 0 and 519 becomes 7.
 */
const numbers = (length: number) => Array.from({ length }, (_, i) => i + 1)

/** Sends a message in a turn of its own. */
const send = (link: BleConnection, message: number[]) =>
  link.takeTicket(ticket => link._messageIoTx(ticket, MAIN_CONTROLLER, message))

/** Collects what arrives whole: "02: 04 20 ...". */
function listen(link: BleConnection): string[] {
  const messages: string[] = []
  // Called once for each whole message, with header and padding already gone: source 2 and the
  // byte 7 become "02: 07".
  link._onMessageIoRx = (source, message) => void messages.push(`${hex([source])}: ${hex(message)}`)
  return messages
}

test('a handshake and the first exchange, byte by byte', async () => {
  const { ble, connection } = aLink()
  const written: string[] = []
  // Takes the place of the scripted module's hook, so that module stays silent and the test gives
  // each answer itself.
  ble.written = (characteristic, packet) => {
    expect(characteristic).toBe('6E400007-B5A3-F393-E0A9-E50E24DCCA9E')
    written.push(Buffer.from(packet).toString('hex'))
  }
  const notify = (packet: string) => ble.notify('6E400006-B5A3-F393-E0A9-E50E24DCCA9E', bytes(packet))
  await connection.connect()
  const keys = {
    keyType: 'x25519',
    privateKey: bytes('5dab087e624a8a4b79e17f8b83800ee66f3bb1292618b6fd1c2f8b27ff88e0eb'),
    publicKey: bytes('de9edb7d7b7dc1b4d35b61c2ece435373f8343c85b78674dadfc7e146f882b4f'),
  }
  // With the key pair and the eight random bytes fixed, each packet below can be foretold. They
  // are set on a copy, which leaves the original sodium object as it was.
  const known = { crypto_box_keypair: () => keys, randombytes_buf: () => bytes('a0a1a2a3a4a5a6a7') }
  connection.sodium = Object.assign({}, connection.sodium, known)
  const messages = listen(connection)

  const authenticated = connection.authenticate('123456')
  await settle()
  // AUTH_REQ takes 8 bytes and the public key 32, which makes two packets of 20. splice(0) empties
  // the list, so the next expectation sees new packets only.
  expect(written.splice(0)).toEqual([
    '415554485f524551de9edb7d7b7dc1b4d35b61c2',
    'ece435373f8343c85b78674dadfc7e146f882b4f',
  ])

  // The module's public key, and the nonces 10 11 ... 1b and 20 21 ... 2b.
  notify('53414c54 8520f0098930a754748b7ddcb43ef75a')
  notify('0dbf3a0d26381af4eba4a98eaa9b4e6a 10111213')
  notify('1415161718191a1b 202122232425262728292a2b')
  await settle()
  // AUTH_CONFIRM has 12 bytes and is filled up to 20 with the random bytes a0 to a7 before it is
  // encrypted.
  expect(written.splice(0)).toEqual(['8a4b9afa162de10efa7f7796384ca3b30cead1a6'])

  notify('a489df6b6fe363d801b01ca8a2fbaf7233f88958')
  await authenticated

  // Asks for the firmware version of the BLE processor, which is 3.08.
  await connection.takeTicket(ticket => connection._messageIoTx(ticket, 1, [0x01, 0x00, 0x00, 0x01]))
  expect(written).toEqual(['b9f6b19e193397df07fd017c8999e9ef5e160c56'])
  // The answer has 8 bytes behind a header of 6, so it fits into one packet.
  notify('4a083126b740c328ea04df3f1963bdb8f0222bd9')
  expect(messages).toEqual(['01: 21 20 00 01 33 2E 30 38'])
})

// A header of 6 bytes goes before the message, and the last packet is padded to 20: 14 + 6 = 20
// takes one packet, 15 + 6 = 21 takes two, and 519 + 6 = 525 takes 27.
test.each([
  [0, 1],
  [14, 1],
  [15, 2],
  [34, 2],
  [35, 3],
  [519, 27],
])('a message of %i bytes takes %i packets each way', async (length, packets) => {
  const { connection, module, ble } = await anOpenLink()
  const messages = listen(connection)
  // The short message shows that the padding of the long one was dropped and that both key streams
  // still agree. It is the one packet added to the count below.
  for (const message of [numbers(length), [7]]) {
    await send(connection, message)
    await settle()
    expect(module.received.pop()).toBe(`02: ${hex(Uint8Array.from(message))}`)
    module.send(MAIN_CONTROLLER, message)
    expect(messages.pop()).toBe(`02: ${hex(Uint8Array.from(message))}`)
  }
  expect(ble.operations.filter(operation => operation === 'write')).toHaveLength(packets + 1)
})

// The refusal comes in the clear, either instead of the salt or after the confirmation word.
// Minutes and seconds stay text, so 05 keeps its zero.
test.each([
  ['request', 'AUTH_FAIL05:00', 'pinAuthFail', { minutes: '05', seconds: '00' }, 'Invalid Pin'],
  ['request', 'AUTH_DENY12:30', 'pinAuthDeny', { minutes: '12', seconds: '30' }, 'Reject Pin'],
  ['confirmation', 'AUTH_FAIL04:59', 'pinAuthFail', { minutes: '04', seconds: '59' }, 'Invalid Pin'],
  ['confirmation', 'AUTH_DENY12:30', 'pinAuthDeny', { minutes: '12', seconds: '30' }, 'Reject Pin'],
] as const)('the module answers the %s with %s', async (at, text, event, args, reason) => {
  const { connection, module } = aLink()
  await connection.connect()
  const heard = vi.fn()
  connection.on(event, heard)
  module.refusal = { at, text }
  await expect(connection.authenticate('123456')).rejects.toBe(reason)
  expect(heard).toHaveBeenCalledWith({ type: event, args })

  // A refusal leaves the link connected, so a second handshake with new keys can follow on the
  // same connection.
  module.refusal = undefined
  await connection.authenticate('123456')
  await send(connection, [1])
  await settle()
  expect(module.received).toEqual(['02: 01'])
})

test.each<[string, (packet: Uint8Array) => Uint8Array]>([
  ['garbled', packet => packet.with(3, packet[3] ^ 1)],
  ['lost, so that the next message comes in its place', () => new Uint8Array(20)],
])('a confirmation that is %s does not count as a refusal of the PIN', async (_, disturb) => {
  const { connection, module } = aLink()
  await connection.connect()
  const refused = vi.fn()
  connection.on('pinAuthFail', refused)
  const notify = module.notify.bind(module)
  let count = 0
  // The first three notifications carry the salt, 60 bytes in all, and the fourth is the
  // confirmation. The real method was bound before the spy took its place, so calling it does not
  // lead back here.
  vi.spyOn(module, 'notify').mockImplementation(packet => notify(++count === 4 ? disturb(packet) : packet))
  const failed = expect(connection.authenticate('123456')).rejects.toBe('Disconnected')
  await vi.advanceTimersByTimeAsync(CLOSED)
  await failed
  expect([refused.mock.calls, connection.isDisconnected]).toEqual([[], true])
})

test('a wrong PIN is refused, and never logged', async () => {
  const { connection } = aLink()
  await connection.connect()
  // The PIN itself is not sent. The module makes its keys with its own PIN, finds something other
  // than AUTH_CONFIRM after decrypting, and answers AUTH_FAIL04:59.
  await expect(connection.authenticate('271828')).rejects.toBe('Invalid Pin')
  // vi.mocked changes only the type, so the console methods must already be spies when this runs.
  const log = [console.log, console.warn, console.error].flatMap(write => vi.mocked(write).mock.calls)
  expect(JSON.stringify(log)).not.toContain('271828')
})

// The number says how many notifications pass: none, one of the three with the salt, or all three
// but not the confirmation.
test.each([
  ['its answer', 0],
  ['the rest of its answer', 1],
  ['its confirmation', 3],
])('a handshake ends when the module does not send %s', async (_, sent) => {
  // A silent module is given up with Timeout within 10 seconds; a lost link must give Disconnected
  // without that wait.
  for (const lost of [false, true]) {
    const { connection, module, ble } = aLink()
    await connection.connect()
    const notify = module.notify.bind(module)
    let count = 0
    vi.spyOn(module, 'notify').mockImplementation(packet => {
      if (count++ < sent) notify(packet)
    })
    const failed = expect(connection.authenticate('123456')).rejects.toBe(lost ? 'Disconnected' : 'Timeout')
    await settle()
    if (lost) ble.loseLink()
    await vi.advanceTimersByTimeAsync(lost ? CLOSED : 10_000)
    await failed
    expect(vi.getTimerCount()).toBe(0)
  }
})

test.each<[string, (packets: Buffer[]) => Uint8Array[]]>([
  ['lost', ([, ...rest]) => rest],
  ['lost in the middle', ([first, , ...rest]) => [first, ...rest]],
  ['repeated', ([first, ...rest]) => [first, first, ...rest]],
  ['foreign', packets => [new Uint8Array(20), ...packets]],
])('a %s packet ends the link', async (_, disturb) => {
  const { connection, module } = await anOpenLink()
  listen(connection)
  // This request gets no answer and would wait a minute. The closing link has to end it and clear
  // its timer.
  const waiting = expect(
    connection.takeTicket(ticket => new ConnectionBasedAction(connection, ticket, 60_000).start()),
  ).rejects.toBe('Disconnected')
  await settle()
  // Each packet uses up the next 20 bytes of the module's key stream, so they are made in sending
  // order first and only then dropped or doubled.
  const packets = [...module.packets(MAIN_CONTROLLER, numbers(50)), ...module.packets(MAIN_CONTROLLER, [1])]
  // The last message is needed for a loss in the middle. The first message spans three packets;
  // without its second, the packet of [1] fills the gap, and the packet of [2] is the next place
  // where a header is due.
  for (const packet of [...disturb(packets), ...module.packets(MAIN_CONTROLLER, [2])]) module.notify(packet)
  await vi.advanceTimersByTimeAsync(CLOSED)
  await waiting
  expect(connection.isDisconnected).toBe(true)
  expect(vi.getTimerCount()).toBe(0)
})

test('what is refused leaves the stream as it was', async () => {
  const { connection, module, ble } = await anOpenLink()
  let stale: Ticket | undefined
  await connection.takeTicket(async ticket => {
    stale = ticket
  })
  // The ticket is refused before the key stream moves. Otherwise the module could not read the
  // next message and would throw.
  await expect(connection._messageIoTx(stale as Ticket, MAIN_CONTROLLER, [1])).rejects.toBe('Invalid Ticket')
  expect(ble.asked).toEqual([])
  await send(connection, [2])
  await settle()
  expect(module.received).toEqual(['02: 02'])
})

test('a message that cannot be sent whole ends the link', async () => {
  const { connection, ble } = await anOpenLink()
  ble.faults.write = { error: 'write', message: 'Writing failed' }
  // 50 + 6 bytes make three packets, but the list below has a single write: after the failure the
  // rest is not tried. The module now lacks part of the stream, so the link cannot go on.
  await expect(send(connection, numbers(50))).rejects.toEqual(new Error('write'))
  await vi.advanceTimersByTimeAsync(CLOSED)
  expect(connection.isDisconnected).toBe(true)
  expect(ble.operations).toEqual(['write', 'disconnect', 'close'])
  expect(vi.getTimerCount()).toBe(0)
})

test('a message whose turn ends before it is out is sent whole, and the next one follows', async () => {
  const { connection, module, ble } = await anOpenLink()
  const write = ble.write.bind(ble)
  // The first packet reaches the module at once, but its write is reported as done only 3000 ms
  // later, when the turn is already over.
  vi.spyOn(ble, 'write').mockImplementationOnce((done, failed, packet) => {
    write(() => setTimeout(done, 3000), failed, packet)
  })
  const slow = expect(connection.takeTicket(ticket => connection.setWifiConfig(ticket, 1, 'Home', 'x'.repeat(20))))
  const next = send(connection, [1])
  await Promise.all([slow.rejects.toBe('Timeout'), next, vi.advanceTimersByTimeAsync(4000)])
  // The rest of the long message must still go out, or the module would take the next message for
  // its remainder. Nine characters show the processor and the first two bytes.
  expect(module.received.map(message => message.slice(0, 9))).toEqual(['03: 00 00', '02: 01'])
})

test('nothing can be sent before a handshake', async () => {
  const { connection } = aLink()
  await connection.connect()
  await expect(send(connection, [1])).rejects.toThrow('Not authenticated')
  expect(connection.isConnected).toBe(true)
})

test('the module can withdraw the authentication', async () => {
  const { connection, module } = await anOpenLink()
  const messages = listen(connection)
  const refused = vi.fn()
  connection.on('pinAuthFail', refused)
  // This text is in the clear although the link is encrypted, so it has to be recognised without
  // decryption.
  module.notify(Buffer.from('AUTH_FAIL01:00'.padEnd(20)))
  expect(refused).toHaveBeenCalledWith({ type: 'pinAuthFail', args: { minutes: '01', seconds: '00' } })
  // The module still encrypts with its old keys, but nothing is delivered until a new handshake.
  module.send(MAIN_CONTROLLER, [1])
  expect(messages).toEqual([])

  await connection.authenticate('123456')
  module.send(MAIN_CONTROLLER, [2])
  expect(messages).toEqual(['02: 02'])
})

// Support does not simply grow with the number: 1.3 reads filter version 6, while 2.05 reads only
// 3 and 2.12 reads 6 again. An unknown version, NaN, gets the lowest values.
test.each([
  [Number.NaN, 2, 1, false],
  [1.08, 2, 1, false],
  [1.09, 3, 1, false],
  [1.15, 3, 1, true],
  [1.3, 6, 1, true],
  [2.05, 3, 1, true],
  [2.12, 6, 2, true],
])('main controller %d reads filter files of version %i', async (version, filter, pushRules, hardware) => {
  const { connection } = aLink()
  await connection.connect()
  connection._stmVersion = version
  expect(connection).toMatchObject({
    filterFileVersionSupported: filter,
    pushNotificationsFileVersionSupported: pushRules,
    isHwVersionSupported: hardware,
    isGpsSupported: hardware,
    isAuthenticationLoggingSupported: false,
  })
})
