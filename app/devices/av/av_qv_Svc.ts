import { Service } from '../../core/Service'

/** The zones and their devices, each as JSON text, and whether the owner has set them up. */
export interface AvData {
  zones?: unknown
  deviceList?: unknown
  customAV?: boolean
}

/** The audio-video zones. So far it keeps only which one is current, and what the file store has on devices. */
export class AvQvSvc extends Service {
  /** The makes of devices that an owner can add, and their models by make. */
  makes: string[] = []
  makeAndModel: Record<string, unknown> = {}
  avData: AvData | undefined
  /** The owner has set up the devices. */
  customAV = false
  zones: string[] = []
  currentZone = ''

  override forgetCoach(): void {
    this.zones = []
    this.currentZone = ''
  }
}
