import type { AvActivity } from '../../../classes/AV/AvActivity'
import { registry } from '../../../common/records'
import type { AvScreenCtrl } from './AvScreenCtrl'

/** Turns off what is no longer used. */
export const turningOff = {
  /** Turns off what was on before a switch and is not used any more. */
  compareActivityStates(this: AvScreenCtrl, before: Record<string, AvActivity> = {}): void {
    for (const [key, { state }] of Object.entries(before)) {
      if (state && this.activities[key]?.state === false) this.turnOffDevice(key)
    }
  },

  turnOffDevice(this: AvScreenCtrl, key: string): void {
    const activity = this.activities[key]
    if (!activity) return
    activity.state = false
    this.timedIR('powerOff', key, activity.remoteIR)
  },

  /** Turns off the zone on view. Without a link it stays as it is, or it could not be turned off later. */
  masterPower(this: AvScreenCtrl): void {
    if (!this.services.SocketSvc.isReady()) return
    this.masterPowerOff()
    this.turnOffTmr.stop()
    this.setActiveDevice()
  },

  /** Turns off what only the zone on view uses, and whatever no zone uses. */
  masterPowerOff(this: AvScreenCtrl): void {
    const { av, zone } = this
    for (const [key, activity] of Object.entries(this.activities)) {
      activity.rooms = activity.rooms.filter(room => room !== zone)
      if (activity.rooms.length > 0) continue
      this.turnedOff[key] = { ...activity }
      this.switchCircuits(key, 'off')
      this.sendIR('powerOff', key, activity.remoteIR2)
      this.turnOffDevice(key)
      av.activeFeedbackDevice = {}
      delete this.activities[key]
    }
    delete this.remote[zone]
    delete this.currentDevices[zone]
    this.syncDevices()
  },

  /** Turns off every zone. Circuits stay as they are. */
  everyZoneOff(this: AvScreenCtrl): void {
    for (const [key, activity] of Object.entries(this.activities)) {
      activity.rooms = []
      this.turnOffDevice(key)
    }
    this.remote = registry()
    this.currentDevices = registry()
    this.syncDevices()
  },
}
