import { devicesIn } from '../../../classes/AV/AvZoneMap'
import type { AvScreenCtrl } from './AvScreenCtrl'
import { commandsOf, useIn } from './switching'

/** The way to the remote of a device that is on already. */
export const remoteWheel = {
  /** Offers the devices of the zone on view. The chosen one gets no command. */
  openRemoteWheel(this: AvScreenCtrl): void {
    const { av, services, zone } = this
    const { scrollerSvc } = services
    const devices = devicesIn(av.zones[zone])
    scrollerSvc.wheels.remoteWheel = {
      wheels: [[{ data: devices.map(({ deviceName }) => deviceName) }]],
      onClose: ({ valueText }) => {
        const device = devices.find(({ deviceName }) => deviceName === valueText)
        return device && !scrollerSvc.cancelled && showRemote(this, zone, device.deviceKey)
      },
    }
    scrollerSvc.openWheel('', 'remoteWheel')
  },
}

async function showRemote(ctrl: AvScreenCtrl, zone: string, key: string): Promise<void> {
  const activity = useIn(ctrl, zone, key)
  activity.state = true
  const remoteIR = await commandsOf(ctrl, key)
  // Meanwhile the zone may have been turned off.
  if (!remoteIR || ctrl.activities[key] !== activity) return
  activity.remoteIR = remoteIR
  ctrl.remote[zone] = { key, remoteIR }
  ctrl.deviceRemoteOnly = true
}
