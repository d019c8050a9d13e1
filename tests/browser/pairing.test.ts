/*
 * Takes a phone through the life of its pairing with a simulated module: scan, PIN, a PIN of its
 * own, lockout, a PIN changed elsewhere, and giving the module up. Each test acts on the page as
 * the owner would and compares with what the simulator holds or tells. Those that start with
 * openCoach pair by themselves, while openPairedCoach begins after that step.
 */
import { expect, test } from 'vitest'
import { enterPin, inUse, type OpenedPanel, openCoach, openPairedCoach, pair } from './chromium'

/**
 * The name must match exactly, since "Pin" is also part of "New Pin" and "Confirm Pin".
 */
const enter = (page: OpenedPanel['page'], field: string, pin: string) =>
  page.getByLabel(field, { exact: true }).fill(pin)

test('a new module is found, unlocked and given a PIN of its own, by which the phone comes back', async () => {
  const panel = await openCoach({ pin: '406139' })
  const { page, tap, simulator } = panel
  const log: string[] = []
  // Listens before pairing begins, so that the check at the end covers both PINs from their first
  // use, and the reload as well.
  page.on('console', message => log.push(message.text()))

  await pair(panel)
  await page.getByText('Please change your pin').waitFor()
  await enter(page, 'New Pin', '2468')
  await enter(page, 'Confirm Pin', '2486')
  await tap('Set Pin')
  await page.getByRole('alert').getByText('Pins did not match').waitFor()
  await enter(page, 'New Pin', '2468')
  await enter(page, 'Confirm Pin', '2468')
  // The markup holds a typed value only if the page writes it into an attribute or a text. Both
  // PINs are looked for while the new one still stands in its fields.
  expect(await page.content()).not.toMatch(/2468|406139/)
  await page.getByLabel('Confirm Pin').press('Enter')
  await inUse(page)
  // A short PIN is filled up with zeros to six digits, so 2468 is kept as 002468 on the phone and
  // in the module alike.
  await expect.poll(() => page.evaluate(() => JSON.stringify(localStorage))).toContain('002468')
  expect(simulator.module.guard.pin).toBe('002468')

  await page.reload()
  await page.getByText('Attempting to connect locally').waitFor()
  await inUse(page)
  expect(log.join('\n')).not.toMatch(/2468|406139/)
})

test('wrong PINs lock the owner out for a while, and the panel says for how long', async () => {
  const told: string[] = []
  const panel = await openCoach({ tell: line => told.push(line) })
  const { page, tap, simulator } = panel
  await tap('SCAN')
  await tap(simulator.module.name)
  // Without a PIN this is no attempt.
  await tap('Authenticate')
  await tap('Cancel')
  await page.getByText('Please press Scan').waitFor()
  expect(await page.getByText('No Vardane found.').count()).toBe(0)
  await pair(panel, '111111')
  await enter(page, 'Pin', '2222')
  await tap('Help')
  await tap('Close')
  // What was typed before the help was opened must not come back when it is closed.
  expect(await page.getByLabel('Pin', { exact: true }).inputValue()).toBe('')
  // The PIN 111111 has already failed, so the first round waits for one wrong PIN told by the
  // simulator and the second for two. The third failure, that of 333333, brings the lockout.
  for (const [before, pin] of ['222222', '333333'].entries()) {
    // What the page says may still be about the PIN before.
    await expect.poll(() => told.filter(line => line === 'a phone gave a wrong PIN').length).toBe(before + 1)
    await page.getByText('Please try again.').waitFor()
    await enterPin(panel, pin)
  }
  await page.getByText(/^Wait 4 minutes and \d+ seconds before trying again\.$/).waitFor()
  expect(await page.getByText('Authenticate').isEnabled()).toBe(false)

  // The lockout has to run out in the simulator, not in the page, before the right PIN can be
  // tried.
  simulator.coach.advance(300)
  await page.reload()
  await pair(panel)
  await inUse(page)
})

test('a PIN that was changed on another phone is asked for until the owner has it', async () => {
  const panel = await openPairedCoach()
  const { page, simulator } = panel
  simulator.module.guard.pin = '271828'
  // A changed PIN is noticed only when the phone connects anew, so the link is dropped to make it
  // come back with the PIN it has stored.
  simulator.module.dropLink()
  await page.getByText("This phone doesn't have the module's current PIN. Please enter it.").waitFor()
  // The question must outlive a reload, as the stored PIN is still the old one.
  await page.reload()
  await page.getByText("This phone doesn't have the module's current PIN. Please enter it.").waitFor()
  await enterPin(panel)
  await inUse(page)
})

test('a module that is gone can be given up, and a scan says that there is none', async () => {
  const { page, tap, simulator } = await openPairedCoach()
  simulator.module.setReach(false)
  await tap('UNPAIR')
  // NO must leave the pairing as it was, which shows in that UNPAIR can be tapped once more.
  await tap('NO')
  await tap('UNPAIR')
  await tap('YES')
  await tap('SCAN')
  await page.getByText('No Vardane found.').waitFor()
})
