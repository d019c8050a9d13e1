import { type AvData, tableOf } from '../../../classes/AV/AvData'
import type { Feedback, SavedFeedbacks } from '../../../classes/AV/FeedbackProtocol'
import { isRecord } from '../../../common/records'
import type { Services } from '../../services'
import { AvStateSvc, usualGateways } from './AvStateSvc'

/** The address of a panel that runs beside the receivers, and so hears all that they report. */
const HOST = '127.0.0.1'

/** The audio-video installation that the screens show. It comes from the file store, the module or its owner. */
export class AvQvSvc extends AvStateSvc {
  #address: string | undefined

  constructor(services: Services) {
    super(services, [...usualGateways, '10.11.12.4'])
    const { SocketSvc } = services
    SocketSvc.on('requestIntegraFeedback', () => this.#tellFeedback())
    SocketSvc.on('integraFeedback', told => this.#takeFeedback(told ?? {}))
  }

  /** A coach with a Rero has its remote among the zones. */
  override takeAvData(record: AvData): void {
    const { backendSvc, reroSvc } = this.services
    super.takeAvData(record)
    if (backendSvc.views.rero && reroSvc.reroCommands) this.zones.Rero = { ...reroSvc.reroCommands }
  }

  override takeChange(changed: AvData): void {
    super.takeChange(changed)
    this.#store()
  }

  override updateConfigAV(): void {
    this.customAV = true
    this.#store()
  }

  /** Stores the zones and devices: from the next start on they take the place of those from the file store. */
  #store(): void {
    const { Settings, platform } = this.services
    const { Rero, ...zones } = this.zones
    const avData = { zones: JSON.stringify(zones), deviceList: JSON.stringify(this.deviceList), customAV: true }
    Settings.avData = JSON.stringify({ data: { avData } })
    platform.storage.set('customAV', 'true')
  }

  #tellFeedback(): void {
    const { SocketSvc } = this.services
    this.#address ??= SocketSvc.getIP()
    if (this.#address === HOST) SocketSvc.emit('integraFeedback', { data: JSON.stringify(this.savedFeedbacks) })
  }

  /** Takes what another panel has heard, in place of all that this one has. */
  #takeFeedback({ data }: { data?: unknown }): void {
    if (!data) return
    const saved: SavedFeedbacks = tableOf(data)
    for (const protocol in saved) saved[protocol] = feedbackIn(saved[protocol])
    this.savedFeedbacks = saved
  }

  // What a module reports that switches audio and video by itself. No link hands it over yet.

  canAvActivityStatus(frame: unknown): void {
    console.warn(`activity can ${JSON.stringify(frame)}`)
  }

  canAvStatusFeedback(frame: unknown): void {
    console.warn(`feedback can ${JSON.stringify(frame)}`)
  }
}

/** What was reported by the devices of one protocol, without what no remote could show. */
function feedbackIn(told: object): Record<string, Feedback> {
  const devices = tableOf<Feedback>(told)
  for (const [address, { 0: first, 1: second, popup }] of Object.entries(devices)) {
    if (![first, second, popup].every(isRecord)) delete devices[address]
  }
  return devices
}
