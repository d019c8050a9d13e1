/*
 * Checks how a mail is put into a form for the relay, and what is reported if that fails. The post
 * helper sends one mail through a panel whose fetch is replaced, then decodes the posted body into
 * fields. Further tests cover the limit on length, a relay that fails, and the way through the
 * mail app of the device.
 */
import { expect, test, vi } from 'vitest'
import { buildSettings } from '../../app/build'
import type { MailRequest } from '../../app/rvc/mailRelay'
import { aPanel } from '../panel'

const build = {
  ...buildSettings,
  mailRelay: 'https://mail.example',
  mailRelayAccess: 'key=secret',
  mailRelayRecipient: 'panel@mail.example',
  supportAddress: 'support@mail.example',
}

async function post(mail: MailRequest, answer = new Response('', { status: 200, statusText: 'OK' })) {
  const panel = aPanel({ build })
  panel.platform.fetch = vi.fn(async () => answer)
  const sent = await panel.dgnSvc.sendEmail(mail)
  const [url, request] = vi.mocked(panel.platform.fetch).mock.calls[0]
  // The raw body is kept beside the decoded fields, since decoding hides the leading '&' that one
  // test looks for.
  const body = String(request?.body)
  return { sent, url, body, fields: Object.fromEntries(new URLSearchParams(body)) }
}

test('a mail is posted as one form, whatever its texts hold', async () => {
  const { sent, url, body, fields } = await post({
    emailList: ['a@b.c', 'd@e.f'],
    ccList: 'a@b.c; aa@b.c',
    subject: 'Help',
    name: 'Ann',
    description: 'lights&subject=x + 100 %',
    attachments: 'log',
  })
  expect(sent).toBe(true)
  expect(url).toBe('https://mail.example/v1/email?key=secret')
  expect(body).toMatch(/^&emailList=/)
  expect(Object.entries(fields)).toEqual([
    ['emailList', 'a@b.c;d@e.f'],
    ['ccList', 'aa@b.c'],
    ['subject', 'Help'],
    ['name', 'Ann'],
    ['description', 'lights&subject=x + 100 %'],
    ['attachment0', 'log'],
  ])
})

test('a mail to nobody goes to the default recipient alone', async () => {
  // With a body given, the description is not sent.
  const { fields } = await post({ ccList: '', body: 'Hello', description: 'not sent' })
  expect(fields).toEqual({ emailList: 'panel@mail.example', subject: 'No Subject', body: 'Hello' })
})

test('what makes a mail too long is left out, and the rest still goes', async () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  // Length counts after encoding: each '&' becomes '%26', so 700 of them take 2100 characters. The
  // attachment that still fits keeps its number, attachment1, although number 0 is left out.
  const { fields } = await post({
    name: 'Ann',
    description: '&'.repeat(700),
    make: 'V2',
    attachments: ['a'.repeat(2000), 'b'],
  })
  expect(Object.keys(fields)).toEqual(['emailList', 'subject', 'name', 'make', 'attachment1'])
  expect(error).toHaveBeenCalledTimes(2)
})

// The refusal repeats the access key in its answer, so logging that answer would give the key
// away.
test.each([
  ['refuses', async () => new Response('key=secret', { status: 403, statusText: 'Forbidden' })],
  [
    'cannot be reached',
    async () => {
      throw new TypeError('Failed to fetch')
    },
  ],
])('a relay that %s is reported, to the owner as well, and its key stays out of the log', async (_, fetch) => {
  const panel = aPanel({ build })
  panel.platform.fetch = fetch
  const error = vi.spyOn(console, 'error').mockReturnValue()
  expect(await panel.dgnSvc.sendEmail({ body: 'Hello' })).toBe(false)
  expect(panel.platform.shown).toEqual([expect.stringContaining('could not be sent')])
  expect(error).toHaveBeenCalledOnce()
  expect(JSON.stringify(error.mock.calls)).not.toContain('secret')
})

test('the owner may send it from the mail app', async () => {
  const { dgnSvc, platform } = aPanel({ build })
  // On this way the mail goes to the support address instead of the relay's recipient, and the
  // text lands in the mail app of the platform.
  expect(await dgnSvc.sendEmail({ ccList: 'a@b.c', body: 'Hello' }, true)).toBe(true)
  expect(platform.mails).toEqual([
    { to: ['support@mail.example'], cc: ['a@b.c'], subject: 'No Subject', body: 'Hello' },
  ])
})
