/*
 * Moves slides, awnings and lifts of a simulated coach with a finger on the panel, and checks that
 * they stop when they must. `atMachinery` opens the screen over a link with latency and adds
 * helpers for keys, locks and the latest command. Most tests compare the position of a motor with
 * the last command on the bus: motion needs a finger that stays down, and its end needs an
 * explicit "off". The closing table applies one scrolling thumb to machinery that would run on by
 * itself.
 */
import { expect, test } from 'vitest'
import { openPairedCoach, switchLink } from './chromium'

/** The frame that switches an output of the main controller off. */
const off = (output: string) => `1FEDB ${output} FF C8 03 00 00 FF FF`

/** A panel on the screen of the machinery, over a link as in a coach. */
async function atMachinery(coach = 'machinery') {
  const opened = await openPairedCoach({ customHomePage: 'exteriorConfirm' }, { coach, latency: 40 })
  const { page, simulator, tap } = opened
  await tap('Confirm')
  const key = (name: string) => page.getByRole('button', { name, exact: true })
  // The simulator is spread as well, so tests get `coach` and `module` directly beside `page` and
  // `press`.
  return {
    ...opened,
    ...simulator,
    key,
    /** The last command for an output. */
    latest: () => simulator.module.commands.findLast(command => command.startsWith('1FEDB')),
    /** Waits until a key can be used, or can't. */
    rests: (name: string, isLocked: boolean) => page.locator(`[aria-disabled=${isLocked}]`).and(key(name)).waitFor(),
  }
}

test('a slide goes out and comes back with the finger on its key', async () => {
  const { coach, key, latest, press } = await atMachinery()
  const sofa = coach.motors.find('sofa slide')
  await press(key('Extend Sofa Slide'), () => expect.poll(() => sofa.position).toBeGreaterThan(30))
  // After the finger has lifted, "off" has to be the last word for this output. The way back uses
  // an output of its own, `6F`.
  await expect.poll(latest).toBe(off('6E'))
  await press(key('Retract Sofa Slide'), () => expect.poll(() => sofa.position).toBe(0))
  await expect.poll(latest).toBe(off('6F'))
})

test('the ignition comes on half-way, and the slide stays where it is until the finger comes down anew', async () => {
  const { coach, key, latest, press, rests } = await atMachinery()
  const sofa = coach.motors.find('sofa slide')
  let reached = 0
  await press(key('Extend Sofa Slide'), async () => {
    await expect.poll(() => sofa.position).toBeGreaterThan(20)
    // The finger is still on the key here. The slide has to be switched off and the key locked
    // without its help.
    coach.ignition(true)
    await expect.poll(latest).toBe(off('6E'))
    await rests('Extend Sofa Slide', true)
    // Read after "off" was seen, so this is where the slide came to rest.
    reached = sofa.position
    coach.ignition(false)
    // The key is free again under the same finger. Neither the position nor the last command may
    // change until it lifts, which is checked after the press.
    await rests('Extend Sofa Slide', false)
  })
  expect([sofa.position, latest()]).toEqual([reached, off('6E')])
  await press(key('Extend Sofa Slide'), () => expect.poll(() => sofa.position).toBeGreaterThan(reached))
})

test('the link drops half-way, and the slide does not go on when it is back', async () => {
  const { coach, key, latest, module, page, press } = await atMachinery()
  const sofa = coach.motors.find('sofa slide')
  await press(key('Extend Sofa Slide'), async () => {
    await expect.poll(() => sofa.position).toBeGreaterThan(20)
    module.dropLink()
    await expect.poll(latest).toBe(off('6E'))
    // The panel hears the coach again.
    coach.faults.jam('kitchen slide')
    await page.getByText('Motor overload').waitFor()
  })
  expect([latest(), sofa.forward.isOn]).toEqual([off('6E'), false])
})

test('a thumb may drift on the key of a slide, but a finger that slips off or scrolls on stops it', async () => {
  const { coach, key, latest, press } = await atMachinery()
  const sofa = coach.motors.find('sofa slide')
  await press(key('Extend Sofa Slide'), async move => {
    await expect.poll(() => sofa.position).toBeGreaterThan(0)
    // A drift of 20 pixels is allowed: the slide has to move on by more than 10 after it.
    await move(0, -20)
    const reached = sofa.position
    await expect.poll(() => sofa.position).toBeGreaterThan(reached + 10)
    // Moving further, up to 100 pixels, counts as leaving the key. "Off" is awaited inside the
    // callback, before the finger lifts.
    for (let moved = 30; moved <= 100; moved += 10) await move(0, -moved)
    await expect.poll(latest).toBe(off('6E'))
  })
})

test('a countdown that is let go after a second begins anew', async () => {
  const { coach, key, page, press, tap } = await atMachinery('enhancedSlides')
  const sofa = coach.motors.find('sofa slide')
  const left = (seconds: number) => page.locator('.reading').getByText(String(seconds), { exact: true }).waitFor()
  await tap(key('Extend Sofa Slide'))
  await tap('Continue')
  // Let go as soon as the countdown shows 2. It must return to 3, with the slide still at 0.
  await press(key('Extend Sofa Slide'), () => left(2))
  await left(3)
  expect(sofa.position).toBe(0)
  // Timed from just before the touch: more than 3000 ms means that the whole countdown ran, not
  // the 2 seconds that were left.
  const touched = performance.now()
  await press(key('Extend Sofa Slide'), () => expect.poll(() => sofa.position).toBeGreaterThan(0))
  expect(performance.now() - touched).toBeGreaterThan(3000)
})

