import { expect, test } from 'vitest'
import { openWorkbench } from './chromium'

test('a finger, a mouse and a keyboard each touch once', async () => {
  const { page, tap } = await openWorkbench()
  const steps = () => page.locator('output').textContent()
  await tap('Light')
  // Longer than the browser takes to report the finger as a mouse as well.
  await page.waitForTimeout(500)
  expect(await steps()).toBe('touchStart touchEnd')
  const light = page.getByText('Light', { exact: true })
  await light.click()
  await expect.poll(steps).toBe('touchStart touchEnd touchStart touchEnd')
  await light.focus()
  // A key that is held down repeats itself.
  for (let times = 0; times < 5; times++) await page.keyboard.down('Enter')
  await page.keyboard.up('Enter')
  await expect.poll(steps).toBe('touchStart touchEnd touchStart touchEnd touchStart touchEnd')
})

test('a keyboard holds a key until it is let go, or the focus leaves', async () => {
  const { page } = await openWorkbench()
  const steps = () => page.locator('output').textContent()
  await page.getByText('Slide', { exact: true }).focus()
  await page.keyboard.down(' ')
  await expect.poll(steps).toBe('touchStart holdEnd')
  await page.keyboard.up(' ')
  expect(await steps()).toBe('touchStart holdEnd')
})

test('a hold ends as soon as its button leaves the page, not when the finger does', async () => {
  const { page, press } = await openWorkbench()
  const steps = () => page.locator('output').textContent()
  await press('Slide', () => expect.poll(steps).toBe('touchStart holdEnd'))
  expect(await steps()).toBe('touchStart holdEnd')
})

test('a page that has just opened can be scrolled at once, but its keys wait', async () => {
  const { page } = await openWorkbench()
  const target = page.getByText('Light', { exact: true }).evaluate(key => {
    const { x, y, width, height } = key.getBoundingClientRect()
    document.body.classList.add('settling')
    const hit = document.elementFromPoint(x + width / 2, y + height / 2)
    document.body.classList.remove('settling')
    return hit?.className
  })
  expect(await target).toBe('contentArea')
})
