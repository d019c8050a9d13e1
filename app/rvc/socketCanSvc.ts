import { Service } from '../core/Service'

/** Routes every received frame to the service that decodes it. */
export class SocketCanSvc extends Service {}
