/*
 * Moves a paired phone between the direct link to the module and the one over the relay server,
 * and breaks either of them in various ways. Reach, refusals and internet are set in the
 * simulator, while the owner's part is played on the page. After nearly every change
 * expectLiveLight proves that the link works in both directions, and connected counts which kind
 * of link the module has.
 */
import { expect, test, vi } from 'vitest'
import { type CoachWithPanel, openPairedCoach, switchLink } from './chromium'

const lights = { customHomePage: 'lights' }

/** The key of a light shows whether that is on, and switches it. What it shows at first may come from a link that is gone. */
async function expectLiveLight({ page, tap, simulator: { coach } }: CoachWithPanel): Promise<void> {
  const glowing = page.locator('.lightActive').getByText('Galley')
  // Changed on the side of the coach, so that the key can only light up for news that came over
  // the present link. The tap then tests the way back.
  coach.light('front galley', 100)
  await glowing.waitFor()
  await tap('Galley')
  await expect.poll(() => coach.light('front galley')).toBe(0)
  await glowing.waitFor({ state: 'detached' })
}

const connected = ({ simulator }: CoachWithPanel) => {
  const { module } = simulator
  // The open links include those over the relay server, so the rest are local: one link that is
  // remote gives 1 and 0.
  return { remotely: module.remotePhones.size, locally: [...module.openLinks()].length - module.remotePhones.size }
}

test('an owner goes over to the relay server and back, and a light stays right on both', async () => {
  const panel = await openPairedCoach(lights)
  await expectLiveLight(panel)
  await switchLink(panel, 'Remote', 'Lights')
  await expectLiveLight(panel)
  expect(connected(panel).remotely).toBe(1)
  await switchLink(panel, 'Local', 'Lights')
  await expectLiveLight(panel)
  expect(connected(panel).remotely).toBe(0)
})

test('a phone that has a coach is not asked which one while the relay server takes its time', async () => {
  const panel = await openPairedCoach(lights)
  const { page, tap, simulator } = panel
  const { relay } = simulator
  // The original is kept and bound before the spy takes its place. Calling relay.connect inside
  // the mock would call the mock again.
  const connect = relay.connect.bind(relay)
  // It does not ask who is there.
  vi.spyOn(relay, 'connect').mockImplementation((say, lose) =>
    connect((event, told) => event === 'reqIdentity' || say(event, told), lose),
  )
  await switchLink(panel, 'Remote')
  await page.getByText('Authenticating...').waitFor()
  expect(await page.getByLabel('Coach id').count()).toBe(0)
  // Even while the relay server keeps it waiting, the phone must be able to turn back by itself.
  await tap('CONNECT LOCALLY')
  await tap(page.locator('.navIcons').getByText('Lights'))
  await expectLiveLight(panel)
})

test('the panel follows an owner who leaves the coach, and comes back with him', async () => {
  const panel = await openPairedCoach(lights)
  const { page, simulator } = panel
  const { module } = simulator
  /** Hurries the panel until it has gone over, with a pause after each leap in which its servers can answer. */
  const goesOver = (leap: () => Promise<void>, to: ReturnType<typeof connected>) =>
    expect.poll(() => leap().then(() => connected(panel)), { interval: 1000, timeout: 40_000 }).toEqual(to)
  // The page is reloaded under the new clock, so that all its timers, from the first on, obey the
  // leaps below.
  await page.clock.install()
  await page.reload()
  await expectLiveLight(panel)
  module.setReach(false)
  await page.getByText('Attempting to connect locally').waitFor()
  // runFor fires each timer that falls due within the ten seconds, so repeated attempts to connect
  // all take place.
  await goesOver(() => page.clock.runFor(10_000), { remotely: 1, locally: 0 })
  await panel.tap(page.locator('.navIcons').getByText('Lights'))
  await expectLiveLight(panel)

  // Remembered before the module is back in reach, so that the first command after the return can
  // be told from the older ones.
  const { length } = module.commands
  module.setReach(true)
  // Unlike runFor, fastForward jumps and fires a timer that is due at most once.
  await goesOver(() => page.clock.fastForward(20_000), { remotely: 0, locally: 1 })
  // The panel takes touches from when it asks the coach for what it wants to know.
  await expect.poll(() => module.commands.length).toBeGreaterThan(length)
  await expectLiveLight(panel)
})

