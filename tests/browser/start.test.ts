/*
 * Checks what must hold before any coach matters: the panel starts at a deep address, survives a
 * page that throws, and is built without the simulator. The last story reads built files from disk
 * and needs the build that the setup makes beforehand.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { openPanel, openWorkbench } from './chromium'

test('the panel opens at any address, and clicks do nothing by themselves', async () => {
  const { page } = await openPanel({ width: 390, height: 844, path: 'app/view' })
  await page.locator('.navIcons').getByText('Home').waitFor()
  // dispatchEvent returns false when a cancelable event was prevented, so true here means that the
  // panel cancelled it.
  const cancelled = () =>
    page.evaluate(() =>
      ['click', 'contextmenu'].map(type => !document.body.dispatchEvent(new MouseEvent(type, { cancelable: true }))),
    )
  await expect.poll(cancelled).toEqual([true, true])
})

test('a page that cannot be drawn leaves the frame in use', async () => {
  const { page, tap } = await openWorkbench()
  await tap('Fault')
  await page.getByText('Fault', { exact: true }).waitFor({ state: 'detached' })
  await tap('Climate')
  await expect.poll(() => page.locator('.activeBlue').textContent()).toBe('Climate')
})

test("an owner's build holds nothing of the simulator", () => {
  const folder = '.cache/withoutModule/assets'
  const traces = readdirSync(folder).filter(file => /simulat/i.test(readFileSync(`${folder}/${file}`, 'utf8')))
  expect(traces).toEqual([])
})
