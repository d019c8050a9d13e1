import { P8RGB } from './P8RGB'

/** A zone on the second version of the controller. */
export class P8RGBV2 extends P8RGB {}
