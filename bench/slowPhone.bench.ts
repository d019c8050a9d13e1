import type { Page } from 'playwright-core'
import { build, preview } from 'vite'
import { startSimulator } from '../simulator'
import { finger, inUse, launchChromium, pair } from '../tests/browser/chromium'
import { type Measure, percentile95 } from './measure'

/** An old phone is about so many times slower than the machine of a developer. */
const SLOWED = 6
/** What else the machine does only ever slows a page, so the fastest round counts. */
const ROUNDS = 3
const TIMES = 40
/** In ms: by then an icon is there that the page has asked for. */
const PATIENCE = 200

/** How long a finger waits for its answer on an old phone. */
export default async function* slowPhone(): AsyncGenerator<Measure> {
  const outDir = '.cache/simulated'
  await build({ logLevel: 'warn', mode: 'simulator', build: { outDir } })
  const simulator = await startSimulator()
  const { proxy } = simulator
  const server = await preview({ logLevel: 'silent', preview: { port: 0, proxy }, build: { outDir } })
  const browser = await launchChromium()
  const page = await browser.newPage({ viewport: { width: 360, height: 640 }, hasTouch: true })
  await page.goto(server.resolvedUrls?.local[0] ?? '')
  const phone = await finger(page)
  await pair({ ...phone, simulator })
  await inUse(page)
  await phone.swipe(page.locator('.banner .pullTab'), 0, -100)

  const device = await page.context().newCDPSession(page)
  await device.send('Emulation.setCPUThrottlingRate', { rate: SLOWED })
  const open = async (screen: string) => {
    await phone.tap(page.locator('#footerNav .pullTab'))
    return answer(page, () => phone.tap(page.locator('.navIcons').getByText(screen, { exact: true })))
  }
  await open('Climate')
  let [opened, switched] = [Infinity, Infinity]
  for (let round = 0; round < ROUNDS; round++) {
    const [openings, switches]: number[][] = [[], []]
    for (let count = 0; count < TIMES; count++) {
      await open('Lights')
      switches.push(await answer(page, () => phone.tap(page.locator('main button', { hasText: 'Ceiling' }).first())))
      openings.push(await open('Climate'))
    }
    opened = Math.min(opened, percentile95(openings))
    switched = Math.min(switched, percentile95(switches))
  }
  await browser.close()
  await server.close()
  await simulator.close()

  const circumstances = `the processor slowed ${SLOWED} times, 95th percentile`
  yield { name: `A page that opens again, ${circumstances}`, value: opened, unit: 'ms', atMost: 100 }
  yield { name: `The answer to a touch, ${circumstances}`, value: switched, unit: 'ms', atMost: 100 }
}

/**
 * In ms: from the lifting of the finger until what it does is on the display, icons included.
 *
 * It counts from when the page hears of the finger: the browser holds back one that only a test moves, until a display frame of
 * its own, even on an empty page.
 */
async function answer(page: Page, tap: () => Promise<void>): Promise<number> {
  const answered = page.evaluate(
    patience =>
      new Promise<number>(done => {
        const events: PerformanceEntry[] = []
        const observer = new PerformanceObserver(list => events.push(...list.getEntries()))
        observer.observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit)
        const onTouchEnd = ({ timeStamp }: Event) => {
          const lifted = performance.now()
          performance.clearResourceTimings()
          setTimeout(() => {
            observer.disconnect()
            // The browser tells for each event when the display frame was shown that it has led to.
            const event = events.find(({ name, startTime }) => name === 'touchend' && startTime === timeStamp)
            const shown = event ? event.startTime + event.duration : lifted
            const icons = performance.getEntriesByType('resource').filter(({ name }) => name.endsWith('.svg'))
            const loaded = icons.map(icon => (icon as PerformanceResourceTiming).responseEnd)
            done(Math.max(shown, ...loaded) - lifted)
          }, patience)
        }
        addEventListener('touchend', onTouchEnd, { capture: true, once: true })
      }),
    PATIENCE,
  )
  await tap()
  return answered
}
