import { Service } from '../core/Service'

/** Pairing, connection and the warnings that stand over every screen. */
export class SideBarCtrl extends Service {
  remoteHelp = false
  remoteHelpRoom: string | null = null
}
