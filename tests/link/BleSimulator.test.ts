/*
 * Checks the simulated Bluetooth, which passes operations to a module over a socket and its
 * answers back to callbacks. aSimulator() starts it on a test socket and collects what it reports,
 * in order. Its ask() calls an operation and files success under a label and an error under that
 * label with "failed". The tests then play the module by receiving messages on the socket, or let
 * the fake clock run out to see what happens without an answer.
 */
import { expect, test, vi } from 'vitest'
import { BleSimulator } from '../../app/link/BleSimulator'
import type { BleCentral } from '../../platform/Platform'
import { aPanel } from '../panel'

const address = 'C0:FF:EE:00:00:01'
const where = { address, service: 'S', characteristic: 'C' }

/** The simulated Bluetooth, and everything that it reports. */
function aSimulator() {
  const { platform, timers } = aPanel()
  const ble = new BleSimulator('/ble', platform, timers)
  const reports: unknown[][] = []
  ble.initialize(
    status => reports.push(['adapter', status]),
    () => {},
    { request: true },
  )
  // The simulator's socket is the latest one, so it can be picked only after initialize().
  const [socket] = platform.sockets.slice(-1)
  // This makes "enabled" the first report, which is why later tests look at the reports from the
  // second on.
  socket.receive('connect')
  return {
    ble,
    socket,
    reports,
    ask<Name extends 'connect' | 'disconnect' | 'close' | 'subscribe' | 'unsubscribe' | 'write'>(
      name: Name,
      parameters: Parameters<BleCentral[Name]>[2],
      label: string = name,
    ): void {
      // The operations differ in the types of their callbacks, so one loose type covers them.
      // Taken off the object, they are called without ble as their "this".
      const question = ble[name] as (...callbacks: unknown[]) => void
      question(
        (result: unknown) => reports.push([label, result]),
        (error: unknown) => reports.push([`${label} failed`, error]),
        parameters,
      )
    },
  }
}

test('the adapter is on for as long as the simulator can be reached', () => {
  const { socket, reports } = aSimulator()
  socket.receive('disconnect', 'transport close')
  socket.receive('connect_error', new Error('refused'))
  socket.receive('connect')
  expect(reports.map(([, report]) => report)).toEqual([
    { status: 'enabled' },
    { status: 'disabled' },
    { status: 'disabled' },
    { status: 'enabled' },
  ])
  // The identity is sent anew on both connections, as the server gets a new session each time.
  expect(socket.sent).toEqual(Array(2).fill(['setIdentity', { type: 'phone-simulator' }]))
})

test('a question goes to the module as it is, and its answer to whoever asked last', () => {
  const { ask, socket, reports } = aSimulator()
  const [first, second] = ['Zmlyc3Q=', 'c2Vjb25k'].map(value => ({ ...where, value }))
  ask('write', first, 'first')
  ask('write', second, 'second')
  expect(socket.sent.at(-1)).toEqual([
    'bleMessage',
    { source: 'test-socket', dest: address, type: 'write', message: second },
  ])
  // The first answer goes to the second question, and the next one finds nobody waiting. The 60 s
  // then show that neither question still has a time limit running, not even the one that was
  // replaced.
  socket.receive('bleMessage', { type: '_writeResult', message: { status: 'written' } })
  socket.receive('bleMessage', { type: '_writeResult', message: { status: 'written' } })
  vi.advanceTimersByTime(60_000)
  expect(reports.slice(1)).toEqual([['second', { status: 'written' }]])
})

// Without an answer, write and connect fail, while disconnect and close count as done after a
// second, so that nobody waits for a module that is gone.
test.each([
  ['write', { ...where, value: '' }, 5000, ['write failed', { error: 'write' }]],
  ['connect', { address }, 30_000, ['connect failed', { error: 'connect' }]],
  ['disconnect', { address }, 1000, ['disconnect', { status: 'disconnected', address }]],
  ['close', { address }, 1000, ['close', { status: 'closed', address }]],
] as const)('without an answer, "%s" ends by itself', (operation, parameters, ms, outcome) => {
  const { ask, reports } = aSimulator()
  ask(operation, parameters)
  // One millisecond before the limit there is still nothing but the report of the adapter.
  vi.advanceTimersByTime(ms - 1)
  expect(reports).toHaveLength(1)
  vi.advanceTimersByTime(1)
  expect(reports.slice(1)).toEqual([outcome])
})

test('a lost link is reported to whoever asked for it', () => {
  const { ask, socket, reports } = aSimulator()
  ask('connect', { address })
  socket.receive('bleMessage', { type: '_connectResult', message: { status: 'connected' } })
  // The answer has ended the time limit of 30 s, but the callback stays in use for the loss of the
  // link.
  vi.advanceTimersByTime(60_000)
  socket.receive('bleMessage', { type: '_disconnectResult', message: { status: 'disconnected' } })
  expect(reports.slice(1)).toEqual([
    ['connect', { status: 'connected' }],
    ['connect', { status: 'disconnected' }],
  ])
})

test('notifications come until nobody wants them any more', () => {
  const { ask, socket, reports } = aSimulator()
  // The type names the characteristic in brackets, the same "C" that is subscribed to.
  const notify = (message: object) => socket.receive('bleMessage', { type: '_subscribeResult[C]', message })
  ask('subscribe', where)
  notify({ status: 'subscribed' })
  vi.advanceTimersByTime(60_000)
  notify({ status: 'subscribedResult', value: 'AQ==' })
  ask('unsubscribe', where)
  // This value comes after the unsubscribing and must reach nobody.
  notify({ status: 'subscribedResult', value: 'Ag==' })
  expect(reports.slice(1)).toEqual([
    ['subscribe', { status: 'subscribed' }],
    ['subscribe', { status: 'subscribedResult', value: 'AQ==' }],
  ])
})

test.each([
  [
    'finds modules',
    [
      ['scan', { status: 'scanStarted' }],
      ['scan', { status: 'scanResult', address }],
    ],
    true,
  ],
  [
    'fails when there is nobody to answer',
    [
      ['scan', { status: 'scanStarted' }],
      ['scan failed', { error: 'startScan' }],
    ],
    false,
  ],
])('a scan %s', (_, outcome, isAnswered) => {
  const { ble, socket, reports } = aSimulator()
  // A scan can report many times and takes no parameters here, so it is started without ask().
  ble.startScan(
    result => reports.push(['scan', result]),
    error => reports.push(['scan failed', error]),
    undefined,
  )
  // "scanStarted" comes without any word from the module. A single result before the limit is
  // enough to keep the scan from failing.
  vi.advanceTimersByTime(60)
  if (isAnswered) socket.receive('bleMessage', { type: '_scanResult', message: { status: 'scanResult', address } })
  vi.advanceTimersByTime(5000)
  expect(reports.slice(1)).toEqual(outcome)
})
