import { messageOf } from '../../common/errors'
import type { DgnSvc } from './dgnSvc'

/** A mail to send. Without a `body` the fields after it are sent instead. */
export interface MailRequest {
  /** One address, several in one text with ";" between them, or a list. */
  emailList?: string | string[]
  ccList?: string | string[]
  subject?: string
  body?: string
  name?: string
  phoneNumber?: string
  description?: string
  response?: string
  coachInfo?: string
  manufacturer?: string
  make?: string
  version?: string
  floorplan?: string
  serverVersion?: string
  configVersion?: string
  /** Texts, which the phone's mail app doesn't get. */
  attachments?: string | string[]
}

const listedFields = [
  'name',
  'phoneNumber',
  'description',
  'response',
  'coachInfo',
  'manufacturer',
  'make',
  'version',
  'floorplan',
  'serverVersion',
  'configVersion',
] as const

/** The relay takes no more characters than this, save for a mail's own text. */
const MOST = 2000
/** In ms: how long it has for its answer. */
const TIME_OUT = 30_000

export const mailRelay = {
  /**
   * Sends a mail through the relay, or opens it in the phone's mail app. Answers whether that worked, and tells the owner if it
   * didn't.
   */
  async sendEmail(this: DgnSvc, mail: MailRequest, useComposer = false): Promise<boolean> {
    const { build, platform } = this.services
    const isSent = await (useComposer ? compose(this, mail) : post(this, mail))
    if (!isSent) {
      platform.dialogs.alert(
        `The email could not be sent. Please verify your internet connection and try again, or call ${build.supportTelephone}.`,
      )
    }
    return isSent
  },
}

async function compose({ services: { build, platform } }: DgnSvc, mail: MailRequest): Promise<boolean> {
  try {
    await platform.composeMail({
      to: addresses(mail.emailList, build.supportAddress),
      cc: addresses(mail.ccList),
      subject: mail.subject || 'No Subject',
      body: mail.body ?? '',
    })
    return true
  } catch (error) {
    console.error(`Email fail: ${messageOf(error)}`)
    return false
  }
}

/** Posts a mail to the relay. Its address holds the relay's key, so the log gets no more of an answer than its status. */
async function post({ services: { build, platform, timers } }: DgnSvc, mail: MailRequest): Promise<boolean> {
  try {
    const answer = await timers.within(TIME_OUT, signal =>
      platform.fetch(`${build.mailRelay}/v1/email?${build.mailRelayAccess}`, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json;charset=utf-8' },
        body: requestBody(mail, build.mailRelayRecipient),
        signal,
      }),
    )
    const outcome = `The mail relay answered ${answer.status} ${answer.statusText}`
    if (answer.ok) console.log(outcome)
    else console.error(outcome)
    return answer.ok
  } catch (error) {
    console.error(`The mail relay cannot be reached: ${messageOf(error)}`)
    return false
  }
}

function requestBody(mail: MailRequest, otherwise: string): string {
  const recipients = addresses(mail.emailList, otherwise)
  const copies = addresses(mail.ccList, otherwise).filter(address => !recipients.includes(address))

  let body = pair('emailList', recipients.join(';'))
  if (copies.length > 0) body += pair('ccList', copies.join(';'))
  body += pair('subject', mail.subject || 'No Subject')

  const addIfItFits = (name: string, value: string, tooLong: string) => {
    const added = pair(name, value)
    if (body.length + added.length < MOST) body += added
    else console.error(tooLong, added, ' email payload: ', mail)
  }
  if (mail.body !== undefined) {
    body += pair('body', mail.body)
  } else {
    for (const name of listedFields) {
      const value = mail[name]
      if (value !== undefined) addIfItFits(name, value, FIELD_TOO_LONG)
    }
  }
  for (const [i, text] of [mail.attachments || []].flat().entries()) {
    addIfItFits(`attachment${i}`, text, ATTACHMENT_TOO_LONG)
  }
  return body
}

const FIELD_TOO_LONG =
  'Email parameters are too long! Post operation for larger parameters are scheduled for implementation in the future.'
const ATTACHMENT_TOO_LONG =
  'Email attachment too long! Post operation for larger attachment payloads scheduled to be implemented in the future.'

/** One field of a form, encoded so that its value stays one value. */
function pair(name: string, value: string): string {
  return `&${new URLSearchParams({ [name]: value })}`
}

function addresses(given: string | string[] = [], otherwise = ''): string[] {
  const text = [given].flat().join(';').replaceAll(' ', '')
  return (text || otherwise).split(';').filter(Boolean)
}
