/*
 * Checks which colours the panel shows: the theme the owner has stored comes first, then the style
 * of the configuration, then the default style. The themes are loaded from themes.json after the
 * panel has been built, so a style that arrives earlier has to wait for them. What is shown can be
 * read from platform.styles, where each entry is a list of rules, and the colour of its first rule
 * tells which style it was.
 */
import { expect, test, vi } from 'vitest'
import { usableDocument } from '../../app/config/document'
import type { Style } from '../../app/core/colorSvc'
import { aCoach, aDocument, type ConfigPart } from '../coach'
import { aPanel } from '../panel'

const rule = (color: string) => ({ name: 'body', color })
const theme = (name: string, color: string) => ({ name, state: false, body: rule(color) })
const files = {
  'themes.json': {
    forestColors: theme('Forest', 'green'),
    nightColors: theme('Night', 'black'),
    classicColors: theme('Classic', 'blue'),
  },
}

/**
 * Gives back a panel whose themes have just been loaded. The default style is set first, and the
 * themes are still undefined until the clock has been given a turn.
 */
async function aColourfulPanel(selectedTheme?: string) {
  const panel = aPanel({ files, stored: selectedTheme ? { selectedTheme } : {} })
  panel.colorSvc.defaultStyle = 'classicColors'
  expect(panel.colorSvc.themes).toBeUndefined()
  await vi.advanceTimersByTimeAsync(0)
  return Object.assign(panel, { colors: () => panel.platform.styles.map(([{ color }]) => color) })
}

// The last row uses a name that every plain object inherits: a bare lookup of "constructor" among
// the themes would find a function and take it for a theme.
test.each<[string, string | undefined, Style | undefined, string[]]>([
  ['a theme of the configuration', undefined, 'nightColors', ['black']],
  ['rules of the configuration', undefined, { pages: rule('red') }, ['red']],
  ["the owner's choice before the configuration's", 'forestColors', 'nightColors', ['green']],
  ['the default style when there is none', undefined, undefined, ['blue']],
  ['nothing for an unknown theme', undefined, 'constructor', []],
])('shows %s', async (_, chosen, style, expected) => {
  const { colorSvc, colors } = await aColourfulPanel(chosen)
  colorSvc.processCSS(style)
  expect(colors()).toEqual(expected)
})

// The unknown theme falls through to the configuration's style on both calls, while the warning
// comes with the first one only.
test('a stored theme that no longer exists counts as none, with one line in the log', async () => {
  const log = vi.spyOn(console, 'warn').mockReturnValue()
  const { colorSvc, colors } = await aColourfulPanel('summerColors')
  colorSvc.processCSS('nightColors')
  colorSvc.processCSS('nightColors')
  expect(colors()).toEqual(['black', 'black'])
  expect(log).toHaveBeenCalledOnce()
})

test('the default style is shown once, until a configuration brings another', async () => {
  const { colorSvc, colors } = await aColourfulPanel()
  // With neither a chosen theme nor a style from a configuration, a repeated call adds no second
  // entry.
  colorSvc.processCSS()
  colorSvc.processCSS()
  expect(colors()).toEqual(['blue'])
})

test('the colours of a coach end with it, and the choice of the owner stays', async () => {
  const panel = aCoach({ style: { pages: rule('red') } }, { files })
  await vi.advanceTimersByTimeAsync(1000)
  const { colorSvc, configLoaderSvc, platform } = panel
  // Loads another configuration into the running panel and tells which colours are left
  // afterwards. The earlier ones must be gone: red gives way to gold, and a configuration without
  // a style brings back the default blue.
  const colorsOf = (document: ConfigPart) => {
    configLoaderSvc.populateData({ data: usableDocument(aDocument(document)) })
    return platform.styles.map(([{ color }]) => color)
  }
  expect(colorsOf({ style: { keys: rule('gold') } })).toEqual(['gold'])
  expect(colorsOf({})).toEqual(['blue'])
  colorSvc.selectNewColor('forestColors')
  expect(colorsOf({ style: 'nightColors' })).toEqual(['green'])
})

test('until the themes are there only the latest style waits', async () => {
  const { colorSvc, platform } = aPanel({ files })
  colorSvc.processCSS('forestColors')
  colorSvc.processCSS('nightColors')
  await vi.advanceTimersByTimeAsync(1000)
  // The style asked for first was overtaken while it waited, so it is never shown, not even for a
  // moment.
  expect(platform.styles).toEqual([[rule('black')]])
})

test('without a theme file nothing waits', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const { colorSvc } = aPanel()
  colorSvc.processCSS('forestColors')
  await vi.advanceTimersByTimeAsync(1000)
  // Waiting for themes that will not come must not leave a timer running for good.
  expect(vi.getTimerCount()).toBe(0)
  expect(log).toHaveBeenCalledExactlyOnceWith('Download Error.')
})

test('the owner picks a theme, and resets it', async () => {
  const { colorSvc, platform, colors } = await aColourfulPanel('nightColors')
  expect(colorSvc.themes).toMatchObject({ forestColors: { state: false }, nightColors: { state: true } })
  colorSvc.selectNewColor('forestColors')
  expect(colorSvc.themes).toMatchObject({ forestColors: { state: true }, nightColors: { state: false } })

  // The platform asks the owner before a reset. After a no, green stays on view and the panel does
  // not restart; after a yes, the stored choice goes and the panel starts anew.
  platform.answer = false
  await colorSvc.reset()
  expect(colors()).toEqual(['green', 'green'])
  expect(platform.restarts).toBe(0)

  platform.answer = true
  await colorSvc.reset()
  expect(platform.storage.get('selectedTheme')).toBeNull()
  expect(platform.restarts).toBe(1)
})
