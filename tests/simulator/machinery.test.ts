/*
 * Tests slides, awnings and door locks, whose movement has to end even when the finger, the link
 * or the app goes away. The first test drives a coach by bus commands and reads its protests; the
 * others touch the controls of a connected panel and look at the commands of the module and the
 * state of the coach.
 */
import { expect, test, vi } from 'vitest'
import type { CareFreeAwning } from '../../classes/Awning/CareFreeAwning'
import { Doors } from '../../simulator/coach/Doors'
import { touchKey } from '../finger'
import { aHeardCoach } from './aHeardCoach'
import { aSimulatedCoach, eventually } from './aSimulatedCoach'

test('machinery protests when it runs on without a finger or with the ignition on', () => {
  const { coach, send, told } = aHeardCoach('machinery')
  // Taking the lines out empties the list, so each expectation sees only what was told since the
  // one before.
  const protests = () => told.splice(0).filter(line => line.startsWith('sofa'))
  const run = '1FEDB 6E FF C8 01 FF'
  for (let i = 0; i < 4; i++) send(run, 0.5)
  // Four commands half a second apart count as one movement, told once.
  expect(protests()).toEqual(['sofa slide moves'])
  // No command follows for two seconds, which is what the coach takes for a missing finger.
  coach.advance(2)
  expect(protests()).toEqual(['sofa slide RUNS WITHOUT A FINGER'])
  coach.ignition(true)
  for (let i = 0; i < 2; i++) send(run)
  expect(protests()).toEqual(['sofa slide moves', 'sofa slide RUNS WITH THE IGNITION ON'])
})

/** The panel of a coach, once it is connected. */
async function inCoach(name: string) {
  const simulated = aSimulatedCoach({ coach: name })
  await eventually(() => expect(simulated.panel.SocketSvc.isReady()).toBe(true))
  await eventually(() => expect(simulated.panel.SocketSvc.configDataReady).toBe(true))
  return simulated
}

test('a slide that the module keeps moving stops with the finger, and within seconds of a lost link', async () => {
  const { coach, module, panel } = await inCoach('moduleSlides')
  const { exteriorCtrl } = panel
  const slide = coach.motors.find('sofa slide')
  const finger = () =>
    touchKey(panel, exteriorCtrl.machineryTouch(exteriorCtrl.machineryKey('slide', 'sofaSlideExtend')))
  // They differ in the fourth and fifth byte: 01 with a duration of 02 against 03 with none. As
  // each RUN lasts two seconds, the slide stops by itself soon after the last one.
  const [RUN, STOP] = ['1FEDB 6E FF C8 01 02 00 FF FF', '1FEDB 6E FF C8 03 00 00 FF FF']

  const held = finger()
  await vi.advanceTimersByTimeAsync(3000)
  // The touch is made once, while the module has repeated the command at least eight times within
  // three seconds.
  expect(module.commands.slice(-8)).toEqual(Array(8).fill(RUN))
  held.lift()
  await vi.advanceTimersByTimeAsync(200)
  expect([module.commands.at(-1), slide.forward.isOn]).toEqual([STOP, false])

  // This finger is never lifted, so it is the lost link alone that has to stop the slide.
  finger()
  await vi.advanceTimersByTimeAsync(1500)
  expect(slide.forward.isOn).toBe(true)
  module.setReach(false)
  await vi.advanceTimersByTimeAsync(4500)
  expect(slide.forward.isOn).toBe(false)
})

test('an awning goes where it is sent, and tells how far it is', async () => {
  const { panel } = await inCoach('awnings')
  const { dgnSvc, exteriorSvc } = panel
  const awning = dgnSvc.awnings[1] as CareFreeAwning
  exteriorSvc.careFreeAwningPosition(awning, 100)
  exteriorSvc.sendCareFreeCommand(2, 100)
  // The target shows as movementPosition while the awning still extends; position is checked once
  // it has stopped.
  await eventually(() => expect(awning).toMatchObject({ motion: 'Extending', movementPosition: 100 }))
  expect(awning.buttons.doorAwningExt.state).toBe(true)
  await eventually(() => expect(awning).toMatchObject({ motion: 'Stopped', position: 100 }))
})

test('a door ends locked even if its owner puts the phone away at once', async () => {
  const { coach, panel, platform } = await inCoach('doorLocks')
  const [entry] = Object.values(panel.dgnSvc.doorLocks)
  touchKey(panel, panel.doorLockCtrl.switchTouch(entry, 'lock')).lift()
  // No time passes between the touch and the pause, so whatever the lock still has to send must go
  // out after the app was paused.
  platform.raise('pause')
  await vi.advanceTimersByTimeAsync(3000)
  expect(coach.find(Doors).all[0].isLocked).toBe(true)
  expect(panel.SocketSvc.takesCommands).toBe(false)
})
