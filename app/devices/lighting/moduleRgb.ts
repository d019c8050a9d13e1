import type { P8RGB } from '../../../classes/Lighting/P8RGB'
import { u16 } from '../../../common/bytes'
import type { CanData } from '../../../common/can'
import type { CvCircuit } from '../../../common/circuit'
import { isModuleSet } from './Light'
import type { LightSvc } from './lightSvc'

/** The RGB zones that the module's own controller drives, in either of its versions. */
export const moduleRgb = {
  /** Whether the coach has zones of the first version. */
  showP8RGBTab(this: LightSvc): boolean {
    return isModuleSet(this.rgbLights)
  },

  /** Whether a zone has a strip that the coach shows. */
  showP8RGBZone(this: LightSvc, { strips }: P8RGB): boolean {
    return Object.values(strips).some(({ powerRefName }) => this.services.dgnSvc.checkCircuit(powerRefName))
  },

  /** Makes the first zone of the second version that is not hidden the current one. */
  updateCurrentRGBZone(this: LightSvc): void {
    const zones = this.rgbLightsV2?.zones ?? {}
    this.currentRgbZone = Object.keys(zones).find(key => !zones[key].hide) ?? this.currentRgbZone
  },

  /** Hands a zone one of its variables: that of the refName "p8rgb_front_status" is the status of the zone "front". */
  processP8RGB(this: LightSvc, { refName }: CvCircuit, data: CanData, set: 'rgbLights' | 'rgbLightsV2'): void {
    const [number] = data
    const [, key, kind] = refName.toLowerCase().split('_')
    const zones = this[set]
    const zone = isModuleSet(zones) ? zones.zones[key] : undefined
    if (!zone) return
    const value = u16(data, 2)
    if (kind === 'command') zone.processCommand(value, number)
    if (kind === 'settings') zone.processSettings(value, number)
    if (kind === 'status' && zone.receiveColorStatus) zone.processColorStatus(value, number)
  },
}
