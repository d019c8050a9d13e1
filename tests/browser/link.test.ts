import { expect, test } from 'vitest'
import { type OpenedPanel, openCoach } from './chromium'

type Coach = Awaited<ReturnType<typeof openCoach>>

async function chooseModule({ tap, simulator }: Coach): Promise<void> {
  await tap('SCAN')
  await tap(simulator.module.name)
}

async function enterPin({ page, tap }: OpenedPanel, pin: string): Promise<void> {
  await page.getByLabel('Pin', { exact: true }).fill(pin)
  await tap('Authenticate')
}

test('walk', async () => {
  const coach = await openCoach()
  const { page, screenshot } = coach
  const log: string[] = []
  page.on('console', m => log.push(m.text().slice(0, 200)))
  try {
    await chooseModule(coach)
    await enterPin(coach, coach.simulator.module.guard.pin)
    await page.waitForTimeout(3000)
  } finally {
    await screenshot('link-walk')
    console.log(log.join('\n'))
  }
  expect(1).toBe(2)
})
