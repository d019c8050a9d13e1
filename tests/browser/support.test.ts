/*
 * Covers both ways to reach support: a mail, and a log that support can follow live. The mail
 * story uses the usual build and breaks the network for a while; the log story needs a production
 * build, which is made once before both.
 */
import { build } from 'vite'
import { beforeAll, expect, test, vi } from 'vitest'
import { openPairedCoach } from './chromium'

const atSettings = { customHomePage: 'settings' }
const PRODUCTION = '.cache/inProduction'

/** Only such a panel lets support follow its log. */
beforeAll(async () => {
  // The variable has to be set while the build runs. It is taken back afterwards so that it does
  // not reach the stories.
  vi.stubEnv('HALVORN_PRODUCTION', 'true')
  await build({ logLevel: 'warn', mode: 'simulator', build: { outDir: PRODUCTION } })
  vi.unstubAllEnvs()
})

test('a mail to support that cannot leave is kept, and leaves later', async () => {
  const told: string[] = []
  const { page, tap } = await openPairedCoach(atSettings, { tell: line => told.push(line) })
  const dialogs: string[] = []
  // A page stands still until its dialog is answered, so each message is noted and then accepted.
  page.on('dialog', dialog => {
    dialogs.push(dialog.message())
    dialog.accept()
  })
  await tap('Support')
  await page.getByLabel('Your Name:').fill('Ann')
  await page.getByLabel('Description').fill('The porch light stays dark.')
  await tap(page.getByLabel('Send using native email client?'))
  // A phone closes its keyboard with it.
  await page.locator('textarea:focus').waitFor({ state: 'detached' })

  await page.route('**/simulator/mail/**', route => route.abort())
  await tap('Submit')
  await expect.poll(() => dialogs).toEqual([expect.stringContaining('The email could not be sent.')])
  await page.unroute('**/simulator/mail/**')
  // Nothing is typed again before this second attempt, so the name and description found in the
  // mail show that the form was kept.
  await tap('Submit')
  await expect.poll(() => dialogs.at(-1)).toBe('email has been sent!')
  const mail = told.find(line => line.startsWith('mail to support@'))
  expect(mail).toMatch(/Name: Ann[\s\S]*Description: The porch light stays dark\.[\s\S]*Module: VARD-104207/)
})

test('support follows the log only while the owner lets it', async () => {
  const { page, tap, simulator } = await openPairedCoach(atSettings, { folder: PRODUCTION })
  const { open: rooms } = simulator.support
  await tap('Support')
  await tap('Remote Help')
  const room = await page.locator('.pin').innerText()
  await tap('Enable Remote Help')
  await expect.poll(() => rooms.has(room)).toBe(true)
  await tap(page.locator('.navIcons').getByText('Lights'))
  // The text serves as a pattern: the two dots stand for any sender of two characters, and the
  // data must begin with 01.
  const told = (DGN: string) => expect.stringMatching(`{"DGN":"${DGN}","SA":"..","CAN":"01 .*"}`)
  await tap('Ceiling')
  // Both the command and the status of the light must be in the room; other lines and their order
  // do not matter.
  await expect.poll(() => rooms.get(room)).toEqual(expect.arrayContaining([told('1FEDB'), told('1FEDA')]))
  await tap(page.getByRole('button', { name: `Support Enabled (tap to disable) ${room}` }))
  await expect.poll(() => rooms.size).toBe(0)
  await page.getByText('Support Enabled').waitFor({ state: 'detached' })
})
