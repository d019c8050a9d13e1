import { Service } from './Service'

/** Which screen is on view, and what happens on the way from one to the next. */
export class NavSvc extends Service {}
