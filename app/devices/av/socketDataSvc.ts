import { Service } from '../../core/Service'

/** What audio-video devices answer. */
export class SocketDataSvc extends Service {}
