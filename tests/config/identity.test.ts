/*
 * Checks how the configuration loader turns what a coach says about itself into a make, version
 * and floor plan. Identity frames go straight into setFloorPlan, while processCustomCoachId
 * gathers the variables 186 to 190 until they make such a frame. The outcome is read from
 * RootState, from stored keys and from the download requests that the file store records. The last
 * tests look at the asking itself: which frames go out to the controllers, and when.
 */
import { expect, test, vi } from 'vitest'
import type { FloorPlanTable } from '../../app/config/floorPlanTable'
import { prepCanIn } from '../../classes/Filter/prepCanIn'
import type { HvacZone } from '../../classes/Hvac/HvacZone'
import { aDocument } from '../coach'
import { aPanel } from '../panel'
import { aFileStore } from './fileStore'

/**
 * An identity frame indexes this table by position. After ID come the version, the make (index
 * into floorPlanObj), the model (index into info), the floor plan, a letter or model year, and the
 * minor version. So 1, 1, 1, 1, 0, 7 is floorPlanObj[1], info[1], version 1, floor plan 1: 52PA
 * with minor version 7. Removing an entry, even the empty model, would shift what the frames below
 * mean.
 */
const table: FloorPlanTable = {
  makeID: {},
  floorPlanObj: [
    { make: 'Ostrelin', info: [{ model: 'Corvelle', version: { 1: { 1: { tempName: 'J' }, 2: { tempName: 'L' } } } }] },
    {
      make: 'Brek',
      info: [
        { model: '', version: {} },
        {
          model: 'Drovanta',
          version: {
            1: {
              0: { tempName: 'Ship' },
              1: { tempName: '52PA', url: 'Brek/Drovanta/52PA/V1/config.json' },
              2: { tempName: '52PB', custom: { 61457: 'Brek/Custom/config.json' }, QMDInstance: 81 },
            },
            2: { 1: { tempName: '52PC' } },
            '2A': { 1: { tempName: '52PD' } },
            3: { 1: { year: { 26: { tempName: '52 2026' } } } },
          },
        },
        { model: null, version: { 1: { 1: { tempName: '60A', model: 'Pellado' } } } },
      ],
    },
  ],
}

/**
 * The table lies in storage, so that the loader needs no download for it. Object.assign adds to
 * the panel itself, because services are created when first read and a spread copy would read them
 * all.
 */
function aPanelWithTable(stored: Record<string, string> = {}) {
  const panel = aPanel({ stored: { cachedfloorPlanObj: JSON.stringify({ data: table }), ...stored } })
  const { requests } = aFileStore(panel)
  panel.platform.device.platform = 'android'
  return Object.assign(panel, { loader: panel.configLoaderSvc, requests })
}

const ID = [0x49, 0x44]

// Three cases differ only in the letter byte of version 2. With 1 it means A, and the key '2A'
// gives 52PD. With 2 it would be B, which the table lacks, so plain version 2 and its 52PC count,
// as for 255. In version 3 the same byte is the year.
test.each([
  ['a floor plan', [1, 1, 1, 1, 0, 7], { make: 'Drovanta', ver: 'V1', minorVer: 7 }, '52PA'],
  ['a placeholder', [1, 1, 1, 0, 0, 0], { make: 'Drovanta', ver: 'V1' }, 'Ship'],
  ['a lettered version', [2, 1, 1, 1, 1, 0], { ver: 'V2A' }, '52PD'],
  ['a letter that the model has not', [2, 1, 1, 1, 2, 0], { ver: 'V2' }, '52PC'],
  ['no letter', [2, 1, 1, 1, 255, 0], { ver: 'V2' }, '52PC'],
  ['a model year', [3, 1, 1, 1, 26, 255], { ver: 'V3' }, '52 2026'],
  ['a model named by its floor plan', [1, 1, 2, 1, 0, 0], { make: 'Pellado' }, '60A'],
])('an identity frame tells %s', (_, frame, coach, floorPlan) => {
  const { loader, RootState, SocketSvc } = aPanelWithTable()
  SocketSvc.setShowCoachIdError(true)
  loader.showMFPButton = true
  loader.setFloorPlan({ data: [...ID, ...frame] })
  expect(RootState.coach).toMatchObject({ manufacturer: 'Brek', ...coach })
  expect(RootState.selectedFloorPlan).toBe(floorPlan)
  expect(loader).toMatchObject({ coachIdError: null, noCoachIdYet: 0, showMFPButton: false })
  expect(SocketSvc.showCoachIdError()).toBe(false)
})

