import { expect, test, vi } from 'vitest'
import type { Ticket } from '../../classes/ReadAndWrite/TicketDispenser'
import { settle } from '../settle'
import { aLink, android, anOpenLink, iPhone } from './aLink'

const SERVICE = '6E400001-B5A3-F393-E0A9-E50E24DCCA9E'
const PLAIN = { uuid: '6E400002-B5A3-F393-E0A9-E50E24DCCA9E' }
const SECURE = { uuid: '6E400006-B5A3-F393-E0A9-E50E24DCCA9E' }

/** The pause after a close is at most so long. */
const CLOSED = 500

test.each([
  ['an iPhone', iPhone, []],
  ['Android 12', android('12'), ['requestConnectionPriority']],
])('%s connects step by step', async (_, phone, priority) => {
  const { ble, connection } = aLink(phone)
  const before = vi.fn()
  const after = vi.fn()
  connection.on('event.connected', before)
  expect(await connection.connect()).toBe(connection)
  connection.on('event.connected', after)
  expect(ble.operations).toEqual(['connect', ...priority, 'discover', 'unsubscribe', 'subscribe'])
  expect(before.mock.calls).toEqual([[{ type: 'event.connected', connection }]])
  expect(after.mock.calls).toEqual(before.mock.calls)

  ble.asked = []
  expect(await connection.connect()).toBe(connection)
  expect(ble.asked).toEqual([])
  expect(vi.getTimerCount()).toBe(0)
})

test.each([
  ['secure first', [SECURE, PLAIN], 'connectionTypeEncrypted', 1],
  ['plain first', [PLAIN, SECURE], 'connectionTypeLegacy', 3],
])(
  'the characteristic that comes first tells the kind of link: %s',
  async (_, characteristics, type, subscriptions) => {
    const { ble, connection } = aLink()
    ble.services = [
      { uuid: '0000180A-0000-1000-8000-00805F9B34FB', characteristics: [PLAIN] },
      { uuid: SERVICE, characteristics },
    ]
    await connection.connect()
    expect(connection.type).toBe(type)
    expect(ble.operations.filter(operation => operation === 'subscribe')).toHaveLength(subscriptions)
  },
)

test.each([
  ['connect', 5000],
  ['discover', 2000],
  ['unsubscribe', 1000],
  ['subscribe', 1000],
] as const)('connecting starts anew when %s is not answered within %i ms', async (operation, ms) => {
  const { ble, connection } = aLink()
  ble.faults[operation] = 'silence'
  const connected = connection.connect()
  await vi.advanceTimersByTimeAsync(ms - 1)
  expect(ble.operations.at(-1)).toBe(operation)
  ble.asked = []
  await vi.advanceTimersByTimeAsync(1)
  expect(ble.operations).toEqual(['disconnect', 'close'])

  ble.faults = {}
  await vi.advanceTimersByTimeAsync(CLOSED + 750)
  expect(await connected).toBe(connection)
  expect(vi.getTimerCount()).toBe(0)
})

test.each([
  ['an iPhone', iPhone, 750],
  ['Android 9', android('9'), 20_000],
  ['Android 10', android('10.0.1'), 5000],
  ['an Android of unknown version', android('S'), 750],
])('%s waits before it tries again', async (_, phone, delay) => {
  vi.spyOn(Math, 'random').mockReturnValue(0)
  const { ble, connection } = aLink(phone)
  ble.services = []
  connection.connect()
  await settle()
  ble.asked = []
  await vi.advanceTimersByTimeAsync(250 + delay - 1)
  expect(ble.asked).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  expect(ble.operations[0]).toBe('connect')
})

test.each([
  ['an iPhone', iPhone, [true, true, false]],
  ['Android 9', android('9'), [true, true, false]],
  ['Android 8', android('8'), [false, false, false]],
])('%s forgets the services that it remembers until it has found some', async (_, phone, expected) => {
  const { ble, connection } = aLink(phone)
  const attempts = [{ discover: { error: 'discover' } }, { subscribe: { error: 'subscribe' } }, {}]
  for (const faults of attempts) {
    ble.faults = faults
    connection.connect()
    await settle()
    // The pause after the close.
    await vi.advanceTimersByTimeAsync(CLOSED)
  }
  const discoveries = ble.asked.filter(([operation]) => operation === 'discover')
  expect(discoveries.map(([, parameters]) => (parameters as { clearCache: boolean }).clearCache)).toEqual(expected)
})

test('does not try again while the remote link is active', async () => {
  const { ble, connection, platform } = aLink()
  platform.storage.set('activeSvc', 'remote')
  ble.faults.connect = { error: 'connect', message: 'out of reach' }
  const cancelled = expect(connection.connect()).rejects.toBe('Cancelled')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(ble.operations).toEqual(['connect', 'disconnect', 'close'])
  expect(connection.isConnecting).toBe(true)
  connection.disconnect()
  await vi.advanceTimersByTimeAsync(CLOSED)
  await cancelled
})

