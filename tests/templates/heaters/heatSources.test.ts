/*
 * Checks which water heater keys a coach gets from its circuits, and how the key for the electric
 * elements looks, given the state of both elements, load shedding and the owner's override.
 */
import { expect, test } from 'vitest'
import { elementsLook, waterHeaterKeys } from '../../../templates/heaters/heatSources'
import { aCoach } from '../../coach'

test.each([
  ['no key for gas', 'has', {}, 0],
  ['one for gas', 'hides', { hide: true }, 1],
])('there is %s in a coach that %s a tank heater', (_, __, heater, keys) => {
  const circuits = {
    1: { refName: 'gas', type: 'status' },
    2: { refName: 'tankPump', type: 'status' },
    3: { refName: 'tankHeater', type: 'status', ...heater },
  }
  const coach = aCoach({ tankHeater: true, circuits: { dcDim: { circuits } } })
  // Only truthy entries count, so a key that does not apply may still hold a place in the list.
  expect(waterHeaterKeys(coach).filter(Boolean)).toHaveLength(keys)
})

const [on, shed, off] = [{ state: true }, { state: false, shed: true }, { state: false }]

// A shed element outranks a heating one: low on with high shed gives hvacYellow. With emsOverride
// the look is hvacOrange even though neither element is on.
test.each([
  ['heats', on, off, false, 'hvacOrange'],
  ['heats with both', on, on, false, 'hvacOrange'],
  ['rests', off, off, false, false],
  ['was shed', shed, off, false, 'hvacYellow'],
  ['heats with one, while the other was shed', on, shed, false, 'hvacYellow'],
  ['was shed, which the owner has overruled', shed, off, true, 'hvacOrange'],
])('the key that says which electric element heats, of a heater that %s', (_, low, high, emsOverride, look) => {
  const circuits = {
    1: { refName: 'electric' },
    2: { refName: 'electricStatus' },
    3: { refName: 'electricStatusLow' },
    4: { refName: 'electricStatusHigh' },
  }
  const coach = aCoach({ circuits: { acLoad: { circuits } } })
  Object.assign(coach.RootState.circuits.electricStatusLow, low)
  Object.assign(coach.RootState.circuits.electricStatusHigh, high)
  coach.powerSvc.emsOverride = emsOverride
  expect(elementsLook(coach)).toBe(look)
})
