import { Service } from './Service'

/** The theme page. */
export class ColorCtrl extends Service {}
