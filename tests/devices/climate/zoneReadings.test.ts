/*
 * Checks what the climate pane derives for a zone from loads and thermostats: whether hydronic
 * heat lacks a source, what is running, whether a load was shed, and which mode keys are
 * overridden. Circuits are matched by refName, so midAC, midHP and midFanHigh count for mid. Each
 * answer is read after the statuses it rests on have come in.
 */
import { expect, test } from 'vitest'
import { aClimate } from './aClimate'

const [OFF, HEAT, COOL] = [0, 2, 1]

const circuit = (refName: string, fields: object) => ({ refName, ...fields })
const on = { state: true }
const off = { state: false }

/** A coach whose hydronic heater has these heat sources. */
function withSources(sources: Record<string, object>) {
  // Circuits are numbered from 1 in the order given, and the key of each entry becomes its
  // refName.
  const circuits = Object.entries(sources).map(([refName, fields], i) => [i + 1, circuit(refName, fields)])
  return aClimate({}, { circuits: { dcDim: { circuits: Object.fromEntries(circuits) } } })
}

// With no source, or a hidden one alone, nothing is missing. A status circuit counts before its
// switch, AHActive before state, and one of two electric levels is enough. In the last row
// electric is on but does not make up for the two that are off.
test.each<[Record<string, object>, boolean]>([
  [{}, false],
  [{ diesel: off }, true],
  [{ diesel: off, electric: on }, false],
  [{ diesel: off, electric: on, electricStatus: off }, true],
  [{ diesel: off, electricStatusLow: off, electricStatusHigh: on }, false],
  [{ diesel: { ...off, AHActive: true } }, false],
  [{ diesel: { ...on, AHActive: false }, electric: { ...on, AHActive: false } }, true],
  [{ diesel: { ...off, hide: true }, electric: on }, false],
  [{ electricStatus: { ...off, hide: true } }, false],
  [{ nonRvcAquaHot: off, waterHtrElectric: off, electric: on }, true],
])('a zone that wants hydronic heat misses a source: %o', (sources, isMissing) => {
  const { hvacPaneCtrl, hvacSvc, thermostat } = withSources(sources)
  const { front } = hvacSvc.climateZones
  // While the zone is off it wants no heat, so no row reports a missing source.
  thermostat(0, OFF)
  expect(hvacPaneCtrl.noAquaHotSource(front)).toBe(false)
  thermostat(0, HEAT)
  expect(hvacPaneCtrl.noAquaHotSource(front)).toBe(isMissing)
})

test('a zone shows what runs in it, and that something was shed', () => {
  const load = (refName: string) => circuit(refName, { type: 'hvacIndicator' })
  const circuits = { 1: load('midAC'), 2: load('midHP'), 3: load('midFanHigh') }
  const { RootState, hvacPaneCtrl, hvacSvc, powerSvc, receive } = aClimate({}, { circuits: { dcDim: { circuits } } })
  const running = () => hvacPaneCtrl.runningIn('mid').map(({ name }) => name)
  receive('1FEDA', [1, 255, 200])
  receive('1FEDA', [3, 255, 200])
  expect([running(), hvacSvc.climateZones.mid.indicators.fan.speed]).toEqual([['cooling'], 'High'])
  receive('1FEDA', [1, 255, 0])
  receive('1FEDA', [2, 255, 200])
  expect(running()).toEqual(['heating'])

  RootState.circuits.midAC.shed = true
  expect(hvacPaneCtrl.showShedIndicator('mid')).toBe(true)
  // The load is still shed; the override alone hides the indicator.
  powerSvc.emsOverride = true
  expect(hvacPaneCtrl.showShedIndicator('mid')).toBe(false)
})

test('the heat of a zone gives way while another one cools', () => {
  const { hvacPaneCtrl, thermostat } = aClimate({ mid: { override: 'AC' } })
  const isOverridden = () => hvacPaneCtrl.modeKeys('mid').map(({ isOverridden = false }) => isOverridden)
  expect(isOverridden()).toEqual([false, false, false])
  // The override of mid takes effect only now that the rear cools, and it hits the second key
  // alone.
  thermostat(2, COOL)
  expect(isOverridden()).toEqual([false, true, false])
})
