import { Service } from '../../core/Service'

/** The Rero radio. */
export class ReroSvc extends Service {}
