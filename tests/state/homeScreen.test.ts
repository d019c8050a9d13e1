/*
 * Equips a bare coach in different ways, has backendSvc lay out its home screen and checks which
 * widgets are shown and in what order. Equipment is mostly written straight into the services'
 * fields, and it has to be there before populateHomeScreen runs, except where a test is about late
 * arrivals. The result is read from contentAreaObj, which holds the present, checked and order
 * fields of the widgets. Later tests add a layout stored as customHome, which has to be merged
 * with what the coach really has, and the mode in which the owner rearranges widgets.
 */
import { expect, test, vi } from 'vitest'
import type { HomeWidget } from '../../app/state/backendSvc'
import { aPanel, type Panel } from '../panel'

const widgets: HomeWidget[] = [
  'seatingDiv',
  'shadeDiv',
  'locksDiv',
  'tvLiftDiv',
  'homeUtilDiv',
  'actionDiv',
  'hvacDiv',
  'tanksDiv',
  'powerDiv',
  'goPowerDiv',
  'solarChargerDiv',
]

/** A panel that can draw every widget, in a coach that needs none but the lights. */
function aBarePanel(stored?: Record<string, string>): Panel {
  const panel = aPanel({ stored })
  // With views emptied, a test starts without any pages and adds just the equipment it names.
  // drawnWidgets has to be filled by hand, since populateHome makes no widget that is missing from
  // it.
  panel.backendSvc.views = {}
  for (const widget of widgets) panel.backendSvc.drawnWidgets.add(widget)
  return panel
}

/** The widgets that are shown, from the top. */
function shownOn({ backendSvc: { contentAreaObj } }: Panel): string[] {
  // Absent widgets are dropped before sorting, so a widget without a usable order cannot upset the
  // comparison.
  const shown = ['lightingDiv' as const, ...widgets].filter(widget => contentAreaObj[widget].present)
  return shown.sort((a, b) => Number(contentAreaObj[a].order) - Number(contentAreaObj[b].order))
}

const addCircuits = ({ RootState }: Panel, ...refNames: string[]) => {
  for (const refName of refNames) RootState.circuits[refName] = { refName, name: refName }
}
/**
 * The makes start at index 1, behind an empty entry.
 */
const addChargers = ({ powerSvc }: Panel, ...makes: string[]) => powerSvc.initializeSolar({ chargers: ['', ...makes] })

