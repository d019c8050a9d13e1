import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import type { Browser } from 'playwright-core'
import { build, preview, type Rolldown } from 'vite'
import { launchChromium } from '../tests/browser/chromium'
import type { Measure } from './measure'

/** How fast the built panel is on view, and how fast it shows a change. */
export default async function* start(): AsyncGenerator<Measure> {
  const server = await preview({ preview: { port: 0 } })
  const browser = await launchChromium()
  const address = server.resolvedUrls?.local[0] ?? ''

  const starts = []
  for (let count = 0; count < 9; count++) starts.push(await firstDraw(browser, address))
  const { ms, scripts } = starts.sort((one, other) => one.ms - other.ms)[4]
  const size = scripts.reduce((sum, script) => sum + gzipSync(readFileSync(`dist/${script}`)).length, 0)
  yield { name: 'First draw after opening the page', value: ms, unit: 'ms', atMost: 300 }
  yield { name: 'Compressed script before the first draw', value: size / 1024, unit: 'KB', atMost: 100 }

  const { screen, ms: redraw } = await slowestRedraw(browser, address)
  yield { name: `Redraw of the fullest page (${screen})`, value: redraw, unit: 'ms', atMost: 4 }

  await browser.close()
  await server.close()
}

/** Opens the page as a new visitor: when its first text or picture appeared, and which scripts it had asked for by then. */
async function firstDraw(browser: Browser, address: string) {
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } })
  await page.goto(address)
  const drawn = await page.evaluate(async () => {
    const ms = await new Promise<number>(done => {
      const observer = new PerformanceObserver(entries => {
        for (const { name, startTime } of entries.getEntries()) if (name === 'first-contentful-paint') done(startTime)
      })
      observer.observe({ type: 'paint', buffered: true })
    })
    const loaded = performance.getEntriesByType('resource').filter(({ startTime }) => startTime < ms)
    const paths = loaded.map(({ name }) => new URL(name).pathname)
    return { ms, scripts: paths.filter(path => path.endsWith('.js')) }
  })
  await page.close()
  return drawn
}

async function slowestRedraw(browser: Browser, address: string): Promise<{ screen: string; ms: number }> {
  const lib = { entry: 'bench/fullestPage.ts', formats: ['iife' as const], name: 'bench' }
  const built = await build({ logLevel: 'error', build: { write: false, lib } })
  const [{ output }] = built as Rolldown.RolldownOutput[]

  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } })
  // The style of the panel without the panel.
  await page.route('**/*.js', route => route.abort())
  await page.goto(address)
  await page.addScriptTag({ content: output[0].code })
  return page.evaluate('bench.fullestPage()')
}
