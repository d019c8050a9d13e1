/*
 * Checks how dialogs of the panel deal with focus, with touches and with what appears beneath
 * them, and that keys can be told apart by name. The paired coach serves for real screens; the
 * workbench serves where the page has to record the touch events it got.
 */
import { expect, test } from 'vitest'
import { openPairedCoach, openWorkbench } from './chromium'

test('a question begins with "NO" and holds the focus until it is answered, also on a phone on its side', async () => {
  const { page, tap } = await openPairedCoach({ customHomePage: 'advSettings' })
  await page.setViewportSize({ width: 844, height: 390 })
  const focused = () => page.evaluate(() => document.activeElement?.textContent)
  const behind = page.getByText('Update Firmware')
  // A touch alone gives it no focus.
  await behind.focus()
  await tap(behind)
  const question = page.getByRole('dialog', { name: 'WARNING!' })
  await question.waitFor()
  for (const answer of ['NO', 'YES']) {
    const box = await question.getByText(answer, { exact: true }).boundingBox()
    // The lower edge of both answers has to lie within the 390 pixels of the screen. An answer
    // without a box gives null, which fails as well.
    expect(box && box.y + box.height).toBeLessThanOrEqual(390)
  }

  // Tries to pull the focus out of the open question, which must take it back to "NO". Enter then
  // gives that answer, and the focus returns to the key that had asked.
  await behind.focus()
  await expect.poll(focused).toBe('NO')
  await page.keyboard.press('Escape')
  await expect.poll(focused).toBe('NO')
  await page.keyboard.press('Enter')
  await question.waitFor({ state: 'detached' })
  await expect.poll(focused).toBe('Update Firmware')
})

test('what comes up below a dialog waits until that is closed', async () => {
  const { page, tap, simulator } = await openPairedCoach()
  await tap(page.getByLabel('Connections'))
  await tap(page.locator('.banner').getByLabel('Help'))
  simulator.module.setReach(false)
  await page.getByText('Attempting to connect locally').waitFor()
  await tap('CLOSE')
  await tap('UNPAIR')
  await tap('NO')
})

test('a finger that a dialog has come over still ends what it has begun', async () => {
  const { page, press } = await openWorkbench()
  const steps = () => page.locator('output').textContent()
  // The dialog opens while the finger is still down, so the lift happens with the dialog on top.
  await press('Question', () => page.getByRole('dialog').waitFor())
  await expect.poll(steps).toBe('touchEnd')
})

test('every key of a page has a name of its own', async () => {
  const { page, tap } = await openPairedCoach({ navIsLocked: 'true' }, { coach: 'everything' })
  for (const screen of await page.locator('.navIcons').last().getByRole('button').all()) {
    await tap(screen)
    await expect.poll(() => screen.getAttribute('aria-current')).toBe('page')
    // Collects the buttons as a screen reader would find them. One without a name yields no
    // quotation mark and is caught by the filter; two of the same name make the list longer than
    // its set.
    const keys = (await page.locator('main').ariaSnapshot()).match(/- '?button( "[^"]*")?/g) ?? []
    expect(keys.filter(key => !key.includes('"'))).toEqual([])
    expect(keys).toEqual([...new Set(keys)])
  }
})
