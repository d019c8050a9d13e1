/*
 * Runs the panel against a simulated coach and checks that the heater never stays in its test mode
 * once the page is left, time is up or the link was lost. aTestedHeater brings both sides into the
 * test, and each case then leaves it in its own way. The heater's state and the commands that
 * reached the module must agree: one off command, not repeated.
 */
import { expect, test, vi } from 'vitest'
import { HydronicHeater } from '../../../simulator/coach/HydronicHeater'
import { aDocument } from '../../coach'
import { aSimulatedCoach, eventually } from '../../simulator/aSimulatedCoach'

/**
 * The async variant also lets promises settle between timers, which the exchange between panel and
 * module needs.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(1000 * seconds)

/** A heater in its test mode, in which it ignores its safety inputs, with the panel on the page of the test. */
async function aTestedHeater() {
  const simulated = aSimulatedCoach({ coach: 'hydronicHeater' })
  const { coach, module, panel } = simulated
  await eventually(() => expect(panel.SocketSvc.configDataReady).toBe(true))
  await pass(10)
  panel.navSvc.changeScreen('aquahotDiagnostics')
  panel.aquaHotSvc.setCurrentAqhPage('test')
  await pass(2)
  const heater = coach.find(HydronicHeater)
  expect(heater.isInTest).toBe(true)
  // Counted once the test is running, so that sent shows only what follows and not the command
  // that started it.
  const before = module.commands.length
  const sent = () => module.commands.slice(before).filter(command => command.startsWith('1FE9C'))
  return { ...simulated, heater, sent }
}

type TestedHeater = Awaited<ReturnType<typeof aTestedHeater>>

const OFF = '1FE9C 01 00 FF FF FF FF FF FF'

// Each row has a way to leave and the seconds to wait for its effect. The last one does nothing,
// so that only the time limit can end the test.
test.each<[string, (tested: TestedHeater) => void, number]>([
  ['another page of the heater', ({ panel }) => panel.aquaHotSvc.setCurrentAqhPage('faults'), 0.1],
  ['another screen', ({ panel }) => panel.RootState.changeScreen('home'), 0.1],
  ['a pause of the app', ({ platform }) => platform.raise('pause'), 0.1],
  ['the end of the pairing', ({ panel }) => panel.SocketSvc.unPair(), 1],
  ['the configuration of another coach', ({ panel }) => panel.configLoaderSvc.populateData({ data: aDocument() }), 0.1],
  ['five minutes', () => {}, 300],
])('%s ends the test', async (_, leave, seconds) => {
  const tested = await aTestedHeater()
  leave(tested)
  await pass(seconds)
  expect([tested.heater.isInTest, tested.sent()]).toEqual([false, [OFF]])
  expect(tested.panel.RootState.currentAqhPage).not.toBe('test')
  // Waits out the five minute limit as well, which must not send a second off command after the
  // first.
  await pass(300)
  expect(tested.sent()).toEqual([OFF])
})

test.each([2, 180])('a link that is lost for %i s ends the test as soon as it is back', async seconds => {
  const { heater, module, panel, sent } = await aTestedHeater()
  module.setReach(false)
  await pass(seconds)
  // Nothing can reach the heater while the link is down, so it goes on testing until the phone is
  // back.
  expect(heater.isInTest).toBe(true)
  module.setReach(true)
  // The phone takes a while until it tries again.
  await pass(100)
  expect([panel.RootState.currentAqhPage, heater.isInTest, sent()]).toEqual(['home', false, [OFF]])
})

test('a pause while the link is dead ends the test when the app is back', async () => {
  const { heater, module, platform, sent } = await aTestedHeater()
  // The phone hasn't noticed yet.
  module.isInReach = false
  // The off command that a pause normally causes can't arrive here, so it has to be sent after the
  // resume.
  platform.raise('pause')
  await pass(120)
  expect(heater.isInTest).toBe(true)
  module.setReach(true)
  platform.raise('resume')
  await pass(100)
  expect([heater.isInTest, sent()]).toEqual([false, [OFF]])
})
