import type { HvacFavorite } from '../../screens/favoritesSvc'
import type { HvacPaneCtrl } from './hvacPaneCtrl'

/** The climate on the home screen. */
export const homeThermostats = {
  /** The rooms that the home screen shows. Some share a thermostat, and then one reading; those come first. */
  thermostatGroups(this: HvacPaneCtrl): string[][] {
    const { sensorRooms, sharedWidgetThermostats, thermostats = [] } = this.services.hvacSvc
    if (!sharedWidgetThermostats) return thermostats.map(room => [room])
    const bySensor = Object.entries(sensorRooms).flatMap(([sensor, rooms]) => {
      const shown = rooms.filter(room => thermostats.includes(room))
      const sharing = shown.filter(room => sharedWidgetThermostats[Number(sensor)]?.includes(room))
      return sharing.length > 1 ? [sharing] : shown.map(room => [room])
    })
    return bySensor.sort((one, other) => Number(other.length > 1) - Number(one.length > 1))
  },

  /** The coach has fans that only circuits tell of. */
  hasNonRVCFans(this: HvacPaneCtrl): boolean {
    const { RootState, hvacSvc } = this.services
    const rooms = hvacSvc.hvacButtons?.filter(room => /nonrvc/i.test(room)) ?? []
    return rooms.some(room => ['Low', 'Med', 'High'].some(speed => RootState.circuits[`${room}Fan${speed}`]))
  },

  /** Brings the rooms of a preset into its mode. */
  setToFavorite(this: HvacPaneCtrl, favorite: HvacFavorite): void {
    const { SocketSvc, hvacSvc, platform } = this.services
    const { displayName, fan, mainSetPoint, opMode, rooms, secondarySetPoint } = favorite
    if (rooms.some(room => hvacSvc.climateZones[room]?.tempOverride)) {
      const reason = 'cannot be set because one or more rooms have invalid temperature readings.'
      platform.dialogs.alert(`${displayName} ${reason}`)
      return
    }
    const hasTwo = hvacSvc.hvacSettings && hvacSvc.hvacSettings.setPoints === 'two'
    const setPoints = { cool: mainSetPoint, heat: hasTwo ? secondarySetPoint : mainSetPoint }
    const settings = { mode: opMode, fan, ...(opMode !== 'off' && setPoints) }
    for (const room of rooms) {
      for (const device of ['zone', 'HPZone', 'AHZone'] as const) {
        SocketSvc.sendCAN(hvacSvc.setSyncBytes(device, room, settings))
      }
    }
  },
}
