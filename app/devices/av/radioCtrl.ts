import { Service } from '../../core/Service'

/** In ms: how long a Fusion may take to say that it is on. */
const PATIENCE = 45_000
/** In ms: how long a Fusion may take to tell the volume of its zones. */
const ANSWER_TIME = 500
/** In ms, between two volumes: more of them would hold up a slow link. */
const PACE = 100

/** The pages of the Fusion and JL Audio stereos. */
export class RadioCtrl extends Service {
  /** The Fusion was turned on, which it may not have said yet. */
  fakePower = false
  readonly #powerWait = this.services.coachTimers.create()
  /** Sends the volume to which a finger has moved a slider since the last one left. */
  #latest: (() => void) | undefined
  readonly #pace = this.services.coachTimers.create()

  override forgetCoach(): void {
    this.fakePower = false
    this.#latest = undefined
  }

  /** The page of the Fusion comes on view: the stereo is asked for its state, and again for each zone that seems silent. */
  open(): void {
    const { backendSvc, coachTimers, radioSvc } = this.services
    this.fakePower = false
    if (!backendSvc.views.fusionRadio) return
    this.sendCommand('requestStatuses')
    coachTimers.after(ANSWER_TIME, () => {
      for (const { hide, volume } of Object.values(radioSvc.fusion?.volumeZones ?? {})) {
        if (!hide && volume === 0) this.sendCommand('requestStatuses')
      }
    })
  }

  /** The Fusion looks on. */
  get isOn(): boolean {
    return this.services.radioSvc.fusion?.powerStatus || this.fakePower
  }

  sendCommand(name: string): void {
    const { radioSvc } = this.services
    if (name !== 'power') {
      radioSvc.sendCommand(name)
      return
    }
    // One that was just turned on may not have said so yet.
    const turnsOff = radioSvc.fusion !== undefined && this.isOn
    radioSvc.sendCommand(turnsOff ? 'powerOff' : 'powerOn')
    this.fakePower = !turnsOff
    this.#powerWait.after(PATIENCE, () => {
      this.fakePower = false
    })
  }

  /** Sends what a finger slides: the first volume at once, then the latest one every 100 ms. */
  slide(send: () => void): void {
    this.#latest = send
    if (!this.#pace.running) this.#sendLatest()
  }

  #sendLatest(): void {
    const send = this.#latest
    if (!send) return
    this.#latest = undefined
    this.#pace.after(PACE, () => this.#sendLatest())
    send()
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

  changeJLZoneVolume(key: string): void {
    this.services.radioSvc.JLAudio?.updateZoneVolume(key)
  }

  updateJLGlobalVolume(action: string): void {
    this.services.radioSvc.JLAudio?.updateGlobalVolume(action)
  }

  execRadioControlCommand(action: string): void {
    this.services.radioSvc.JLAudio?.updateControls(action)
  }
}
