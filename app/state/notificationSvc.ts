import { isRecord } from '../../common/records'
import { Service } from '../core/Service'
import { storedJson } from '../core/stored'

/** An account at the cloud's push service. */
interface PushAccount {
  accessKeyId: string
  secretAccessKey: string
  region: string
}

/** The way by which messages about the coach are to reach the owner's phone. So far nothing is sent on it. */
export class NotificationSvc extends Service {
  /** None without an account. Builds have no account in them: it is looked for in the device's protected store. */
  client: (PushAccount & { apiVersion: string }) | undefined

  setupSns(environment: 'prod' | 'dev' = 'dev'): void {
    const account = storedJson(this.services.platform.credentials, `pushAccount.${environment}`, isAccount)
    this.client = account ? { ...account, apiVersion: '2010-03-31' } : undefined
  }
}

function isAccount(value: unknown): value is PushAccount {
  return isRecord(value) && Boolean(value.accessKeyId && value.secretAccessKey && value.region)
}
