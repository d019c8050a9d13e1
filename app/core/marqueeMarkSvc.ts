import { Service } from './Service'

/** What the status banner shows. An owner's own choice is stored; none is made in the panel so far. */
export class MarqueeMarkSvc extends Service {
  /** "connection" (the key that switches links), "gif" (a picture of connecting) or "rssi" (the signal). */
  leftButton = this.#stored('leftButton', 'connection')
  /** How the signal shows: as a "number" or a "bar". */
  leftRssi = this.#stored('leftRssi', 'bar')
  /** The text in the centre: "personal" (`centerText`) or "module" (the module's name). */
  centerButton = this.#stored('centerButton', 'personal')
  centerText = this.#stored('centerText', 'Vardane')
  rssiValue = 0
  /** The strength of the signal in percent. */
  RssiBarValue = 0
  color = 'red'

  #stored(key: string, fallback: string): string {
    return this.services.platform.storage.get(key) || fallback
  }
}
