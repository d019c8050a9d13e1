import { HELD_BACK } from '../../../classes/Radios/Radio'
import { Service } from '../../core/Service'
import type { Services } from '../../services'

/** In ms: how long a Fusion may take to tell the volume of its zones. */
const ANSWER_TIME = 500
/** In ms after the link is open: a module that hasn't said by then that it has repeated all it knows may never do so. */
const REPEATING = 10_000

/** The pages of the Fusion and JL Audio stereos. */
export class RadioCtrl extends Service {
  readonly #asking = this.services.timers.create()

  constructor(services: Services) {
    super(services)
    services.SocketSvc.on('ready', () => this.#askIn(REPEATING))
    services.SocketSvc.on('getCurrentStateDone', () => this.#askIn(0))
  }

  /** What is read again after a configuration is only the latest that the stereo has said, and that tells little of its state. */
  override forgetCoach(): void {
    this.#askIn(0)
  }

  /** The page of the Fusion comes on view: the stereo is asked for its state, and again for each zone that seems silent. */
  open(): void {
    const { backendSvc, coachTimers, radioSvc } = this.services
    if (!backendSvc.views.fusionRadio) return
    this.sendCommand('requestStatuses')
    this.#askIn(HELD_BACK)
    coachTimers.after(ANSWER_TIME, () => {
      for (const { hide, volume } of Object.values(radioSvc.fusion?.volumeZones ?? {})) {
        if (!hide && volume === 0) this.sendCommand('requestStatuses')
      }
    })
  }

  /**
   * Asks the Fusion for its state in so many ms, and then now and then, as long as its page is on view.
   *
   * A state that has come back, such as the source before last, may be held back like one that hasn't changed.
   */
  #askIn(ms: number): void {
    this.#asking.after(ms, () => {
      if (this.services.navSvc.currentScreen !== 'fusion') return
      this.sendCommand('requestStatuses')
      this.#askIn(HELD_BACK)
    })
  }

  sendCommand(name: string): void {
    this.services.radioSvc.sendCommand(name)
  }

  sendVolumeCommand(zone: string, level: number): void {
    this.services.radioSvc.sendVolumeCommand(zone, level)
  }

  sendGlobalVolume(level: number): void {
    this.services.radioSvc.sendGlobalVolume(level)
  }

  selectJLSource(key: string): void {
    this.services.radioSvc.JLAudio?.updateSource(key)
  }

  changeJLZoneVolume(key: string, percent: number): void {
    this.services.radioSvc.JLAudio?.updateZoneVolume(key, percent)
  }

  updateJLGlobalVolume(action: string): void {
    this.services.radioSvc.JLAudio?.updateGlobalVolume(action)
  }

  execRadioControlCommand(action: string): void {
    this.services.radioSvc.JLAudio?.updateControls(action)
  }
}
