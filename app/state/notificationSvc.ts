import { Service } from '../core/Service'

/** Push notifications. */
export class NotificationSvc extends Service {
  /** Registers the phone with the push service. */
  setupSns(): void {}
}
