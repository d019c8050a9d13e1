import { Service } from '../core/Service'

/** Push notifications. */
export class NotificationSvc extends Service {}
