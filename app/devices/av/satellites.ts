import type { SatelliteSelection } from '../../../classes/AV/AvActivity'
import type { AvNavigationEntry } from '../../../classes/AV/AvNavigationEntry'
import { portsWith } from '../../../classes/AV/AvZoneMap'
import { isRecord } from '../../../common/records'
import type { AvScreenCtrl } from './AvScreenCtrl'

/** Which satellite service each zone receives. The phones of a coach tell each other. */
export const satellites = {
  /** Asks the owner what stands in a place that the coach's maker has left open. */
  changeDevice(this: AvScreenCtrl, entry: AvNavigationEntry): void {
    const { av, zone } = this
    av.satelliteSelection ??= { zones: { living: 'direcTV', bedroom: 'none' }, inmotion: true }
    if (!entry.key.includes('Selectable')) return
    if (entry.key.includes('SAT') && Object.hasOwn(av.satelliteSelection.zones, zone)) {
      this.showSatelliteSelection = true
      this.selectedSatelliteToChange = entry
    }
    if (entry.key.includes('Wall Plate')) {
      this.showWallPlate = true
      this.selectedWallPlateToChange = entry
    }
  },

  /** Takes the owner's answer for a satellite receiver: a service, or null to have it in the bedroom as well or no longer. */
  satelliteSelection(this: AvScreenCtrl, provider: string | null): void {
    const { av, selectedSatelliteToChange, services } = this
    const device = av.deviceList[selectedSatelliteToChange?.key ?? '']
    const { zones = {} } = av.satelliteSelection ?? {}
    const zone = device?.deviceLocation ?? ''
    if (!Object.hasOwn(zones, zone)) return
    if (provider === null) {
      const { allowedZones = [] } = device
      const others = allowedZones.filter(name => name !== 'bedroom')
      device.allowedZones = others.length < allowedZones.length ? others : [...allowedZones, 'bedroom']
    } else {
      zones[zone] = provider
      const plugged = portsWith(av.zones, device.deviceKey).map(port => port.device)
      for (const record of [device, ...plugged]) record.irCodeLocation = `${provider}.json`
    }
    services.SocketSvc.emit('syncSatelliteSelection', JSON.stringify(av.satelliteSelection))
    this.exitSetup()
  },

  /** Takes what another phone has chosen, as a record or as its JSON text. */
  syncSatelliteSelection(this: AvScreenCtrl, told: unknown): void {
    const selection = selectionIn(told)
    if (selection) this.av.satelliteSelection = selection
    else this.setSatelliteSelection()
  },

  /** Forgets which satellite services the zones receive, here and on the other phones. */
  setSatelliteSelection(this: AvScreenCtrl): void {
    this.av.satelliteSelection = undefined
    this.services.SocketSvc.emit('syncSatelliteSelection')
    this.exitSetup()
  },
}

function selectionIn(told: unknown): SatelliteSelection | undefined {
  try {
    const selection: unknown = typeof told === 'string' ? JSON.parse(told) : structuredClone(told)
    if (isRecord(selection) && isRecord(selection.zones)) return { inmotion: true, ...selection } as SatelliteSelection
  } catch {
    // No selection at all: the same as one without zones.
  }
  return undefined
}
