import { messageOf } from '../../common/errors'
import { isRecord } from '../../common/records'
import type { PushAccount, PushService } from '../../platform/Platform'
import { Service } from '../core/Service'
import { storedJson } from '../core/stored'

/** The way by which messages about the coach are to reach the owner's phone. So far nothing is sent on it. */
export class NotificationSvc extends Service {
  /** None without an account. Builds have no account in them: it is looked for in the device's protected store. */
  client: PushService | undefined
  /** Where the module's messages are published, and this phone, both by the names that the push service gave them. */
  topic: string | undefined
  endpoint: string | undefined

  setupSns(environment: 'prod' | 'dev' = 'dev'): void {
    const { build, platform } = this.services
    const account = storedJson(platform.credentials, `pushAccount.${environment}`, isAccount)
    this.client = account ? platform.openPushService(build.pushService, account) : undefined
  }

  /** Makes the topic of the paired module. */
  async createTopic(): Promise<void> {
    const { cloudName } = this.services.bleSocketSvc
    if (!cloudName) return
    try {
      this.topic = await this.client?.createTopic(cloudName)
    } catch (error) {
      console.error(`No topic: ${messageOf(error)}`)
    }
  }

  /** Has this phone get the module's messages. */
  async subscribe(): Promise<void> {
    if (!this.topic) return
    try {
      if (!this.endpoint) throw new Error('This phone is not registered')
      await this.client?.subscribe(this.topic, this.endpoint)
    } catch (error) {
      console.error(`Not subscribed: ${messageOf(error)}`)
      await this.services.platform.dialogs.alert('Module has not been seen on line.')
    }
  }

  /** Sends a message to try the way out. */
  async publish(): Promise<void> {
    if (!this.topic) return
    try {
      await this.client?.publish(this.topic, 'A test message of your coach')
      console.log('Published')
    } catch (error) {
      console.error(`Not published: ${messageOf(error)}`)
    }
  }

  /** Asks the owner for the right to show messages, and makes the phone known to those who send them. */
  async registerPhone(): Promise<void> {
    const { SocketSvc, build, platform } = this.services
    try {
      const token = await platform.registerForPush()
      if (!token) return
      SocketSvc.registrationId(token)
      this.endpoint = await this.client?.createEndpoint(build.pushApplication, token)
    } catch (error) {
      console.error(`Not registered: ${messageOf(error)}`)
    }
  }
}

function isAccount(value: unknown): value is PushAccount {
  return isRecord(value) && Boolean(value.accessKeyId && value.secretAccessKey && value.region)
}
