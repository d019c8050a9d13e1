/*
 * Covers the older kind of module, which is simulated with the option plain. The first test talks
 * to it directly over a link, in short texts that end in a semicolon; the second lets a panel
 * supply a module whose files are gone.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { simulate } from '../../simulator'
import { fromText, toText } from '../../simulator/bytes'
import { aSimulatedCoach } from './aSimulatedCoach'

test('an older module speaks in words, and knows who has locked it', () => {
  const { module, stop } = simulate({ plain: true, pin: '271828' })
  // Registered before any expectation, so the simulation ends even if one fails.
  onTestFinished(stop)
  const answers: string[] = []
  const link = module.link(
    packet => answers.push(toText(packet)),
    () => {},
  )
  const say = (text: string) => {
    link?.receive(Uint8Array.from(fromText(text)))
    // Taking the answers out gives each call only its own, which works because the module answers
    // before receive returns.
    return answers.splice(0)
  }
  // Before the right PIN the lock request stays without an answer; the same text is granted two
  // steps later.
  expect(say('WRITE_LOCK:avdb;')).toEqual([])
  expect(say('AUTH_PIN:000000;')).toEqual(['PIN_AUTH_FAIL;'])
  expect(say('AUTH_PIN:271828;')).toEqual(['PIN_AUTH_PASS;'])
  expect(say('WRITE_LOCK:avdb;')).toEqual(['WRITE_LOCK_GRANTED;'])
  expect(say('WRITE_LOCK:conf;')).toEqual(['WRITE_LOCKED:avdb;'])
  // Whoever does not hold the lock cannot release it: there is no answer, and avdb can still
  // unlock afterwards.
  expect(say('WRITE_UNLOCK:conf;')).toEqual([])
  expect(say('WRITE_UNLOCK:avdb;')).toEqual(['WRITE_UNLOCKED:avdb;'])
})

test('an older module without a configuration gets one, and a filter that lets the ignition through', async () => {
  const { coach, module, panel } = aSimulatedCoach({ plain: true })
  module.files.stored.clear()
  // Has to follow the clearing, so that the module also works without the filter it had.
  module.useStoredFilter()
  await vi.advanceTimersByTimeAsync(60_000)
  coach.ignition(true)
  await vi.advanceTimersByTimeAsync(1000)
  expect([...module.files.stored.values()].map(({ version }) => version)).toEqual(['V1-010127', 'V1-010127'])
  expect(panel.RootState.ignitionSwitchStatus).toBe(true)
})
