import { expect, test } from 'vitest'
import { openCoach } from './chromium'

test('walk', async () => {
  const { page, tap, screenshot, simulator } = await openCoach({ pin: '406139' })
  const log: string[] = []
  page.on('console', m => log.push(m.text().slice(0, 200)))
  const enter = async (label: string, pin: string) => {
    const field = page.getByLabel(label, { exact: true })
    await tap(field)
    await expect.poll(() => field.evaluate(element => element === document.activeElement)).toBe(true)
    await page.keyboard.type(pin)
  }
  try {
    await page.waitForTimeout(500)
    await screenshot('walk-1')
    await tap('SCAN')
    await page.waitForTimeout(200)
    await screenshot('walk-2')
    await tap(simulator.module.name)
    await page.waitForTimeout(100)
    await screenshot('walk-3')
    await enter('Pin', '406139')
    await screenshot('walk-4')
    await tap('Authenticate')
    await page.getByText('PLEASE CHANGE YOUR PIN').waitFor()
    await screenshot('walk-5')
    await enter('New Pin', '2468')
    await enter('Confirm Pin', '2468')
    await tap('Set Pin')
    for (let i = 6; i < 12; i++) {
      await page.waitForTimeout(500)
      await screenshot(`walk-${i}`)
    }
    console.log('PIN', simulator.module.guard.pin)
  } finally {
    console.log(log.join('\n'))
  }
  expect(1).toBe(2)
})
