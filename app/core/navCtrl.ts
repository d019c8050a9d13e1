import { Service } from './Service'

/** The frame around every screen: footer, help, home layout. */
export class NavCtrl extends Service {}
