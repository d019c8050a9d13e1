/*
 * Checks the order and timing of door lock commands, which leave one after another with a
 * configured delay between them. Touches on a lock or unlock key, or on the circuit itself, queue
 * lists of frames, and the clock is then moved on to see what has left. The last wish of the user
 * has to win, through quick touches, clock changes, long holds and a lost link.
 */
import { expect, test, vi } from 'vitest'
import type { Circuit } from '../../../common/circuit'
import { aCoach } from '../../coach'
import { touchKey } from '../../finger'

const text = (number: string) => `can,0x19FEDB00,0x${number},0xFF,0xC8,0x01,0x01,0x00,0xFF,0xFF`
/**
 * The same frame as text builds, in the form in which sent records it.
 */
const sentAs = (number: string) => `19FEDB00 ${number} FF C8 01 01 00 FF FF`
const door = { name: 'Entry', type: 'doorLock', operation: 'twoButton' }

/** A finger that has come down on the key of a circuit that locks a door. */
function touchLock(commands: Partial<Circuit>) {
  const coach = aCoach({ circuits: { locks: { circuits: { 1: { refName: 'entryLock', ...door, ...commands } } } } })
  const { RootState, dgnSvc, doorLockCtrl } = coach
  const [lock] = Object.values(dgnSvc.doorLocks)
  // The finger is still down on return, so each test decides when to lift it.
  const finger = touchKey(coach, doorLockCtrl.circuitTouch(lock, RootState.circuits.entryLock))
  return Object.assign(coach, { finger })
}

test('a door that is locked and at once unlocked ends unlocked', () => {
  const lists = { lock: [text('01'), text('02')], unlock: [text('03')] }
  const coach = aCoach({
    circuits: { locks: { circuits: { 1: { refName: 'entry', ...door, ...lists, delay: 300 } } } },
  })
  const { dgnSvc, doorLockCtrl, sent } = coach
  // Both touches fall at the same moment, so the unlock command has to wait behind the two for
  // locking, 300 ms apart.
  for (const way of ['lock', 'unlock'] as const)
    touchKey(coach, doorLockCtrl.switchTouch(dgnSvc.doorLocks.entry, way)).lift()
  vi.advanceTimersByTime(600)
  expect(sent).toEqual([sentAs('01'), sentAs('02')])
  vi.advanceTimersByTime(300)
  expect(sent.at(-1)).toBe(sentAs('03'))
})

test('a clock that is set back keeps no door waiting, and a phone that has slept locks none', () => {
  const lists = { lock: [text('01'), text('02')], unlock: [text('03')] }
  const coach = aCoach({
    circuits: { locks: { circuits: { 1: { refName: 'entry', ...door, ...lists, delay: 300 } } } },
  })
  const { dgnSvc, doorLockCtrl, sent } = coach
  const touch = (way: 'lock' | 'unlock') =>
    touchKey(coach, doorLockCtrl.switchTouch(dgnSvc.doorLocks.entry, way)).lift()
  touch('lock')
  vi.advanceTimersByTime(600)
  // The queue must not wait for the old time to come round again: 03 still leaves within 300 ms,
  // not an hour later.
  vi.setSystemTime(Date.now() - 3_600_000)
  touch('unlock')
  vi.advanceTimersByTime(300)
  expect(sent.splice(0)).toEqual([sentAs('01'), sentAs('02'), sentAs('03')])
  touch('lock')
  // The clock jumps an hour while the lock commands wait; being that late, they are dropped
  // instead of locking the door.
  vi.setSystemTime(Date.now() + 3_600_000)
  vi.advanceTimersByTime(600)
  expect(sent).toEqual([])
})

test('a held key does not pile up what it asks for', () => {
  const held = { press: [text('01')], hold: [text('02'), text('02')], holdRelease: [text('03')] }
  const { finger, sent } = touchLock({ ...held, delay: 1200 })
  // The hold list takes longer to send than the finger needs to ask for it again, but it is queued
  // once: 02 twice, then 03 for the lift.
  vi.advanceTimersByTime(3500)
  finger.lift()
  vi.advanceTimersByTime(9000)
  expect(sent.map(frame => frame.slice(9, 11))).toEqual(['01', '02', '02', '03'])
})

test('a finger that lifts as the command of a held key leaves has the last word', () => {
  const { finger, sent } = touchLock({ press: [text('01')], hold: [text('02')], holdRelease: [text('03')] })
  // The hold command falls due at this moment, and the lift comes right with it; 03 must still
  // follow 02.
  vi.advanceTimersByTime(1000)
  finger.lift()
  vi.advanceTimersByTime(100)
  expect(sent).toEqual([sentAs('01'), sentAs('02'), sentAs('03')])
})

test('the end of a touch on the circuit of a door waits for a link', async () => {
  const { bleSocketSvc, finger, sent } = touchLock({ press: [text('01')], pressRelease: [text('02')], delay: 100 })
  // The async timers also let promise callbacks run, which the failing send below needs.
  await vi.advanceTimersByTimeAsync(400)
  // One send fails and the link no longer counts as authenticated, so 02 has to be kept until the
  // open event instead of being lost.
  vi.mocked(bleSocketSvc.sendCAN).mockRejectedValueOnce('Disconnected')
  bleSocketSvc.isAuthenticated = false
  finger.lift()
  await vi.advanceTimersByTimeAsync(10_000)
  bleSocketSvc.listeners.raise('open')
  expect(sent).toEqual([sentAs('01'), sentAs('02')])
})
