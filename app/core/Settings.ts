import { VardaneFile } from '../../classes/Filter/VardaneFile'
import type { Services } from '../services'
import { Service } from './Service'

/** The texts among the settings, with the key that each is stored under. */
const texts = {
  /** The BLE address of the paired module. */
  blePairedDevice: 'blePairedDevice',
  /** The name that the paired module advertises. */
  blePairedDeviceName: 'BLEName',
  /** The id by which the relay server reaches this coach. */
  coachId: 'coachID',
  /** The id of the coach that the stored configuration and identity are from, spelt in one way whatever its owner has typed. */
  knownCoachId: 'knownCoachID',
  /** The floor plan whose configuration is cached. */
  cachedFloorPlanName: 'cachedFloorPlanName',
  /** The cached configuration in its envelope, as JSON. */
  cachedFloorPlan: 'cachedFloorPlan',
  /** The version of the AV data last exchanged with the module. */
  avDataVersion: 'avDataVersion',
  /** The AV data, as JSON. */
  avData: 'avData',
  bleVersion: 'bleVersion',
  stmVersion: 'stmVersion',
  wifiVersion: 'wifiVersion',
  hwVersion: 'hwVersion',
  /** The three firmware versions in one text. */
  serverVersion: 'serverVersion',
  /** The id by which the module and the relay server know this phone. */
  deviceUUIDKey: 'deviceUUIDKey',
  /** The coach whose other phones were to be kept off the relay server, until that was told to let them in again. */
  blockedCoach: 'blockedCoach',
  /** The link that was active last: "local" or "remote". */
  activeSvc: 'activeSvc',
}

type Texts = { [name in keyof typeof texts]: string | null }

export interface Settings extends Texts {}

/**
 * The link and module facts that survive a restart.
 *
 * Each is read from the store once, and written through when it is set; null removes it. What others change in the store
 * is seen after the next start.
 */
export class Settings extends Service {
  /** The AV data last read from the module. Not stored. */
  avDataString: string | undefined
  #blePinCode: string | null
  #unconfirmedPin: string | null
  #filterFile: VardaneFile | null

  constructor(services: Services) {
    super(services)
    const { storage, credentials } = services.platform
    for (const [name, key] of Object.entries(texts)) {
      let value = storage.get(key)
      Object.defineProperty(this, name, {
        get: () => value,
        set: (next: string | null) => {
          value = next
          this.#store(key, next)
        },
      })
    }
    const filter = storage.get('filterFile')
    this.#filterFile = filter === null ? null : VardaneFile.parse(filter)

    this.#blePinCode = credentials.get('blePinCode')
    this.#unconfirmedPin = credentials.get('unconfirmedPin')
    const readableCopy = storage.get('blePinCode')
    if (readableCopy !== null) this.blePinCode = this.#blePinCode ?? readableCopy
  }

  /** The PIN that pairs the phone with the module, six digits. Only the device's credential store keeps it. */
  get blePinCode(): string | null {
    return this.#blePinCode
  }

  set blePinCode(pin: string | null) {
    this.#blePinCode = pin
    // Early versions kept a readable copy.
    this.#keepSecret('blePinCode', pin, () => this.services.platform.storage.remove('blePinCode'))
    if (this.#unconfirmedPin !== null) this.unconfirmedPin = null
  }

  /** The PIN that the module was given last and may have now: its answer was lost. Setting `blePinCode` ends the doubt. */
  get unconfirmedPin(): string | null {
    return this.#unconfirmedPin
  }

  set unconfirmedPin(pin: string | null) {
    this.#unconfirmedPin = pin
    this.#keepSecret('unconfirmedPin', pin)
  }

  /** The filter last written to the module or read from it. */
  get filterFile(): VardaneFile | null {
    return this.#filterFile
  }

  set filterFile(file: VardaneFile | null) {
    this.#filterFile = file
    this.#store('filterFile', file?.stringify() ?? null)
  }

  #keepSecret(name: string, pin: string | null, kept = () => {}): void {
    const { credentials } = this.services.platform
    credentials.set(name, pin).then(kept, error => console.error(`The PIN was not stored: ${error}`))
  }

  #store(key: string, value: string | null): void {
    const { storage } = this.services.platform
    if (value === null) storage.remove(key)
    else storage.set(key, String(value))
  }
}
