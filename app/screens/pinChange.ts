import { sixDigits } from '../../classes/ReadAndWrite/sixDigits'
import type { SideBarCtrl } from './sideBarCtrl'

/** Why a new PIN is not taken, in the words that the owner reads. */
export const pinErrors = {
  nonNumberError: 'Pin cannot include letter or symbols',
  pinLeadZeroError: 'Pin cannot start with Zero',
  pinLengthError: 'Pins must be 4 to 6 numbers in length',
  defaultPinError: 'Unable to use default pin',
  pinMismatchError: 'Pins did not match',
  /** The module did not confirm it. */
  notChangedError: 'Pin was not changed, please try again',
}

export type PinError = keyof typeof pinErrors

/** Gives the module a PIN of its owner's. */
export const pinChange = {
  /** Whether the module still has the PIN with which every module leaves the factory. */
  hasFactoryPin(this: SideBarCtrl): boolean {
    const { Settings, build } = this.services
    return Settings.blePinCode === build.factoryPin
  },

  /** A module that was just unlocked with the factory PIN cannot be used until it has another one. */
  askForNewPin(this: SideBarCtrl): void {
    this.changePin = this.hasFactoryPin()
  },

  /** The module still has the PIN that it had before. */
  pinNotChanged(this: SideBarCtrl): void {
    this.pinError = 'notChangedError'
    this.changePin = true
  },

  /** Opens or closes the page for a new PIN, or tells the owner that the module cannot get one now. */
  changePinFunction(this: SideBarCtrl, open: boolean): void {
    this.changePin = open
    this.pinError = undefined
    if (!open || this.isChangingPin()) return
    this.changePin = false
    this.setWarnings('notConnected')
  },

  /** Only a module that is connected and unlocked can get a PIN; without one, the way back to it comes first. */
  isChangingPin(this: SideBarCtrl): boolean {
    const { SocketSvc } = this.services
    const isLocal = SocketSvc.activeSocket() === 'local'
    return this.changePin && isLocal && Boolean(SocketSvc.isPaired()) && SocketSvc.isAuthenticated()
  },

  /** Gives the module the PIN that was typed twice. The page comes back if the module does not take it. */
  async bleSetPin(this: SideBarCtrl): Promise<void> {
    const { Settings, bleSocketSvc, build } = this.services
    const { blePin: pin, bleRePin: confirmation } = this
    this.blePin = ''
    this.bleRePin = ''
    this.pinError = errorOf(pin, confirmation, build.factoryPin)
    if (this.pinError) return
    this.changePin = false
    try {
      await bleSocketSvc.bleSetPin(pin)
      Settings.blePinCode = sixDigits(pin)
    } catch (error) {
      console.error(`The module did not confirm its PIN: ${error}`)
    }
  },
}

function errorOf(pin: string, confirmation: string, factoryPin: string): PinError | undefined {
  if (/\D/.test(pin)) return 'nonNumberError'
  if (pin.startsWith('0')) return 'pinLeadZeroError'
  if (pin.length < 4 || pin.length > 6) return 'pinLengthError'
  if (pin === factoryPin) return 'defaultPinError'
  if (pin !== confirmation) return 'pinMismatchError'
  return undefined
}
