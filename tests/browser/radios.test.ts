/*
 * Plays the stereos and the remote of simulated coaches through the panel, by tap, held key, slide
 * and scroll. openRadio pairs a panel with the wanted coach and adds two helpers, one for keys and
 * one for pages. Each test then compares the page with the volumes, tracks or key codes that the
 * simulated device holds. Much of it is about telling a touch that is meant from one that only
 * scrolls.
 */
import { expect, test } from 'vitest'
import { FusionStereo } from '../../simulator/coach/FusionStereo'
import { JlStereo } from '../../simulator/coach/JlStereo'
import { ReroSystem } from '../../simulator/coach/ReroSystem'
import { openPairedCoach } from './chromium'

/** A coach with this radio; `key` finds a key by its name. */
async function openRadio(coach: 'fusion' | 'jlAudio' | 'rero' | 'everything') {
  const opened = await openPairedCoach({}, { coach })
  const { page, tap } = opened
  return {
    ...opened,
    // Exact, because "Forward" would otherwise also find "Fast forward".
    key: (name: string) => page.getByRole('button', { name, exact: true }),
    async openPage(name: string) {
      // The pages are chosen in the footer, which has to be opened by its handle first.
      await tap(page.locator('#footerNav .pullTab'))
      await tap(page.locator('#footerNav').getByText(name, { exact: true }))
    },
  }
}

test('the Fusion goes on to the next station, to a track and to another volume', async () => {
  const { page, simulator, tap, key, openPage } = await openRadio('fusion')
  const stereo = simulator.coach.find(FusionStereo)
  await openPage('Fusion')
  await page.getByText('89.3 MHz').waitFor()
  await tap(key('Forward'))
  await page.getByText('94.7 MHz').waitFor()
  await tap(key('USB'))
  await page.getByText('Two Lane Morning').waitFor()
  await tap(page.getByLabel('Zone 2'))
  // A tap lands in the middle of the slider, which runs to 24, so the volume becomes 12. The
  // second zone has index 1.
  await expect.poll(() => stereo.volumes[1]).toBe(12)
})

test('a finger sets a slider along it or with a tap, and scrolls the page across it', async () => {
  const { page, press, simulator, swipe, tap, openPage } = await openRadio('fusion')
  const stereo = simulator.coach.find(FusionStereo)
  await openPage('Fusion')
  // On a screen this low the page is taller than its area, so that it can scroll at all.
  await page.setViewportSize({ width: 844, height: 390 })
  const zone = page.getByLabel('Zone 2')
  const scrolled = () => page.locator('.contentArea').evaluate(({ scrollTop }) => scrollTop)
  // 10 across and 100 up is mostly a scroll. The page must move and the zone keep its 8, both on
  // the slider and in the stereo.
  await swipe(zone, 10, -100)
  await expect.poll(scrolled).toBeGreaterThan(20)
  expect([await zone.inputValue(), stereo.volumes[1]]).toEqual(['8', 8])

  await tap(zone)
  await expect.poll(() => stereo.volumes[1]).toBe(12)
  const there = await scrolled()
  // 150 across and 100 down is mostly a slide. Now the volume must rise, and the page stay where
  // it was in spite of the 100 down.
  await swipe(zone, 150, 100)
  await expect.poll(() => stereo.volumes[1]).toBeGreaterThan(14)
  expect([await scrolled(), await zone.inputValue()]).toEqual([there, String(stereo.volumes[1])])

  // Who moves it a little and rests there wants to hear that.
  await tap(zone)
  await expect.poll(() => stereo.volumes[1]).toBe(12)
  // The check runs while the finger is still down, so a volume that is only sent on release would
  // fail.
  await press(zone, async move => {
    await move(18, 0)
    await expect.poll(() => stereo.volumes[1]).toBeGreaterThan(12)
  })
})

