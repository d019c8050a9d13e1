import type { SideBarCtrl } from './sideBarCtrl'

/** Lets a support person follow the log, in a room whose number the owner tells them. */
export const remoteHelpSession = {
  /** Opens its page with the number of a new room. */
  remoteConnection(this: SideBarCtrl): void {
    console.log('INITIALIZING REMOTE CONNECTION')
    this.randomNumber = newRoom()
    this.remoteConnectionSetup = true
  },

  enableRemoteHelp(this: SideBarCtrl): void {
    console.log('enabling remote help')
    this.remoteConnectionSetup = false
    this.services.remoteHelp.open(this.randomNumber)
  },

  /** Leaves the page, and a session that is on with it. */
  cancelRemoteHelp(this: SideBarCtrl): void {
    this.remoteConnectionSetup = false
    this.services.remoteHelp.clearRemoteHelp()
  },

  disableHelp(this: SideBarCtrl): void {
    const { remoteHelp } = this.services
    if (remoteHelp.remoteHelpOn) remoteHelp.clearRemoteHelp()
  },
}

/** "123-456-789": whoever knows it reads along, so it must not be guessed. */
function newRoom(): string {
  const [random] = crypto.getRandomValues(new BigUint64Array(1))
  const number = 100_000_000n + (random % 900_000_000n)
  return String(number).replace(/(...)(...)/, '$1-$2-')
}
