/*
 * Checks the footer, the layout of the home screen and a few smaller services of navCtrl. In
 * navCtrl, `navigationLock` says whether the footer is open and `navIsLocked` whether it is
 * pinned. Changes of screen reach navCtrl through RootState, and their second argument tells
 * whether they came from the footer itself. The pin and the chosen layout are kept in the
 * platform's storage, so a second panel on the same platform shows what a restart restores.
 */
import { expect, test, vi } from 'vitest'
import { HomeDiv } from '../../app/core/HomeDiv'
import { MemoryPlatform } from '../../platform/memory'
import { aPanel } from '../panel'

/** Which screen is on view, and whether the footer is open. */
const view = ({ navSvc, navCtrl }: ReturnType<typeof aPanel>) => [navSvc.currentScreen, navCtrl.navigationLock]

test('a footer icon closes the open footer unless it is pinned', () => {
  const panel = aPanel()
  panel.navCtrl.toggleFooter()
  panel.RootState.changeScreen('lights', 'footer')
  expect(view(panel)).toEqual(['lights', false])

  // With the footer already closed, an icon must not open it, although a change of screen from
  // elsewhere would.
  panel.RootState.changeScreen('hvac', 'footer')
  expect(view(panel)).toEqual(['hvac', false])

  panel.navCtrl.toggleFooter()
  panel.navCtrl.toggleNavLock('locked')
  panel.RootState.changeScreen('home', 'footer')
  panel.RootState.changeScreen('lights')
  expect(view(panel)).toEqual(['lights', true])
})

test('a screen that is opened from elsewhere opens the closed footer', () => {
  const panel = aPanel()
  panel.RootState.changeScreen('lights')
  expect(view(panel)).toEqual(['lights', true])
})

test('a pinned footer is open again after a restart, until its handle or the owner releases it', () => {
  const { platform, navCtrl } = aPanel()
  navCtrl.toggleFooter()
  navCtrl.toggleNavLock('locked')

  const next = aPanel({ platform })
  expect(next.navCtrl).toMatchObject({ navIsLocked: true, navigationLock: true })
  // Neither new screens nor a plain toggle releases the pin. Only the call with true, which stands
  // for the handle, does, and the release is stored as well.
  next.RootState.recalculateNav()
  next.navCtrl.toggleFooter()
  expect(next.navCtrl).toMatchObject({ navIsLocked: true, navigationLock: true })
  next.navCtrl.toggleFooter(true)
  expect(next.navCtrl).toMatchObject({ navIsLocked: false, navigationLock: false })
  expect(aPanel({ platform }).navCtrl.navigationLock).toBe(false)
})

// The offset depends on the number of icons and on the window: four icons sink by one pixel in the
// wide window and not at all in the narrow one. An open footer is at 0px whatever its size.
test.each([
  [1280, 800, 0, '-61px'],
  [1280, 800, 4, '-1px'],
  [1280, 800, 6, '-59px'],
  [1280, 800, 9, '-119px'],
  [375, 812, 4, '0px'],
  [375, 812, 6, '-122px'],
  [375, 812, 16, '-210px'],
])('in a window of %i by %i a closed footer with %i icons sinks to %s', (width, height, icons, offset) => {
  const platform = new MemoryPlatform()
  Object.assign(platform.page, { width, height })
  const { navCtrl } = aPanel({ platform })
  expect(navCtrl.footerOffset(icons)).toBe(offset)
  navCtrl.toggleFooter()
  expect(navCtrl.footerOffset(icons)).toBe('0px')
})

// While the owner arranges the home screen the footer has to stay, even if the screens are worked
// out again.
test('the footer closes when the coach gets other screens, but not while the home screen is customised', () => {
  const { RootState, backendSvc, navCtrl } = aPanel()
  navCtrl.toggleFooter()
  RootState.recalculateNav()
  expect(navCtrl.footerOffset(8)).toBe('-59px')
  backendSvc.customizeHome = true
  RootState.recalculateNav()
  expect(navCtrl.footerOffset(8)).toBe('0px')
})

