import { Service } from './Service'

/** What the status banner shows. */
export class MarqueeMarkSvc extends Service {}
