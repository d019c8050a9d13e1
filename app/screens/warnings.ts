import type { Services } from '../services'
import type { SideBarCtrl } from './sideBarCtrl'

interface Question {
  /** The question. It may hold line breaks and bold parts. */
  message(services: Services): string
  /** What "YES" does. */
  confirmed(services: Services): void
}

/** What the owner is asked before a step that is hard to take back. */
export const questions = {
  Pin: {
    message: () =>
      'This will allow you to change your pin for the Vardane module and disconnect any other other devices.',
    confirmed: ({ sideBarCtrl }) => sideBarCtrl.changePinFunction(true),
  },
  Device: {
    message: () => 'This will reset your Vardane module and cause a momentary disconnect after 10 seconds.',
    confirmed: ({ bleSocketSvc }) => bleSocketSvc.bleResetDevice(),
  },
  Disconnect: {
    message: ({ RootState: { moduleName } }) =>
      moduleName === 'Vardane'
        ? 'This will disconnect you from your current Vardane module <br> and remove your remote connection credentials. <br> <br> Before you can connect remotely you will need to pair locally to authenticate your device. <br><br> <b>Doing so is not recommended unless you wish to pair to a different module.</b>'
        : `This will unpair you from your current ${moduleName} module. <br><br> Unpairing will clear all personalized data from your app and require you to re-verify your connection credentials. <br><br> <b>Doing so is not recommended unless you wish to pair to a different module.</b>`,
    confirmed: ({ SocketSvc }) => SocketSvc.unPair(),
  },
  AV: {
    message: () => 'This will reset your AV settings and restart your Vardane app',
    confirmed({ platform }) {
      // The AV data of the configuration then counts again.
      platform.storage.set('customAV', 'false')
      platform.page.restart()
    },
  },
  FWUpdate: {
    message: () =>
      "Pressing 'Yes' will begin the update process. <br><br> The update may take anywhere between 5-10 minutes to complete.<br><br>After the app restarts, the coach and the module must be power cycled.<br><br><b>DO NOT TURN OFF THE COACH OR DISCONNECT THE MODULE FROM THE INTERNET DURING THE UPDATE</b>.<br><br> Doing so may damage the module or cause damage to systems in your coach as a result. <br><br>Ensure no devices are connected remotely. Having remotely connected devices could interfere with the update process.",
    confirmed({ bleSocketSvc, sideBarCtrl }) {
      const bundle = bleSocketSvc.getVersionsToUpdateTo(sideBarCtrl.firmwareType)
      if (bundle) bleSocketSvc.bleFwUpdate(bundle)
    },
  },
} satisfies Record<string, Question>

export type Warning = keyof typeof questions

export const warnings = {
  /** Asks the owner; before an update, also about which firmware: "latest" or "previous". */
  setWarnings(this: SideBarCtrl, warning: Warning, firmwareType = 'latest'): void {
    this.warning = warning
    this.firmwareType = firmwareType
  },

  resetWarnings(this: SideBarCtrl): void {
    this.warning = undefined
  },
}
