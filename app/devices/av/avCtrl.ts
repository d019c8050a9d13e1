import { attachedTo } from '../../../classes/AV/AvPorts'
import { deviceIn } from '../../../classes/AV/AvZoneMap'
import { sectionFor } from '../../../classes/AV/IrCodeFile'
import type { Services } from '../../services'
import { AvScreenCtrl } from './AvScreenCtrl'
import { powerOnTime } from './switching'

/** The pictures of the kinds of devices, in the order of the activity bar. */
const pictures = new Map([
  ['display', 'tv_ico'],
  ['wallplate', 'wallPlate_ico-01'],
  ['bunksat', 'bunksatellite_ico'],
  ['satellite', 'satellite_ico'],
  ['inmotion', 'inMoSatellite_ico'],
  ['bluray', 'bluRay_ico'],
  ['appletv', 'appleTV_ico'],
  ['xbox', 'xbox_ico-01'],
  ['soundbar', 'soundBar_ico'],
  ['radio', 'radio_ico'],
  ['bluetooth', 'bluetooth_ico'],
])

/** Drives the zones that `avSvc` holds, which no page shows, and hears the hand-held remote. */
export class AvCtrl extends AvScreenCtrl {
  readonly av = this.services.avSvc
  readonly iconOrder = [...pictures.values()]
  readonly repeatDelay = 200
  readonly progress = { displayProgressBar: false, loadBar: 0, loadMsg: '' }
  /** The page of the remote: "Num Pad", "D-pad" or "Adv Opts". */
  currentAVPage = 'Num Pad'
  /** The remote has all keys. */
  advRemoteType = false
  /** The flag that `switchControl` has set last. */
  #control = 'leftControl'
  readonly #syncTmr = this.services.coachTimers.create()

  constructor(services: Services) {
    super(services)
    services.SocketSvc.on('avHandheld', told => this.avHandheld(told))
  }

  getImage(kind: string): string {
    const picture = pictures.get(kind.toLowerCase())
    return picture ? `img/fonts/${picture}.svg` : 'NO'
  }

  /** A key of the hand-held remote: one whose text has "AVOff" in it turns the subwoofer off, any other turns it on. */
  avHandheld(key: unknown): void {
    if (typeof key !== 'string') return
    this.services.dgnSvc.configCan('subwoofer', key.includes('AVOff') ? 'off' : 'on')
  }

  /** Shows the remote of a zone. */
  override loadAV(zone = this.av.currentZone): void {
    super.loadAV()
    this.changeZone(zone)
  }

  /** Sets a flag of RootState in place of the one before. */
  switchControl(name: string): void {
    const { named } = this.services.RootState
    named[this.#control] = false
    named[name] = true
    this.#control = name
  }

  /** Closes the remote that a phone shows beside the page, at once. */
  closePhoneAv(): void {
    this.avController = false
    this.services.RootState.headerText = 'AV'
  }

  changeRemoteType(): void {
    this.advRemoteType = !this.advRemoteType
    console.log(`remote type ${this.advRemoteType}`)
  }

  /** Opens the page on which a device is added, or closes it. */
  toggleNewDevicePage(): void {
    this.addEditHomePage = this.addEditHomePage === 'add' ? 'home' : 'add'
  }

  /** Opens the page on which a device gets other addresses, but not over that for a new one. */
  editDevice(): void {
    this.deleteDevicePage = false
    if (this.addEditHomePage !== 'add') this.addEditHomePage = 'edit'
  }

  /**
   * Tells the other phones what the zones watch and hear, once that has not changed for a moment.
   *
   * No link carries it yet.
   */
  override syncDevices(): void {
    this.#syncTmr.after(500, () => {
      const { activities, av, currentDevices, remote, services, zone } = this
      services.SocketSvc.emit('updateAVRemotes', {
        activities,
        activeDevice: av.deviceList[currentDevices[zone]],
        currentDevices: JSON.stringify(currentDevices),
        remote: JSON.stringify(remote),
        zones: JSON.stringify(av.zones),
        deviceList: JSON.stringify(av.deviceList),
      })
    })
  }

  /** Forgets which satellite services the zones receive, on this phone only: two that told each other would never end. */
  override setSatelliteSelection(): void {
    this.av.satelliteSelection = undefined
    this.exitSetup()
  }

  /** Has a receiver play in its second zone as well, for which it has commands of its own. */
  override async useSecondZone(zone: string, key: string, command?: string): Promise<void> {
    const receiver = deviceIn(this.av.zones[zone], key)
    if (!receiver || attachedTo(receiver.zone2).length === 0) return
    const activity = this.activities[key]
    const isOn = activity.state && activity.remoteIR2
    const source = this.currentDevices[zone]
    const file = await this.getIRCodes(receiver.irCodeLocation?.replace('Zone 1', 'Zone 2'))
    const section = file && sectionFor(file, receiver)
    // Meanwhile the zone may have been turned off or over to something else.
    const isWanted = () => this.currentDevices[zone] === source
    if (!section || !isWanted()) return
    activity.remoteIR2 = section
    if (command) this.sendIR(isOn ? command : 'powerOn', key, section)
    if (isOn) return
    this.services.coachTimers.after(powerOnTime(section), () => {
      if (isWanted()) this.sendIR(command ?? 'powerOn', key, section)
    })
  }
}
