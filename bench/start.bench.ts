import type { Browser } from 'playwright-core'
import { build, preview, type Rolldown } from 'vite'
import { launchChromium } from '../tests/browser/chromium'
import type { Measure } from './measure'

/** A wall panel or an old phone is about so many times slower than the machine of a developer. */
const SLOWED = 4

/** How fast the built panel is on view, and how fast it shows a change. */
export default async function* start(): AsyncGenerator<Measure> {
  const server = await preview({ preview: { port: 0 } })
  const browser = await launchChromium()
  const address = server.resolvedUrls?.local[0] ?? ''

  // Whatever else the machine does only adds to it: the fastest start counts.
  let fastest = Infinity
  for (let count = 0; count < 9; count++) fastest = Math.min(fastest, await firstDraw(browser, address))
  yield { name: `First draw, the processor slowed ${SLOWED} times`, value: fastest, unit: 'ms', atMost: 600 }

  const { screen, ms: redraw } = await slowestRedraw(browser, address)
  yield { name: `Redraw of the fullest page (${screen})`, value: redraw, unit: 'ms', atMost: 4 }

  await browser.close()
  await server.close()
}

/** Opens the page as a new visitor: after how many ms its first text or picture appeared. */
async function firstDraw(browser: Browser, address: string): Promise<number> {
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } })
  const device = await page.context().newCDPSession(page)
  await device.send('Emulation.setCPUThrottlingRate', { rate: SLOWED })
  await page.goto(address)
  const ms = await page.evaluate(
    () =>
      new Promise<number>(done => {
        const observer = new PerformanceObserver(entries => {
          for (const { name, startTime } of entries.getEntries()) if (name === 'first-contentful-paint') done(startTime)
        })
        observer.observe({ type: 'paint', buffered: true })
      }),
  )
  await page.close()
  return ms
}

async function slowestRedraw(browser: Browser, address: string): Promise<{ screen: string; ms: number }> {
  const lib = { entry: 'bench/fullestPage.ts', formats: ['iife' as const], name: 'bench' }
  const built = await build({ logLevel: 'error', build: { write: false, lib } })
  const [{ output }] = built as Rolldown.RolldownOutput[]

  // The measure itself is no file of the panel, which its policy would not load.
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 }, bypassCSP: true })
  // The style of the panel without the panel.
  await page.route('**/*.js', route => route.abort())
  await page.goto(address)
  await page.addScriptTag({ content: output[0].code })
  return page.evaluate('bench.fullestPage()')
}
