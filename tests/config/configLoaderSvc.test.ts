/*
 * Follows the loader from the start of a panel to a loaded configuration: the coach remembered in
 * the settings, the space left free at the top, and documents from the app or from the server. The
 * tests with files raise 'ready' and then advance the fake timers by 0, which lets pending
 * promises settle.
 */
import { expect, test, vi } from 'vitest'
import { buildSettings } from '../../app/build'
import defaultConfig from '../../app/json/config.json'
import floorPlanTable from '../../app/json/floorPlan.json'
import { aPanel } from '../panel'

// Stored texts are taken as they are, so minorVer becomes '3', while the fallback is the number 0.
test.each([
  [{}, { manufacturer: 'Ostrelin', make: 'Ostrelin', model: 'Halvorn', minorVer: 0, ver: 0 }],
  [
    { coachManufacturer: 'Brek', coachVer: '', minorVer: '3' },
    { manufacturer: 'Brek', minorVer: '3', ver: '' },
  ],
])('the panel starts with the coach of last time: %o', (stored, coach) => {
  const { RootState, configLoaderSvc } = aPanel({ stored })
  expect(configLoaderSvc.config).toBeUndefined()
  expect(RootState.coach).toMatchObject({ year: '2020', ...coach })
})

// The model alone does not decide: iPhone13,2 gets 0 at a height of 932 and 70 at 812.
test.each([
  ['android', 'Tablet', 1024, 30],
  ['ios', 'iPad13,1', 1024, 50],
  ['ios', 'iPhone13,2', 932, 0],
  ['ios', 'iPhone13,2', 812, 70],
  ['ios', 'iPhone8,4', 667, 40],
] as const)('%s %s, %i points high, keeps %i free at the top', (platform, model, height, top) => {
  const panel = aPanel()
  Object.assign(panel.platform.device, { platform, model })
  Object.assign(panel.platform.page, { width: 390, height })
  panel.configLoaderSvc.adjustMarqueeMarkTop()
  expect(panel.configLoaderSvc.notchHeight).toBe(top)
})

test('the build for making configurations starts with the app’s own', async () => {
  const files = { 'config.json': defaultConfig, 'floorPlan.json': floorPlanTable }
  const panel = aPanel({ files, build: { ...buildSettings, configBuildMode: true } })
  // Reads each service of the panel before 'ready' is raised; the result itself is not needed.
  Object.values(panel)
  panel.platform.raise('ready')
  await vi.advanceTimersByTimeAsync(0)
  expect(panel.RootState).toMatchObject({ configVersion: defaultConfig.version, selectedFloorPlan: 'J' })
  expect(panel.configLoaderSvc.floorPlanObj).toEqual(floorPlanTable.floorPlanObj)
  expect(panel.configLoaderSvc).toMatchObject({ remoteConfig: true, localConfig: true, savingData: false })
})

test('a coach that says who it is gets its document', async () => {
  const panel = aPanel({ files: { 'floorPlan.json': floorPlanTable } })
  const requests = vi.fn(async () => new Response(JSON.stringify(defaultConfig)))
  Object.values(panel)
  panel.platform.raise('ready')
  await vi.advanceTimersByTimeAsync(0)
  // Replaced after the start, so that earlier requests do not count towards the single one
  // expected.
  panel.platform.fetch = requests
  // From this frame come manufacturer, make and version, which form the address in lower case.
  panel.SocketSvc.processCAN([{ DGN: '1FACF', SA: 0x80, data: [0x49, 0x44, 1, 0, 0, 2, 0, 0] }])
  await vi.advanceTimersByTimeAsync(0)
  expect(requests).toHaveBeenCalledExactlyOnceWith(
    'https://files.halvorn.example/ostrelin/corvelle/v1/config.json',
    expect.anything(),
  )
  expect(panel.RootState).toMatchObject({ selectedFloorPlan: 'L', configVersion: defaultConfig.version })
  expect(panel.RootState.coach).toMatchObject({ manufacturer: 'Ostrelin', make: 'Corvelle', ver: 'V1' })
  expect(panel.SocketSvc.configDataReady).toBe(true)
})
