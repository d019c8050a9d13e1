import { Awning } from './Awning'

/** An awning that tells where it is. So far nobody asks it. */
export class CareFreeAwning extends Awning {}