// The expected widgets are those below the lights, which are there in every row. An empty list
// marks equipment that yields no widget: one jack button without its counterpart, a page for
// shades while shadeSvc has no shade, or locks that have a page of their own.
test.each<[why: string, equip: (panel: Panel) => void, widgets: HomeWidget[]]>([
  ['nothing else', () => {}, []],
  ['seats', ({ backendSvc }) => Object.assign(backendSvc.views, { seating: true }), ['seatingDiv']],
  ['a page for shades, but none', ({ backendSvc }) => Object.assign(backendSvc.views, { shades: true }), []],
  [
    'shades',
    ({ backendSvc, shadeSvc }) => {
      backendSvc.views.shades = true
      // An entry without any fields is enough to count as a shade.
      shadeSvc.shades.shadeMaster = {}
    },
    ['shadeDiv'],
  ],
  ['locks without a page', ({ RootState }) => Object.assign(RootState, { doorLocks: true }), ['locksDiv']],
  [
    'locks with a page',
    ({ RootState, backendSvc }) => {
      RootState.doorLocks = true
      backendSvc.views.doorLocks = true
    },
    [],
  ],
  ['a TV lift', ({ dgnSvc }) => Object.assign(dgnSvc.systems, { hasTvLift: true }), ['tvLiftDiv']],
  ['half of the jacks', panel => addCircuits(panel, 'jackLevelExtend'), []],
  ['jacks', panel => addCircuits(panel, 'jackLevelExtend', 'jackLevelRetract'), ['homeUtilDiv']],
  ['a nameless pair of shades', panel => addCircuits(panel, 'shadeUp', 'shadeDown'), []],
  ['a pair of shades', panel => addCircuits(panel, 'shadeUp', 'shadeDown', 'shadeControl'), ['homeUtilDiv']],
  ['a bed lift', panel => addCircuits(panel, 'bedLiftRaise', 'bedLiftLower'), ['homeUtilDiv']],
  [
    'a bed lift that is switched off',
    panel => {
      addCircuits(panel, 'bedLiftRaise', 'bedLiftLower')
      // The same two circuits gave homeUtilDiv in the row above; this entry alone takes it away.
      panel.dgnSvc.disableOptions.bedLift = { refName: 'bedLift', disable: false, state: false }
    },
    [],
  ],
  ['an audio system', ({ radioSvc }) => Object.assign(radioSvc, { audio: {} }), ['homeUtilDiv']],
  ['action modes', ({ backendSvc }) => Object.assign(backendSvc, { actionItems: [] }), ['actionDiv']],
  ['a climate', ({ backendSvc }) => Object.assign(backendSvc.views, { hvac: true }), ['hvacDiv']],
  ['a thermometer', ({ hvacSvc }) => Object.assign(hvacSvc, { homeTempOn: true }), ['hvacDiv']],
  ['tanks', ({ tankSvc }) => Object.assign(tankSvc, { tanksExist: true }), ['tanksDiv']],
  ['a house battery', ({ powerSvc }) => Object.assign(powerSvc.power, { dcPower: { house: {} } }), ['powerDiv']],
  ['a page for power', ({ backendSvc }) => Object.assign(backendSvc.views, { powerPage: true }), ['powerDiv']],
  ['a generator', ({ RootState }) => Object.assign(RootState, { forceGenerator: true }), ['powerDiv']],
  [
    'a generator that starts by itself',
    ({ powerSvc }) => Object.assign(powerSvc.power, { acPower: { ags: { agsExists: true } } }),
    ['powerDiv'],
  ],
  ['FSI chargers', panel => addChargers(panel, 'fsi'), ['powerDiv']],
  ['two makes of solar chargers', panel => addChargers(panel, 'goPower', 'jaboni'), ['goPowerDiv', 'solarChargerDiv']],
])('a coach with %s', (_, equip, expected) => {
  const panel = aBarePanel()
  equip(panel)
  panel.backendSvc.populateHomeScreen()
  expect(shownOn(panel)).toEqual(['lightingDiv', ...expected])
})

test('a widget is made once, below those that are there', () => {
  const panel = aBarePanel()
  const { backendSvc, dgnSvc } = panel
  Object.assign(backendSvc, { views: { hvac: true }, actionItems: [] })
  backendSvc.populateHomeScreen()
  // Changed between two runs to prove that the second leaves existing widgets alone: hvacDiv keeps
  // checked false and order 3, and the new seatingDiv and tvLiftDiv go below it.
  backendSvc.contentAreaObj.hvacDiv.checked = false
  backendSvc.views.seating = true
  dgnSvc.systems.hasTvLift = true
  backendSvc.populateHomeScreen()
  expect(shownOn(panel)).toEqual(['lightingDiv', 'actionDiv', 'hvacDiv', 'seatingDiv', 'tvLiftDiv'])
  expect(backendSvc.contentAreaObj).toMatchObject({
    divViews: 5,
    activeViews: 5,
    hvacDiv: { order: 3, checked: false },
  })
})

test('the climate may come a little later', () => {
  const panel = aBarePanel()
  panel.backendSvc.populateHomeScreen()
  panel.hvacSvc.homeTempOn = true
  // The thermometer is noticed 15 s after the first run: at 14,999 ms nothing has changed, and one
  // more millisecond brings hvacDiv without another call.
  vi.advanceTimersByTime(14_999)
  expect(shownOn(panel)).toEqual(['lightingDiv'])
  vi.advanceTimersByTime(1)
  expect(shownOn(panel)).toEqual(['lightingDiv', 'hvacDiv'])
})

