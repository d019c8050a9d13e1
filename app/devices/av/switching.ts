import type { AvActivity, ZoneRemote } from '../../../classes/AV/AvActivity'
import type { AvDeviceRecord } from '../../../classes/AV/AvDeviceRecord'
import type { AvNavigationEntry } from '../../../classes/AV/AvNavigationEntry'
import { recordsOf } from '../../../classes/AV/AvZoneMap'
import { type CommandSection, commandIn, sectionFor } from '../../../classes/AV/IrCodeFile'
import { type SignalPath, type Station, signalPath } from '../../../classes/AV/signalPath'
import { addZoneKey } from '../../../classes/AV/zoneKey'
import { machineryKinds } from '../exterior/operationMessages'
import { isDump } from '../tanks/tankDumps'
import type { AvScreenCtrl } from './AvScreenCtrl'

/** In ms: how long the devices of a switch have before those that it leaves without a use are turned off. */
const SWITCH_TIME = 500
/** In ms: how long a device takes to be turned on, unless its commands tell. */
const POWER_ON_TIME = 100

/** Turns devices on, and over to each other. */
export const switching = {
  /**
   * Has the zone on view watch or hear what was touched in its activity bar.
   *
   * The commands of the devices are read only then. Once they are there, another zone may be on view, which they don't
   * concern; and where this zone was turned off or over to something else meanwhile, nothing more is done.
   */
  async switchDevice(this: AvScreenCtrl, entry: AvNavigationEntry): Promise<void> {
    const { av, services, zone } = this
    const { key } = entry
    const device = av.deviceList[key]
    // Without a link nothing is turned on, and must not be taken for that.
    if (!device || !services.SocketSvc.isReady()) return
    this.setActiveDevice(key)
    this.progress.loadMsg = ''
    if (device.irCodeLocation === 'none.json') return this.changeDevice(entry)
    if (device.displayForPowerToggle) return this.sendIR('power', key, await commandsOf(this, key))

    const leavesTv = device.doNotControlTv === 'Yes'
    const path: SignalPath = leavesTv ? { stations: [] } : signalPath(av.zones, zone, this.navigation[zone], entry)
    const { display, stations } = path
    const before = structuredClone(this.activities)
    this.switchCircuits(key, 'on')
    useIn(this, zone, key)
    if (!leavesTv) leaveSource(this, zone, [entry, ...stations, display])
    this.currentDevices[zone] = key
    this.turnOffTmr.after(SWITCH_TIME, () => this.compareActivityStates(before))
    this.deviceRemoteOnly = false
    this.syncDevices()

    const [source, tv, ...others] = await Promise.all(
      [entry, display, ...stations].map(station => commandsOf(this, station?.key)),
    )
    if (this.currentDevices[zone] !== key) return
    if (display && tv) turnDisplayOver(this, zone, display, tv, device)
    for (const [i, section] of others.entries()) if (section) turnOver(this, zone, stations[i], section)
    if (source) startSource(this, zone, device, source, path)
    if (tv) this.showProgress(powerOnTime(tv))
    await this.checkIfRemoteHasFeedback()
  },

  /** Switches the circuits that go on and off with a device. */
  switchCircuits(this: AvScreenCtrl, key: string, action: 'on' | 'off'): void {
    const refNames = recordsOf(this.av.zones, key).flatMap(({ circuits }) => circuits?.[action] ?? [])
    for (const refName of refNames) if (isHarmless(this, refName)) this.services.dgnSvc.configCan(refName, action)
  },
}

/** What starts only under a finger: machinery but lifts by its type, jacks and the generator by their names. */
const machinery: string[] = [...machineryKinds.filter(kind => kind !== 'lift'), 'enhancedSafetySlide', 'careFreeAwning']
const underFinger = /^(genStart$|jackLevel)/

/**
 * Whether a circuit may go on and off with a device, which the data of the devices say.
 *
 * Only the lift of a television moves by that, unless its key is locked. No valve opens, and nothing starts about which the
 * owner is asked first.
 */
