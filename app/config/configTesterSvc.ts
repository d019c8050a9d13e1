import { Service } from '../core/Service'

/** Tests configurations. */
export class ConfigTesterSvc extends Service {}
