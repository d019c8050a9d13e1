/*
 * Takes a phone from its first contact with the coach to a working page, with trouble on the way:
 * refused PINs, a lost link, a full module and a module that is restarted. Each test ends with
 * `expectLiveLights`, because a page that merely looks connected would not follow a light that is
 * switched in the coach.
 */
import { expect, onTestFinished, test } from 'vitest'
import { startSimulator } from '../../simulator'
import { type CoachWithPanel, enterPin, openCoach, pair } from './chromium'

async function openLights({ page, tap }: CoachWithPanel): Promise<void> {
  await tap(page.locator('.navIcons').getByText('Lights'))
}

/** A light that is switched in the coach is switched on the page. */
async function expectLiveLights({ page }: CoachWithPanel, { coach }: CoachWithPanel['simulator']): Promise<void> {
  const ceiling = page.getByRole('button', { name: 'Ceiling', exact: true })
  // On and then off: whatever the page showed before, at least one of the two needs a fresh
  // message to come through.
  for (const [level, style] of [
    [50, /lightActive/],
    [0, /lightZoneToggle/],
  ] as const) {
    coach.light('front ceiling', level)
    await expect.poll(() => ceiling.getAttribute('class')).toMatch(style)
  }
}

test('a phone gets over a PIN that is refused, and over a link that is lost in the middle of the sync', async () => {
  const coach = await openCoach()
  const { page, simulator } = coach
  const { module } = simulator
  module.refusePin(3)
  for (const left of [2, 1, 0]) {
    // The first round goes through the whole pairing, the later ones only enter the PIN again. The
    // counter tells the attempts apart, as the text on the page is the same each time.
    await (left === 2 ? pair(coach) : enterPin(coach))
    await expect.poll(() => module.guard.refused).toBe(left)
    await page.getByText('Invalid pin entered!').waitFor()
  }
  // In requests of the panel.
  module.dropLink(8)
  // The wait begins before the PIN is entered, or the message could pass unnoticed.
  const lost = page.waitForEvent('console', message => message.text().startsWith('Link lost'))
  await enterPin(coach)
  await lost
  await openLights(coach)
  await expectLiveLights(coach, simulator)
})

test('a phone for which the module has no room says so, and comes in once there is', async () => {
  const coach = await openCoach()
  const { page, simulator } = coach
  const { phones } = simulator.module
  phones.fill()
  await pair(coach)
  await page.getByText('There are too many devices connected.').waitFor()
  // Freeing a single place is enough for the phone to come in after its reload.
  phones.slots[3] = undefined
  await page.reload()
  await openLights(coach)
  await expectLiveLights(coach, simulator)
})

test('a new phone follows its coach, and finds it again after it was away', async () => {
  const coach = await openCoach()
  const { page, simulator } = coach
  await pair(coach)
  await openLights(coach)
  await expectLiveLights(coach, simulator)
  await simulator.close()
  await page.getByText('Attempting to connect locally').waitFor()
  // The same port is used again, so the page can find the coach where it was.
  const another = await startSimulator({ port: simulator.port })
  onTestFinished(() => another.close())
  // The first simulator is closed by now, so the lights have to be switched in the new one.
  await expectLiveLights(coach, another)
})
