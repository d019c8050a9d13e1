import { Service } from '../core/Service'

/** The home screen. */
export class HomeCtrl extends Service {}
