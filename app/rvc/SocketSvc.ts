import { Service } from '../core/Service'

/** The one door to the module: behind it stand the local and the remote link, one of them active. */
export class SocketSvc extends Service {}
