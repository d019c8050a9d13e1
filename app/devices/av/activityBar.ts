import type { AvActivityBar, AvNavigationEntry } from '../../../classes/AV/AvNavigationEntry'
import { attachedTo } from '../../../classes/AV/AvPorts'
import { type AvZoneDevice, deviceIn, devicesIn } from '../../../classes/AV/AvZoneMap'
import { registry } from '../../../common/records'
import type { AvScreenCtrl } from './AvScreenCtrl'

/** Marks a source of which the owner has yet to say what it is. */
const HELP = 'img/fonts/help_ico.svg'

/** What a zone can watch or hear, one icon for each. */
export const activityBar = {
  /** Makes the activity bar of the zone on view. */
  getIcons(this: AvScreenCtrl): void {
    const { av, zone } = this
    const bar: AvActivityBar = registry()
    this.navigation = registry()
    this.navigation[zone] = bar
    for (const device of devicesIn(av.zones[zone])) {
      const { deviceKey: key, type, receiverAct } = device
      if (type === 'display') addDisplay(this, bar, device)
      if (type === 'switch') this.addSwitch(key, zone)
      if (receiverAct) bar[key] ??= this.addDevice(av.deviceList[key]?.image ?? 'radio', key)
    }
    this.navigation[zone] = inOrder(this, bar)
    this.setActiveDevice(this.currentDevices[zone])
  },

  /**
   * Adds what is plugged into a switch, if that stands in the given zone, and into the switches behind it.
   *
   * Switches may be plugged into each other: each is followed once for each zone that holds it.
   */
  addSwitch(this: AvScreenCtrl, key: string, standsIn: string, followed = new Set<string>()): void {
    const { av, navigation, zone } = this
    const hub = deviceIn(av.zones[standsIn], key)
    const place = `${standsIn} ${key}`
    if (!hub || followed.has(place)) return
    followed.add(place)
    const switchOutputPort = registry<string>()
    for (const [port, { deviceKey }] of attachedTo(hub.output)) switchOutputPort[deviceKey] = port
    for (const [port, { deviceKey, type }] of attachedTo(hub.input)) {
      const device = av.deviceList[deviceKey]
      if (!device) {
        console.error(`EXCEPTION IN ADD SWITCH ${deviceKey} is unknown`)
        continue
      }
      const { allowedZones = [], deviceLocation = standsIn } = device
      if (type === 'switch') this.addSwitch(deviceKey, deviceLocation, followed)
      else if (allowedZones.length === 0 || allowedZones.includes(zone)) {
        const places = { devicePort: port, switchKey: key, switchInputPort: port, switchOutputPort }
        navigation[zone][deviceKey] = { ...this.addDevice(type, deviceKey), ...places }
      }
    }
  },

  /** The icon of a device. A display also has what is plugged into it. */
  addDevice(
    this: AvScreenCtrl,
    type: string | undefined,
    key: string,
    inputs?: Record<string, string>,
    audio?: Record<string, string>,
  ): AvNavigationEntry {
    const device = this.av.deviceList[key]
    if (device) device.displayName = this.createDisplayName(device)
    return { type, image: type && this.getImage(type), key, inputs, audio }
  },

  /** Marks the icons of a device in every zone, or none. */
  setActiveDevice(this: AvScreenCtrl, key?: string): void {
    for (const icon of Object.values(this.navigation).flatMap(Object.values)) icon.state = icon.key === key
  },
}

function addDisplay(ctrl: AvScreenCtrl, bar: AvActivityBar, { deviceKey, type, input, audioConnection }: AvZoneDevice) {
  const [inputs, audio] = [registry<string>(), registry<string>()]
  for (const [port, { deviceKey: key, type: kind }] of attachedTo(input)) {
    inputs[key] = port
    if (kind === 'switch') for (const zone of Object.keys(ctrl.av.zones)) ctrl.addSwitch(key, zone)
    else bar[key] ??= ctrl.addDevice(kind, key)
  }
  for (const [port, { deviceKey: key }] of attachedTo(audioConnection)) audio[key] = port
  bar.TV = ctrl.addDevice(type, deviceKey, inputs, audio)
}

/** The icons of known devices in the order of their kinds. Of several of one kind, some tell where they stand. */
function inOrder({ av, iconOrder, zone }: AvScreenCtrl, bar: AvActivityBar): AvActivityBar {
  const ordered: AvActivityBar = registry()
  for (const kind of iconOrder) {
    let before: AvNavigationEntry | undefined
    for (const [name, icon] of Object.entries(bar)) {
      const device = av.deviceList[icon.key]
      if (!device || name in ordered || !icon.image || (icon.type !== kind && !icon.image.includes(kind))) continue
      if (before && before.image !== HELP && device.specificIcon?.includes(zone)) {
        for (const one of [before, icon]) one.image = withPlace(one.image, av.deviceList[one.key]?.deviceLocation)
      }
      if (device.irCodeLocation === 'none.json') icon.image = HELP
      ordered[name] = icon
      before = icon
    }
  }
  return ordered
}

/** "bluray_ico.svg" as "bluray_ico_bedroom.svg", once. */
function withPlace(image = '', place = ''): string {
  return image.endsWith(`_${place}.svg`) ? image : image.replace(/\.svg$/, `_${place}.svg`)
}
