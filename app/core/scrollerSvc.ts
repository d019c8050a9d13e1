import { Service } from './Service'

/** The wheel pickers that screens can open. */
export class ScrollerSvc extends Service {}
