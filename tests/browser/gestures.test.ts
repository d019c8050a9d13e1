/*
 * Drives a workbench page in a real browser with fingers, mouse and keyboard, and checks what each
 * gesture amounts to. In most tests the page writes each step of a gesture as a word into its
 * `output` element. They compare the whole text, so a step too many fails just as a missing one
 * does. Text that is still to come is polled for, while a step that must not come is checked with
 * a plain read after the moment at which it would have appeared.
 */
import { expect, test } from 'vitest'
import { openPairedCoach, openWorkbench } from './chromium'

test('a finger, a mouse and a keyboard each touch once', async () => {
  const { page, tap } = await openWorkbench()
  const steps = () => page.locator('output').textContent()
  await tap('Light')
  // Longer than the browser takes to report the finger as a mouse as well.
  await page.waitForTimeout(500)
  // Read once after the wait: a poll would pass at the first match and miss a second pair that the
  // late mouse events add.
  expect(await steps()).toBe('touchStart touchEnd')
  const light = page.getByText('Light', { exact: true })
  await light.click()
  await expect.poll(steps).toBe('touchStart touchEnd touchStart touchEnd')
  // Five downs and one up must add a single pair, so the text ends with three pairs: finger, mouse
  // and keyboard.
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
  // The key is still down here, so it is not the release that brings `holdEnd`.
  await expect.poll(steps).toBe('touchStart holdEnd')
  await page.keyboard.up(' ')
  // The late release must not add a second end.
  expect(await steps()).toBe('touchStart holdEnd')
})

test('a hold ends as soon as its button leaves the page, not when the finger does', async () => {
  const { page, press } = await openWorkbench()
  const steps = () => page.locator('output').textContent()
  // The callback runs while the finger is still down, so the end of the hold is seen before the
  // finger lifts. The read that follows shows that lifting it adds nothing.
  await press('Slide', () => expect.poll(steps).toBe('touchStart holdEnd'))
  expect(await steps()).toBe('touchStart holdEnd')
})

test('a page that has just changed can be scrolled at once, but of its keys only a stop acts', async () => {
  const { page, tap } = await openWorkbench()
  await page.setViewportSize({ width: 390, height: 320 })
  const dialog = await page.evaluateHandle(() => document.createElement('dialog'))
  // One that comes and goes keeps the page from settling.
  const changing = await dialog.evaluate(dialog =>
    window.setInterval(() => (dialog.isConnected ? dialog.remove() : document.body.append(dialog)), 100),
  )
  await page.locator('dialog').waitFor({ state: 'attached' })
  const key = page.getByText('Light', { exact: true })
  // A trial run scrolls the key into view and waits until it can be tapped, but does not tap. The
  // coordinates that are read next are only valid after that.
  await key.tap({ trial: true })
  const { x, y, width, height } = await key.evaluate(key => key.getBoundingClientRect())
  const middle = { x: x + width / 2, y: y + height / 2 }
  // Playwright's touchscreen can only tap, so the drag is sent as raw touch events. A `touchEnd`
  // carries no points, which is what the empty rest parameter gives.
  const device = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    device.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', middle)
  await touch('touchEnd')
  // The second touch starts on the same key but turns into a scroll. Neither it nor the plain tap
  // before it may leave a step.
  await touch('touchStart', middle)
  for (let moved = 10; moved <= 100; moved += 10) await touch('touchMove', { ...middle, y: middle.y - moved })
  await touch('touchEnd')
  // The finger travels 100 pixels and only 20 are asked for, because a browser uses up part of the
  // way before it starts to scroll.
  await expect.poll(() => page.locator('.contentArea').evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(20)
  const steps = () => page.locator('output').textContent()
  expect(await steps()).toBe('')
  const stop = page.getByText('Stop', { exact: true })
  await stop.tap()
  await expect.poll(steps).toBe('press pressRelease')
  await stop.click()
  await expect.poll(steps).toBe('press pressRelease press pressRelease')
  await page.evaluate(clearInterval, changing)
  // The interval has to be cleared first, or it could put the dialog back. Removing a dialog that
  // is already out does nothing.
  await dialog.evaluate(dialog => dialog.remove())
  await tap(key)
  await expect.poll(steps).toBe('press pressRelease press pressRelease touchStart touchEnd')
})

test('a finger that stops a gliding page touches nothing there', async () => {
  const { page, swipe } = await openWorkbench()
  const key = page.getByText('Light', { exact: true })
  // Wherever the page stops, the finger is on this key.
  await key.evaluate(({ style }) => Object.assign(style, { gridColumn: '1 / -1', height: '20000px' }))
  // The handle refers to the live object in the page, so each later read gets the latest `wait`:
  // the milliseconds from the last scroll event to the touch. The listeners capture, because the
  // scroll event of an element does not bubble.
  const finger = await page.evaluateHandle(() => {
    const finger = { wait: 0 }
    let scrolledAt = 0
    addEventListener('scroll', ({ timeStamp }) => (scrolledAt = timeStamp), true)
    addEventListener('touchstart', ({ timeStamp }) => (finger.wait = timeStamp - scrolledAt), true)
    return finger
  })
  const steps = () => page.locator('output').textContent()
  let before: string | null
  // Where the machine is busy, the page may be at rest again before the finger comes.
  do {
    // Read anew in each round, because a tap on a page that was already at rest is a real touch
    // and leaves its own steps.
    before = await steps()
    await swipe('Themes', 0, -300)
    await page.touchscreen.tap(195, 500)
  } while (await finger.evaluate(({ wait }) => wait > 45))
  await page.locator('body:not(.settling)').waitFor()
  await page.touchscreen.tap(195, 500)
  // Only the second tap adds a pair. If `before` is empty, the text starts with a space, which
  // `trim` takes off.
  await expect.poll(steps).toBe(`${before} touchStart touchEnd`.trim())
})

test('a thumb that drifts on its key while it rests there is still a touch', async () => {
  const { page, press } = await openPairedCoach({ customHomePage: 'colorSelection' })
  await press('Back', async move => {
    await page.waitForTimeout(400)
    // The thumb rests for 400 ms and then drifts sideways in steps of 2 up to 20 pixels. "Back"
    // must still act when it lifts.
    for (let moved = 2; moved <= 20; moved += 2) await move(moved, 0)
  })
  await page.locator('main').getByRole('heading', { name: 'Custom Settings' }).waitFor()
})