test('a widget that cannot be drawn is not made', () => {
  const panel = aBarePanel()
  panel.backendSvc.drawnWidgets.delete('hvacDiv')
  // Even a direct request makes nothing once hvacDiv is out of drawnWidgets, and divViews stays at
  // 1, for the lights.
  panel.backendSvc.populateHome('hvacDiv')
  expect(panel.backendSvc.contentAreaObj).toMatchObject({ divViews: 1, hvacDiv: {} })
})

/** The owner has put the climate above the lights, and the action modes away. */
const customHome = JSON.stringify([
  5,
  5,
  { refName: 'lightingDiv', present: true, checked: true, order: 2 },
  {},
  { refName: 'shadeDiv', present: true, checked: true, order: 4 },
  { refName: 'actionDiv', present: false, checked: false, order: 3 },
  { refName: 'hvacDiv', present: true, checked: true, order: 1 },
])

test('the stored layout comes back, also for a widget that comes later', () => {
  const panel = aBarePanel({ customHome })
  Object.assign(panel.backendSvc, { actionItems: [], views: { seating: true } })
  panel.backendSvc.populateHomeScreen()
  // The layout does not stand in for equipment: it has shadeDiv as present, but the coach has no
  // shades. actionDiv stays away although there are action modes, because it is stored as not
  // present. seatingDiv is not in the layout and goes below the lights.
  expect(shownOn(panel)).toEqual(['lightingDiv', 'seatingDiv'])
  panel.backendSvc.populateHome('hvacDiv')
  // hvacDiv takes its stored order 1 and so lands above the lights, which have order 2.
  expect(shownOn(panel)).toEqual(['hvacDiv', 'lightingDiv', 'seatingDiv'])
})

test('no stored layout comes between an owner and a new one', () => {
  const panel = aBarePanel({ customHome })
  const { backendSvc } = panel
  backendSvc.views = { hvac: true, seating: true }
  // Set before the widgets are made, this keeps the stored layout from being applied, so the
  // climate comes last instead of first.
  backendSvc.customizeHome = true
  backendSvc.populateHomeScreen()
  expect(shownOn(panel)).toEqual(['lightingDiv', 'seatingDiv', 'hvacDiv'])
  // These edits are never saved, so leaving has to undo them: the stored order is back and
  // seatingDiv is checked again.
  Object.assign(backendSvc.contentAreaObj.seatingDiv, { checked: false, order: 9 })
  backendSvc.leaveCustomHome()
  expect(shownOn(panel)).toEqual(['hvacDiv', 'lightingDiv', 'seatingDiv'])
  expect(backendSvc).toMatchObject({ customizeHome: false, contentAreaObj: { seatingDiv: { checked: true } } })
})

test('an owner who customises nothing finds the widgets where they were', () => {
  const panel = aBarePanel()
  Object.assign(panel.tankSvc, { tanksExist: true })
  addChargers(panel, 'goPower')
  panel.backendSvc.populateHomeScreen()
  const before = shownOn(panel)
  panel.backendSvc.customizeHome = true
  // With nothing stored there is no layout to return to, and leaving must not reshuffle what is
  // there.
  panel.backendSvc.leaveCustomHome()
  expect(shownOn(panel)).toEqual(before)
})

test('a stored layout that cannot be read changes nothing', () => {
  // Broken JSON, JSON that is no list, and a list that starts with null and whose only entry has
  // just a name.
  for (const stored of ['{', '{}', '[null, 5, {"refName":"lightingDiv"}]']) {
    const panel = aBarePanel({ customHome: stored })
    panel.backendSvc.populateHomeScreen()
    expect(shownOn(panel)).toEqual(['lightingDiv'])
  }
})
