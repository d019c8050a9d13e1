import { Service } from '../core/Service'

/** Completes what a configuration left out. */
export class ConfigFixerSvc extends Service {}
