import type { AvActivity, ZoneRemote } from '../../../classes/AV/AvActivity'
import type { AvDeviceRecord } from '../../../classes/AV/AvDeviceRecord'
import type { AvActivityBar, AvNavigationEntry } from '../../../classes/AV/AvNavigationEntry'
import { type AvZoneDevice, deviceIn } from '../../../classes/AV/AvZoneMap'
import { registry } from '../../../common/records'
import type { Timer } from '../../../common/timers'
import { addOperations, type Joined, serviceWith } from '../../core/Service'
import type { RootState } from '../../rootState'
import type { Services } from '../../services'
import type { AvStateSvc } from './AvStateSvc'
import { activityBar } from './activityBar'
import { avCommands } from './avCommands'
import { avUpdates } from './avUpdates'
import { type Connection, deviceConnections } from './deviceConnections'
import { deviceForm, newDeviceForm } from './deviceForm'
import { deviceSetUp } from './deviceSetUp'
import { deviceWheels } from './deviceWheels'
import { feedbackDevices } from './feedbackDevices'
import { remoteKeys } from './remoteKeys'
import { remoteWheel } from './remoteWheel'
import { satellites } from './satellites'
import { switching } from './switching'
import { switchProgress } from './switchProgress'
import { turningOff } from './turningOff'
import { zoneChoice } from './zoneChoice'

const operations = [
  activityBar,
  avCommands,
  avUpdates,
  deviceConnections,
  deviceForm,
  deviceSetUp,
  deviceWheels,
  feedbackDevices,
  remoteKeys,
  remoteWheel,
  satellites,
  switching,
  switchProgress,
  turningOff,
  zoneChoice,
] as const
export interface AvScreenCtrl extends Joined<typeof operations> {}

class CoachState {
  // The zones and what they do
  /** The zone that was chosen last. */
  zone = ''
  /** Zone to activity bar: only the zone on view has one. */
  navigation: Record<string, AvActivityBar> = registry()
  /** By their keys, how the devices were that went off with their zones: a link that breaks may lose the commands for that. */
  turnedOff: Record<string, AvActivity> = registry()
  /** The display of the zone cannot be controlled, and so neither can its volume. */
  hideVolume = false
  /** The remote shows a device that was not chosen from the activity bar. */
  deviceRemoteOnly = false

  // A device is being switched
  /** By the key of a device that was turned on a moment ago: what it is sent for each zone once it can take a command. */
  readonly warmUps = new Map<string, { timer: Timer; waiting: Map<string, () => void> }>()
  /** A device is being loaded. */
  loadDevice = false

  // The owner chooses what stands in a place that the coach's maker has left open
  showSatelliteSelection = false
  selectedSatelliteToChange: AvNavigationEntry | undefined
  showWallPlate = false
  selectedWallPlateToChange: AvNavigationEntry | undefined

  // The set-up
  showSetup = false
  addEditHomePage: 'home' | 'add' | 'edit' = 'home'
  /** The display or switch whose connections are on view. */
  selectedDevice: { key: string; zone: string } | undefined
  /** What is being connected with the display or switch on view. */
  attachView: Connection | undefined
  /** All devices are on view, to be deleted. */
  deleteDevicePage = false
  /** The device about whose deletion the owner is asked. */
  deviceToDelete: AvDeviceRecord | undefined
  /** The device that was chosen to be plugged into a port or taken out of it. */
  addDeletePageInfo: { canSave?: boolean; attachDeviceSelection?: Partial<AvDeviceRecord> & { inputPort: string } } = {}
  /** The device that is being added or edited. */
  form = newDeviceForm()
}

/** Shows and drives the audio-video zones that a service holds. */
export abstract class AvScreenCtrl extends serviceWith(CoachState) {
  /** Holds the zones and devices. */
  abstract readonly av: AvStateSvc
  /** The kinds of devices in the order of the activity bar. */
  abstract readonly iconOrder: readonly string[]
  /** The icon for a kind of device; "NO" if it has none. */
  abstract getImage(kind: string): string
  /** In ms from the touch of a key until its command is repeated. */
  abstract readonly repeatDelay: number
  /** Shows how far the devices are that are being switched on or over. */
  abstract readonly progress: Pick<RootState, 'displayProgressBar' | 'loadBar' | 'loadMsg'>

  // What the zones watch and hear: a new configuration changes nothing of it, and `dropControls` forgets it with the coach
  /** Zone to the device that its remote controls. */
  remote: Record<string, ZoneRemote> = registry()
  /** Zone to the key of the device that it watches or hears. */
  currentDevices: Record<string, string> = registry()
  /** What the panel has done with each device that it has turned on, by their keys. */
  activities: Record<string, AvActivity> = registry()

  /** Remotes have keys that turn only their own device on and off. */
  deviceModeEnabled = this.services.platform.storage.get('deviceModeEnabled') === 'true'

  /** Turns off what no zone uses any more. */
  readonly turnOffTmr = this.services.coachTimers.create()
  /** Moves the bar that shows how far the devices are. */
  readonly loadSequenceTmr = this.services.coachTimers.create()
  /** Says after a while that the remote is being made ready. */
  readonly loadMsgTmr = this.services.coachTimers.create()
  /** Sends the command of a held key again and again. */
  repeatTmr = this.services.coachTimers.create()
  readonly #loaded = this.services.coachTimers.create()

  /** A phone shows the remote beside the page. */
  avController = false
  readonly irTestTmr = this.services.coachTimers.create()

  constructor(services: Services) {
    super(services)
    const { SocketSvc } = services
    SocketSvc.on('syncSatelliteSelection', selection => this.syncSatelliteSelection(selection))
    SocketSvc.on('updateAVRemotes', changed => this.updateAVRemotes(changed))
    SocketSvc.on('tcpAVLost', lost => this.textLost(lost))
  }

  /** Comes after every change of what the zones watch or hear. */
  syncDevices(): void {}

  /** Comes before a device is turned on, or over to a source by a command. */
  useSecondZone(_zone: string, _key: string, _command?: string): void {}

  /** Comes once the devices of a zone had the time to be switched. */
  autoSwitchControl(): void {}

  override forgetCoach(): void {
    super.forgetCoach()
    this.progress.displayProgressBar = false
  }

  /** The record of the display or switch whose connections are on view; another phone may have taken it away. */
  get zoneDevice(): AvZoneDevice | undefined {
    const { key = '', zone = '' } = this.selectedDevice ?? {}
    return deviceIn(this.av.zones[zone], key)
  }

  get remotePopulated(): boolean {
    return Object.keys(this.remote).length > 0
  }

  /** Gives remotes the keys for a single device, or takes them away. */
  deviceMode(): void {
    this.deviceModeEnabled = !this.deviceModeEnabled
    this.services.platform.storage.set('deviceModeEnabled', String(this.deviceModeEnabled))
  }

  /** Says for so many ms that a device is being loaded. */
  loading(ms: number): void {
    this.loadDevice = true
    this.#loaded.after(ms, () => {
      this.loadDevice = false
    })
  }

  /** Whether the device on the remote lacks a command, whose key is then grey. */
  greyOut(command: unknown): boolean {
    return command === undefined
  }
}

addOperations(AvScreenCtrl, operations)
