/*
 * Talks to Amazon SNS by signed form posts, without its SDK. Each operation goes through `ask`,
 * which sends the action with its fields, turns a refusal into an error and picks one element out
 * of the XML answer.
 */
import { AwsClient } from 'aws4fetch'
import type { PushAccount, PushService } from './Platform'

/** Of what the service understands. */
const VERSION = '2010-03-31'

export function openPushService(address: string, account: PushAccount): PushService {
  const client = new AwsClient({ ...account, service: 'sns', retries: 2 })

  /** Gives what stands in the answer under a name. */
  const ask = async (Action: string, fields: Record<string, string>, wanted = '') => {
    const headers = { 'Content-Type': 'application/x-www-form-urlencoded' }
    const body = String(new URLSearchParams({ Action, Version: VERSION, ...fields }))
    const response = await client.fetch(address, { method: 'POST', headers, body })
    const answer = await response.text()
    // Takes the text up to the next tag: `<TopicArn>abc</TopicArn>` gives "abc". An element that
    // is missing gives undefined.
    const find = (name: string) => answer.match(`<${name}>([^<]*)</${name}>`)?.[1]
    // The body is read before this check, because a refusal explains itself in its `Message`.
    if (!response.ok) throw new Error(find('Message') ?? `The push service answers ${response.status}`)
    return find(wanted)
  }

  return {
    createTopic: name => ask('CreateTopic', { Name: name }, 'TopicArn'),
    createEndpoint: (application, token) =>
      ask('CreatePlatformEndpoint', { PlatformApplicationArn: application, Token: token }, 'EndpointArn'),
    // Awaits without returning, so the caller learns only whether it succeeded.
    async subscribe(topic, endpoint) {
      await ask('Subscribe', { TopicArn: topic, Protocol: 'application', Endpoint: endpoint })
    },
    async publish(topic, text) {
      await ask('Publish', { TopicArn: topic, Message: text })
    },
  }
}
