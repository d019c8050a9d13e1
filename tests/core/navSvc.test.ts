/*
 * Checks what a change of screen does to the services around it: which screen and climate zone
 * come up, whether a page is held, and which pending requests are withdrawn. Each test takes a
 * panel from aPanel, sets fields directly on its services, calls navSvc.changeScreen and reads the
 * outcome from the same objects. Order matters within a test, because a later switch starts from
 * the state that the earlier one left. The tables run one body over many cases, with the expected
 * outcome at the end of each row.
 */
import { expect, test, vi } from 'vitest'
import type { ScreenName } from '../../app/core/navSvc'
import type { Services } from '../../app/services'
import { aPanel } from '../panel'

/** A coach with climate zones, one of them a device of another maker. */
function aCoachWithClimate() {
  const coach = aPanel()
  // The zone starts as rear, so a result of front shows that the switch has set it and not merely
  // left it alone.
  Object.assign(coach.hvacSvc, {
    hvacButtons: ['front', 'rear', 'truma'],
    Hvac: { front: {}, rear: {}, truma: { type: 'externalDevice' } },
    currentHvacZone: 'rear',
  })
  return coach
}

// "bath" is not among hvacButtons, so the zone falls back to the first button, front. "truma" is
// among them, but its type externalDevice sends the request to another screen, and the climate
// zone still becomes front. "as const" keeps the screen names as literals, which changeScreen can
// accept as its type of screen.
test.each([
  ['a zone', 'hvac', 'rear', undefined, ['hvac', 'rear']],
  ['a zone that the coach does not have', 'hvac', 'bath', undefined, ['hvac', 'front']],
  ['no zone', 'hvac', undefined, undefined, ['hvac', 'front']],
  ['a device of another maker', 'hvac', 'truma', undefined, ['externalHvacDevice', 'front']],
  ['the fans', 'fans', 'Fans', undefined, ['fans', 'fans']],
  ['floor heat without a zone', 'floorHeat', undefined, undefined, ['floorHeat', 'front']],
] as const)('a request for %s in the climate', (_, screen, subPage, callLocation, [current, zone]) => {
  const { navSvc, hvacSvc } = aCoachWithClimate()
  navSvc.changeScreen(screen, subPage, callLocation)
  expect([navSvc.currentScreen, hvacSvc.currentHvacZone]).toEqual([current, zone])
})

test('a coach may ask that the climate opens on its first zone, except from within the climate', () => {
  const { navSvc, hvacSvc } = aCoachWithClimate()
  // The setting is a text that describes a place in the service, here the first of hvacButtons,
  // which is front. With a call location it wins over the requested rear; without one the
  // requested zone counts.
  hvacSvc.defaultHvacSubpage = 'hvacButtons[0]'
  navSvc.changeScreen('hvac', 'rear', 'navBar')
  expect(hvacSvc.currentHvacZone).toBe('front')
  navSvc.changeScreen('hvac', 'rear')
  expect(hvacSvc.currentHvacZone).toBe('rear')
})

test('without a configuration the climate keeps its zone', () => {
  const { navSvc, hvacSvc } = aPanel()
  // The screen changes all the same; only the requested zone, front, is ignored.
  hvacSvc.currentHvacZone = 'rear'
  navSvc.changeScreen('hvac', 'front')
  expect([navSvc.currentScreen, hvacSvc.currentHvacZone]).toEqual(['hvac', 'rear'])
})

test('the Ethernet page is not left while it holds edits', () => {
  const { navSvc, powerSvc } = aPanel()
  navSvc.changeScreen('ethernetSettings')
  navSvc.staleDataExists = true
  // A pending request, set to show that a refused switch leaves it alone. A switch that goes
  // through would clear it.
  powerSvc.genStartRequested = true
  navSvc.changeScreen('lights')
  navSvc.changeScreen('ethernetSettings')
  // The last refused target is the one that is held, so hvac has taken the place of lights by now.
  navSvc.changeScreen('hvac')
  expect(navSvc).toMatchObject({ currentScreen: 'ethernetSettings', heldPage: 'hvac', staleDataWarning: true })
  expect(powerSvc.genStartRequested).toBe(true)

  // With the edits gone the same request goes through, and heldPage returns to false.
  navSvc.staleDataExists = false
  navSvc.changeScreen('hvac')
  expect(navSvc).toMatchObject({ currentScreen: 'hvac', heldPage: false })
})

// The screen is requested twice and the frame is expected twice, so the bridge must be woken even
// when exteriorConfirm is already on view. For the type "none", or without a type, nothing may be
// sent.
test.each([
  ['midCity', ['18EFFC00 02 FF FF FF FF FF FF 02', '18EFFC00 02 FF FF FF FF FF FF 02']],
  ['none', []],
  [undefined, []],
])('before the exterior is operated a chassis bridge of type %s is woken every time', (type, frames) => {
  const { navSvc, powerSvc, sent } = aPanel()
  powerSvc.power = { dcPower: { chassis: { chassisBridge: { type } } } }
  navSvc.changeScreen('exteriorConfirm')
  navSvc.changeScreen('exteriorConfirm')
  expect(sent).toEqual(frames)
})

