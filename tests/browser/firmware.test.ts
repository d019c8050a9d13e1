/*
 * Takes an outdated module through a firmware update, once to its end and once broken off for want
 * of internet. Both tests start from the same prepared coach, which has passed the check for
 * internet access. The page gets a clock that can leap over the long waits, so the link has to be
 * quiet before it is installed and before the first leap.
 */
import { expect, test } from 'vitest'
import { isQuiet, openPairedCoach } from './chromium'

/** The owner of this old module has been told, and does not want to hear of it for a while. */
async function openOutdatedCoach() {
  // Its time lies 1e9 ms ahead, about eleven and a half days, so the reminder does not come up
  // during the test.
  const reminder = {
    id: 2,
    text: 'Remind me in 1 week',
    addedTime: 1e9,
    enabledTime: Date.now() + 1e9,
    isUserAnswer: true,
  }
  const coach = await openPairedCoach(
    { customHomePage: 'settings', fwUpdateReminders: JSON.stringify([reminder]) },
    { firmware: { ble: '05.01', stm: '02.19', wifi: '01.15' } },
  )
  await isQuiet(coach.simulator)
  await coach.page.clock.install()
  await coach.tap('05.01 | 02.19 | 01.15')
  await coach.page.getByText('Checking for internet access...').waitFor()
  await isQuiet(coach.simulator)
  await coach.page.clock.fastForward(5000)
  await coach.page.getByText('Your module is connected to the internet!').waitFor()
  return coach
}

test('the module updates its firmware, and the panel starts anew with it', async () => {
  const { page, tap, simulator } = await openOutdatedCoach()
  await tap('Update Now')
  await tap('YES')
  await page.getByText('Downloading firmware...').waitFor()
  await page.getByText('Installing firmware...').waitFor()
  await expect.poll(() => simulator.module.firmware.ble).toBe('05.02')
  // Begins to listen before the clock leaps, since the page may load anew during the leap and the
  // event would be missed.
  const restart = page.waitForEvent('load')
  // The panel gives the module minutes for it.
  await page.clock.fastForward(2000)
  await page.clock.fastForward(140_000)
  await restart
  await page.getByText('05.02 | 02.28 | 01.16').waitFor()
})

test('an update without internet breaks off, says why and leads to the next one', async () => {
  const { page, tap, simulator } = await openOutdatedCoach()
  await tap('Update Now')
  // Takes the Wi-Fi away after the check has found internet, so that the failure comes from the
  // download itself.
  simulator.module.wifi.slot = 0
  await tap('YES')
  await page.getByText('Error Code: 3').waitFor()
  await page.getByText('The module could not download the firmware.').waitFor()
  await tap('Connect to Wi-Fi')
  await tap('Pinewood Campground')
  await page.getByText('Internet connected').waitFor()
  await tap('OK')
  await tap('Update Now')
  await tap('YES')
  await page.getByText('Verifying firmware...').waitFor()
  expect(await page.getByText('Update failed.').count()).toBe(0)
})
