import type { SNS } from '@aws-sdk/client-sns'
import type { PushAccount, PushService } from './Platform'

/** The library of the service is large, and few devices have an account: it is loaded for the first request. */
export function openPushService(address: string, { region, ...credentials }: PushAccount): PushService {
  let opening: Promise<SNS> | undefined
  const open = () => {
    opening ??= import('@aws-sdk/client-sns').then(({ SNS }) => new SNS({ endpoint: address, region, credentials }))
    return opening
  }
  return {
    async createTopic(name) {
      const { TopicArn } = await (await open()).createTopic({ Name: name })
      return TopicArn
    },
    async createEndpoint(application, token) {
      const phone = { PlatformApplicationArn: application, Token: token }
      const { EndpointArn } = await (await open()).createPlatformEndpoint(phone)
      return EndpointArn
    },
    async subscribe(topic, endpoint) {
      await (await open()).subscribe({ TopicArn: topic, Protocol: 'application', Endpoint: endpoint })
    },
    async publish(topic, text) {
      await (await open()).publish({ TopicArn: topic, Message: text })
    },
  }
}
