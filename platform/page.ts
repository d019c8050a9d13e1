/*
 * Gives the panel its hold on the page and the bars and keyboard around it. Calls go straight to
 * the browser or a plugin; the sheets of style are kept in restyle.ts.
 */
import { Capacitor, SystemBars, SystemBarsStyle, SystemBarType } from '@capacitor/core'
import { Keyboard } from '@capacitor/keyboard'
import { TextZoom } from '@capacitor/text-zoom'
import type { Page } from './Platform'
import { endStyles, restyle } from './restyle'

export const page: Page = {
  // Getters, so that a turned phone or resized window gives its present size.
  get width() {
    return innerWidth
  },
  get height() {
    return innerHeight
  },
  nextFrame: draw => void requestAnimationFrame(draw),
  restart: () => location.reload(),

  fixTextSize: () => TextZoom.set({ value: 1 }),
  quietKeyboard() {
    if (Capacitor.getPlatform() !== 'ios') return
    Keyboard.setAccessoryBarVisible({ isVisible: false })
    Keyboard.setScroll({ isDisabled: true })
  },
  hideKeyboard() {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  },
  showStatusBar() {
    if (Capacitor.isNativePlatform()) SystemBars.show({ bar: SystemBarType.StatusBar })
  },
  async fullScreen() {
    await SystemBars.hide({ bar: SystemBarType.StatusBar })
    await SystemBars.show({ bar: SystemBarType.NavigationBar })
    await SystemBars.setStyle({ bar: SystemBarType.NavigationBar, style: SystemBarsStyle.Dark })
  },

  ignoreClicks() {
    for (const event of ['click', 'contextmenu']) {
      // Capturing at the document comes before the handlers of the elements. These still run, but
      // links and context menus do nothing by themselves.
      document.addEventListener(event, event => event.preventDefault(), { capture: true })
    }
  },
  restyle,
  endStyles,
  handleUncaughtErrors(handler) {
    // A browser passes either a message or an event, of which only the type is told. Returning
    // true keeps the error out of the console.
    window.onerror = (event, url = '', line = 0, column = 0, error) =>
      handler(typeof event === 'string' ? event : event.type, url, line, column, error)
    window.onunhandledrejection = event => {
      // A rejection has no place in a file, hence the zeros. Its default is the report in the
      // console.
      if (handler(String(event.reason), '', 0, 0, event.reason)) event.preventDefault()
    }
  },
}
