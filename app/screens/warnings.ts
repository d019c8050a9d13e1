import type { Services } from '../services'
import type { SideBarCtrl } from './sideBarCtrl'

interface Question {
  /** The question. It may hold line breaks and bold parts. */
  message(services: Services): string
  /** What "YES" does; without it there is nothing to decide, only to acknowledge. */
  confirmed?(services: Services): unknown
}

/** What the owner is asked before a step that is hard to take back, and what they must know before they go on. */
const questions = {
  Pin: {
    message: () => 'This will allow you to change your pin for the Vardane module and disconnect any other devices.',
    confirmed: ({ sideBarCtrl }) => sideBarCtrl.changePinFunction(true),
  },
  Device: {
    message: () => 'This will reset your Vardane module and cause a momentary disconnect after 10 seconds.',
    confirmed: ({ sideBarCtrl }) => sideBarCtrl.bleResetDevice(),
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
    confirmed: ({ sideBarCtrl }) => sideBarCtrl.resetCustomAV(),
  },
  FWUpdate: {
    message: () =>
      "Pressing 'Yes' will begin the update process. <br><br> The update may take anywhere between 5-10 minutes to complete.<br><br>After the app restarts, the coach and the module must be power cycled.<br><br><b>DO NOT TURN OFF THE COACH OR DISCONNECT THE MODULE FROM THE INTERNET DURING THE UPDATE</b>.<br><br> Doing so may damage the module or cause damage to systems in your coach as a result. <br><br>Ensure no devices are connected remotely. Having remotely connected devices could interfere with the update process.",
    // New firmware for its Wi-Fi chip alone brings a module back that cannot reach a cloud which is there.
    confirmed({ backendSvc, sideBarCtrl }) {
      const { internetConnection, serverConnection, moduleConnection } = backendSvc
      const isCutOff = internetConnection && serverConnection && moduleConnection === false
      return sideBarCtrl.fwUpdate(isCutOff ? 'latestESP' : undefined)
    },
  },

  FWConnection: {
    message: () =>
      'Your Vardane module is not currently connected to the server. <br><br> Please establish a connection and try again.',
  },
  FWConnectionWifi: {
    message: () =>
      'To properly update to the latest firmware please ensure you are connected to the server via a Wi-Fi network to guarantee a successful update.<br><br>An update over an ethernet connection will not succeed.',
  },
  helperStm: {
    message: () =>
      "The current firmware update is a two part process. The first part is complete. <br><br> It appears you've lost your internet connection.  Please connect to a Wi-Fi network to continue the update process. <br><br> The update will begin automatically once a connection it established to the Ostrelin Cloud.",
  },
  notConnected: {
    message: ({ RootState: { moduleName } }) =>
      `Your ${moduleName} module is not connected locally, so nothing was changed. <br><br> Please go to your coach, connect to the module over Bluetooth and try again.`,
  },
} satisfies Record<string, Question>

export type Warning = keyof typeof questions

export const warnings = {
  /** Asks the owner, in place of any question before; about an update also for which firmware: "latest" or "previous". */
  setWarnings(this: SideBarCtrl, warning: Warning, firmwareType = 'latest'): void {
    console.warn(`Asks the owner: ${warning} ${firmwareType}`)
    this.warning = warning
    this.firmwareType = firmwareType
  },

  /** The question that waits for an answer. */
  question(this: SideBarCtrl): Question | undefined {
    return this.warning && questions[this.warning]
  },

  resetWarnings(this: SideBarCtrl): void {
    this.warning = undefined
  },
}