test('a phone that the relay server refuses learns why, and goes back to the module', async () => {
  const panel = await openPairedCoach(lights)
  const { page, tap, simulator } = panel
  simulator.relay.isRefusing = true
  await switchLink(panel, 'Remote')
  await page.getByText(/credentials don't match/).waitFor()
  // The refusal must leave a way back, and the light then has to work over the local link.
  await tap('CONNECT LOCALLY')
  await tap('OK')
  await tap(page.locator('.navIcons').getByText('Lights'))
  await expectLiveLight(panel)
})

test('a phone that was removed from the relay server gets in again with the id and the PIN of the coach', async () => {
  const panel = await openPairedCoach(lights)
  const { page, tap, simulator } = panel
  await switchLink(panel, 'Remote', 'Lights')
  await expectLiveLight(panel)
  simulator.relay.removePhones()
  const pair = async (pin: string) => {
    await page.getByLabel('Coach id', { exact: true }).fill('vard-104207')
    await page.getByLabel('Pin', { exact: true }).fill(pin)
    await tap('PAIR')
  }
  // A wrong PIN must lead to another try, not to a dead end, before the right one is accepted.
  await pair('111111')
  await tap('TRY AGAIN')
  await pair(simulator.module.guard.pin)
  await expectLiveLight(panel)
})

test.each([
  ['is off line when the phone comes back', 'not connected to the cloud server', true],
  ['goes off line', 'disconnected from the server', false],
])('a panel whose module %s says so, and goes back to the module', async (_, message, isPhoneAway) => {
  const panel = await openPairedCoach(lights)
  const { page, simulator } = panel
  await switchLink(panel, 'Remote', 'Lights')
  await expectLiveLight(panel)
  // The order makes the first case: the phone loses the server, then the module loses its
  // internet, and the phone returns to find it off line. In the second case the phone stays
  // connected and sees the module go.
  if (isPhoneAway) simulator.relay.setReach(false)
  simulator.module.hasInternet = false
  if (isPhoneAway) {
    await page.getByText('Connecting to Ostrelin Cloud').waitFor()
    simulator.relay.setReach(true)
  }
  await page.getByText(message).waitFor()
  // That goes by itself.
  await expectLiveLight(panel)
})

test('when the relay server is lost, a touch is forgotten, and a light that was being dimmed comes to rest', async () => {
  const panel = await openPairedCoach(lights)
  const { page, press, simulator } = panel
  const { coach, module, relay } = simulator
  const lose = async () => {
    relay.setReach(false)
    await page.getByText('Connecting to Ostrelin Cloud').waitFor()
  }
  /** What reaches the lights once the relay server is back. */
  const commandsAfter = async (happens: () => Promise<void>) => {
    const before = module.commands.length
    relay.setReach(true)
    await happens()
    return module.commands.slice(before).filter(command => command.startsWith('1FEDB'))
  }
  await switchLink(panel, 'Remote', 'Lights')
  await expectLiveLight(panel)

  coach.light('front galley', 100)
  // The link is lost while the finger is down, so the touch ends with nothing to carry it.
  await press('Galley', lose)
  const forgotten = await commandsAfter(async () => {
    // The second light serves as a marker: once it is on, the link has carried a new command, and
    // the one command counted must be its own. The first light still has its 100.
    await panel.tap('Ceiling')
    await expect.poll(() => coach.light('front ceiling')).toBe(100)
  })
  expect([forgotten.length, coach.light('front galley')]).toEqual([1, 100])

  await press('Galley', async () => {
    // Dimming must be under way before the link is lost, or no light would be left moving without
    // its stop.
    await expect.poll(() => coach.light('front galley')).toBeLessThan(95)
    await lose()
  })
  // Taken after the finger has been lifted with the server out of reach, so a longer list means
  // that something came after the return.
  const { length } = module.commands
  const stop = await commandsAfter(() => expect.poll(() => module.commands.length).toBeGreaterThan(length))
  expect(stop).toHaveLength(1)
  // The level must be the same after the coach has moved on. A light still dimming would have gone
  // further.
  const level = coach.light('front galley')
  coach.advance(2)
  expect(coach.light('front galley')).toBe(level)
})