// The error shows the first four bytes after ID and the last one, in hex. The byte for letter or
// year is left out: 2, 10, 1, 3, 0, 1 gives 2-a-1-3-1. Absent bytes count as ff.
test.each([
  ['an unused model', [1, 1, 0, 1, 0, 0], 'Error: 1-1-0-1-0'],
  ['an unknown make', [2, 10, 1, 3, 0, 1], 'Error: 2-a-1-3-1'],
  ['no model year', [3, 1, 1, 1, 0, 0], 'Error: 3-1-1-1-0'],
  ['missing bytes', [], 'Error: ff-ff-ff-ff-ff'],
])('%s is no identity', (_, frame, error) => {
  const { loader, RootState, SocketSvc, requests } = aPanelWithTable()
  const before = { ...RootState.coach }
  loader.setFloorPlan([...ID, ...frame])
  loader.setFloorPlan([...ID, ...frame])
  expect(loader.coachIdError).toBe(error)
  expect(RootState.coach).toEqual(before)
  expect(SocketSvc.compiledErrors).toEqual([expect.objectContaining({ object: error, type: 'Coach ID', score: -101 })])
  // The second frame came while the table was on its way.
  expect(requests).toEqual(['https://files.halvorn.example/files/floorPlan.json'])
})

// The stored name J differs from 52PA, so the cached document and customHome go. The equal second
// frame adds no request. Note that the key coachMake holds the model, Drovanta, and not the
// manufacturer.
test('a new identity downloads its document once and forgets the document of the coach before', async () => {
  const { loader, requests, platform, Settings } = aPanelWithTable({
    cachedFloorPlanName: 'J',
    cachedFloorPlan: 'x',
    lastCheck: String(Date.now()),
    customHome: '[]',
  })
  loader.setFloorPlan([...ID, 1, 1, 1, 1, 0, 0])
  loader.setFloorPlan([...ID, 1, 1, 1, 1, 0, 0])
  expect(requests).toEqual(['https://files.halvorn.example/brek/drovanta/52pa/v1/config.json'])
  expect(Settings).toMatchObject({ cachedFloorPlan: null, cachedFloorPlanName: null })
  expect(platform.storage.get('customHome')).toBeNull()
  expect(platform.storage.get('coachMake')).toBe('Drovanta')
  expect(platform.storage.get('coachVer')).toBe('V1')
})

// The selected floor plan already equals the one in the frame, so comparing these two gives no
// reason to drop the document. What decides is that cachedFloorPlanName is not set.
test('a cached document without a name counts as another coach’s', () => {
  const { loader, RootState, Settings } = aPanelWithTable()
  RootState.selectedFloorPlan = '52PA'
  Settings.cachedFloorPlan = 'the document of another coach'
  loader.setFloorPlan([...ID, 1, 1, 1, 1, 0, 0])
  expect(Settings.cachedFloorPlan).toBeNull()
})

// Only V2 against V1 tells the two coaches apart; a comparison of floor plan names alone would
// keep the wrong document.
test('another coach whose floor plan has the same name gets a document of its own, also after a restart', () => {
  const coach = { manufacturer: 'Brek', make: 'Drovanta', ver: 'V2', model: '52PA' }
  const { loader, RootState, Settings, requests } = aPanelWithTable({
    coachManufacturer: 'Brek',
    coachMake: 'Drovanta',
    coachVer: 'V2',
    cachedFloorPlanName: '52PA',
    cachedFloorPlan: JSON.stringify({ data: aDocument({ coach }) }),
    lastCheck: String(Date.now()),
  })
  RootState.selectedFloorPlan = '52PA'
  loader.setFloorPlan([...ID, 1, 1, 1, 1, 0, 0])
  expect(requests).toEqual(['https://files.halvorn.example/brek/drovanta/52pa/v1/config.json'])
  expect(Settings.cachedFloorPlan).toBeNull()
})

test('a new minor version is only stored', () => {
  const { loader, requests, platform } = aPanelWithTable()
  loader.setFloorPlan([...ID, 1, 1, 1, 1, 0, 0])
  // Emptied in place, since the file store goes on writing to this same array.
  requests.length = 0
  loader.setFloorPlan([...ID, 1, 1, 1, 1, 0, 3])
  expect(platform.storage.get('minorVer')).toBe('3')
  expect(requests).toEqual([])
})

