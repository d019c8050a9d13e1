/*
 * Exercises the queue that shares one link among many callers. An ordinary turn holds the link
 * until its promise settles, while an urgent one waits only for the message that is going out.
 * Messages therefore never overlap, though turns may. The last two tests take a single ticket and
 * the helper for pending promises by themselves, with time moved by hand.
 */
import { expect, test, vi } from 'vitest'
import { PromiseHelper } from '../../classes/ReadAndWrite/PromiseHelper'
import { Ticket, TicketDispenser } from '../../classes/ReadAndWrite/TicketDispenser'
import { aTimers } from '../BLE/aLink'
import { settle } from '../settle'

test('turns run one at a time, in the order in which they were asked for', async () => {
  const dispenser = new TicketDispenser(aTimers())
  const steps: string[] = []
  const turn = (name: string) => async (ticket: Ticket) => {
    steps.push(`${name} ${dispenser.isValidTicket(ticket)}`)
    await new Promise(done => setTimeout(done, 100))
    steps.push(`${name} ends`)
    return { name, ticket }
  }
  const first = dispenser.takeTicket(turn('first'))
  const second = dispenser.takeTicket(turn('second'))

  // One millisecond before the first turn ends, the second must not have begun.
  await vi.advanceTimersByTimeAsync(99)
  expect(steps).toEqual(['first true'])
  await vi.advanceTimersByTimeAsync(200)
  expect(steps).toEqual(['first true', 'first ends', 'second true', 'second ends'])

  expect((await second).name).toBe('second')
  const { ticket } = await first
  // A ticket is of use only during its turn. Kept beyond it, it counts as forfeited.
  expect([dispenser.isValidTicket(ticket), ticket.isForfeited]).toEqual([false, true])
})

// A rejection passes its own reason on. A holder that returns no promise, or throws before it can
// return one, ends as "Forfeited". In each case the queue must move on.
test.each<[string, () => Promise<unknown>, string]>([
  ['fails', () => Promise.reject('Timeout'), 'Timeout'],
  ['returns no promise', () => 'done' as never, 'Forfeited'],
  ['throws', () => JSON.parse('?'), 'Forfeited'],
])('a turn that %s fails for its owner alone', async (_, holder, reason) => {
  const dispenser = new TicketDispenser(aTimers())
  const failed = expect(dispenser.takeTicket(holder)).rejects.toBe(reason)
  const next = dispenser.takeTicket(async () => 'the next turn')
  await settle()
  await failed
  expect(await next).toBe('the next turn')
  expect(vi.getTimerCount()).toBe(0)
})

/** Sends messages of 100 ms each, and notes when they begin and end. */
function aSender() {
  const dispenser = new TicketDispenser(aTimers())
  const sent: string[] = []
  const send = (ticket: Ticket, name: string) =>
    dispenser.sendMessage(ticket, async () => {
      sent.push(name)
      await new Promise(done => setTimeout(done, 100))
      // The dot marks the end of a message, so two names in a row would mean that messages
      // overlapped.
      sent.push('.')
    })
  return { dispenser, sent, send }
}

test('an urgent turn waits for no answer, only for the message that is going out', async () => {
  const { dispenser, sent, send } = aSender()
  // The message takes 100 ms, but the turn lasts 5 seconds longer. "move" leaves at about 100 ms
  // and "stop" at about 200 ms, while the ordinary "next request" has to wait for the turn to end
  // at about 5100 ms.
  dispenser.takeTicket(async ticket => {
    await send(ticket, 'request')
    await new Promise(answered => setTimeout(answered, 5000))
  })
  dispenser.takeTicket(ticket => send(ticket, 'next request'))
  await settle()
  dispenser.takeTicket(ticket => send(ticket, 'move'), true)
  dispenser.takeTicket(ticket => send(ticket, 'stop'), true)
  await vi.advanceTimersByTimeAsync(1000)
  expect(sent).toEqual(['request', '.', 'move', '.', 'stop', '.'])
  await vi.advanceTimersByTimeAsync(5000)
  expect(sent.slice(-2)).toEqual(['next request', '.'])
})

test('what waits to leave stays if it is no longer wanted by then', async () => {
  const { dispenser, sent, send } = aSender()
  let isHeld = true
  dispenser.takeTicket(ticket => send(ticket, 'request'), true)
  const move = dispenser.takeTicket(ticket => {
    // The function is asked when the message is about to leave, not when it is queued. By then
    // isHeld is false, so "move" is refused and "stop" follows at once.
    ticket.isWanted = () => isHeld
    return send(ticket, 'move')
  }, true)
  isHeld = false
  dispenser.takeTicket(ticket => send(ticket, 'stop'), true)
  const refused = expect(move).rejects.toBe('Not wanted any more')
  await vi.advanceTimersByTimeAsync(1000)
  await refused
  expect(sent).toEqual(['request', '.', 'stop', '.'])
})

test('many urgent messages do not keep a request waiting until its time is over', async () => {
  const { dispenser, sent, send } = aSender()
  for (const name of ['1', '2', '3']) dispenser.takeTicket(ticket => send(ticket, name), true)
  dispenser.takeTicket(ticket => send(ticket, 'request'))
  await vi.advanceTimersByTimeAsync(1000)
  // After one urgent message the waiting request gets its chance, and only then do the other
  // urgent ones go on.
  expect(sent.filter(step => step !== '.')).toEqual(['1', 'request', '2', '3'])
})

test('a ticket keeps its first holder, and may wait for its turn only so long', async () => {
  const ticket = new Ticket(aTimers())
  const holder = vi.fn(async () => {})
  ticket.maxWait(1000).onCall(holder)
  // The second holder is reported and ignored, not put in place of the first.
  ticket.onCall(async () => {})
  expect(console.error).toHaveBeenCalledWith('onCall invoked twice')

  const given = expect(ticket.promise).rejects.toBe('Forfeited')
  // Nobody calls the ticket within its 1000 ms, so it is forfeited. A call after that is refused
  // without running the holder.
  vi.advanceTimersByTime(1000)
  await given
  await expect(ticket.call()).rejects.toBe('Forfeited')
  expect(holder).not.toHaveBeenCalled()
})

test('a step under way is not started again, and ends in time', async () => {
  const step = new PromiseHelper({ timers: aTimers() })
  const start = vi.fn(
    () =>
      new Promise<void>((resolve, reject) => {
        // The step hands its own resolve and reject to the helper, which can then settle it from
        // outside or by the timeout.
        step.keep(resolve, reject)
        step.setTimeout(5000)
      }),
  )
  const first = step.newOrPendingPromise(start)
  // While the first promise is pending, a new request gets that same promise and starts nothing.
  expect(step.newOrPendingPromise(start)).toBe(first)
  expect(start).toHaveBeenCalledTimes(1)
  const late = expect(first).rejects.toBe('Timeout')
  vi.advanceTimersByTime(5000)
  await late

  const second = step.newOrPendingPromise(start)
  expect(start).toHaveBeenCalledTimes(2)
  // Resolving must also clear the timeout of 5000 ms, or the count of timers below would not be
  // zero.
  step.resolve()
  await second
  expect(vi.getTimerCount()).toBe(0)
})
