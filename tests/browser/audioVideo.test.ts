/*
 * Drives the audio and video pages in a browser and checks the effect on simulated devices.
 * Touches go in through the page, and the results are mostly read from the device objects of the
 * simulator, so both ends of the path are covered. Since commands take time to arrive, states are
 * polled, and isReady is awaited before the next room is operated.
 */
import { expect, test } from 'vitest'
import { BleConstants } from '../../classes/BLE/BleConstants'
import { packJson } from '../../classes/ReadAndWrite/packedJson'
import { AudioVideo } from '../../simulator/coach/AudioVideo'
import { inUse, openPairedCoach } from './chromium'

async function openAudioVideo() {
  const coach = await openPairedCoach({}, { coach: 'audioVideo' })
  const { page, simulator, tap } = coach
  const installation = simulator.coach.find(AudioVideo)
  const footer = page.locator('#footerNav')
  return {
    ...coach,
    // Looks the device up at every call, so devices added during a test are found too.
    device: (name: string) => installation.find(name),
    /** A key on the page, not one of the same name in the footer. */
    key: (name: string) => page.locator('main').getByRole('button', { name }),
    async showZones() {
      // The footer may be folded away, and its AV entry can be tapped only after the tab has
      // pulled it out.
      if (!(await footer.getByText('AV').isVisible())) await tap(footer.locator('.pullTab'))
      await tap(footer.getByText('AV'))
    },
    /** The devices have been switched. */
    isReady: () => inUse(page),
  }
}

test('two rooms watch the satellite, and one touch turns off what only one of them uses', async () => {
  const { device, isReady, key, page, screenshot, showZones, tap } = await openAudioVideo()
  const isOn = (...names: string[]) => names.map(name => device(name).isOn)
  const open = async (zone: string) => {
    await showZones()
    await tap(zone)
  }

  await open('Living Room')
  await page.getByText('Streaming').waitFor()
  await tap(key('Satellite'))
  await page.getByText('Power On').waitFor()
  // Waits for the inputs of all three devices. Only then are the power states read, once and
  // without polling.
  await expect
    .poll(() => ['Living TV', 'Matrix', 'Receiver'].map(name => device(name).input))
    .toEqual(['hdmi1', 'A1', 'A1'])
  expect(isOn('Living TV', 'Matrix', 'Receiver', 'Satellite')).toEqual([true, true, true, true])
  await isReady()
  await page.locator('main').getByText('Living Room AV').waitFor()
  await screenshot('av-living')
  await tap(key('More keys'))
  // Its device has no name for this key.
  await tap(key('Red'))

  await open('Bedroom')
  await tap(key('Satellite'))
  // The matrix now reports A2 instead of A1, while the living room still uses the satellite.
  await expect.poll(() => [device('Bedroom TV').input, device('Matrix').input]).toEqual(['hdmi1', 'A2'])
  await isReady()

  await open('Living Room')
  await tap(key('Power'))
  // Only the television and the receiver of this room go off. The matrix and the satellite stay on
  // because the bedroom still needs them.
  await expect.poll(() => isOn('Living TV', 'Receiver')).toEqual([false, false])
  expect(isOn('Bedroom TV', 'Matrix', 'Satellite')).toEqual([true, true, true])
})

test('the volume rises as long as a finger holds its key', async () => {
  const { device, isReady, key, page, press, showZones, tap } = await openAudioVideo()
  const receiver = device('Receiver')
  await showZones()
  await tap('Living Room')
  await tap(key('Satellite'))
  await isReady()
  await expect.poll(() => receiver.input).toBe('A1')
  // The key is held until the polled volume has passed 25, not for a fixed time.
  await press(page.getByLabel('Louder'), () => expect.poll(() => receiver.volume).toBeGreaterThan(25))
  const mute = async (isMuted: boolean) => {
    await tap(page.getByLabel('Mute'))
    await expect.poll(() => receiver.isMuted).toBe(isMuted)
    return receiver.volume
  }
  // The left call runs first, so this mutes and then unmutes. Equal volumes show that muting
  // leaves the level alone.
  expect(await mute(true)).toBe(await mute(false))
})

test('a television is added, and turns on in its room', async () => {
  const { device, key, page, press, showZones, tap } = await openAudioVideo()
  const wheel = page.locator('.wheel')
  /** Answers the wheels as they open. */
  const choose = async (...choices: string[]) => {
    // Each wheel must be gone before the next choice is looked up, or the text could be sought in
    // the old one.
    for (const choice of choices) {
      // The row in the middle of the wheel is the one that Set accepts, so it is scrolled there
      // instead of being tapped.
      await wheel.getByText(choice, { exact: true }).evaluate(row => row.scrollIntoView({ block: 'center' }))
      await tap('Set')
      await wheel.waitFor({ state: 'detached' })
    }
  }
  await showZones()
  await press('Living Room', 1500)
  await tap('Add Device')
  await tap('Make:')
  // The answers follow the order in which the wheels open by themselves after Make.
  await choose('Brinley', 'TV 43', 'IR', '192.168.124.104', 'IR 1', 'bedroom')
  await tap('Save New Device')
  await tap(page.getByLabel('Close'))
  await tap('Bedroom')
  await tap(key('TV'))
  // It stands in front of the port that was chosen.
  await expect.poll(() => [device('Living TV').isOn, device('Bedroom TV').isOn]).toEqual([true, false])
})

test('what another phone has changed is there after a restart, also without the internet', async () => {
  const { page, showZones, simulator } = await openAudioVideo()
  const { files } = simulator.module
  await showZones()
  await page.getByText('Living Room').waitFor()
  // The zones are text inside the document, so the room is renamed by a plain replacement.
  const { zones, ...avData } = simulator.coach.avData as { zones: string }
  const bytes = packJson(JSON.stringify({ ...avData, zones: zones.replace('Living Room', 'Salon') }))
  // The new file is stored before the lock is taken and released, so whoever reads it after the
  // release gets the new name.
  files.stored.set(BleConstants.BULK_FILE_ID_AV_DATA, { version: '2', bytes })
  files.takeLock(BleConstants.WRITE_LOCK_TYPE.AV_DATA.id)
  files.releaseLock()
  await page.getByText('Salon').waitFor()

  // From here on requests to the store fail, so after the reload the name cannot come from there.
  await page.route('**/simulator/store/**', route => route.abort())
  await page.reload()
  await inUse(page)
  await showZones()
  await page.getByText('Salon').waitFor()
})
