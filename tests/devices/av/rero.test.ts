/*
 * Feeds status frames to a coach and checks which input of its Rero system is marked. A reported
 * number leads to the circuit with that number under reroStatus, whose refName is compared with
 * the titles of the inputs without regard to case: 3 gives RADIO and so the tuner, 4 gives hdmi
 * and so tv. Navigation has no such circuit, so a press of its key has to mark it.
 */
import { expect, test, vi } from 'vitest'
import type { ReroCommands } from '../../../classes/Radios/ReroRadio'
import { aCoach } from '../../coach'

const inputs = () => ({ tuner: { title: 'Radio' }, tv: { title: 'HDMI' }, navi: { title: 'Navi' } })

/** A coach with a Rero system; `active` are the inputs that are marked. */
function aRero(rero: ReroCommands = { inputControls: inputs(), numPad: { one: { title: '1' } } }) {
  const coach = aCoach({
    views: { rero: true, reroRadio: true },
    DGN: { status: { RERO_STATUS: 'FACD' } },
    rero,
    circuits: { reroStatus: { circuits: { 3: { refName: 'RADIO', state: 'loud' }, 4: { refName: 'hdmi' } } } },
  })
  // An unmarked input yields an empty array, which flatMap drops, so that the marked keys remain.
  const active = () => Object.entries(coach.reroSvc.inputControls).flatMap(([key, input]) => (input?.state ? key : []))
  return Object.assign(coach, { active })
}

test('the input that it reports is the active one, or that for navigation, which it does not report', () => {
  const { active, receive, reroSvc, socketCanSvc } = aRero()
  const report = (input: number) => receive('1FACD', [0, 0, 0, 0, input])
  report(3)
  expect(active()).toEqual(['tuner'])
  reroSvc.buttonPressed('NAVI')
  socketCanSvc.readAgain()
  vi.advanceTimersByTime(1000)
  expect(active()).toEqual(['navi'])
  // Leaving navigation unmarks it at once. The tuner, last reported as 3, is marked again after a
  // while without a new report.
  reroSvc.buttonPressed('Radio')
  expect(active()).toEqual([])
  vi.advanceTimersByTime(1100)
  expect(active()).toEqual(['tuner'])
  report(4)
  // The press does not move the mark, because tv, reported as 4, is still the active input.
  reroSvc.buttonPressed('Radio')
  expect(active()).toEqual(['tv'])
  // No circuit has the number 9, so no input is marked.
  report(9)
  expect(active()).toEqual([])
})

test('navigation stays marked in a coach whose configuration cannot tell what is reported', () => {
  const { active, receive, reroSvc } = aRero()
  reroSvc.reroStatuses = undefined
  reroSvc.buttonPressed('Navi')
  receive('1FACD', [0, 0, 0, 0, 3])
  expect(active()).toEqual(['navi'])
})

test('a single group of keys is not taken', () => {
  expect(aRero().reroSvc.numPadControls).toEqual({ one: { title: '1' } })
  // Without numPad the inputs are left out as well: both groups must be there.
  expect(aRero({ inputControls: inputs() }).reroSvc.inputControls).toEqual({})
})
