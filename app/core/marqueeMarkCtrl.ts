import { Service } from './Service'

/** Opens and closes the status banner. */
export class MarqueeMarkCtrl extends Service {}