test.each(['connect', 'requestConnectionPriority', 'discover', 'unsubscribe', 'subscribe', 'disconnect'] as const)(
  'can be given up during %s',
  async operation => {
    const { ble, connection } = aLink(android('12'))
    const ended = vi.fn()
    connection.on('event.connected', ended)
    connection.on('event.disconnected', ended)
    // The last one is the disconnect after a failure.
    if (operation === 'disconnect') ble.faults.discover = { error: 'discover' }
    else ble.faults[operation] = 'silence'
    const cancelled = expect(connection.connect()).rejects.toBe('Cancelled')
    await settle()
    ble.faults = {}
    const first = connection.disconnect()
    expect(connection.disconnect()).toBe(first)
    await vi.advanceTimersByTimeAsync(CLOSED)
    await Promise.all([first, cancelled])
    expect(ended.mock.calls).toEqual([[{ type: 'event.disconnected', connection }]])
    expect(vi.getTimerCount()).toBe(0)

    ble.asked = []
    connection.connect().catch(() => {})
    await vi.advanceTimersByTimeAsync(60_000)
    expect(ble.asked).toEqual([])
  },
)

test('a lost link is closed, and then reported once', async () => {
  const { ble, connection } = await anOpenLink()
  const ended = vi.fn()
  connection.on('event.disconnected', ended)
  ble.loseLink()
  ble.loseLink()
  const closed = connection.disconnect()
  await settle()
  expect([connection.isConnected, ended.mock.calls.length]).toEqual([false, 0])
  await vi.advanceTimersByTimeAsync(CLOSED)
  await closed
  expect(ble.operations).toEqual(['close'])
  expect(ended.mock.calls).toEqual([[{ type: 'event.disconnected', connection }]])
  expect(connection.isDisconnected).toBe(true)
})

test('a link that is lost while it is made is made anew', async () => {
  const { ble, connection } = aLink()
  ble.faults.discover = 'silence'
  const connected = connection.connect()
  await settle()
  ble.loseLink()
  ble.faults = {}
  await vi.advanceTimersByTimeAsync(CLOSED + 750)
  expect(await connected).toBe(connection)
})

test('writes for the running turn alone', async () => {
  const { ble, connection } = await anOpenLink()
  const [characteristic, bytes] = ['6E400003-B5A3-F393-E0A9-E50E24DCCA9E', new TextEncoder().encode('hello')]
  let stale: Ticket | undefined
  await connection.takeTicket(async ticket => {
    stale = ticket
    await connection._send(ticket, [{ characteristic, bytes }])
    ble.faults.write = 'silence'
    await connection._send(ticket, [{ characteristic, bytes, isUnconfirmed: true }])
  })
  const where = { address: 'C0:FF:EE:00:00:42', service: SERVICE, value: 'aGVsbG8=' }
  expect(ble.asked.splice(0)).toEqual([
    ['write', { ...where, characteristic }],
    ['write', { ...where, characteristic, type: 'noResponse' }],
  ])
  await expect(connection._send(stale as Ticket, [{ characteristic, bytes }])).rejects.toBe('Invalid Ticket')
  expect(ble.asked).toEqual([])
})

test('a frame that waits when its link is lost does not go out on the next one', async () => {
  const { ble, connection } = await anOpenLink()
  const frame = { id: '0x19FEDB00', ext: true as const, data: [] }
  await settle()
  ble.faults.write = 'silence'
  const frames = [1, 2].map(() => connection.takeTicket(ticket => connection.sendCAN(ticket, frame), true))
  const settled = Promise.allSettled(frames)
  ble.faults = {}
  ble.loseLink()
  await vi.advanceTimersByTimeAsync(CLOSED)
  expect((await settled).map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(ble.operations).toEqual(['write', 'close'])
})

test('disconnects behind the frames that it was given before', async () => {
  const { ble, connection } = await anOpenLink()
  const frame = { id: '0x19FEDB00', ext: true as const, data: [] }
  const frames = [1, 2].map(() => connection.takeTicket(ticket => connection.sendCAN(ticket, frame), true))
  // What may take seconds, such as a part of a file, is not begun any more.
  connection.takeTicket(ticket => connection.sendCAN(ticket, frame)).catch(() => {})
  const closed = connection.disconnect()
  await Promise.all([...frames, vi.advanceTimersByTimeAsync(CLOSED)])
  await closed
  expect(ble.operations).toEqual(['write', 'write', 'disconnect', 'close'])
})