test('the page takes no finger that is on its way while the footer opens or closes', () => {
  const { RootState, backendSvc, gestures, navCtrl } = aPanel()
  const settle = vi.spyOn(gestures, 'settle')
  navCtrl.toggleFooter()
  RootState.changeScreen('home', 'footer')
  navCtrl.saveCustomHome(backendSvc.contentAreaObj)
  RootState.recalculateNav()
  // Four calls open, close, open and close the footer in turn, since saving the home screen opens
  // it. The last recalculation finds it closed already, so nothing moves and nothing has to
  // settle.
  expect(settle).toHaveBeenCalledTimes(4)
  RootState.recalculateNav()
  expect(settle).toHaveBeenCalledTimes(4)
})

test('the chosen widgets are kept, counters and missing widgets included', () => {
  const { platform, navCtrl, backendSvc } = aPanel()
  const layout = backendSvc.contentAreaObj
  // Unchecked on purpose: saving has to turn this into `present: false`, both in the store and in
  // the layout itself.
  layout.hvacDiv = Object.assign(new HomeDiv(2, 'hvacDiv'), { checked: false })
  navCtrl.toggleNavLock('locked')
  navCtrl.saveCustomHome(layout)

  const stored = JSON.parse(platform.storage.get('customHome') ?? '')
  expect(stored).toHaveLength(Object.keys(layout).length)
  // The layout is stored as a bare list of its values in their order. The counters at the front
  // and the empty record of a missing widget have to be kept, or the rest would move to other
  // places when it is read back.
  expect(stored.slice(0, 4)).toEqual([1, 1, { refName: 'lightingDiv', present: true, checked: true, order: 1 }, {}])
  expect(stored).toContainEqual({ refName: 'hvacDiv', present: false, checked: false, order: 2 })
  expect(layout.hvacDiv.present).toBe(false)
  expect(navCtrl).toMatchObject({ navIsLocked: false, navigationLock: true })
})

test('the default layout shows every widget in the first order and stores nothing', () => {
  const { platform, navCtrl, backendSvc } = aPanel({ stored: { customHome: '[]' } })
  const layout = backendSvc.contentAreaObj
  layout.lightingDiv.order = 5
  layout.hvacDiv = { refName: 'hvacDiv', present: false, checked: false, order: 1 }
  navCtrl.resetHomeDefault(layout)
  // The order is numbered anew from the widgets that exist, so lighting goes back from 5 to 1 and
  // climate becomes 2, while the empty record stays empty and takes no number.
  expect(backendSvc.contentAreaObj).toMatchObject({
    lightingDiv: { order: 1, present: true, checked: true },
    seatingDiv: {},
    hvacDiv: { order: 2, present: true, checked: true },
  })
  expect(platform.storage.get('customHome')).toBe('[]')
})

test('help stays on from screen to screen, and that of the exterior ends on the confirmation page', () => {
  const { navCtrl, navSvc } = aPanel()
  navCtrl.toggleHelp()
  navSvc.changeScreen('exterior')
  expect(navSvc.showHelp).toBe(true)
  navCtrl.toggleHelp('exterior')
  expect(navSvc).toMatchObject({ showHelp: false, currentScreen: 'exteriorConfirm' })
})

// The first zone that is not hidden wins. If all are hidden, the first button is taken
// nevertheless, and without buttons there is no zone.
test.each([
  [undefined, {}, undefined],
  [['front', 'rear'], { front: { hidden: true }, rear: {} }, 'rear'],
  [['front', 'rear'], { front: { hidden: true }, rear: { hidden: true } }, 'front'],
])('of the climate zones %j with %j the first on view is %s', (hvacButtons, climateZones, zone) => {
  const { navCtrl, hvacSvc } = aPanel()
  Object.assign(hvacSvc, { hvacButtons, climateZones })
  expect(navCtrl.getFirstHvacZone()).toBe(zone)
})

// The answer is true when a text holds something other than letters and digits, such as a hyphen
// or a blank. An empty text and a number both give false.
test.each([
  ['AB12', false],
  ['AB-12', true],
  ['AB 12', true],
  ['', false],
  [12, false],
])('isAphaNumeric of %j is %j', (value, expected) => {
  expect(aPanel().navCtrl.isAphaNumeric(value)).toBe(expected)
})

test('the links learn what kind of phone this is', () => {
  const panel = aPanel()
  const setDevice = vi.spyOn(panel.SocketSvc, 'setDevice')
  panel.navCtrl.toggleFooter()
  // The description of the device is passed on when the platform reports that it is ready.
  panel.platform.raise('ready')
  expect(setDevice).toHaveBeenCalledWith(panel.platform.device)
})
