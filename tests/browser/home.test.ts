/*
 * Checks what an owner can arrange on the home screen and what its keys send. Where a test needs
 * keys with warnings or vents, `restart` reloads the workbench with a configuration made up here,
 * and `drivenOn` collects the outputs that the page then reports on its console as sent. The other
 * tests pair with a simulated coach. Settings are checked across a reload, since they have to
 * outlive the page.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import config from '../../app/json/config.json'
import { type OpenedPanel, openPairedCoach, openWorkbench } from './chromium'

const DIMMER = '0x19FEDB00'
/**
 * One CAN command in a list of its own, with the output as its second value: `command(42)`
 * contains `0x42`, which is what `drivenOn` reports when it is sent.
 */
const command = (byte: number) => [`can,${DIMMER},0x${byte},0xFF,0xFB,0x05,0xFF,0x00,0xFF,0xFF`]

/** The usual coach, with a fan that must not start by accident, a roof vent, and a mode for the night. */
const coachWithUtilities = {
  ...config,
  actionItems: [{ displayName: '<img src=x onerror=alert(1)>', on: command(60), off: command(61) }],
  circuits: {
    ...config.circuits,
    dcLoad: { circuits: {} },
    dcDim: {
      circuits: {
        41: {
          refName: 'porchFanToggle',
          type: 'homeUtilities',
          name: 'Porch Fan',
          setWarning: true,
          confirmTimer: 1,
          holdRelease: command(41),
        },
        42: { refName: 'ventOpen', type: 'homeUtilities', name: 'Vent Open', press: command(42) },
        43: { refName: 'ventClose', type: 'homeUtilities', name: 'Vent Close', press: command(43) },
      },
    },
  },
}

/** The outputs that are driven from now on. */
function drivenOn(page: Page): string[] {
  // The listener goes on filling this array after it was returned, so callers keep the reference
  // and poll it. Output driven before the call is not in it.
  const driven: string[] = []
  page.on('console', message => {
    // A line such as "sent 0x19FEDB00 0x42 ..." adds `0x42`. Other console lines and other message
    // ids are passed over.
    const [word, id, output] = message.text().split(' ')
    if (word === 'sent' && id === DIMMER) driven.push(output)
  })
  return driven
}

/** The workbench in that coach, after a start of the panel. */
async function restart({ page, swipe }: OpenedPanel): Promise<void> {
  // The route has to be in place before the reload, because the page is to start with this
  // configuration.
  await page.route('**/config-*.json', route => route.fulfill({ json: coachWithUtilities }))
  await page.reload()
  await swipe('Vardane', 0, -60)
}

test('a light that was chosen for the home screen is switched there, and is still there after a restart', async () => {
  const { page, tap, simulator } = await openPairedCoach()
  const footer = page.locator('.navIcons')
  // Limited to the lights of the home screen, so that the key of the same name on the lights page
  // can't match.
  const accent = page.locator('#lightingDiv').getByText('Accent')
  await tap(footer.getByText('Lights'))
  await tap(page.getByLabel('Favorites'))
  await tap('Accent')
  await tap(footer.getByText('Home'))
  await tap(accent)
  await expect.poll(() => simulator.coach.light('front accent')).toBe(100)
  await page.locator('#lightingDiv .lightActive').getByText('Accent').waitFor()
  // A reload drops what the page holds in memory, so the favorite has to come from what was
  // stored.
  await page.reload()
  await accent.waitFor()
})

test('the panel opens on the page that the owner wants to see first', async () => {
  const { page } = await openPairedCoach({ customHomePage: 'lights', customSubPage: 'rear' })
  await page.locator('.zoneSelected').getByText('Rear').waitFor()
})

