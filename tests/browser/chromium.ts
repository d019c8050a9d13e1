import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium, type Locator, type Page } from 'playwright-core'
import { preview } from 'vite'
import { expect, onTestFinished } from 'vitest'
import { type Simulator, type SimulatorOptions, startSimulator } from '../../simulator'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

/** The Chromium that CHROMIUM names, else one on the PATH, else the one that came with `npm install`. */
export async function findChromium(): Promise<string> {
  const { CHROMIUM, PATH = '' } = process.env
  if (CHROMIUM) return CHROMIUM
  const found = PATH.split(delimiter).flatMap(folder => names.map(name => join(folder, name)))
  return found.find(existsSync) ?? unpackChromium()
}

async function unpackChromium(): Promise<string> {
  // Makes it bring its libraries too, which a bare machine lacks.
  process.env.AWS_LAMBDA_JS_RUNTIME ??= 'nodejs20.x'
  const { default: packed } = await import('@sparticuz/chromium')
  return packed.executablePath()
}

export interface PanelOptions {
  width: number
  height: number
  path?: string
  /** Another build than the panel itself. */
  folder?: string
  /** The paths that go to the simulator. */
  proxy?: Simulator['proxy']
}

/** What to touch: the text on it, or `page.locator('.pullTab')`. */
type Target = string | Locator

/** The panel in a browser, under one finger. */
export interface OpenedPanel {
  page: Page
  tap(target: Target): Promise<void>
  press(target: Target, ms: number): Promise<void>
  /** From the middle of the target, by that many pixels. */
  swipe(target: Target, x: number, y: number): Promise<void>
  /** Keeps a picture in .cache/screenshots. */
  screenshot(name: string): Promise<void>
}

/** Serves the built panel and opens it until the end of the test, which fails if anything went wrong on the page. */
export async function openPanel({
  width,
  height,
  path = '',
  folder = '.cache/withoutModule',
  proxy,
}: PanelOptions): Promise<OpenedPanel> {
  const server = await preview({ preview: { port: 0, proxy }, build: { outDir: folder } })
  onTestFinished(() => server.close())
  const browser = await chromium.launch({ executablePath: await findChromium() })
  onTestFinished(() => browser.close())

  const page = await browser.newPage({ viewport: { width, height }, hasTouch: true })
  page.setDefaultTimeout(5000)
  const errors: string[] = []
  onTestFinished(() => expect(errors).toEqual([]))
  page.on('pageerror', error => errors.push(String(error)))
  page.on('console', message => {
    if (message.type() === 'error' && isFault.test(message.text())) errors.push(message.text())
  })
  await page.goto(new URL(path, server.resolvedUrls?.local[0]).href)
  return { page, ...(await finger(page)), screenshot: name => screenshot(page, name) }
}

/** A phone in a simulated coach, whose module has not seen it before. */
export async function openCoach(options?: SimulatorOptions): Promise<OpenedPanel & { simulator: Simulator }> {
  const simulator = await startSimulator(options)
  onTestFinished(() => simulator.close())
  const { proxy } = simulator
  return { simulator, ...(await openPanel({ width: 390, height: 844, folder: '.cache/simulated', proxy })) }
}

/** The same phone once it has been paired, its banner pushed up. */
export async function openPairedCoach(): Promise<OpenedPanel & { simulator: Simulator }> {
  const pin = '246810'
  const coach = await openCoach({ pin })
  const { page, tap, swipe, simulator } = coach
  await tap('SCAN')
  await tap(simulator.module.name)
  await page.getByLabel('Pin', { exact: true }).fill(pin)
  await tap('Authenticate')
  await page.locator('.cover').waitFor({ state: 'detached' })
  await swipe(page.locator('.banner .pullTab'), 0, -100)
  return coach
}

/** The panel with the home screen of workbench.tsx, its banner pushed up. */
export async function openWorkbench(): Promise<OpenedPanel> {
  const panel = await openPanel({ width: 390, height: 844, folder: '.cache/workbench', path: 'workbench.html' })
  await panel.swipe('Vardane', 0, -60)
  return panel
}

/** A fault of the panel, where other errors in its log may come from a server that is out of reach. */
const isFault = /Uncaught|(Type|Reference)Error: (?!Failed to fetch)/

async function screenshot(page: Page, name: string): Promise<void> {
  await page.screenshot({ path: `.cache/screenshots/${name}.png` })
}

/** Touches the page as the device itself would, scrolling included. */
async function finger(page: Page) {
  const device = await page.context().newCDPSession(page)
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    device.send('Input.dispatchTouchEvent', { type, touchPoints })

  const middleOf = async (target: Target) => {
    const element = typeof target === 'string' ? page.getByText(target, { exact: true }) : target
    // Waits until it is in view and at rest.
    await element.tap({ trial: true })
    const box = await element.boundingBox()
    if (!box) throw new Error(`${target} is not in view`)
    return { x: box.x + box.width / 2, y: box.y + box.height / 2 }
  }

  const press = async (target: Target, ms: number) => {
    await send('touchStart', await middleOf(target))
    await page.waitForTimeout(ms)
    await send('touchEnd')
  }

  return {
    press,
    tap: (target: Target) => press(target, 50),
    async swipe(target: Target, x: number, y: number) {
      const start = await middleOf(target)
      await send('touchStart', start)
      for (let step = 1; step <= 10; step++) {
        await send('touchMove', { x: start.x + (x * step) / 10, y: start.y + (y * step) / 10 })
      }
      await send('touchEnd')
    },
  }
}
