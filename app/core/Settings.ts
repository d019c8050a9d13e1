import { Service } from './Service'

/** The link and module facts that survive a restart. */
export class Settings extends Service {}