test('the home screen comes back as its owner has arranged it', async () => {
  const panel = await openWorkbench()
  const { page, tap } = panel
  const moved = page.locator('#lightingDiv, #homeUtilDiv, #actionDiv')
  const widgets = () => moved.evaluateAll(boxes => boxes.map(({ id }) => id))
  await restart(panel)
  // Listening begins after the restart, so nothing that is sent during the start counts.
  const driven = drivenOn(page)
  await tap('Customize')
  const open = page.getByText('Open', { exact: true })
  await open.scrollIntoViewIfNeeded()
  const key = await open.boundingBox()
  // Tapped by its coordinates, which skips the checks a locator makes before a tap. While the
  // screen is being arranged, this key must not drive its output.
  if (key) await page.touchscreen.tap(key.x + 5, key.y + 5)
  await tap(page.locator('#lightingDiv').getByLabel('On the home screen'))
  await tap(page.locator('#actionDiv').getByLabel('Up'))
  // A widget that is left out goes to the end and stays visible while arranging. `Up` then puts
  // the action modes above the utilities. Only saving takes the lights off the screen.
  await expect.poll(widgets).toEqual(['actionDiv', 'homeUtilDiv', 'lightingDiv'])
  await tap('Save & Exit')
  await expect.poll(widgets).toEqual(['actionDiv', 'homeUtilDiv'])
  expect(driven).toEqual([])
  await tap(open)
  // The same key works again after saving. Its single `0x42` also shows that the earlier tap was
  // not just late.
  await expect.poll(() => driven).toEqual(['0x42'])

  await restart(panel)
  await tap('Home Screen')
  await expect.poll(widgets).toEqual(['actionDiv', 'homeUtilDiv'])
})

test('the help tells of what the coach has on its home screen', async () => {
  const { page, screenshot, tap } = await openPairedCoach({}, { coach: 'jaboniSolar' })
  await page.locator('#solarChargerDiv').waitFor()
  await tap(page.locator('#footerNav .pullTab'))
  await tap(page.locator('#footerNav').getByLabel('Help'))
  const topics = page.locator('.helpPage [aria-expanded]')
  // The whole list is compared, so a topic for equipment that this coach does not show would fail
  // as well.
  await expect
    .poll(() => topics.allTextContents())
    .toEqual(['Lights', 'Shades', 'HVAC', 'Tanks', 'Power', 'Solar Charger'])
  await tap(topics.last())
  await screenshot('homeHelp')
})

test('the page stays where it is when a widget is left out, and with a widget that is moved', async () => {
  const { page, tap } = await openPairedCoach({ customHomePage: 'personalizePage' })
  await tap('Customize Home Page')
  await tap(page.getByLabel('Climate on the home screen'))
  // The widget moves to the end of the page when it is left out. The page must not scroll after
  // it.
  await page.locator('section:last-child').getByLabel('Climate on the home screen').waitFor()
  // The mouse that follows a finger has come by now.
  await page.locator('body:not(.settling)').waitFor()
  expect(await page.locator('.contentArea').evaluate(({ scrollTop }) => scrollTop)).toBe(0)

  const down = page.getByLabel('Lights Down')
  // Measured before the tap: the widget goes down by one place, and the page has to scroll along
  // so that its key stays under the finger.
  const place = await down.boundingBox()
  await tap(down)
  await page.locator('#lightingDiv:nth-child(2)').waitFor()
  // With 0 digits, `toBeCloseTo` accepts less than half a pixel of difference.
  expect((await down.boundingBox())?.y).toBeCloseTo(place?.y ?? 0, 0)
})

test('a key with a warning switches only once that was confirmed', async () => {
  const panel = await openWorkbench()
  const { page, tap, press } = panel
  const sent = drivenOn(page)
  await restart(panel)
  await tap('Home Screen')
  await tap('Porch Fan')
  await tap('Cancel')
  await tap('Open')
  // The vent serves as a marker: had the cancelled fan been switched, its `0x41` would be in the
  // list too.
  await expect.poll(() => sent).toEqual(['0x42'])
  await tap('Porch Fan')
  // The finger stays on "Confirm" until the fan is driven, as its warning has a timer.
  await press('Confirm', () => expect.poll(() => sent).toEqual(['0x42', '0x41']))
  await tap(page.getByLabel('Action Modes'))
  // The name looks like markup. It is only found as text if the page did not turn it into an
  // element.
  await page.getByText('<img src=x onerror=alert(1)>').waitFor()
})
