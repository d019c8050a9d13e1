/*
 * Changes options and indicators directly in the simulated coach and watches the open panel follow
 * without a reload. The first test counts keys that should come and go, then catches a short-lived
 * state of the page; the second counts messages.
 */
import { expect, test } from 'vitest'
import { Indicators } from '../../simulator/coach/Indicators'
import { Options } from '../../simulator/coach/Options'
import { openPairedCoach } from './chromium'

test('an option of the coach hides lights and a page at once', async () => {
  const { page, tap, simulator } = await openPairedCoach({ customHomePage: 'lights' }, { coach: 'options' })
  const options = simulator.coach.find(Options)
  // Gives how many keys of each name there are, in the order of the list: [0, 1, 0] means that
  // Vanity stays while the other two are gone.
  const shown = () =>
    Promise.all(['Reading\nLeft', 'Vanity', 'Shades'].map(name => page.getByRole('button', { name }).count()))
  await tap('Rear')
  await tap(page.locator('#footerNav .pullTab'))
  await expect.poll(shown).toEqual([1, 1, 1])
  options.set(5, 1, 0)
  await expect.poll(shown).toEqual([0, 1, 0])
  options.set(5, 1, 1)
  await expect.poll(shown).toEqual([1, 1, 1])
  await tap('Home')
  // The change of page must have settled first, or its own settling could be taken for the one
  // caused by the option.
  await page.locator('body:not(.settling) #shadeDiv').waitFor()
  const settles = () => document.querySelector('.settling main:not(:has(#shadeDiv))') !== null
  // The state looked for soon passes, so the watch is begun before the option is changed; begun
  // afterwards it could miss it.
  await Promise.all([page.waitForFunction(settles), options.set(5, 1, 0)])
})

test('the coach warns of what its indicators tell', async () => {
  const { page, simulator } = await openPairedCoach({}, { coach: 'options' })
  const { coach } = simulator
  // Attached is enough, as the key need not be in view to carry the count in its name.
  const messages = (count: number) =>
    page.getByRole('button', { name: `Messages: ${count}` }).waitFor({ state: 'attached' })
  await messages(0)
  coach.ignition(true)
  coach.find(Indicators).set('stepOut', 1)
  await messages(1)
  coach.find(Indicators).set('stepOut', 0)
  await messages(0)
})
