/*
 * Checks how a user finds the way through the panel: footer icons, help topics, and the layout of
 * banner and footer at several sizes. Some tests only open a panel, while others pair it with a
 * simulated coach whose equipment decides which screens exist. Layout is judged by measuring
 * elements inside the page, not by comparing pictures.
 */
import { expect, test } from 'vitest'
import config from '../../app/json/config.json'
import { openPairedCoach, openPanel } from './chromium'

test('the footer leads from screen to screen, and help to the help of each', async () => {
  const { page, tap, swipe } = await openPanel({ width: 390, height: 844 })
  const [handle, settings] = [page.locator('#footerNav .pullTab'), page.locator('.navIcons').getByText('Settings')]
  await swipe(page.locator('.banner .pullTab'), 0, -100)
  await page.locator('.banner.closed').waitFor()

  await tap(handle)
  await tap(settings)
  // The icons go out of sight after a choice. Waiting for that makes the next tap on the handle
  // open them again, so that the mark on the current screen can be read.
  await settings.waitFor({ state: 'hidden' })
  await tap(handle)
  expect(await settings.getAttribute('aria-current')).toBe('page')

  await tap(page.locator('#footerNav button').first())
  await tap('Diagnostic Tools')
  await page.getByText('Help Topics').waitFor({ state: 'hidden' })
})

test('help is offered where there is some, and leads to machinery by its warning', async () => {
  const { page, tap } = await openPairedCoach({ customHomePage: 'tankDumps' }, { coach: 'everything' })
  const [handle, help] = [page.locator('#footerNav .pullTab'), page.locator('#footerNav').getByLabel('Help')]
  await page.getByRole('heading', { name: 'Tank Dumps' }).waitFor()
  await tap(handle)
  await help.waitFor({ state: 'hidden' })
  await tap(page.locator('.navIcons').getByText('Settings'))
  await tap(handle)
  await tap(help)
  const overlay = page.getByRole('dialog')
  // The list of topics has nothing to go back to. Back exists only once a topic is open, and is
  // used below to get from one topic to the next.
  expect(await overlay.getByLabel('Back').count()).toBe(0)
  await tap(overlay.getByText('Leveling'))
  await page.locator('main').getByText('CAUTION!').waitFor()
  await tap(overlay.getByLabel('Back'))
  await tap(overlay.getByText('Coach Controls'))
  await page.locator('main').getByText('CAUTION!').waitFor()
})

test('the first icons stay in view, however many screens share one of them', async () => {
  const { page, tap, simulator } = await openPairedCoach()
  const views = { home: true, lights: true, powerPage: true, acSettings: true, dcSettings: true }
  const coach = { ...config, version: 'V1-010227', views }
  // The configuration is kept by the module and read by the panel when it loads, hence the reload.
  simulator.module.files.keepConfiguration(coach)
  await page.reload()
  const icons = page.locator('.navIcons')
  // Five views are switched on, but the pattern allows just four lines: Home, Lights, Power and
  // one more word. Its anchors make a fifth line fail, so the two power views must share an icon.
  await expect.poll(() => icons.innerText()).toMatch(/^Home\nLights\nPower\n\w+$/)
  await tap(icons.getByText('Lights'))
  // The locator must match a single element to give its text, so two icons marked as current would
  // fail here too.
  await expect.poll(() => page.locator('[aria-current=page]').textContent()).toBe('Lights')
})

test('a wall panel has every screen of a large coach in view', async () => {
  const { page } = await openPairedCoach({}, { coach: 'everything' })
  await page.setViewportSize({ width: 1280, height: 800 })
  const icons = page.locator('.navIcons > button')
  // evaluateAll below does not wait for anything. Without this poll it could measure a half-built
  // footer, whose few icons would easily stand in one row.
  await expect.poll(() => icons.count()).toBe(15)
  const tops = await icons.evaluateAll(icons => icons.map(icon => icon.getBoundingClientRect().top))
  // Icons in one row share the same top edge, so a second value in the set means that the row has
  // wrapped.
  expect(new Set(tops).size).toBe(1)
})

test.each([320, 390, 768, 1280])('the frame fits a screen %i pixels wide', async width => {
  const { page, tap, screenshot } = await openPanel({ width, height: 800 })
  await screenshot(`frame-${width}`)
  await tap(page.locator('.banner .pullTab'))
  await tap(page.locator('#footerNav .pullTab'))
  // Collects the parts whose content is wider than their box or which reach past the right edge.
  // Both widths are rounded to whole pixels, so a difference of 1 is let pass: 101 in 100 is fine,
  // 102 is not. The markup is handed back so that a failure shows which part it was.
  const overflowing = await page
    .locator(':is(.banner, #footerNav) :is(button, span)')
    .evaluateAll(parts =>
      parts
        .filter(part => part.scrollWidth > part.clientWidth + 1 || part.getBoundingClientRect().right > innerWidth)
        .map(part => part.outerHTML),
    )
  expect(overflowing).toEqual([])
})
