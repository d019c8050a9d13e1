/*
 * Checks the frame around the screens: navigation, themes, the style of a configuration and the
 * wheel for choosing values. The first test opens the panel itself without a simulator, which is
 * why it finds things not connected. The others use the workbench, whose output element shows the
 * result of an action.
 */
import { expect, test } from 'vitest'
import { openPanel, openWorkbench } from './chromium'

test('the panel starts, with a red dot for what is not connected, and a touch switches the screen', async () => {
  const { page, tap } = await openPanel({ width: 1280, height: 800 })
  await page.locator('.banner .dot.warning').first().waitFor()
  const current = page.locator('[aria-current=page]')
  expect(await current.textContent()).toBe('Home')
  await tap(page.locator('.navIcons').getByText('Climate'))
  // The mark of the current page moves with the touch, and the status text for screen readers has
  // to follow it.
  await expect.poll(() => current.textContent()).toBe('Climate')
  // What a screen reader says.
  await expect.poll(() => page.locator('body > [role=status]').textContent()).toBe('Climate Control')
  // The last of its screens. A wide panel has them all in view, without a touch on the footer.
  await tap(page.locator('.navIcons').getByText('Settings'))
  await expect.poll(() => current.textContent()).toBe('Settings')
})

test('a theme recolours the panel, also when it is chosen again', async () => {
  const { page, tap } = await openWorkbench()
  const footerColor = () => page.locator('#footerNav').evaluate(footer => getComputedStyle(footer).backgroundColor)
  // The colour of the start is remembered, so that going back to Classic can be compared without
  // naming its value.
  const before = await footerColor()
  await tap('Themes')
  const forest = 'rgb(28, 41, 33)'
  await tap('Forest')
  await expect.poll(footerColor).toBe(forest)
  await tap('Classic')
  await expect.poll(footerColor).toBe(before)
  await tap('Forest')
  await expect.poll(footerColor).toBe(forest)
})

test('the style of a configuration sets colours, and can do nothing else', async () => {
  const { page, tap } = await openWorkbench()
  const requests: string[] = []
  page.on('request', request => {
    // The panel itself asks its servers from time to time.
    if (request.resourceType() !== 'fetch') requests.push(request.url())
  })
  await tap('Hostile Style')
  const output = page.locator('output')
  // Waits until the style has taken effect. Only then do the checks below mean anything: the body
  // is still displayed, and the style has loaded nothing from outside.
  await expect.poll(() => output.evaluate(element => getComputedStyle(element).color)).toBe('rgb(1, 2, 3)')
  expect(await page.locator('body').evaluate(body => getComputedStyle(body).display)).not.toBe('none')
  expect(requests).toEqual([])
})

test('a wheel turns and gives its value', async () => {
  const { page, tap, swipe } = await openWorkbench()
  await tap('Picker')
  const chosen = page.locator('.wheel [aria-current=true]')
  await expect.poll(() => chosen.allTextContents()).toEqual(['10', '00', 'pm'])
  // Pulling the first wheel down by 150 pixels brings back earlier hours, from 10 to 8, and leaves
  // the other two wheels alone.
  await swipe(page.locator('.wheel').first(), 0, 150)
  await expect.poll(() => chosen.allTextContents()).toEqual(['8', '00', 'pm'])
  await tap('Set')
  await expect.poll(() => page.locator('output').textContent()).toBe('8 00 pm')
})
