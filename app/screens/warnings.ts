import type { Services } from '../services'
import type { SideBarCtrl } from './sideBarCtrl'

interface Question {
  /** May hold line breaks and bold parts. */
  message(services: Services): string
  /** What "YES" does. */
  confirmed(services: Services): void
}

/** What the owner is asked before a step that is hard to take back. */
export const questions = {
  Disconnect: {
    message: ({ RootState: { moduleName } }) =>
      moduleName === 'Vardane'
        ? 'This will disconnect you from your current Vardane module <br> and remove your remote connection credentials. <br> <br> Before you can connect remotely you will need to pair locally to authenticate your device. <br><br> <b>Doing so is not recommended unless you wish to pair to a different module.</b>'
        : `This will unpair you from your current ${moduleName} module. <br><br> Unpairing will clear all personalized data from your app and require you to re-verify your connection credentials. <br><br> <b>Doing so is not recommended unless you wish to pair to a different module.</b>`,
    confirmed: ({ SocketSvc }) => SocketSvc.unPair(),
  },
} satisfies Record<string, Question>

export type Warning = keyof typeof questions

export const warnings = {
  /** Asks the owner. */
  setWarnings(this: SideBarCtrl, warning: Warning): void {
    this.warning = warning
  },

  resetWarnings(this: SideBarCtrl): void {
    this.warning = undefined
  },
}