// The first frame means Corvelle J: version 1, make 0, model 0, floor plan 1. It is applied after
// populateData. In the second round loadCoach names 52PA in between, and the older J must not come
// back over it.
test('an identity that came before any configuration counts as soon as there is one, unless another one came since', async () => {
  for (const isChosen of [false, true]) {
    const panel = aPanelWithTable()
    const { loader, RootState, bleSocketSvc } = panel
    // Reading a service creates it.
    Object.values(panel)
    Object.assign(bleSocketSvc, {
      isConnected: true,
      isAuthenticated: true,
      isSynced: true,
      canPrep: new prepCanIn({}),
    })
    bleSocketSvc.handleCanRx([{ DGN: '15FCE', SA: 0x81, data: [...ID, 1, 0, 0, 1, 255, 0] }])
    await vi.advanceTimersByTimeAsync(1000)
    if (isChosen) loader.loadCoach({ frame: [...ID, 1, 1, 1, 1, 255, 255] })
    loader.populateData({ data: aDocument({ coach: {} }), floorPlan: isChosen ? '52PA' : undefined })
    await vi.advanceTimersByTimeAsync(1000)
    expect(RootState.selectedFloorPlan).toBe(isChosen ? '52PA' : 'J')
  }
})

// The 81 of the table is read as hex digits, which makes 0x81, or 129. 52PA has no QMDInstance, so
// the value goes to 0x96 instead of staying at that of 52PB.
test('the instance of the main controller follows the floor plan where no document says it', () => {
  const { loader, RootState } = aPanelWithTable()
  loader.setFloorPlan([...ID, 1, 1, 1, 2, 0, 0])
  expect(RootState.QMDInstance).toBe(0x81)
  loader.setFloorPlan([...ID, 1, 1, 1, 1, 0, 0])
  expect(RootState.QMDInstance).toBe(0x96)
})

// The third byte is the variable's value, and its meaning depends on the coach known so far: 5 is
// 52PE for a Brek Drovanta, but nothing for a Drovanta of another manufacturer. isReset stays set
// until a floor plan is found.
test.each([
  [{ manufacturer: 'Other', make: 'Pellado' }, 3, '66BW'],
  [{ manufacturer: 'Other', make: 'Pellado' }, 6, null],
  [{ manufacturer: 'Brek', make: 'Drovanta' }, 5, '52PE'],
  [{ manufacturer: 'Other', make: 'Drovanta' }, 5, null],
])('variable 232 tells the floor plan of %o', (coach, value, floorPlan) => {
  const { loader, RootState } = aPanelWithTable()
  Object.assign(RootState.coach, coach)
  loader.isReset = true
  loader.setFloorPlan([232, 0, value, 0, 0, 0, 0, 0])
  expect([RootState.selectedFloorPlan, loader.isReset]).toEqual([floorPlan, floorPlan === null])
})

// For a Pellado the value 3 means 66BW in the cases above. The nines match nothing in the table,
// yet after them the variable no longer chooses a floor plan.
test('an identity frame, even a bad one, goes before variable 232', () => {
  const { loader, RootState } = aPanelWithTable({ coachMake: 'Pellado' })
  loader.setFloorPlan([...ID, 9, 9, 9, 9, 0, 0])
  loader.setFloorPlan([232, 0, 3, 0, 0, 0, 0, 0])
  expect(RootState.selectedFloorPlan).toBeNull()
})

test('one maker tells its heaters in variables', () => {
  const { loader, RootState, hvacSvc } = aPanelWithTable()
  Object.assign(RootState.coach, { manufacturer: 'Brek', make: 'Drovanta', ver: 'V1' })
  loader.setFloorPlan([238, 0, 1])
  loader.setFloorPlan([250, 0, 1])
  expect(hvacSvc.hasHeatPump).toBe(true)
  expect(RootState.hasTankHeater).toBe(true)
  RootState.forceBrekHeatPump = true
  loader.setFloorPlan([238, 0, 0])
  expect(hvacSvc.hasHeatPump).toBe(true)
})

