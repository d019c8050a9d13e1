import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { type Browser, chromium, type Locator, type Page } from 'playwright-core'
import { preview } from 'vite'
import { expect, onTestFinished } from 'vitest'
import { type Simulator, type SimulatorOptions, startSimulator } from '../../simulator'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

/**
 * Starts the browser.
 *
 * It would add these variables to its environment while other threads of it read them, and now and then die of that.
 */
export async function launchChromium(): Promise<Browser> {
  const env = { ...process.env, FC_FONTATIONS: '1', DBUS_SESSION_BUS_ADDRESS: 'disabled:' }
  return chromium.launch({ executablePath: await findChromium(), env })
}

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

interface PanelOptions {
  width: number
  height: number
  path?: string
  /** Another build than the panel itself. */
  folder?: string
  /** What the panel has stored, by its keys. */
  stored?: Record<string, string>
  /** The paths that go to the simulator. */
  proxy?: Simulator['proxy']
}

/** What to touch: the text on it, or `page.locator('.pullTab')`. */
type Target = string | Locator

/** Moves the finger to so many pixels from where it came down. */
type Move = (x: number, y: number) => Promise<unknown>

type Until = number | ((move: Move) => Promise<unknown>)

/** The panel in a browser, under one finger. */
export interface OpenedPanel {
  page: Page
  tap(target: Target): Promise<void>
  /** For so many ms, or until something is the case. */
  press(target: Target, until: Until): Promise<void>
  /** From the middle of the target, by that many pixels. */
  swipe(target: Target, x: number, y: number): Promise<void>
  /** Keeps a picture in .cache/screenshots. */
  screenshot(name: string): Promise<void>
}

export type CoachWithPanel = OpenedPanel & { simulator: Simulator }

/** Serves the built panel and opens it until the end of the test, which fails if anything went wrong on the page. */
export async function openPanel({
  width,
  height,
  path = '',
  folder = '.cache/withoutModule',
  stored = {},
  proxy,
}: PanelOptions): Promise<OpenedPanel> {
  const server = await preview({ preview: { port: 0, proxy }, build: { outDir: folder } })
  onTestFinished(() => server.close())
  const browser = await launchChromium()
  onTestFinished(() => browser.close())

  const address = server.resolvedUrls?.local[0] ?? ''
  const localStorage = Object.entries(stored).map(([key, value]) => ({ name: `halvorn.${key}`, value }))
  const storageState = { cookies: [], origins: [{ origin: new URL(address).origin, localStorage }] }
  const page = await browser.newPage({ viewport: { width, height }, hasTouch: true, storageState })
  page.setDefaultTimeout(20_000)
  const errors: string[] = []
  onTestFinished(() => expect(errors).toEqual([]))
  page.on('pageerror', error => errors.push(String(error)))
  page.on('console', message => {
    if (message.type() === 'error' && isFault.test(message.text())) errors.push(message.text())
  })
  await page.goto(new URL(path, address).href)
  return { ...(await finger(page)), screenshot: name => screenshot(page, name) }
}

/** A phone in a simulated coach, whose module has not seen it before. */
export async function openCoach(options?: SimulatorOptions): Promise<CoachWithPanel> {
  return openBeside(await startSimulator(options))
}

/**
 * A phone that the module knows, its banner pushed up. What else it has stored can be given, and `{ coach: 'everything' }`.
 *
 * A story of another build than the usual one names its folder.
 */
export async function openPairedCoach(
  stored: Record<string, string> = {},
  { folder, ...options }: SimulatorOptions & Pick<PanelOptions, 'folder'> = {},
): Promise<CoachWithPanel> {
  const simulator = await startSimulator(options)
  const { name, address, guard } = simulator.module
  const pairing = { BLEName: name, blePairedDevice: address, blePinCode: guard.pin }
  const coach = await openBeside(simulator, { ...pairing, ...stored }, folder)
  await inUse(coach.page)
  // The panel may just do it by itself.
  await coach.page.evaluate(() => document.querySelector<HTMLElement>('.banner [aria-expanded=true]')?.click())
  await coach.page.locator('.banner.closed').waitFor()
  return coach
}

