/*
 * Checks how raised events reach listeners and the log. The log test reads the calls of
 * console.log, which must already be a mock, since vi.mocked changes only its type.
 */
import { expect, test, vi } from 'vitest'
import { LinkEvents } from '../../classes/ReadAndWrite/LinkEvents'

test('a pattern hears what was declared, until it is removed', () => {
  const events = new LinkEvents(['canRx', 'pin'])
  const every = vi.fn()
  const other = vi.fn()
  // The pattern would match "undeclared" too, but it hears only the names given to the
  // constructor. A listener under the exact name needs no declaration.
  events.on(/.+/, every)
  events.on('undeclared', other)
  for (const name of ['canRx', 'pin', 'undeclared']) events.raise(name, 1)
  expect(every.mock.calls.map(([event]) => event.type)).toEqual(['canRx', 'pin'])
  expect(other).toHaveBeenCalledWith({ type: 'undeclared', args: 1 })

  events.off(/.+/, every)
  events.raise('pin', 1)
  expect(every).toHaveBeenCalledTimes(2)
})

test('a listener that leaves or fails takes the event from no other', () => {
  const events = new LinkEvents(['pin'])
  // This listener removes itself while the event is still being handed out, which must not make
  // the loop skip the next one.
  const leaves = vi.fn(() => events.off('pin', leaves))
  const fails = vi.fn(() => {
    throw new Error('broken')
  })
  const last = vi.fn()
  for (const listener of [leaves, fails, last]) events.on('pin', listener)
  events.raise('pin', 1)
  events.raise('pin', 2)
  expect([leaves, fails, last].map(listener => listener.mock.calls.length)).toEqual([1, 2, 2])
})

test('the log has every event, but neither CAN traffic nor secrets', () => {
  const events = new LinkEvents([])
  // Six events give five entries: canRx is left out, and only bleVersion shows its value.
  for (const name of ['bleVersion', 'canRx', 'pin', 'pinChanged', 'wifiConfig', 'wifiStatus'])
    events.raise(name, '4711')
  expect(vi.mocked(console.log).mock.calls).toEqual([
    ['Event bleVersion', '4711'],
    ['Event pin'],
    ['Event pinChanged'],
    ['Event wifiConfig'],
    ['Event wifiStatus'],
  ])
})
