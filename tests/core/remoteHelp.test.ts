/*
 * Checks the help session, which copies console lines to a room over a socket. aHelpedPanel stores
 * the request for help, starts the service, plays the server's connect and waits until the join
 * has left. From then on socket.receive plays the server, and socket.sent shows what the panel
 * sends. The console is shared state: the recorder has to be in place before the service starts,
 * and the real methods are put back after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { MemoryPlatform } from '../../platform/memory'
import { aPanel } from '../panel'

const levels = ['log', 'warn', 'error', 'debug', 'info'] as const
const printed = vi.fn()
/**
 * Read while the file loads, before a test replaces anything, so afterEach can restore the true
 * methods whatever a session has put in their place.
 */
const own = Object.fromEntries(levels.map(level => [level, console[level]]))

beforeEach(() => {
  printed.mockClear()
  // The level is recorded as the first argument, so a call reads as "log" followed by what was
  // printed.
  for (const level of levels) console[level] = (...args) => printed(level, ...args)
})

afterEach(() => {
  Object.assign(console, own)
})

/** A production panel whose owner asked for help before it started. */
function aHelpedPanel() {
  const platform = new MemoryPlatform({ stored: { remoteHelp: 'true', remoteHelpRoom: '123-456-789' } })
  const { remoteHelp } = aPanel({ platform })
  remoteHelp.start()
  const [socket] = platform.sockets
  socket.receive('connect')
  // The join leaves 100 ms after the connection. Waiting for it here lets a test empty socket.sent
  // without a late join turning up among its own lines.
  vi.advanceTimersByTime(100)
  return { platform, remoteHelp, socket }
}

test('a session goes on after a restart and joins its room on every connection', () => {
  const { socket } = aHelpedPanel()
  socket.receive('disconnect')
  socket.receive('connect')
  // One millisecond short of the delay there is only the join from aHelpedPanel; the next
  // millisecond brings the second.
  vi.advanceTimersByTime(99)
  const joins = () => socket.sent.filter(([event]) => event === 'join')
  expect(joins()).toHaveLength(1)
  vi.advanceTimersByTime(1)
  expect(joins()).toEqual(Array(2).fill(['join', { channel: '123-456-789' }]))
})

test('the log is printed as before and goes to the room', () => {
  const { socket } = aHelpedPanel()
  socket.sent = []
  printed.mockClear()
  // JSON cannot express an object that contains itself, nor the bigint below. Both must become the
  // fixed text instead of making the log call throw.
  const circle: Record<string, unknown> = {}
  circle.self = circle

  // Only the first argument goes on, to the printer and to the room alike.
  console.log('connected', 'dropped')
  console.warn({ a: 1 })
  console.info('never sent')
  // The text is cut at its colons into DGN, SA and CAN, and a fourth part is dropped. Without a
  // colon all of it becomes the DGN.
  console.debug('1FEDA:80:01 FF 64:more')
  console.debug('no traffic')
  console.error(circle)
  console.error(Object.create(null))
  console.error(10n)

  const unreadable = 'A value that has no text form'
  expect(socket.sent.map(([, record]) => record)).toEqual([
    { data: 'connected', type: 'log' },
    { data: '{"a":1}', type: 'warn' },
    { data: { DGN: '1FEDA', SA: '80', CAN: '01 FF 64' }, type: 'CAN' },
    { data: { DGN: 'no traffic' }, type: 'CAN' },
    { data: unreadable, type: 'error' },
    { data: '{}', type: 'error' },
    { data: unreadable, type: 'error' },
  ])
  expect(printed.mock.calls.slice(0, 3)).toEqual([
    ['log', 'connected'],
    ['warn', { a: 1 }],
    ['info', 'never sent'],
  ])
})

test.each<[string, (help: ReturnType<typeof aHelpedPanel>) => void]>([
  ['the server is out of reach', ({ socket }) => socket.receive('disconnect')],
  [
    'the log is not shared',
    ({ remoteHelp }) => {
      remoteHelp.remoteHelpOn = false
    },
  ],
])('no line goes to the room while %s', (_, given) => {
  const help = aHelpedPanel()
  given(help)
  // Emptied after the condition is set up, so that messages caused by the setup itself do not
  // count.
  help.socket.sent = []
  console.log('private')
  expect(help.socket.sent).toEqual([])
})

test.each([
  [
    'the owner, whose keys are gone already',
    ({ platform, remoteHelp }: ReturnType<typeof aHelpedPanel>) => {
      // With the stored room gone, the channel of the leave message must come from what the
      // session remembers.
      platform.storage.remove('remoteHelpRoom')
      remoteHelp.clearRemoteHelp()
    },
  ],
  ['the server', ({ socket }: ReturnType<typeof aHelpedPanel>) => socket.receive('disconnectClient')],
])('%s ends the session', (_, end) => {
  const help = aHelpedPanel()
  end(help)
  console.log('private again')
  // The leave is still the last message, so the line logged after the end was not sent.
  expect(help.socket.sent.at(-1)).toEqual(['leave', { channel: '123-456-789' }])
  expect(help.socket.connected).toBe(false)
  expect(help.platform.storage.keys()).toEqual([])
})

test('a session starts at once and leaves no earlier stream open', () => {
  const { platform, remoteHelp, socket } = aHelpedPanel()
  // Must be stored before connectToAzure, because the new session joins the room that it finds
  // there.
  platform.storage.set('remoteHelpRoom', '000-000-001')
  remoteHelp.connectToAzure()
  const [, next] = platform.sockets
  next.receive('connect')
  // Logged before the join is due: the line is sent without waiting for it, and the join follows
  // as the last message.
  console.log('line')
  vi.advanceTimersByTime(100)
  expect(socket.connected).toBe(false)
  expect(next.sent).toContainEqual(['logEmitter', { data: 'line', type: 'log' }])
  expect(next.sent.at(-1)).toEqual(['join', { channel: '000-000-001' }])
})

test('an uncaught error is logged and kept from the system', () => {
  // Nothing is stored, so errors must be caught without a help session as well.
  const platform = new MemoryPlatform()
  aPanel({ platform }).remoteHelp.start()
  expect(platform.uncaught('M', 'U', 10, 0, undefined)).toBe(true)
  // Column 3 and the thrown value each add a line to the text; the column 0 and the undefined
  // error above add none.
  platform.uncaught('M', 'U', 10, 3, 'thrown')
  expect(printed.mock.calls).toEqual([
    ['error', 'Error: M\nurl: U\nline: 10'],
    ['error', 'Error: M\nurl: U\nline: 10\ncolumn: 3\nerror: thrown'],
  ])
})
