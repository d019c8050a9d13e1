import { addOperations, type Joined, Service } from '../core/Service'
import type { Services } from '../services'
import { covers } from './covers'
import { firmwareUpdate, hearFirmwareUpdate } from './firmwareUpdate'
import { generatorStart } from './generatorStart'
import { modulePairing } from './modulePairing'
import { type PinError, pinChange } from './pinChange'
import { remoteHelpSession } from './remoteHelpSession'
import { remotePairing } from './remotePairing'
import { resets } from './resets'
import { type Warning, warnings } from './warnings'

const operations = [
  covers,
  firmwareUpdate,
  generatorStart,
  modulePairing,
  pinChange,
  remoteHelpSession,
  remotePairing,
  resets,
  warnings,
] as const
export interface SideBarCtrl extends Joined<typeof operations> {}

/** The main controller's firmware between the two parts of an update. */
const HALF_UPDATED = '02.083'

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
  /** The module restarts because the owner has asked for it. */
  resettingModule = false
  readonly resetNotice = this.services.timers.create()

  // The update of the module's firmware
  /** The firmware that the module is to get: "latest" or "previous". */
  firmwareType = 'latest'
  /** What each processor of the module has, as far as it has ever told. */
  firmware: (string | null)[] = []
  /** What the module is doing, "Downloading" for one; empty until it has told. */
  updateStatus = ''
  updatePercentage = 0
  /** Why the last update failed. */
  fwUpdateError = ''
  /** The errors since the module last got on with an update, "3,7", by the numbers that support knows. */
  errorCode = ''
  readonly updateRetry = this.services.timers.create()
  /** Gives up an update that the module is silent about, or starts the panel anew after one. */
  readonly updateEnd = this.services.timers.create()
  readonly updateProgress = this.services.timers.create()

  // The automatic start of the generator
  /** The owner is warned of it before it is switched on. */
  agsWarning = false
  /** The ignition has to be switched on and off first. */
  agsIgnition = false
  /** The key that switches it on was held for long enough. */
  agsEnableButton = false

  // Help
  /** The page that lets a support person in is open, with the number of the room. */
  remoteConnectionSetup = false
  randomNumber = ''
  /** The page on the way from phone to module is open. */
  connectionGuide = false

  /** The refresh icon of the device list spins. */
  rotateIcon = false
  readonly #rotation = this.services.timers.create()

  constructor(services: Services) {
    super(services)
    services.bleSocketSvc.on('pinAuthPass', () => this.askForNewPin())
    services.bleSocketSvc.on('pinNotChanged', () => this.pinNotChanged())
    hearFirmwareUpdate(this)
  }

  /** Asks every device on the CAN bus for its configuration status and its product identification. */
  requestConfigStatus(): void {
    const { RootState, SocketSvc } = this.services
    console.info('Scanning Network...')
    this.rotateIcon = true
    this.#rotation.after(1500, () => {
      this.rotateIcon = false
    })
    SocketSvc.sendOneByOne([
      ['0x18EAFF00', 0xd8, 0xfe, 0x01, 0, 0, 0, 0, 0],
      ['0x18EAFF00', 0xeb, 0xfe, 0x00, 0, 0, 0, 0, 0],
    ])
    if (RootState.stmVersion === HALF_UPDATED) this.setWarnings('helperStm')
  }

  /** Explains how the phone, the cloud and the module are connected. */
  openConnectionGuide(): void {
    this.connectionGuide = true
  }

  closeConnectionGuide(): void {
    this.connectionGuide = false
  }
}

addOperations(SideBarCtrl, operations)
