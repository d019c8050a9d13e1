import { Service } from './Service'

/** The colour themes. */
export class ColorSvc extends Service {}