function isHarmless({ services }: AvScreenCtrl, refName: string): boolean {
  const circuit = services.RootState.circuits[refName]
  if (!circuit || circuit.setWarning || isDump(circuit) || underFinger.test(refName)) return false
  const types = [circuit.type ?? []].flat()
  if (types.some(type => machinery.includes(type))) return false
  return !(types.includes('lift') || types.includes('bedlift')) || services.exteriorCtrl.keyState(refName) === 'free'
}

/** Reads the commands by which a device is controlled; nothing for none. */
export async function commandsOf(ctrl: AvScreenCtrl, key = ''): Promise<CommandSection | undefined> {
  const device = ctrl.av.deviceList[key]
  const file = device && (await ctrl.getIRCodes(device.irCodeLocation))
  return file && sectionFor(file, device)
}

/** Notes that a zone uses a device, and the commands that were read for it. */
export function useIn({ activities }: AvScreenCtrl, zone: string, key: string, remoteIR?: CommandSection): AvActivity {
  activities[key] ??= { state: false, rooms: [] }
  const activity = activities[key]
  if (!activity.rooms.includes(zone)) activity.rooms.push(zone)
  if (remoteIR) activity.remoteIR = remoteIR
  return activity
}

/** Notes that a zone no longer uses what it has watched or heard, unless the next source needs that as well. */
function leaveSource(ctrl: AvScreenCtrl, zone: string, needed: (Station | undefined)[]): void {
  const key = ctrl.currentDevices[zone]
  const activity = ctrl.activities[key]
  if (!activity || needed.some(station => station?.key === key)) return
  activity.rooms = activity.rooms.filter(room => room !== zone)
  if (activity.rooms.length === 0) activity.state = false
}

/** Has a device on the way let the source through. One that is off is turned on first. */
function turnOver(
  ctrl: AvScreenCtrl,
  zone: string,
  { key, command }: Station,
  section: CommandSection,
  spacing?: number,
): void {
  const activity = useIn(ctrl, zone, key, section)
  ctrl.switchCircuits(key, 'on')
  if (command === undefined) return
  ctrl.useSecondZone(zone, key, command)
  if (activity.state) {
    ctrl.timedIR(command, key, section, { zone })
    return
  }
  activity.state = true
  if (commandIn(section, 'powerOn')) ctrl.progress.loadMsg = 'Power On'
  ctrl.sendIR('powerOn', key, section, { spacing })
  ctrl.timedIR(command, key, section, { zone, wait: powerOnTime(section) })
}

/** Has the display show the source, which may want to leave it as it is. */
function turnDisplayOver(
  ctrl: AvScreenCtrl,
  zone: string,
  display: Station,
  section: CommandSection,
  { turnOnTv }: AvDeviceRecord,
): void {
  if (turnOnTv === false) {
    turnOver(ctrl, zone, { key: display.key }, section)
  } else {
    ctrl.progress.loadMsg = 'Switching Ports'
    turnOver(ctrl, zone, display, section, commandIn(section, display.command ?? '')?.irSpacing)
  }
}

/** Turns a source on and gives the zone its remote. */
function startSource(
  ctrl: AvScreenCtrl,
  zone: string,
  device: AvDeviceRecord,
  section: CommandSection,
  { display, audio = '' }: SignalPath,
): void {
  const { activities, av } = ctrl
  const { deviceKey: key, irCodeLocation, extraTvVolume = [], inmotionCircuit } = device
  const activity = useIn(ctrl, zone, key, section)
  addZoneKey(section, key, zone, av.zones)
  section.extraTvVolume = extraTvVolume
  if (activities[audio]) section.bass = commandIn(activities[audio].remoteIR, 'bass')
  ctrl.useSecondZone(zone, key)
  // It may wait to be turned off, which this takes back.
  if (!activity.state) ctrl.timedIR('powerOn', key, section)
  activity.state = true
  ctrl.sendIR('initCommands', key, section)

  const shown = irCodeLocation === 'zonesTv.json' && display ? display.key : key
  const remote: ZoneRemote = { key: shown, remoteIR: activities[shown]?.remoteIR }
  if (inmotionCircuit) remote.showInMoButton = {}
  ctrl.remote[zone] = remote
}

export function powerOnTime(section: CommandSection): number {
  return commandIn(section, 'powerOn')?.delay ?? POWER_ON_TIME
}
