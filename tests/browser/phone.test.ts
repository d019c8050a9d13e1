/*
 * Checks what matters on a real phone: keys clear of camera and system bars, icons fetched once,
 * no animation left running, and requests limited to the permitted servers. The browser is made to
 * report insets through its debugging protocol, and the measuring runs inside the page.
 */
import { expect, test } from 'vitest'
import { openPairedCoach, openPanel } from './chromium'

test.each([
  { width: 390, height: 844, insets: { top: 59, right: 0, bottom: 34, left: 0 } },
  { width: 844, height: 390, insets: { top: 0, right: 59, bottom: 21, left: 59 } },
])('nothing to touch lies under the camera and the bars of a phone $width pixels wide', async phone => {
  const { page } = await openPairedCoach({ customHomePage: 'lights', navIsLocked: 'true' })
  await page.setViewportSize(phone)
  const device = await page.context().newCDPSession(page)
  await device.send('Emulation.setSafeAreaInsetsOverride', { insets: phone.insets })

  const parts = page.locator(':is(.banner, #footerNav) button, .contentBox > header')
  const isFree = () =>
    parts.evaluateAll(
      (parts, { top, right, bottom, left }) =>
        parts
          .map(part => part.getBoundingClientRect())
          .filter(({ width }) => width > 0)
          .every(
            box =>
              box.top >= top &&
              box.right <= innerWidth - right &&
              box.bottom <= innerHeight - bottom &&
              box.left >= left,
          ),
      phone.insets,
    )
  await expect.poll(isFree).toBe(true)
})

test('an icon is loaded once, and nothing blinks that is not seen', async () => {
  const { page, tap } = await openPairedCoach({ navIsLocked: 'true' }, { coach: 'machinery' })
  const icons: string[] = []
  page.on('request', request => {
    if (request.url().endsWith('.svg')) icons.push(request.url())
  })
  // The second round visits the same pages again, so an icon that is not kept would be requested
  // twice.
  for (let time = 1; time <= 2; time++) {
    await tap(page.locator('.navIcons').getByText('Lights'))
    await tap(page.locator('.navIcons').getByText('Exterior'))
    await tap('Confirm')
    await page.getByRole('button', { name: 'Extend Sofa Slide' }).waitFor()
  }
  // The set drops repeated addresses, so the lists are equal only if there were none.
  expect(icons).toEqual([...new Set(icons)])
  // Animations that were under way may still end, hence the poll.
  await expect.poll(() => page.evaluate(() => document.getAnimations().length)).toBe(0)
})

test('the page talks to the servers of its build and to no others', async () => {
  const { page } = await openPanel({ width: 390, height: 844 })
  // A page of its own, as the panel counts as faulty when anything is refused.
  const tab = await page.context().browser()?.newPage()
  await tab?.goto(page.url())
  const refused = await tab?.evaluate(
    () =>
      new Promise(resolve => {
        document.addEventListener('securitypolicyviolation', ({ blockedURI }) => resolve(blockedURI))
        fetch('https://files.halvorn.example/').catch(() => fetch('https://elsewhere.example/').catch(() => {}))
      }),
  )
  expect(refused).toBe('https://elsewhere.example/')
})
