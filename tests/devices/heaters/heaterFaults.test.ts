/*
 * Checks two ways to learn of a heater fault: a status circuit that reports it by number, and a
 * burner whose key and detector are compared. The first goes through received frames, the second
 * sets the states directly and asks hvacWarningCheck.
 */
import { expect, test } from 'vitest'
import { aCoach } from '../../coach'

const waterHeaterFault = { refName: 'waterHeaterFault', type: 'status' }

// The value that means a fault depends on the section: 1 for AABB, 0 for E210, unless faultState
// names another. With faultState 5, a 5 is a fault and a 1 is not.
test.each([
  ['AABB', 'AABB', {}, [1, 0], [true, false]],
  ['E210', '1E210', {}, [0, 1], [true, false]],
  ['E210', '1E210', { faultState: 0 }, [0, 1], [true, false]],
  ['waterheaterStatus2', '1FFB7', { faultState: 5 }, [5, 1], [true, false]],
  // Another message, whose circuit 7 is another one.
  ['AABB', '1FFB7', {}, [1, 1], [false, false]],
  ['AABB', '1E210', {}, [1, 0], [false, false]],
])('with a fault in the section %s, %s %j tells it by its own numbers', (section, DGN, more, values, faults) => {
  const { RootState, receive } = aCoach({
    circuits: { [section]: { circuits: { 7: { ...waterHeaterFault, ...more } } } },
  })
  const faultAfter = (value: number) => {
    receive(DGN, [7, value])
    return RootState.waterHeaterFault
  }
  expect(values.map(faultAfter)).toEqual(faults)
})

// The results follow the order of the states below. A plain Aqua-Hot fails when key and detector
// disagree, Gas when both are on, and Diesel when the key is on but nothing is detected. With
// showNoFault it doesn't fail in any of the four.
test.each([
  ['Aqua-Hot', {}, [false, true, true, false]],
  ['Aqua-Hot', { showNoFault: true }, [false, false, false, false]],
  ['Aqua-Hot Gas', { disable: 'false' }, [false, false, false, true]],
  ['Aqua-Hot Diesel', { disable: 'false' }, [false, false, true, false]],
])('the burner %s %j fails by what its key and its detector say', (name, more, fails) => {
  const { RootState, hvacSvc } = aCoach({
    circuits: {
      dcLoad: {
        circuits: {
          1: { refName: 'diesel', type: 'fuelSource', name, ...more },
          2: { refName: 'faultDetectionAquaHot', type: 'status' },
        },
      },
    },
  })
  const { diesel, faultDetectionAquaHot } = RootState.circuits
  const states = [
    [false, false],
    [false, true],
    [true, false],
    [true, true],
  ]
  const failsAt = ([isOn, isDetected]: boolean[]) => {
    diesel.state = isOn
    faultDetectionAquaHot.state = isDetected
    return hvacSvc.hvacWarningCheck()
  }
  expect(states.map(failsAt)).toEqual(fails)
})
