/*
 * Checks the order and choice of the home screen's widgets, when that screen counts as empty, and
 * which screen a panel opens on. The first table replays steps on HomeCtrl and compares the result
 * as one string. The other tests read the controllers and services after a save, or after a start
 * from stored values.
 */
import { expect, test } from 'vitest'
import { HomeDiv } from '../../app/core/HomeDiv'
import type { HomeWidget } from '../../app/state/backendSvc'
import { aCoach } from '../coach'
import { aPanel } from '../panel'

/** All but the climate are on the page. */
const names: HomeWidget[] = ['lightingDiv', 'homeUtilDiv', 'actionDiv', 'hvacDiv', 'tanksDiv', 'powerDiv']

/**
 * A method of HomeCtrl and the widget to call it with; the union admits just the methods that the
 * table steps through.
 */
type Step = ['toggleContentArea' | 'divUp' | 'divDown', HomeWidget]

test.each<[string, Step[], string]>([
  ['the first is left out', [['toggleContentArea', 'lightingDiv']], 'home action tanks power (lighting)'],
  [
    'it is taken back',
    [
      ['toggleContentArea', 'lightingDiv'],
      ['toggleContentArea', 'lightingDiv'],
    ],
    'home action tanks power lighting',
  ],
  ['one moves up', [['divUp', 'actionDiv']], 'lighting action home tanks power'],
  ['one moves down', [['divDown', 'actionDiv']], 'lighting home tanks action power'],
  ['the first cannot move up', [['divUp', 'lightingDiv']], 'lighting home action tanks power'],
  ['the last cannot move down', [['divDown', 'powerDiv']], 'lighting home action tanks power'],
  [
    'none moves past one that is left out, nor that one itself',
    [
      ['toggleContentArea', 'actionDiv'],
      ['divDown', 'powerDiv'],
      ['divUp', 'actionDiv'],
    ],
    'lighting home tanks power (action)',
  ],
])('on a home screen with five widgets %s', (_, steps, expected) => {
  const { HomeCtrl, backendSvc, navCtrl } = aPanel()
  const layout = backendSvc.contentAreaObj
  for (const [i, name] of names.entries()) layout[name] = new HomeDiv(i + 1, name)
  navCtrl.resetHomeDefault(layout)
  // homeWidgets() is asked again for each step, so that a step works on the order and choice the
  // one before it left. Without hvacDiv, five of the six names remain.
  const shown = () => HomeCtrl.homeWidgets().filter(({ refName }) => refName !== 'hvacDiv')
  for (const [step, name] of steps) HomeCtrl[step](name, shown())
  const found = shown().map(({ refName, checked }) => {
    // Both endings go, so homeUtilDiv becomes home and tanksDiv becomes tanks; brackets mark a
    // widget that is left out.
    const name = refName.replace(/(Util)?Div/, '')
    return checked ? name : `(${name})`
  })
  expect(found.join(' ')).toBe(expected)
})

test('a home screen is empty once a choice of nothing was saved', () => {
  const { HomeCtrl, backendSvc, navCtrl } = aPanel()
  HomeCtrl.toggleContentArea('lightingDiv')
  expect(HomeCtrl.emptyHomeScreen()).toBe(false)
  // The toggle alone does not make the screen count as empty; saving does.
  navCtrl.saveCustomHome(backendSvc.contentAreaObj)
  expect(HomeCtrl.emptyHomeScreen()).toBe(true)
})

test.each<[string | undefined, string | undefined, string]>([
  [undefined, 'rear', 'home'],
  ['__proto__', undefined, 'home'],
  ['fans', undefined, 'fans'],
  ['fans', 'rear', 'home'],
  ['lights', 'rear', 'lights'],
  ['shades', 'rear', 'shades'],
  ['hvac', 'rear', 'hvac'],
])('with the landing page %s and its zone %s the panel opens on %s', (customHomePage, customSubPage, screen) => {
  // Unset values are dropped, so that their keys are missing from the storage.
  const stored = Object.entries({ customHomePage, customSubPage }).filter(([, value]) => value) as [string, string][]
  const rooms = { 1: { refName: 'a', type: 'light', room: 'front' }, 2: { refName: 'b', type: 'light', room: 'rear' } }
  const { lightSvc, navSvc, shadeSvc } = aCoach(
    { circuits: { dcDim: { circuits: rooms } }, lightButtons: ['front', 'rear'] },
    { stored: Object.fromEntries(stored) },
  )
  expect(navSvc.currentScreen).toBe(screen)
  // Asking for the buttons must not undo the stored zone: rear stays on the lights screen,
  // elsewhere the first button, front, applies.
  lightSvc.getLightButtons()
  expect(lightSvc.currentLightZone).toBe(screen === 'lights' ? 'rear' : 'front')
  expect(shadeSvc.currentShadeZone).toBe(screen === 'shades' ? 'rear' : '')
})