// With both slides and awnings the slides win. A coach with only lifts gets a screen of its own,
// and one with nothing to operate lands on home, where the page still reads slide.
test.each<[string, Record<string, boolean>, string, string]>([
  ['slides', { hasSlides: true, hasAwnings: true }, 'exterior', 'slide'],
  ['awnings only', { hasAwnings: true }, 'exterior', 'awning'],
  ['lifts only', { hasLifts: true }, 'lifts', 'slide'],
  ['other machines only', { hasMachine: true }, 'exterior', 'machine'],
  ['nothing to operate', {}, 'home', 'slide'],
])('a coach with %s opens its exterior where its machinery is', (_, { hasMachine = false, ...has }, screen, page) => {
  // hasMachine is taken out of the row because it lives on RootState, while the other flags belong
  // to exteriorSvc.
  const { navSvc, exteriorSvc, RootState } = aPanel()
  // The safety page starts as "confirm", so the false expected below proves that the switch has
  // reset it, also when it ends on home.
  Object.assign(exteriorSvc, has, { enhancedSlideSafetyPage: 'confirm' })
  RootState.hasMachine = hasMachine
  navSvc.changeScreen('exterior')
  expect(navSvc.currentScreen).toBe(screen)
  expect(exteriorSvc).toMatchObject({ exteriorPage: page, enhancedSlideSafetyPage: false })
})

// What counts is the screen that the switch starts from: from diagnostics the page goes back to
// home, even if the target is diagnostics again, while from lights it stays on test.
test.each([
  ['leaving the diagnostics', 'diagnostics', 'home', 'home'],
  ['staying there', 'diagnostics', 'diagnostics', 'home'],
  ['passing by elsewhere', 'lights', 'home', 'test'],
] as const)('%s on the test of the hydronic heater', (_, from, to, page) => {
  const { navSvc, RootState } = aPanel()
  navSvc.changeScreen(from)
  // Set after the first switch, so that only the second one can change it.
  RootState.currentAqhPage = 'test'
  navSvc.changeScreen(to)
  expect(RootState.currentAqhPage).toBe(page)
})

test('every switch withdraws what waits for an answer, also one to the screen on view', () => {
  const { navSvc, powerSvc, sideBarCtrl } = aPanel()
  // The spy still runs the real cancelAgs and only counts its calls.
  const cancelAgs = vi.spyOn(sideBarCtrl, 'cancelAgs')
  Object.assign(powerSvc, { genStartRequested: true, remoteConfirm: true })
  navSvc.changeScreen('home')
  expect(powerSvc).toMatchObject({ genStartRequested: false, remoteConfirm: false })
  expect(cancelAgs).toHaveBeenCalledOnce()
})

test('a question about the floor plan that was left without an answer is not asked again', () => {
  const { manualFloorplanSelectionCtrl: wizard, navSvc } = aPanel()
  // Opening the warning must keep "reset", as the question is just being asked; leaving it turns
  // the value into "enter".
  wizard.warning = 'reset'
  navSvc.changeScreen('manualFloorplanSelectionWarning')
  expect(wizard.warning).toBe('reset')
  navSvc.changeScreen('home')
  expect(wizard.warning).toBe('enter')
})

// The third column is a function because the values exist only after the switch. It picks what to
// compare, which may be a pair of fields.
test.each<[ScreenName, string | undefined, (services: Services) => unknown, unknown]>([
  ['lights', undefined, ({ lightSvc }) => lightSvc.currentLightZone, 'galley'],
  ['shades', undefined, ({ shadeSvc }) => shadeSvc.currentShadeZone, 'cab'],
  ['seating', 'temp', ({ seatingSvc }) => seatingSvc.currentPage, 'temp'],
  ['vdAVZone', undefined, ({ RootState }) => [RootState.showAVzones, RootState.showAVremote], [true, false]],
  ['wifiSettings', undefined, ({ navSvc }) => navSvc.onSettings, true],
  ['canTrace', undefined, ({ navSvc }) => navSvc.onSettings, false],
])('%s opens with what belongs to it', (screen, subPage, shown, expected) => {
  const coach = aPanel()
  // lightButtons is empty, so galley can only come from the active buttons.
  Object.assign(coach.lightSvc, { lightButtons: [], activeLightButtons: [{ name: 'galley' }, { name: 'bath' }] })
  coach.shadeSvc.shadeButtons = ['cab', 'salon']
  coach.RootState.showAVremote = true
  // Both rows about onSettings thus start from the settings: wifiSettings must read true, and
  // canTrace must read false.
  coach.navSvc.changeScreen('settings')
  coach.navSvc.changeScreen(screen, subPage)
  expect(shown(coach)).toEqual(expected)
})
