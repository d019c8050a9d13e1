/*
 * Runs the push service against a local HTTP server that notes the authorization header and the
 * decoded form fields of each request, and compares them at the end. Two calls are answered with a
 * topic and the third with an error document, whose message must become the reason of the
 * rejection.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { expect, onTestFinished, test, vi } from 'vitest'
import { openPushService } from '../../platform/pushService'

test('requests go signed to the address of the build, and what the service answers comes back', async () => {
  // The requests travel over a real socket, which does not advance with faked time.
  vi.useRealTimers()
  const heard: [signature: string | undefined, request: Record<string, string>][] = []
  const server = createServer(async (request, response) => {
    heard.push([request.headers.authorization, Object.fromEntries(new URLSearchParams(await text(request)))])
    // The request was added to the list just before, so the length is 3 while the third one, the
    // publish, is answered.
    const isRefused = heard.length === 3
    if (isRefused) response.statusCode = 403
    response.end(
      isRefused
        ? '<ErrorResponse><Error><Code>NotFound</Code><Message>No such topic</Message></Error></ErrorResponse>'
        : '<CreateTopicResponse><CreateTopicResult><TopicArn>its topic</TopicArn></CreateTopicResult></CreateTopicResponse>',
    )
  })
  await new Promise<void>(listening => server.listen(0, '127.0.0.1', listening))
  onTestFinished(() => void server.close())

  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const service = openPushService(address, { accessKeyId: 'KEY', secretAccessKey: 'secret', region: 'north' })
  expect(await service.createTopic('VARDANE-0042')).toBe('its topic')
  await service.subscribe('its topic', 'a phone')
  // Apostrophe, percent sign, ampersand and spaces all have to survive the form encoding, as the
  // list below compares the decoded text.
  await expect(service.publish('another topic', "It's 5 % & more")).rejects.toThrow('No such topic')
  const signed = expect.stringMatching(/Credential=KEY\/\d+\/north/)
  expect(heard).toEqual([
    [signed, { Action: 'CreateTopic', Version: '2010-03-31', Name: 'VARDANE-0042' }],
    [
      signed,
      {
        Action: 'Subscribe',
        Version: '2010-03-31',
        TopicArn: 'its topic',
        Protocol: 'application',
        Endpoint: 'a phone',
      },
    ],
    [signed, { Action: 'Publish', Version: '2010-03-31', TopicArn: 'another topic', Message: "It's 5 % & more" }],
  ])
})
