/*
 * Switches and dims lights on the panel and compares the keys with the levels in the simulated
 * coach, in both directions. The first test repeats this over three kinds of link. Others cover
 * the master keys, a slow link, the state shown at the start, and the layout on a low, wide
 * screen. A tap switches, while a finger that rests dims or brings the full level, so the length
 * of a press matters throughout.
 */
import { expect, test } from 'vitest'
import config from '../../app/json/config.json'
import { openPairedCoach, switchLink } from './chromium'

/**
 * The names as the simulator knows them, such as "exterior porch". Their order is that of the
 * levels compared below, with the awning second.
 */
const outside = ['porch', 'awning', 'docking', 'underbody'].map(name => `exterior ${name}`)

test.each([
  ['the module itself', { plain: false, isRemote: false }],
  ['an older module', { plain: true, isRemote: false }],
  ['the relay server', { plain: false, isRemote: true }],
])('over %s a light follows the finger on its key, and the key its light', async (_, { plain, isRemote }) => {
  // Nobody is to be reminded that older firmware has an update.
  const panel = await openPairedCoach({ customHomePage: 'lights', fwUpdateReminders: '[]' }, { plain })
  const { page, tap, press, simulator } = panel
  const { coach } = simulator
  // Changed after pairing, so the panel already knows its coach when it goes over to the relay
  // server.
  if (isRemote) await switchLink(panel, 'Remote', 'Lights')
  const level = () => coach.light('front galley')
  // Moves the simulated coach on by a second and returns how far the light changed. 0 means that
  // no dimming is under way.
  const changeInASecond = () => {
    const before = level()
    coach.advance(1)
    return level() - before
  }
  const glowing = page.locator('.lightActive').getByText('Galley')

  await tap('Galley')
  await expect.poll(level).toBe(100)
  await glowing.waitFor()
  await press('Galley', () => expect.poll(level).toBeLessThan(90))
  // Once the finger has lifted, the level has to stand still. That it is above 0 shows the dimming
  // was stopped and did not just run out.
  await expect.poll(changeInASecond).toBe(0)
  expect(level()).toBeGreaterThan(0)
  await tap('Galley')
  await expect.poll(level).toBe(0)
  await glowing.waitFor({ state: 'detached' })

  // Changed in the coach and not by the panel, so the key can only learn of it from the coach.
  coach.light('front galley', 30)
  await glowing.waitFor()
})

test('the master of a room switches its lights, and no others', async () => {
  const { tap, press, simulator } = await openPairedCoach({ customHomePage: 'lights' })
  const { coach } = simulator
  const levels = () => outside.map(name => coach.light(name))
  // The ceiling belongs to another room and must keep its 60. The awning starts at 40 to show
  // whether a level is remembered.
  coach.light('front ceiling', 60)
  coach.light('exterior awning', 40)

  await tap('Exterior')
  await press('OFF', 1200)
  await expect.poll(levels).toEqual([0, 0, 0, 0])
  await tap('ON')
  // A tap on ON brings the awning back to its earlier 40 and the rest to 100. Holding ON takes all
  // four to 100.
  await expect.poll(levels).toEqual([100, 40, 100, 100])
  await press('ON', () => expect.poll(levels).toEqual([100, 100, 100, 100]))
  expect(coach.light('front ceiling')).toBe(60)
})

test('all lights go fully on though the link is still busy with what switched them off', async () => {
  const { page, tap, press, simulator } = await openPairedCoach({}, { latency: 150 })
  const ceiling = () => simulator.coach.light('front ceiling')
  simulator.coach.light('front ceiling', 60)
  await tap(page.getByLabel('Light Master OFF'))
  // Held right after OFF, with 150 ms of latency on the link. The light must end at 100, not at
  // the 60 it had before.
  await press(page.getByLabel('Light Master ON'), 1200)
  await expect.poll(ceiling).toBe(100)
})

test('a panel that starts shows the lights that are on, by whatever names they have', async () => {
  const { page, simulator } = await openPairedCoach({ customHomePage: 'lights' })
  const { coach, module } = simulator
  const name = '<img src=x onerror=alert(1)>'
  // `JSON.stringify` puts the name in quotes and escapes it, so the text stays valid JSON after
  // the replacement.
  const renamed = JSON.stringify({ ...config, version: 'V1-010227' }).replace('"Galley"', JSON.stringify(name))
  module.files.keepConfiguration(JSON.parse(renamed))
  // Set before the reload, so the new page has to fetch the level and does not just follow a
  // change.
  coach.light('front galley', 50)
  await page.reload()
  await page.locator('.lightActive').getByText(name).waitFor()
})

test('on a phone on its side six lights share a row, between the open banner and the pinned footer', async () => {
  const { page, tap } = await openPairedCoach({ customHomePage: 'lights', navIsLocked: 'true' })
  await page.setViewportSize({ width: 844, height: 390 })
  // Without a box the result is NaN, which fails either comparison below instead of passing by
  // chance.
  const top = async (selector: string) => (await page.locator(selector).first().boundingBox())?.y ?? Number.NaN
  const tops = () => page.locator('.tile').evaluateAll(tiles => tiles.map(tile => tile.getBoundingClientRect().top))
  // Tiles in one row share their top edge, so only one distinct value may be left.
  expect(new Set(await tops()).size).toBe(1)

  await tap(page.getByLabel('Connections'))
  await expect.poll(() => top('.contentArea')).toBeGreaterThan(100)
  await tap('Entry')
  await page.locator('.lightActive').getByText('Entry').waitFor()
  // Banner and footer together must leave at least 50 pixels for the lights.
  expect(await top('.contentArea')).toBeLessThan((await top('#footerNav')) - 50)
})

test('a light that can only be switched follows a finger that rests on its key', async () => {
  const { page, press } = await openPairedCoach({ customHomePage: 'lights' })
  const entry = page.getByRole('button', { name: 'Entry', exact: true })
  const isOn = () => entry.getAttribute('aria-pressed')
  // The light may start on or off, so the test asks only that a press of 700 ms turns it over.
  const before = await isOn()
  await press(entry, 700)
  await expect.poll(isOn).not.toBe(before)
})
