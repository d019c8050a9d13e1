import type { DeviceInformation } from '../../platform/Platform'

/** What the link has to know of the phone, whose systems handle BLE differently. */
export class PhoneInfo {
  readonly isAndroid: boolean
  /** The version of Android. On other systems it is no number, and no comparison with it holds. */
  readonly majorVersion: number

  constructor({ platform, osVersion }: DeviceInformation) {
    this.isAndroid = platform === 'android'
    this.majorVersion = this.isAndroid ? Number.parseInt(osVersion, 10) : Number.NaN
  }
}
