import { plug } from '../../../classes/AV/AvPorts'
import {
  type AvZoneDevice,
  deviceIn,
  devicesIn,
  type PortSection,
  portsWith,
  recordsOf,
} from '../../../classes/AV/AvZoneMap'
import type { AvScreenCtrl } from './AvScreenCtrl'

declare module '../../../common/circuit' {
  interface Circuit {
    /** It can go on and off with an audio-video device. */
    activitySelectable?: boolean
  }
}

/** Where the owner is connecting something, and what is ticked: the key of a device, or the refNames of circuits. */
export type Connection = { ticked: string[] } & (
  | { section: PortSection; port: string }
  | { section: 'circuits'; port: 'on' | 'off' }
)

/** What is plugged into the devices of the zones, and which circuits go on and off with them. */
export const deviceConnections = {
  selectDevice(this: AvScreenCtrl, key: string, zone: string): void {
    this.selectedDevice = { key, zone }
  },

  /** Offers all devices for a port of the device on view. */
  attachDevice(this: AvScreenCtrl, section: PortSection, port: string): void {
    this.attachView = { section, port, ticked: [] }
  },

  /** Offers the circuits that can go on or off with it. */
  attachCircuit(this: AvScreenCtrl, port: 'on' | 'off'): void {
    this.attachView = { section: 'circuits', port, ticked: [this.zoneDevice?.circuits?.[port] ?? []].flat() }
  },

  /** Ticks one device in place of any other, or unticks it. */
  connectDevice(this: AvScreenCtrl, key: string): void {
    const { attachView } = this
    if (attachView) attachView.ticked = attachView.ticked.includes(key) ? [] : [key]
  },

  /** Ticks a circuit as well, or unticks it. */
  connectCircuit(this: AvScreenCtrl, refName: string): void {
    const { attachView } = this
    if (!attachView) return
    const others = attachView.ticked.filter(circuit => circuit !== refName)
    attachView.ticked = others.length < attachView.ticked.length ? others : [...others, refName]
  },

  /** Connects what is ticked. Without a device the port stays as it is. */
  saveAttach(this: AvScreenCtrl): void {
    const { attachView, av, zoneDevice } = this
    if (attachView && zoneDevice) connect(this, zoneDevice, attachView)
    av.updateConfigAV()
    this.attachView = undefined
    this.selectedDevice = undefined
    this.addDeletePageInfo = {}
  },

  /** Frees a port of the device on view, or has no circuit go on or off with it any more. */
  disconnectDevice(this: AvScreenCtrl, section: Connection['section'], port: string): void {
    const connected = this.zoneDevice?.[section] ?? {}
    if (!Object.hasOwn(connected, port)) return
    Object.assign(connected, { [port]: section === 'circuits' ? [] : '' })
    this.av.updateConfigAV()
  },

  /** Takes a device out of the coach, and its remote out of the zones. */
  deleteDevice(this: AvScreenCtrl, key: string): void {
    const { activities, av, currentDevices, remote } = this
    delete av.deviceList[key]
    delete activities[key]
    for (const zone in remote) if (remote[zone].key === key) delete remote[zone]
    for (const zone in currentDevices) if (currentDevices[zone] === key) delete currentDevices[zone]
    for (const { ports, port } of portsWith(av.zones, key)) ports[port] = ''
    for (const zone of Object.values(av.zones)) {
      if (deviceIn(zone, key)) delete zone[key]
      for (const device of devicesIn(zone)) if (device.useOtherZone?.device === key) device.useOtherZone = {}
    }
    av.updateConfigAV()
  },
}

function connect({ av, selectedDevice }: AvScreenCtrl, to: AvZoneDevice, { section, port, ticked }: Connection): void {
  if (section === 'circuits') {
    to.circuits = { ...to.circuits, [port]: ticked }
    return
  }
  const device = av.deviceList[ticked[0]]
  const ports = to[section]
  if (!device || !ports) return
  ports[port] = plug(device)
  if (section !== 'zone2') return
  for (const record of recordsOf(av.zones, device.deviceKey)) {
    record.useOtherZone = { device: to.deviceKey, zone: selectedDevice?.zone }
  }
}
