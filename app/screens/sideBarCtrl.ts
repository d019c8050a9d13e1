import { addOperations, Service } from '../core/Service'
import type { Services } from '../services'
import { covers } from './covers'
import { modulePairing } from './modulePairing'
import { type PinError, pinChange } from './pinChange'
import { remotePairing } from './remotePairing'
import { type Warning, warnings } from './warnings'

type Operations = typeof covers & typeof modulePairing & typeof pinChange & typeof remotePairing & typeof warnings

export interface SideBarCtrl extends Operations {}

/** Pairing, connection and the warnings that stand over every screen. */
export class SideBarCtrl extends Service {
  // Pairing
  /** What is being typed as the module's PIN or as its new one. It is emptied as soon as it is used. */
  blePin = ''
  /** The new PIN, typed once more. */
  bleRePin = ''
  /** The id by which the relay server finds the coach, as it is being typed. */
  coachId = ''
  /** The module that was chosen last. */
  moduleName = ''
  showScanHelp = false
  /** A scan has come to its end. */
  hasScanned = false

  // The change of the PIN
  /** The module is to get another PIN. */
  changePin = false
  /** Why the last new PIN was not taken. */
  pinError: PinError | undefined

  /** The question that waits for an answer. */
  warning: Warning | undefined
  /** The firmware that the module is to get. */
  firmwareType = 'latest'

  /** A support person follows the log, in this room. It goes on after a restart. */
  remoteHelp = Boolean(this.services.platform.storage.get('remoteHelp'))
  remoteHelpRoom = this.services.platform.storage.get('remoteHelpRoom')
  /** The refresh icon of the device list spins. */
  rotateIcon = false
  readonly #rotation = this.services.timers.create()

  constructor(services: Services) {
    super(services)
    services.bleSocketSvc.on('pinAuthPass', () => this.askForNewPin())
  }

  /** Ends a remote-help session. */
  disableHelp(): void {
    if (!this.remoteHelp) return
    this.remoteHelp = false
    this.services.remoteHelp.clearRemoteHelp()
  }

  /** Asks every device on the CAN bus for its configuration status and its product identification. */
  requestConfigStatus(): void {
    const { SocketSvc } = this.services
    console.info('Scanning Network...')
    this.rotateIcon = true
    this.#rotation.after(1500, () => {
      this.rotateIcon = false
    })
    SocketSvc.sendCAN(['0x18EAFF00', 0xd8, 0xfe, 0x01, 0, 0, 0, 0, 0])
    SocketSvc.sendCAN(['0x18EAFF00', 0xeb, 0xfe, 0x00, 0, 0, 0, 0, 0])
  }

  /** Explains how the phone, the cloud and the module are connected. */
  openConnectionGuide(): void {}
  /** Withdraws the warning that the generator is about to start by itself. */
  cancelAgs(): void {}
}

addOperations(SideBarCtrl, covers, modulePairing, pinChange, remotePairing, warnings)
