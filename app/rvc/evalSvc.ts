import { Service } from '../core/Service'

/** Evaluates the expressions of a configuration over the live state. */
export class EvalSvc extends Service {}
