import { Service } from '../core/Service'
import { storedJson } from '../core/stored'

const CORNERS = 4
/** In ms: how long the taps on all of them may take. */
const CORNER_TIME = 3000
const STORED_AS = 'ipAddresses'

/** The technician's screen: circuits and faults, and behind codes what is not for everybody. */
export class BackendCtrl extends Service {
  /** The options for technicians are out of sight. */
  userHidden = true
  /** The view for developers is unlocked. */
  devAccount = false
  /** The technician is asked for the login word, and what was typed so far. */
  techVerify = false
  techLogin = ''
  /** The digits of the PIN that were typed so far. */
  pinEntry = ''
  /** The section of the configuration whose circuits are on view, if any. */
  section = ''

  // The initial set-up
  /** It is on view, and unlocked once its word was given. */
  initDev = true
  halvornSecure = false
  /** What the technician has noted of the coach's network. */
  ipAddresses: string[] = storedJson(this.services.platform.storage, STORED_AS, areTexts) ?? []

  readonly #corners = new Set<number>()
  readonly #cornerTime = this.services.timers.create()

  /** Shows the options once every corner of the screen was tapped in time. */
  userShow(corner: number): void {
    if (!this.#cornerTime.running) this.#cornerTime.after(CORNER_TIME, () => this.#corners.clear())
    this.#corners.add(corner)
    if (this.#corners.size === CORNERS) this.userHidden = false
  }

  /** Opens or closes the question for the login word. */
  techPrompt(): void {
    this.techLogin = ''
    this.techVerify = this.userHidden && !this.techVerify
  }

  checkCred(): void {
    const { technicianWord } = this.services.build
    if (!technicianWord || this.techLogin !== technicianWord) return
    this.userHidden = false
    this.techPrompt()
  }

  /** A digit adds to the PIN, "okay" tries it, and anything else clears it. */
  pinPad(key: string): void {
    if (/^\d$/.test(key)) {
      this.pinEntry += key
      return
    }
    if (key === 'okay') {
      const { technicianPin } = this.services.build
      const isRight = technicianPin !== '' && this.pinEntry === technicianPin
      console.log(isRight ? 'SUCCESSFUL ENTRY' : 'INVALID ENTRY')
      this.devAccount ||= isRight
    }
    this.pinEntry = ''
  }

  enterSecure(word: string): void {
    const { initialSetupWord } = this.services.build
    if (initialSetupWord && word === initialSetupWord) this.halvornSecure = true
  }

  /** Makes room for another address. */
  addIp(): void {
    this.ipAddresses.push('')
  }

  /** Keeps the addresses and closes the initial set-up. */
  initSave(): void {
    this.ipAddresses = this.ipAddresses.filter(Boolean)
    this.services.platform.storage.set(STORED_AS, JSON.stringify(this.ipAddresses))
    this.initDev = false
  }

  /** Locks everything again, as the screen is left. */
  closeBackend(): void {
    this.userHidden = true
    this.devAccount = false
    this.techVerify = false
    this.techLogin = ''
    this.pinEntry = ''
    this.initDev = true
    this.halvornSecure = false
  }
}

const areTexts = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every(text => typeof text === 'string')
