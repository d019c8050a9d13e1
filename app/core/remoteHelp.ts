import { Service } from './Service'

/** Sends the log to a support room while the owner asks for help. */
export class RemoteHelp extends Service {}