/** The panel is drawn and nothing lies over it: from now on it takes touches. */
export function inUse(page: Page): Promise<void> {
  return page.locator('body:has(.banner):not(:has(.cover))').waitFor()
}

async function openBeside(
  simulator: Simulator,
  stored?: Record<string, string>,
  folder = '.cache/simulated',
): Promise<CoachWithPanel> {
  onTestFinished(() => simulator.close())
  const { proxy } = simulator
  return { simulator, ...(await openPanel({ width: 390, height: 844, folder, stored, proxy })) }
}

type NewPhone = Pick<CoachWithPanel, 'page' | 'tap' | 'simulator'>

/** Finds the module and gives it a PIN, which is the right one unless another is given. */
export async function pair(phone: NewPhone, pin?: string): Promise<void> {
  await phone.tap('SCAN')
  await phone.tap(phone.simulator.module.name)
  await enterPin(phone, pin)
}

export async function enterPin({ page, tap, simulator }: NewPhone, pin = simulator.module.guard.pin): Promise<void> {
  await page.getByLabel('Pin', { exact: true }).fill(pin)
  await tap('Authenticate')
}

/** Goes over to the relay server, or back to the module itself, and to a screen. */
export async function switchLink({ page, tap }: OpenedPanel, to: 'Remote' | 'Local', screen?: string): Promise<void> {
  await tap(page.getByLabel('Connections'))
  await tap(`Switch to ${to}`)
  if (screen) await tap(page.locator('.navIcons').getByText(screen))
}

/**
 * To be awaited before the page gets a clock that can be moved, and before each leap: what is on its way to the module then
 * would count as lost.
 */
export async function isQuiet(simulator: Simulator): Promise<void> {
  await expect.poll(() => simulator.silence).toBeGreaterThan(200)
}

/** Brings the app to the foreground, or into the background. */
export function showApp(page: Page, isShown: boolean): Promise<void> {
  return page.evaluate(hidden => {
    Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  }, !isShown)
}

/** The panel with the home screen of workbench.tsx, its banner pushed up. */
export async function openWorkbench(): Promise<OpenedPanel> {
  const panel = await openPanel({ width: 390, height: 844, path: 'tests/browser/workbench.html' })
  await panel.swipe('Vardane', 0, -60)
  return panel
}

/** A fault of the panel, where other errors in its log may come from a server that is out of reach. */
const isFault = /Uncaught|Content Security Policy|(Type|Reference)Error: (?!Failed to fetch)/

async function screenshot(page: Page, name: string): Promise<void> {
  await page.screenshot({ path: `.cache/screenshots/${name}.png` })
}

/** Touches the page as the device itself would, scrolling included. */
export async function finger(page: Page) {
  const device = await page.context().newCDPSession(page)
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    device.send('Input.dispatchTouchEvent', { type, touchPoints })

  const middleOf = async (target: Target) => {
    const element = typeof target === 'string' ? page.getByText(target, { exact: true }) : target
    // Waits until it is in view and at rest.
    await element.tap({ trial: true })
    // The page says only in the next frame that it was scrolled.
    await page.evaluate(() => new Promise(requestAnimationFrame))
    await page.locator('body:not(.settling)').waitFor()
    const box = await element.boundingBox()
    if (!box) throw new Error(`${target} is not in view`)
    return { x: box.x + box.width / 2, y: box.y + box.height / 2 }
  }

  const press = async (target: Target, until: Until) => {
    const start = await middleOf(target)
    const move: Move = (x, y) => send('touchMove', { x: start.x + x, y: start.y + y })
    await send('touchStart', start)
    await (typeof until === 'number' ? page.waitForTimeout(until) : until(move))
    await send('touchEnd')
  }

  return {
    page,
    press,
    async tap(target: Target) {
      const place = await middleOf(target)
      // A finger that lifted only once the page has answered would rest on it for long where the machine is busy.
      const touched = send('touchStart', place)
      await page.waitForTimeout(50)
      await Promise.all([touched, send('touchEnd')])
    },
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
