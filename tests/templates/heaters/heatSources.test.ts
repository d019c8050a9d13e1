import { expect, test } from 'vitest'
import { waterHeaterKeys } from '../../../templates/heaters/heatSources'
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
  expect(waterHeaterKeys(coach).filter(Boolean)).toHaveLength(keys)
})
