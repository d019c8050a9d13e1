import { beforeEach, expect, test, vi } from 'vitest'
import { ConnectionBasedAction } from '../../classes/ReadAndWrite/ConnectionBasedAction'
import { type LinkEventHandler, LinkEvents } from '../../classes/ReadAndWrite/LinkEvents'
import type { ModuleLink } from '../../classes/ReadAndWrite/ModuleLink'
import { aTimers } from '../BLE/aLink'

let events: LinkEvents
let action: ConnectionBasedAction<string>
let listeners: unknown[]

beforeEach(() => {
  events = new LinkEvents(['event.disconnected', 'pin', 'stmVersion', 'bleVersion'])
  listeners = []
  // Each listener is also noted in a list of its own, since that is how the tests see whether the
  // action has taken all of them off again.
  const link: Pick<ModuleLink, 'timers' | 'on' | 'off'> = {
    timers: aTimers(),
    on(event: RegExp | string, handler: LinkEventHandler<never>) {
      listeners.push(handler)
      events.on(event, handler as LinkEventHandler)
    },
    off(event: RegExp | string, handler: LinkEventHandler<never>) {
      listeners = listeners.filter(listener => listener !== handler)
      events.off(event, handler as LinkEventHandler)
    },
  }
  action = new ConnectionBasedAction<string>(link, undefined, 2000)
})

function expectNothingLeft(): void {
  expect(vi.getTimerCount()).toBe(0)
  expect(listeners).toEqual([])
}

test('sends a request and ends with its reply', async () => {
  const send = vi.fn()
  const ended = vi.fn()
  const reply = action
    .on('start', send)
    .on('stmVersion', ({ args, resolve }) => resolve(args))
    .on('end', ended)
    .start()
  // The start handler runs within start itself, before anything is awaited.
  expect(send).toHaveBeenCalledTimes(1)
  events.raise('bleVersion', '3.08')
  events.raise('stmVersion', '2.12')
  // The first version has already settled the action, so this one changes nothing and does not
  // call the end handler again.
  events.raise('stmVersion', '2.13')
  expect(await reply).toBe('2.12')
  expect(ended).toHaveBeenCalledTimes(1)
  expectNothingLeft()
})

const broken = () => {
  throw new Error('broken')
}

test.each<[string, () => void, unknown]>([
  ['no reply comes', () => vi.advanceTimersByTime(2000), 'Timeout'],
  ['the link goes away', () => events.emit({ type: 'event.disconnected', args: undefined }), 'Disconnected'],
  ['a handler fails', () => events.raise('bleVersion', ''), new Error('broken')],
  ['what a handler has begun fails', () => events.raise('pin', ''), 'Invalid Ticket'],
])('fails when %s', async (_, happens, reason) => {
  const reply = action
    .on('event.disconnected', ({ resolve }) => resolve('never'))
    .on('bleVersion', broken)
    .on('pin', () => Promise.reject('Invalid Ticket'))
    .start()
  // The expectation is attached before the failure is caused, so the rejection never goes
  // unhandled.
  const failed = expect(reply).rejects.toEqual(reason)
  happens()
  await failed
  expectNothingLeft()
})

test('tells the log what it waited for, but no secret', async () => {
  const pin = '314159'
  const reply = action
    .on('start', () => pin)
    .on('pinChanged', ({ resolve }) => resolve(pin))
    .start()
  const failed = expect(reply).rejects.toBe('Timeout')
  vi.advanceTimersByTime(2000)
  await failed
  expect(console.error).toHaveBeenCalledWith('Action timed out: start start,pinChanged')
})

test('fails at once when its request does', async () => {
  await expect(action.on('start', broken).start()).rejects.toThrow('broken')
  expectNothingLeft()
})

// Resolving within the start handler settles the action before a timeout is set. The end handler
// is not called in this case, unlike after a reply.
test('may end before its time is counted', async () => {
  const ended = vi.fn()
  const reply = action
    .on('start', ({ resolve }) => resolve('at once'))
    .on('end', ended)
    .start()
  expect(await reply).toBe('at once')
  expect(ended).not.toHaveBeenCalled()
  expectNothingLeft()
})

test('gets more time, or all the time there is', async () => {
  const reply = action.on('stmVersion', ({ args, resolve }) => resolve(args)).start()
  // Null takes the limit away, so a whole minute passes without a timeout. The default then starts
  // afresh with 2000 ms, and a reply after 1999 is just in time.
  action.resetTimeout(null)
  vi.advanceTimersByTime(60_000)
  action.resetDefaultTimeout()
  vi.advanceTimersByTime(1999)
  events.raise('stmVersion', '2.12')
  expect(await reply).toBe('2.12')
})

test('has one handler per event, which only its owner removes', async () => {
  const first = vi.fn()
  const second = vi.fn()
  // The second handler replaces the first. Taking off the first afterwards must not remove the
  // second, which now owns the event.
  action.on('pin', first).on('pin', second).off('pin', first).start()
  expect(console.warn).toHaveBeenCalledWith(expect.stringContaining('does not support multiple handlers'))
  events.raise('pin', '123456')
  expect(first).not.toHaveBeenCalled()
  expect(second).toHaveBeenCalledTimes(1)
  action.off('pin', second)
  events.raise('pin', '123456')
  expect(second).toHaveBeenCalledTimes(1)
})
