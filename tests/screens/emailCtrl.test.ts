/*
 * Checks the support mail: its text, the description it demands, and what the owner is told once
 * it is on its way. With the default settings the mail lands in platform.mails; with
 * useNativeEmailClient off it goes through platform.fetch, whose answer decides the message and
 * the screen.
 */
import { expect, test } from 'vitest'
import { aPanel, type Panel } from '../panel'

/**
 * Lines are split at CRLF only, so the line feed that Ann typed stays within her description.
 */
const body = ({ platform }: Panel) => platform.mails[0].body.split('\r\n')

test('support gets to know who writes, about what and in which coach', async () => {
  const panel = aPanel({ stored: { BLEName: 'VARD-104207' } })
  const { RootState, build, emailCtrl, platform } = panel
  Object.assign(RootState, {
    coach: { manufacturer: 'Ostrelin', make: 'Corvelle', ver: 'V1', minorVer: 2 },
    selectedFloorPlan: 'J',
    serverVersion: '05.02 | 02.28 | 01.16',
    configVersion: 'V2-102918',
  })
  Object.assign(emailCtrl.info, { name: 'Ann', phoneNumber: '555 0101', description: 'Lights\nout' })
  await emailCtrl.sendEmail()
  expect(platform.mails[0].to).toEqual([build.supportAddress])
  // The pattern is open at its end, because the text of a date goes on with the time zone.
  expect(platform.mails[0].subject).toMatch(/^Tech Support Request Fri Jan 01 2027 12:00:00/)
  expect(body(panel)).toEqual([
    'User Info: ',
    'Name: Ann',
    'Number: 555 0101',
    'Description: Lights\nout',
    '',
    'Coach Info: ',
    'Make: Ostrelin',
    'Model: Corvelle',
    'Version: V1',
    'Minor Version: 2',
    'Floor plan: J',
    'Module: VARD-104207',
    'Module Firmware: 05.02 | 02.28 | 01.16',
    'Config: V2-102918',
  ])
  expect(emailCtrl.info.name).toBe('Ann')
})

test('a description is needed, everything else may be unknown', async () => {
  const panel = aPanel()
  const { emailCtrl, platform } = panel
  // Spaces around the text do not count: "light" has five letters and is refused, "lights" has six
  // and passes.
  emailCtrl.info.description = '  light  '
  await emailCtrl.sendEmail()
  expect([platform.mails, platform.shown]).toEqual([[], ['Discription of your issue is to short.']])
  emailCtrl.info.description = '  lights  '
  await emailCtrl.sendEmail()
  expect(body(panel).slice(1, 3)).toEqual(['Name: No name given', 'Number: No phone number given'])
  // The eight are the lines on the coach, from Make to Config.
  expect(body(panel).filter(line => line.endsWith(': unknown'))).toHaveLength(8)
})

test.each([
  ['is said to be sent once the relay has it', 200, 'settings', /^email has been sent!$/],
  ['that the relay refuses is said to have failed', 500, 'techSupportEmail', /could not be sent/],
])('a mail %s', async (_, status, screen, text) => {
  const { RootState, emailCtrl, navSvc, platform } = aPanel()
  let answer = (_: Response) => {}
  // The promise stays open until answer is called, which leaves time to look at the sending state.
  // sendEmail must reach fetch before it first waits; otherwise answer would still be the empty
  // function and the test would hang.
  platform.fetch = () => new Promise(resolve => (answer = resolve))
  RootState.changeScreen('techSupportEmail', 'footer')
  Object.assign(emailCtrl.info, { description: 'Lights out', useNativeEmailClient: false })
  const sending = emailCtrl.sendEmail()
  expect([emailCtrl.sending, platform.shown]).toEqual([true, []])
  answer(new Response('', { status }))
  await sending
  expect([emailCtrl.sending, navSvc.currentScreen, platform.shown]).toEqual([
    false,
    screen,
    [expect.stringMatching(text)],
  ])
})
