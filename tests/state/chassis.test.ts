/*
 * Feeds chassis and indicator frames to a coach and follows two flags, ignition and park brake,
 * which several sources may set. withChassis builds the coach, and its mobility sends a chassis
 * frame and returns both flags.
 */
import { expect, test } from 'vitest'
import { aCoach } from '../coach'

/** A chassis whose controller 1 tells only the ignition. Indicators tell both as well, and an option the park brake. */
function withChassis() {
  const cv = { refName: 'brakeCV', type: 'parkBrakeCV', parkBrakeStatus: { 0: 0, 1: 1 } }
  const coach = aCoach({
    circuits: {
      E210: { circuits: { 5: { refName: 'options', type: 'options', byte1: { refName: 'brake', cv } } } },
      chassis: { circuits: { 1: { refName: 'ignition' } } },
      dummyPGN: { circuits: { 7: { refName: 'dmIgnitionStatus' }, 8: { refName: 'dmParkingBrake' } } },
    },
  })
  const { RootState, backendSvc, evalSvc } = coach
  const flags = () => [evalSvc.eval('powerSvc.ignitionSwitchStatus'), RootState.parkBrakeStatus]
  return Object.assign(coach, {
    flags,
    mobility(controller: number, parkBrake: number, ignition: number) {
      coach.receive('1FFF4', [controller, 255, 255, 255, parkBrake, ignition])
      // Both services must agree after each frame, whichever of them is asked.
      expect([backendSvc.ignitionSwitchStatus, backendSvc.parkBrakeStatus]).toEqual(flags())
      return flags()
    },
  })
}

test('the chassis tells ignition and park brake, each only where it knows it', () => {
  const { mobility, receive, flags } = withChassis()
  expect(mobility(0, 0b101, 0b1)).toEqual([true, true])
  // 0b10 and 0b11 tell neither on nor off, so the flags stay. In the frame before, only the lower
  // two bits of 0b101 counted, 01.
  expect(mobility(0, 0b10, 0b11)).toEqual([true, true])
  // Controller 1 has no park brake, so its 0 there is passed over.
  expect(mobility(1, 0, 0)).toEqual([false, true])
  receive('1FFB8', [8, 0])
  expect(flags()).toEqual([false, false])
  receive('1FFB8', [8, 1])
  // A frame that says nothing of the brake does not bring back what the chassis told before.
  expect(mobility(1, 0, 1)).toEqual([true, true])
  // 255 is no statement either, and both flags keep their value.
  for (const indicator of [7, 8]) receive('1FFB8', [indicator, 255])
  expect(flags()).toEqual([true, true])
})

test('what the chassis has told outlives a configuration', () => {
  const { configLoaderSvc, flags, mobility } = withChassis()
  mobility(0, 1, 1)
  // Filling in the same configuration again must not reset the flags.
  if (configLoaderSvc.inForce) configLoaderSvc.populateData(configLoaderSvc.inForce)
  expect(flags()).toEqual([true, true])
})