test('after a touch on one key of an awning, the other one is dead for a second', async () => {
  const { coach, key, page, press, rests, tap } = await atMachinery()
  const awning = coach.motors.find('door awning')
  await tap('Awnings')
  const [extend, retract] = [key('Extend Door Awning'), key('Retract Door Awning')]
  const seen = () => [awning.forward, awning.backward].map(output => output?.lastCommand)
  await extend.waitFor()
  // Clicks both keys in one go inside the page, faster than separate taps could be, so the second
  // falls into the dead time of the first.
  await page.locator('.movers').evaluate(({ children }) => {
    for (const child of children) (child as HTMLElement).click()
  })
  const [ON, OFF] = [1, 3]
  await expect.poll(() => awning.forward.lastCommand).toBe(OFF)
  await rests('Retract Door Awning', false)
  // The other output still has 0, neither ON nor OFF, although its key is free by now: the early
  // click was dropped, not put off.
  expect(seen()).toEqual([OFF, 0])
  await press(retract, () => expect.poll(seen).toEqual([OFF, ON]))
})

test('where the key of an awning takes the place of the one that unlocks it, a second quick tap touches nothing', async () => {
  const { coach, key, page, tap } = await atMachinery('awnings')
  coach.parkBrake(false)
  coach.lights.find('patioAwningExt').locked = true
  const unlock = key('Locked by Park brake - Tap to unlock Patio Awning')
  await unlock.waitFor()
  // Runs in the page, and is true only while the new key is there and still under `.settling`.
  const settles = () => document.querySelector('.settling [aria-label="Extend Patio Awning"]') !== null
  // The wait starts together with the tap, because settling is brief and could be over if it were
  // looked for afterwards.
  await Promise.all([page.waitForFunction(settles), tap(unlock)])
})

test('the bed lift on the home screen has the lock of the lifts, and moves only while its owner can see it', async () => {
  const panel = await atMachinery()
  const { coach, key, latest, page, press, rests, tap } = panel
  const bed = coach.motors.find('bed lift')
  await rests('Retract Bed Slide, Raise Bed', true)
  await tap('Home')
  // The bed moves from the home screen too, as long as the finger stays down, and the `7E` that
  // follows switches it off.
  await press(key('Raise Bed Lift'), () => expect.poll(() => bed.position).toBeGreaterThan(0))
  await expect.poll(latest).toBe(off('7E'))
  coach.ignition(true)
  await rests('Lower Bed Lift', true)
  // Over a remote link the key gives way to a notice, whatever the ignition does.
  await switchLink(panel, 'Remote')
  await page.getByText('The bed lift is not available remotely').waitFor()
})

test('"Extend" of a lift is refused while the ignition is on', async () => {
  const { coach, key, module, press, rests, tap } = await atMachinery()
  const lift = coach.motors.find('cargo lift')
  coach.ignition(true)
  await tap('Lifts')
  await rests('Extend Cargo Lift', true)
  // A dispatched event skips the checks of a normal click, so it reaches the key even though that
  // is locked.
  await key('Extend Cargo Lift').dispatchEvent('click')
  coach.ignition(false)
  await rests('Extend Cargo Lift', false)
  // Looked at only after the key was freed, so a refused click that was kept for later would show
  // up here.
  expect(module.commands.filter(command => command.startsWith('1FEDB'))).toEqual([])
  await press(key('Extend Cargo Lift'), () => expect.poll(() => lift.position).toBeGreaterThan(0))
})

test.each([
  ['leveling', 'levelingConfirm', 'Retract All', 'Stop', '1FFEE 00 00 00 00 00'],
  ['doorLocks', 'doorLocks', 'Unlock Entry Door', 'Lock Cargo Door', '1FEDB 85'],
  ['awnings', 'exteriorConfirm', 'Front Tilt Patio Awning', 'Rear Tilt Patio Awning', '1FEDB 77'],
  ['velkoGenerator', 'acSettings', 'START', 'STOP', '1FFDA 00'],
])(
  'in the coach "%s", a thumb that rests on a key and then scrolls begins nothing that goes on by itself',
  async (coach, customHomePage, key, next, first) => {
    const { page, press, simulator, tap } = await openPairedCoach({ customHomePage }, { coach, latency: 40 })
    // The pages with "Confirm" in their name ask for it first. The others show their keys at once.
    if (/confirm/i.test(customHomePage)) await tap('Confirm')
    const { commands } = simulator.module
    // Commands from the start of the panel are left out by counting from here.
    const before = commands.length
    await press(page.getByRole('button', { name: key, exact: true }), async move => {
      // The thumb rests for 400 ms, long enough to look like a hold, and then moves as for a
      // scroll.
      await page.waitForTimeout(400)
      for (let moved = 20; moved <= 160; moved += 20) await move(0, -moved)
    })
    // The second key is a marker: had the first one started anything, its command would come
    // before this one.
    await tap(page.getByRole('button', { name: next, exact: true }))
    // Only the frames that drive these machines count. Until one has come `find` gives
    // `undefined`, and the poll tries again.
    const driving = () => commands.slice(before).find(command => /^1F(FEE|EDB|FDA)/.test(command))
    await expect.poll(driving).toContain(first)
  },
)