// The frame [1] tells no identity but still makes the loader set the images. The picture in
// aquaHot follows the burner's name and goes when that changes, while the one in heatPump follows
// heatPumpIcon and stays.
test('a furnace is shown as one, until the heater has another name', () => {
  const { loader, hvacSvc } = aPanelWithTable()
  const burner = { name: 'Furnace' }
  const front = { heatPumpIcon: 'Furnace' } as HvacZone
  Object.assign(hvacSvc, { Hvac: { aquahotBurner: burner, front }, climateZones: { front } })
  const picture = { button: 'img/vardane/FurnaceWhite.svg', indicator: 'img/vardane/FurnaceRed.svg' }
  loader.setFloorPlan([1])
  expect(front.images).toEqual({ heatPump: picture, aquaHot: { ...picture, updatedByAHName: true } })
  burner.name = 'Aqua-Hot'
  loader.setFloorPlan([1])
  expect(front.images).toEqual({ heatPump: picture, aquaHot: {} })
})

// The identity in configuration variables

const answers = (values: Record<number, number>) => Object.entries(values).map(([number, value]) => [+number, 1, value])

// Variable 188 is held back to the end, and its 255 does not count as an answer. The frame takes
// 189, 186, 187 and 188 in this order, then 255 for no letter, and 190 as the minor version.
test('five variables make an identity frame, whatever their order', () => {
  const { loader, RootState, platform } = aPanelWithTable()
  for (const answer of answers({ 190: 4, 186: 1, 100: 9, 187: 1, 189: 1 })) loader.processCustomCoachId(answer)
  loader.processCustomCoachId([188, 1, 255])
  expect(platform.storage.get('hasCustomID')).toBeNull()
  const setFloorPlan = vi.spyOn(loader, 'setFloorPlan')
  loader.processCustomCoachId([188, 1, 1])
  expect(setFloorPlan).toHaveBeenCalledWith([0x49, 0x44, 1, 1, 1, 1, 255, 4])
  expect(platform.storage.get('hasCustomID')).toBe('true')
  expect(RootState.selectedFloorPlan).toBe('52PA')
})

test('the fifth variable is the model year where floor plans have one', () => {
  const { loader, RootState } = aPanelWithTable()
  for (const answer of answers({ 186: 1, 187: 1, 188: 1, 189: 3, 190: 26 })) loader.processCustomCoachId(answer)
  expect(RootState.selectedFloorPlan).toBe('52 2026')
})

/** The configuration status of a "Controller App" whose DIP switches say `instance`. */
const aController = (instance: number) => ({
  DGN: 'FED8',
  SA: 0x90 + instance,
  data: [0x25, 0x01, 7, 0x20, 1, instance, 0, 0],
})

// Requests made before a controller is seen wait for one. Instance 3 does not count; instance 15
// does, and is addressed as 8F, which is 0x80 plus 15. The variables run from BA to BE, or 186 to
// 190. Ten frames and no more show that the second request started no round of its own.
test('the controller is asked for its identity as soon as it is seen under one of its instances', async () => {
  const { loader, dgnSvc, sent } = aPanelWithTable()
  dgnSvc.initializeDeviceList()
  loader.requestSecondaryCoachId()
  loader.requestSecondaryCoachId()
  dgnSvc.deviceList?.informationRequestCheck(aController(3))
  await vi.advanceTimersByTimeAsync(30_000)
  expect(sent).toEqual([])

  dgnSvc.deviceList?.informationRequestCheck(aController(15))
  await vi.advanceTimersByTimeAsync(30_000)
  expect(sent).toHaveLength(10)
  expect(sent[0]).toBe('19FED900 FF 8F BA 1F FF FF D3 FF')
  expect(sent[9]).toBe('19FED900 FF 8F BE 1E FF FF D3 FF')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(sent).toHaveLength(10)
})

// The one frame counted here, for variable 190 at address 98, stands for a whole round of asking:
// one within 30 seconds, a second within 70.
test('until there is a configuration, every controller is asked that a coach may have', async () => {
  const { loader, sent } = aPanelWithTable()
  loader.askCoachLater()
  await vi.advanceTimersByTimeAsync(30_000)
  const last = '19FED900 FF 98 BE 1F FF FF D3 FF'
  expect(sent.filter(frame => frame === last)).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(40_000)
  expect(sent.filter(frame => frame === last)).toHaveLength(2)
})

test('a configuration may switch that off', () => {
  const { loader, dgnSvc, sent } = aPanelWithTable()
  dgnSvc.initializeDeviceList()
  dgnSvc.deviceList?.informationRequestCheck(aController(22))
  loader.ignoreSecondaryCoachID = true
  loader.requestSecondaryCoachId()
  expect(sent).toEqual([])
})
