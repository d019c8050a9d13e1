import type { Page } from 'playwright-core'
import { build, preview } from 'vite'
import { startSimulator } from '../simulator'
import type { Coach } from '../simulator/coach/Coach'
import { DGN } from '../simulator/coach/DGN'
import { finger, launchChromium, pair } from '../tests/browser/chromium'
import { type Measure, percentile95 } from './measure'

const TIMES = 100
const LIGHT = 1
/** The output that moves a slide, and the command that switches it off. */
const [SLIDE, OFF] = [110, 3]
/** In ms: by then a finger has started what it rests on. */
const TOUCH = 300
/** So many frames a second fill a bus of 250 kbit/s. */
const FULL_RATE = 1800
const DISPLAY_FRAME = 1000 / 60

/** The same clock as the page's. */
const now = () => performance.timeOrigin + performance.now()

/**
 * A light that is switched on in the coach and off on the panel, and a slide that starts and stops with a finger, again and
 * again while the bus is full.
 */
export default async function* touch(): AsyncGenerator<Measure> {
  const outDir = '.cache/simulated'
  await build({ logLevel: 'warn', mode: 'simulator', build: { outDir } })
  const simulator = await startSimulator({ coach: 'machinery' })
  const { coach, proxy } = simulator
  // It would report that the browser leaves.
  const server = await preview({ logLevel: 'silent', preview: { port: 0, proxy }, build: { outDir } })
  const browser = await launchChromium()
  const page = await browser.newPage({ viewport: { width: 390, height: 844 }, hasTouch: true })
  const opened = now()
  await page.goto(server.resolvedUrls?.local[0] ?? '')
  const phone = await finger(page)
  await pair({ ...phone, simulator })
  await phone.swipe(page.locator('.banner .pullTab'), 0, -100)
  await phone.tap(page.locator('.navIcons').getByText('Lights'))

  const lit = page.locator('.lightActive', { hasText: 'Ceiling' })
  coach.light('front ceiling', 100)
  await lit.waitFor()
  yield {
    name: 'From opening a new phone to its first live light',
    value: (now() - opened) / 1000,
    unit: 's',
    atMost: 10,
  }
  coach.light('front ceiling', 0)
  await lit.waitFor({ state: 'detached' })

  const rush = fillBus(coach)
  const onBus = listen(coach)
  await watch(page)
  for (let count = 0; count < TIMES; count++) {
    coach.light('front ceiling', 100)
    await phone.tap(lit)
    await lit.waitFor({ state: 'detached' })
  }
  const onPage = await seen(page)

  await phone.tap(page.locator('#footerNav .pullTab'))
  await phone.tap(page.locator('.navIcons').getByText('Exterior'))
  await phone.tap('Confirm')
  const key = page.getByRole('button', { name: 'Extend Sofa Slide' })
  await key.waitFor()
  await page.evaluate('seen.touches = []')
  for (let count = 0; count < TIMES; count++) await phone.press(key, TOUCH)
  const { touches: lifts } = await seen(page)
  clearInterval(rush)
  await browser.close()
  await server.close()
  await simulator.close()

  yield {
    name: 'From a touch to its frame on a full bus, 95th percentile',
    value: percentile95(between(onPage.touches, onBus.commands)),
    unit: 'ms',
    atMost: 20,
  }
  yield {
    name: 'From a status there to the display frame with the glowing key, 95th percentile',
    value: percentile95(between(onBus.statuses, onPage.glows)),
    unit: 'ms',
    atMost: 2 * DISPLAY_FRAME,
  }
  yield {
    name: 'From the lifting of a finger to the stop of a slide there, 95th percentile',
    value: percentile95(between(lifts, onBus.stops)),
    unit: 'ms',
    atMost: 50,
  }
}

/** Lets the coach live so fast that its devices fill the bus. */
function fillBus(coach: Coach): NodeJS.Timeout {
  const start = now()
  let frames = 0
  coach.bus.join({ hear: () => frames++ })
  return setInterval(() => {
    while (frames < ((now() - start) * FULL_RATE) / 1000) coach.advance(0.1)
  }, 5)
}

/** When the light was told to change, when it first said that it is on, and when the slide was told to stop. */
function listen({ bus }: Coach) {
  const [commands, statuses, stops]: number[][] = [[], [], []]
  let wasOn = false
  bus.join({
    hear({ dgn, data }) {
      if (dgn === DGN.DC_DIMMER_COMMAND_3 && data[0] === SLIDE && data[3] === OFF) stops.push(now())
      if (data[0] !== LIGHT) return
      if (dgn === DGN.DC_DIMMER_COMMAND_3) commands.push(now())
      if (dgn !== DGN.DC_DIMMER_STATUS_3) return
      const isOn = (data[6] & 4) !== 0
      if (isOn && !wasOn) statuses.push(now())
      wasOn = isOn
    },
  })
  return { commands, statuses, stops }
}

interface Seen {
  touches: number[]
  glows: number[]
}

const seen = (page: Page) => page.evaluate<Seen>('seen')

/**
 * Notes on the page when it gets a touch, and the display frames in which a key begins to glow.
 *
 * What the browser itself takes to hand on a touch, up to a display frame, is the same on an empty page.
 */
function watch(page: Page): Promise<void> {
  return page.evaluate(() => {
    const seen: Seen = { touches: [], glows: [] }
    Object.assign(globalThis, { seen })
    const onTouchEnd = () => seen.touches.push(performance.timeOrigin + performance.now())
    addEventListener('touchend', onTouchEnd, { capture: true })
    new MutationObserver(changes => {
      const isGlowing = changes.some(({ target }) => (target as Element).matches('.lightActive'))
      if (isGlowing) seen.glows.push(performance.timeOrigin + Number(document.timeline.currentTime))
    }).observe(document.body, { subtree: true, attributeFilter: ['class'] })
  })
}

function between(starts: number[], ends: number[]): number[] {
  if (starts.length !== TIMES || ends.length !== TIMES) throw new Error(`${starts.length} starts, ${ends.length} ends`)
  return ends.map((end, i) => end - starts[i])
}
