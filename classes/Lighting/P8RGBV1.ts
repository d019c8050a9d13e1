import { P8RGB } from './P8RGB'

/** A zone on the first version of the controller. */
export class P8RGBV1 extends P8RGB {}
