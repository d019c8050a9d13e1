import type { SatelliteSelection } from '../../../classes/AV/AvActivity'
import type { AvCatalog } from '../../../classes/AV/AvCatalogEntry'
import { type AvData, readAvData } from '../../../classes/AV/AvData'
import type { AvDeviceList } from '../../../classes/AV/AvDeviceRecord'
import type { AvZoneMap } from '../../../classes/AV/AvZoneMap'
import { DirecTV } from '../../../classes/AV/DirecTV'
import type { FeedbackReport, SavedFeedbacks } from '../../../classes/AV/FeedbackProtocol'
import { IntegraReceiver } from '../../../classes/AV/IntegraReceiver'
import { OppoBluray } from '../../../classes/AV/OppoBluray'
import { registry } from '../../../common/records'
import { serviceWith } from '../../core/Service'
import type { Services } from '../../services'

/** A device that reports over the network; neither is there for one that doesn't. */
export interface FeedbackDevice {
  address?: string
  /** The protocol under which `savedFeedbacks` has its reports. */
  ipProtocol?: string
}

/** The addresses that IR gateways have in a new coach. */
export const usualGateways = ['192.168.124.114', '192.168.124.104', '192.168.124.108', '192.168.124.112']

class CoachState {
  zones: AvZoneMap = registry()
  deviceList: AvDeviceList = registry()
  /** The zone that the configuration names first. */
  currentZone = ''
  /** The owner has set up the devices on this phone since it was started. */
  customAV = false
  /** None until a zone asks for one. */
  satelliteSelection: SatelliteSelection | undefined

  // What devices report
  /** The devices whose reports belong to the remote on view, and to its sound. */
  activeFeedbackDevice: FeedbackDevice = {}
  activeAudioFeedbackDevice: FeedbackDevice = {}
  savedFeedbacks: SavedFeedbacks = registry()
}

/** What the panel knows of the coach's audio-video installation. The two services that hold it differ in where it comes from. */
export abstract class AvStateSvc extends serviceWith(CoachState) {
  // What the owner can add
  /** The makes in the catalogue. */
  makes: string[] = []
  makeAndModel: AvCatalog = {}
  /** The IR gateways by address, each as it has announced itself; empty for one that has yet to. */
  readonly globalCache = registry<object | ''>()
  /** Their addresses, as the set-up offers them. */
  ipList: string[] = []

  // What devices report
  readonly protocols = {
    OppoBluray: new OppoBluray(this, this.services.coachTimers),
    DirecTV: new DirecTV(this, this.services.coachTimers),
    IntegraReceiver: new IntegraReceiver(this, this.services.coachTimers),
  }
  readonly #flash = this.services.timers.create()

  constructor(
    services: Services,
    /** The gateways that the set-up always offers. */
    readonly presetGateways: readonly string[] = usualGateways,
  ) {
    super(services)
    for (const address of presetGateways) this.globalCache[address] = ''
    services.SocketSvc.on('deviceFeedback', report => this.deviceFeedback(report ?? {}))
  }

  /** Takes the zones and devices of the coach; what is not given stays. It fails, and takes none, where some can't be read. */
  takeAvData({ zones = this.zones, deviceList = this.deviceList }: AvData): void {
    Object.assign(this, readAvData({ zones, deviceList }))
  }

  /** Takes what was changed on another phone. */
  takeChange(changed: AvData): void {
    this.takeAvData(changed)
  }

  /** Stores the zones and devices as the owner has set them up. */
  abstract updateConfigAV(): void

  deviceFeedback(report: FeedbackReport): void {
    const { protocol, address } = report.device ?? report
    const reader = Object.values(this.protocols).find(({ name }) => name === protocol)
    if (address) reader?.cb(report)
  }

  /** The height of a text of so many characters. */
  getHeight(length: number): string {
    return `${35 * Math.ceil(length / 60)}px`
  }

  /** Presses a key for the network player of a receiver, which lights up for a moment. */
  avFeedbackButtons(button: string): void {
    const { RootState } = this.services
    RootState.avFeedbackButtonsActive = button
    this.#flash.after(100, () => {
      RootState.avFeedbackButtonsActive = ''
    })
    this.services.av_qvCtrl.buttonPress(`${button}NetRadio`)
  }
}