test('the global volume keeps the distances between the zones, also after a slide that has ended where it began', async () => {
  const { page, simulator, openPage } = await openRadio('fusion')
  const stereo = simulator.coach.find(FusionStereo)
  await openPage('Fusion')
  const global = page.getByLabel('Global')
  // A trial click touches nothing, but waits until the slider is in view and at rest. The box
  // measured below would otherwise be out of date when the touches arrive.
  await global.click({ trial: true })
  await page.locator('body:not(.settling)').waitFor()
  const device = await page.context().newCDPSession(page)
  const { x = 0, y = 0, width = 0, height = 0 } = (await global.boundingBox()) ?? {}
  // Turns levels into points along the slider: level 12 of 24 lies at half its width. Without a
  // level the list is empty, as the end of a touch requires.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...levels: number[]) =>
    device.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: levels.map(level => ({ x: x + (width * level) / 24, y: y + height / 2 })),
    })
  await touch('touchStart', 10)
  for (const level of [12, 15, 18]) await touch('touchMove', level)
  await expect.poll(() => stereo.volumes[0]).toBeGreaterThan(15)
  // Back at 10, where the slide began, the zones must be at their old levels again, although they
  // have all been through other values on the way.
  await touch('touchMove', 10)
  await expect.poll(() => stereo.volumes).toEqual([10, 8, 6, 0])
  await touch('touchEnd')
  // The global volume shows the loudest zone, here 8. One step up must add 1 to each zone that is
  // not silent. With the distances of the slide before, 9 would give [9, 7, 5, 0] instead of [5,
  // 9, 7, 0].
  stereo.volumes = [4, 8, 6, 0]
  await expect.poll(() => global.inputValue()).toBe('8')
  await global.press('ArrowRight')
  await expect.poll(() => stereo.volumes).toEqual([5, 9, 7, 0])
})

test('the JL Audio stereo is driven from the home screen and its page, but not by a thumb that rests and then scrolls', async () => {
  const { page, simulator, tap, press, key } = await openRadio('jlAudio')
  const stereo = simulator.coach.find(JlStereo)
  // Rests 300 ms on a key and then moves up in steps of 20 pixels, all in one touch, as a thumb
  // does that sets out to scroll.
  const restAndScroll = (name: string) =>
    press(key(name), async move => {
      await page.waitForTimeout(300)
      for (const y of [20, 40, 60, 80]) await move(0, -y)
    })
  await page.getByText('Two Lane Morning').waitFor()
  await restAndScroll('Forward')
  await tap(key('Forward'))
  await page.getByText('Shore Power').waitFor()
  await tap(key('JL Audio'))
  await tap(key('FM'))
  await page.getByText('89.3 MHz').waitFor()
  await restAndScroll('Fast forward')
  // A held key repeats, so the volume goes on rising until it is above 21.
  await press(key('Louder'), () => expect.poll(() => stereo.volumes[0]).toBeGreaterThan(21))
  // Track 1 is the result of the single tap on Forward, and station 0 is still the first. Had
  // either rest-and-scroll counted, one of them would be further on.
  expect([stereo.music.number, stereo.station]).toEqual([1, 0])
  await tap(key('Mute'))
  await key('Unmute').waitFor()
})

test('the Rero follows its remote and tells its input', async () => {
  const { page, simulator, tap, press, key, openPage } = await openRadio('rero')
  const { keys } = simulator.coach.find(ReroSystem)
  await openPage('Radio')
  await tap(key('Play'))
  // The whole list is compared, so a tap that sent its code twice would fail.
  await expect.poll(() => keys).toEqual([0x16])
  // One code is there from Play, so more than two means that the held key has repeated.
  await press(key('Left'), () => expect.poll(() => keys.length).toBeGreaterThan(2))
  await tap(key('Louder'))
  // A second tap must not hit another key.
  await page.setViewportSize({ width: 1280, height: 800 })
  const place = await key('INPUTS').boundingBox()
  await tap(key('INPUTS'))
  expect(await key('INPUTS').boundingBox()).toEqual(place)
  await tap(key('HDMI'))
  await page.getByRole('button', { name: 'HDMI', pressed: true }).waitFor()
})

test('the remote of the Rero is also among the rooms', async () => {
  const { simulator, tap, key, openPage } = await openRadio('everything')
  await openPage('AV')
  await tap(key('Rero'))
  await tap(key('Play'))
  // The same code as from the page of its own, sent once, shows that both ways lead to the same
  // remote.
  await expect.poll(() => simulator.coach.find(ReroSystem).keys).toEqual([0x16])
})
