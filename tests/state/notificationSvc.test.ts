/*
 * Runs the phone's registration for push messages against a fake service that notes each request
 * and gives an answer that can be recognised in later ones. The steps build on each other: a
 * client, then a topic, then an endpoint for the phone, then the subscription that joins the two.
 */
import { expect, test, vi } from 'vitest'
import type { PushAccount, PushService } from '../../platform/Platform'
import { aPanel } from '../panel'

const account = { accessKeyId: 'KEY', secretAccessKey: 'secret', region: 'north' }

/** A phone with an account at the push service, which calls everything "its ..." and keeps what it is asked. */
function anAccountHolder() {
  const panel = aPanel({ stored: { BLEName: 'VARD-0042' } })
  const asked: unknown[][] = []
  const answer =
    (request: string) =>
    async (...given: unknown[]) => {
      asked.push([request, ...given])
      return `its ${request}`
    }
  const opened: PushAccount[] = []
  panel.platform.openPushService = (_, account) => {
    opened.push(account)
    const requests = ['createTopic', 'createEndpoint', 'subscribe', 'publish']
    // Each request answers with its own name, so 'its createTopic' in a later call proves that the
    // topic was passed on.
    return Object.fromEntries(requests.map(request => [request, answer(request)])) as unknown as PushService
  }
  panel.platform.credentials.set('pushAccount.prod', JSON.stringify(account))
  panel.platform.credentials.set('pushAccount.dev', JSON.stringify({ ...account, region: '' }))
  return Object.assign(panel, { asked, opened })
}

test('a client of the push service is made for an account that the device keeps, and for no other', () => {
  const { notificationSvc, opened } = anAccountHolder()
  // Called without a name, this finds no usable account, so neither a client nor a push service is
  // made.
  notificationSvc.setupSns()
  expect([notificationSvc.client, opened]).toEqual([undefined, []])
  notificationSvc.setupSns('prod')
  expect(opened).toEqual([account])
})

test('a phone whose owner wants them gets the messages of its module', async () => {
  const { asked, notificationSvc, platform, webSocketSvc } = anAccountHolder()
  notificationSvc.setupSns('prod')
  // There is no topic yet, so this asks nothing, and neither does registerPhone below while the
  // platform gives no token.
  await notificationSvc.subscribe()
  await notificationSvc.createTopic()
  await notificationSvc.registerPhone()
  // The topic is named after the stored BLEName, with VARD-0042 becoming VARDANE-0042.
  expect(asked).toEqual([['createTopic', 'VARDANE-0042']])

  platform.registerForPush = async () => 'token'
  await notificationSvc.registerPhone()
  await notificationSvc.subscribe()
  await notificationSvc.publish()
  expect(webSocketSvc.registrationId).toBe('token')
  expect(asked.slice(1)).toEqual([
    ['createEndpoint', '', 'token'],
    ['subscribe', 'its createTopic', 'its createEndpoint'],
    ['publish', 'its createTopic', expect.any(String)],
  ])
})

test('the owner learns that the phone gets no messages', async () => {
  const { notificationSvc, platform } = anAccountHolder()
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  notificationSvc.setupSns('prod')
  await notificationSvc.createTopic()
  // The phone was never registered, so there is a topic but no endpoint to subscribe.
  await notificationSvc.subscribe()
  expect(platform.shown).toEqual(['Module has not been seen on line.'])
  expect(error).toHaveBeenCalledOnce()
})
