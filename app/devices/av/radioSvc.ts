import { Service } from '../../core/Service'

/** The radios. */
export class RadioSvc extends Service {}
